import { defineComponent } from 'vue'
import type { ClockParts } from '@contracts/bazi/chart'
import { addDays } from '@/utils/dates/dates'
import { birthClockOf, birthClockText, timestampOf } from '@/utils/dates/birth-clock'
import { privateState } from '@/mixins/private-state'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { birthTimeText } from './birth'
import { birthRecord } from './birth-record'
import { casting } from './casting'

/**
 * The middle of the next double hour, or of the one before. They begin at odd hours: 23:30 is in the one whose middle is
 * midnight, and goes on to 02:00 of the next day.
 */
export function shichenBeside([year, month, day, hour]: ClockParts, step: -1 | 1, sect = 1): ClockParts {
  if (sect === 2) {
    // The hour before midnight has a chart of its own, the thirteenth of a day.
    const place = (hour === 23 ? 12 : Math.floor((hour + 1) / 2)) + step
    const date = addDays({ year, month, day }, Math.floor(place / 13))
    const at = (place + 13) % 13
    return [date.year, date.month, date.day, ...(at === 12 ? ([23, 30] as const) : ([at * 2, 0] as const))]
  }
  const middle = Math.floor((hour + 1) / 2) * 2 + 2 * step
  const date = addDays({ year, month, day }, Math.floor(middle / 24))
  return [date.year, date.month, date.day, (middle + 24) % 24, 0]
}

const castOf = privateState(() => ({ first: undefined as HistoryRecord | undefined }))

/** Tries the hours around the one that was told, to find the right one by the person's life. */
export const stepping = defineComponent({
  mixins: [casting, birthRecord],
  methods: {
    recordShown(): void {
      const { timestamp, birthClock, birthTime, name, unknownHour, dstAdjusted } = this
      const { hourNote, assumedTime } = this
      const hour = { unknownHour, hourNote, assumedTime, dstAdjusted }
      const birth = { timestamp, birthClock, birthTime, name, ...hour }
      if (!this.findOwnRecord()) this.recordLike(castOf(this).first, birth)
    },
    onChangeShichen(step: -1 | 1): void {
      castOf(this).first ??= this.findOwnRecord()
      const clock = shichenBeside(birthClockOf(this.timestamp, this.birthClock), step, this.sect)
      const birthClock = birthClockText(clock)
      this.setBirth({
        timestamp: timestampOf(clock),
        birthClock,
        birthTime: birthTimeText(clock),
        unknownHour: false,
        hourNote: '',
        // The hours that are tried are those of the chart, not of a clock that was ahead.
        dstAdjusted: false,
      })
      this.leaveRecord()
      void this.initData()
    },
  },
})
