import { addMinutes, dayNumber, nearDateText, type Moment } from '../calendar/moment.ts'
import { fourPillars } from '../calendar/pillars.ts'

/** A day, a month or hours, and how many days that is from the cast. */
export interface When {
  /** Without a full stop. */
  text: string
  days: number
}

/** The next double hour with one of these stems or branches: "丁酉时，1月4日17点到19点". An answer is read on other days too. */
export function nextHour(signs: readonly string[], now: Moment, what = ''): When {
  const hours = Array.from({ length: 12 }, (_, more) => addMinutes(now, (more + 1) * 120))
  const found = hours.find((hour) => signs.some((sign) => fourPillars(hour).hour.includes(sign)))!
  const begin = addMinutes(found, found.hour % 2 ? 0 : -60)
  const days = dayNumber(begin) - dayNumber(now)
  return {
    text: `${fourPillars(found).hour}时${what}，${nearDateText(begin, now)}${begin.hour}点到${(begin.hour + 2) % 24}点`,
    days,
  }
}
