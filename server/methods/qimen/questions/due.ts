import { branches, mod, pillarAt, stems } from '../../../calendar/ganzhi.ts'
import { addDays, dayNumber, momentAt, nearDateText, type Moment } from '../../../calendar/moment.ts'
import { dayPosition, fourPillars } from '../../../calendar/pillars.ts'
import { monthTermAt, termFrom } from '../../../calendar/solar-terms.ts'
import { nextHour, type When } from '../../../questions/when.ts'
import { palaceOf } from '../palaces.ts'
import type { Signs } from './signs.ts'

/** 应期: the stems or branches of the days when it will be, or the branch of the month. */
export interface Due {
  unit: 'day' | 'month'
  signs: string[]
  /** Somebody or something that may arrive on the day of the cast. */
  isArrival?: boolean
  /** What comes then; else the matter itself. */
  what?: string
}

/** By the palace of a matter's sign: what is void waits for its branch, what is near for a day, what is far for a month. */
export function dueOf(signs: Signs, id: number): Due {
  const voids = signs.voidsIn(id)
  if (voids.length) return { unit: 'day', signs: voids }
  const { heaven, earth } = signs.at(id)
  if (signs.isNear(id)) return { unit: 'day', signs: [earth[0]!] }
  const own = palaceOf(id).branches
  const parity = stems.indexOf(heaven[0]!) % 2
  const branch = own.find((each) => own.length === 1 || branches.indexOf(each) % 2 === parity)!
  return { unit: 'month', signs: [branch] }
}

/** What is on its way comes by the stem that 庚 meets: below it on a yang day, above it on a yin day. */
export function arrivalOf({ at, find, isYangDay }: Signs): Due {
  const above = at(find('庚'))
  const ids = Array.from({ length: 9 }, (_, place) => place + 1)
  const below = ids.map(at).find(({ earth, heaven }) => heaven && earth.includes('庚'))!
  return { unit: 'day', signs: [isYangDay ? above.earth[0]! : below.heaven[0]!], isArrival: true }
}

const named = (signs: string[], pillar: string) => signs.some((sign) => pillar.includes(sign))

/** Who hears that it takes its time doesn't expect it tomorrow, and who hears “soon” not next week. */
const soonDays = 3
/** Nor does who gets well soon wait for longer. */
const quickDays = 7

function tellDay(due: Due, now: Moment, isSlow: boolean): When | undefined {
  const { signs, isArrival, what = '' } = due
  // From 23:00 on the pillar is that of the next date.
  const today = addDays(now, now.hour === 23 ? 1 : 0)
  // An illness may get better tomorrow and still need its time.
  const first = isSlow && !what ? soonDays : isArrival ? 0 : 1
  const days = Array.from({ length: 12 }, (_, more) => first + more).find((each) =>
    named(signs, pillarAt(dayPosition(today) + each)),
  )!
  if (isArrival && !isSlow && days > soonDays) return nextHour(due.signs, now, due.what)
  if (what && !isSlow && days > quickDays) return undefined
  const date = addDays(today, days)
  return { text: `逢${signs.join('、')}日${what}，最近是${nearDateText(date, now)}`, days }
}

function tellMonth([branch = '']: string[], now: Moment): When {
  const term = monthTermAt(now)
  const months = mod(branches.indexOf(branch) - branches.indexOf(fourPillars(now).month[1]!), 12)
  const date = momentAt(termFrom(term, (months || 1) * 2).at)
  const when = `${branch}月，${nearDateText(date, now)}`
  return months
    ? { text: `${when}起`, days: dayNumber(date) - dayNumber(now) }
    : { text: `${when}以前`, days: 0 }
}

/** Undefined where no time goes with the answer. `isSlow`: it says that it will take its time. */
export function tellDue(due: Due, now: Moment, { isSlow = false, asksHour = false }): When | undefined {
  if (asksHour) return nextHour(due.signs, now, due.what)
  return due.unit === 'month' ? tellMonth(due.signs, now) : tellDay(due, now, isSlow)
}
