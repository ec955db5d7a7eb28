import type { DayDate } from '@contracts/calendar'
import { addDays } from '@/utils/dates/dates'
import type { HistoryRecord } from '@/utils/records/history-storage'

/** By what an earlier cast is looked for. */
export interface CastFilter {
  text: string
  date: DayDate | null
  /** Any hour of the double hour that is meant; null for the whole day. */
  hour: number | null
}

/** 23 and 0 o'clock are one double hour. */
const doubleHour = (hour: number) => Math.floor((hour + 1) / 2) % 12

function isOfMoment(cast: HistoryRecord, { date, hour }: CastFilter): boolean {
  const isOn = (day: DayDate) =>
    (['year', 'month', 'day'] as const).every((part) => Number(cast[part]) === day[part])
  if (hour === null) return !date || isOn(date)
  if (doubleHour(Number(cast.hour)) !== doubleHour(hour)) return false
  // 子 begins on the eve.
  const isAcrossMidnight = Math.abs(Number(cast.hour) - hour) === 23
  return !date || isOn(date) || (isAcrossMidnight && isOn(addDays(date, hour ? 1 : -1)))
}

const says = (text: string, words: unknown) =>
  String(words ?? '')
    .toLowerCase()
    .includes(text)

export function filterCasts<Cast extends HistoryRecord>(casts: readonly Cast[], filter: CastFilter): Cast[] {
  const wanted = filter.text.trim().toLowerCase()
  return casts.filter(
    (cast) =>
      [cast.matter, cast.aiQuestion, cast.dateStr].some((words) => says(wanted, words)) &&
      isOfMoment(cast, filter),
  )
}
