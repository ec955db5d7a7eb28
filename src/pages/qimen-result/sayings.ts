import type { QimenDoorSayings } from '@contracts/qimen/door-sayings'
import { defineComponent } from 'vue'
import { fetchDoorSayings } from '@/services/methods/qimen'
import { leansOn } from '@/mixins/leans-on'
import { boardAnswer } from '@/mixins/qimen/board-answer'
import { rings } from '@/mixins/qimen/rings'

/** 八门克应: what doors and stems say of the matter, palace by palace. */
export const sayings = defineComponent({
  mixins: leansOn(rings, boardAnswer),
  data: () => ({
    keyingDuanyu: { palaces: [], count: 0 } as QimenDoorSayings,
    /** Null until the user taps. */
    keyingChosen: null as boolean | null,
  }),
  computed: {
    /** They tell of the board in general, and may sound otherwise than the answer that stands above them. */
    keyingExpanded(): boolean {
      return this.keyingChosen ?? !this.isAnswerable
    },
  },
  watch: {
    palaces() {
      const { palaces, chartInfo } = this
      void this.runGuishenJob(
        'keyingDuanyu',
        async (isCurrent) => {
          // Without an answer none are shown: those of the former chart say nothing of this one.
          const sayings = await fetchDoorSayings(palaces, chartInfo.zhiShiPalace)
          if (isCurrent()) this.keyingDuanyu = sayings
        },
        { ownStatus: true },
      )
    },
  },
  methods: {
    toggleKeyingCard(): void {
      this.keyingChosen = !this.keyingExpanded
    },
  },
})
