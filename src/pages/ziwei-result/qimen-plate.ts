import type { CastTime } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { scrollToPlateCard } from '@/mixins/qimen/present-card'
import { readClock, readDate } from '@/utils/dates/dates'
import { chart } from './chart'

/** The 奇门 chart of the same birth, from the clock time that this chart counts. */
export const qimenPlate = defineComponent({
  mixins: [chart],
  data: () => ({ showMingPanCard: false }),
  computed: {
    /** Null while there is no chart. */
    mingPanBirth(): CastTime | null {
      const { calculationDate = '', calculationTime = '', sunAhead = 0 } = this.calculationProfile ?? {}
      const date = readDate(calculationDate) ?? readDate(this.birthDate)
      const { input } = this.chartSnapshot ?? {}
      const zoneAhead = input?.originalInput?.trueSolarTime ? 0 : this.calculationProfile?.zoneAhead
      // Old charts know their double hour alone; the last is that before midnight.
      const hour = Math.min(23, (input?.hourIndex ?? 0) * 2)
      return date && { ...date, ...(readClock(calculationTime) ?? { hour, minute: 0 }), sunAhead, zoneAhead }
    },
  },
  methods: {
    toggleMingPanCard(): void {
      this.showMingPanCard = !this.showMingPanCard
      if (this.showMingPanCard) void scrollToPlateCard(this)
    },
  },
})
