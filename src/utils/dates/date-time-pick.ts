import type { LunarDay, MinuteDate } from '@contracts/calendar'
import type { CalendarType } from './lunar-wheels'

/** What the user chose. The date is solar, whatever calendar he chose it in. */
export interface DateTimePick extends MinuteDate {
  /** "2024-03-05" */
  dateStr: string
  /** "08:05" */
  timeStr: string
  /** No time was typed beside the date: it is noon, or with `keepTime` the one that stood there. */
  isDateAlone: boolean
  /** For the row that opened the picker. */
  displayText: string
  calendarType: CalendarType
  /** The same day in the lunar calendar, when he chose it there. */
  lunar: LunarDay | null
}
