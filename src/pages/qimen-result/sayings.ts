import type { Answer } from '@contracts/answer'
import type { QimenDoorSayings } from '@contracts/qimen/door-sayings'
import { defineComponent } from 'vue'
import { fetchDoorSayings } from '@/services/methods/qimen'
import { leansOn } from '@/mixins/leans-on'
import { boardAnswer } from '@/mixins/qimen/board-answer'
import { rings } from '@/mixins/qimen/rings'
import type { QimenPalace } from '@/utils/methods/qimen-chart'

/** 八门克应: what doors and stems say of the matter, palace by palace. */
export const sayings = defineComponent({
  mixins: leansOn(rings, boardAnswer),
  data: () => ({
    keyingDuanyu: { palaces: [], count: 0 } as QimenDoorSayings,
    /** Null until the user taps. */
    keyingChosen: null as boolean | null,
  }),
  computed: {
    /** Null while the answer is on its way, beside which they stand, and on a life plate: they speak of thieves and courts. */
    sayingsAsked(): { palaces: readonly QimenPalace[]; answer: Answer | null } | null {
      const { palaces, boardAnswer, isAnswerAwaited, isOfBirth } = this
      return isAnswerAwaited || isOfBirth ? null : { palaces, answer: boardAnswer }
    },
    /** They tell of the board in general, and may sound otherwise than the answer that stands above them. */
    keyingExpanded(): boolean {
      return this.keyingChosen ?? !this.isAnswerable
    },
  },
  watch: {
    sayingsAsked(asked: typeof this.sayingsAsked) {
      if (!asked) return
      const { palaces, answer } = asked
      const { zhiShiPalace } = this.chartInfo
      void this.runGuishenJob(
        'keyingDuanyu',
        async (isCurrent) => {
          // Without an answer none are shown: those of the former chart say nothing of this one.
          const sayings = await fetchDoorSayings(palaces, zhiShiPalace, answer)
          if (isCurrent()) this.keyingDuanyu = sayings
        },
        { ownStatus: true, key: () => JSON.stringify(this.sayingsAsked) },
      )
    },
  },
  methods: {
    toggleKeyingCard(): void {
      this.keyingChosen = !this.keyingExpanded
    },
  },
})
