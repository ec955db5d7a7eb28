import type { ZiweiDecadeView, ZiweiPalace } from '@contracts/ziwei/chart'
import { defineComponent } from 'vue'
import type { ZiweiBoardMode } from '@/components/ziwei/stars'
import { clockText, lunarDayText, readDate } from '@/utils/dates/dates'
import { datesShown } from '@/utils/dates/shown-time'
import { chart } from './chart'

/** How the chart is looked at: an hour step changes nothing of it. */
export const board = defineComponent({
  mixins: [chart],
  data: () => ({
    chartMode: 'feixing' as ZiweiBoardMode,
    /** -1: the one that is running. */
    selectedDecadalIdx: -1,
  }),
  computed: {
    currentDecadalIdx(): number {
      const decades = this.chartSnapshot?.display.timelineData.decadals ?? []
      if (decades[this.selectedDecadalIdx]) return this.selectedDecadalIdx
      // Those that are over have no palace any more.
      return Math.max(
        0,
        decades.findIndex(({ palaceIndex }) => palaceIndex >= 0),
      )
    },
    currentDecade(): ZiweiDecadeView | null {
      return this.chartSnapshot?.display.decadals[this.currentDecadalIdx] ?? null
    },
    selectedPalace(): ZiweiPalace | null {
      return this.palaces.find(({ index }) => index === this.selectedPalaceIndex) ?? null
    },
    /** The clock at birth, in the calendar in which the day was chosen. */
    birthMomentText(): string {
      const { birthDate, birthdayType, isLeapMonth, birthHour, birthMinute } =
        this.chartSnapshot?.input.originalInput ?? {}
      if (!birthDate || !Number.isInteger(birthHour))
        return datesShown(`${this.birthDate} ${this.center.time ?? ''}`.trim())
      const time = clockText({ hour: Number(birthHour), minute: Number(birthMinute ?? 0) })
      const day = readDate(String(birthDate))
      if (birthdayType !== 'lunar' || !day) return datesShown(`${String(birthDate)} ${time}`)
      return `农历${day.year}年${lunarDayText(day.month, day.day, Boolean(isLeapMonth))} ${time}`
    },
  },
  methods: {
    selectDecadal(index: number): void {
      this.selectedDecadalIdx = index
    },
  },
})
