import type { DayDate, HourDate, MinuteDate } from '@contracts/calendar'
import { formatDate, twoDigits } from '@/utils/util'

/** Dates and times as people say them: months from 1, and no time zone. */

const dayMs = 86_400_000

/** Counts days, so that two dates can be compared and taken from each other. */
export const dayNumber = ({ year, month, day }: DayDate): number => Date.UTC(year, month - 1, day) / dayMs

export function addDays(date: DayDate, days: number): DayDate {
  const moved = new Date((dayNumber(date) + days) * dayMs)
  return { year: moved.getUTCFullYear(), month: moved.getUTCMonth() + 1, day: moved.getUTCDate() }
}

export function addMinutes(moment: MinuteDate, count: number): MinuteDate {
  const minutes = moment.hour * 60 + moment.minute + count
  const date = addDays(moment, Math.floor(minutes / 1440))
  const ofDay = ((minutes % 1440) + 1440) % 1440
  return { ...date, hour: Math.floor(ofDay / 60), minute: ofDay % 60 }
}

/** So many double hours on, or back. */
export function addShichen<Moment extends HourDate>(moment: Moment, count: number): Moment {
  const hour = moment.hour + 2 * count
  return { ...moment, ...addDays(moment, Math.floor(hour / 24)), hour: ((hour % 24) + 24) % 24 }
}

/** The double hour that begins at 23:00 is that of 子. */
export const hourBranch = (hour: number): string =>
  '子丑寅卯辰巳午未申酉戌亥'[Math.floor(((hour + 1) % 24) / 2)]!

export type Month = Pick<DayDate, 'year' | 'month'>

export function addMonths({ year, month }: Month, months: number): Month {
  const moved = new Date(Date.UTC(year, month - 1 + months))
  return { year: moved.getUTCFullYear(), month: moved.getUTCMonth() + 1 }
}

export const daysInMonth = (year: number, month: number): number =>
  new Date(Date.UTC(year, month, 0)).getUTCDate()

/** The day numbers of a solar month. */
export const daysOfMonth = (year: number, month: number): number[] =>
  Array.from({ length: daysInMonth(year, month) }, (_, index) => index + 1)

const digits = '一二三四五六七八九十'

/** Such as "初一" and "廿九"; a number that is no lunar day stays a number. */
export function lunarDayLabel(day: number): string {
  if (!Number.isInteger(day) || day < 1 || day > 30) return String(day)
  if (day === 20 || day === 30) return `${day === 20 ? '二' : '三'}十`
  return '初十廿'[Math.floor((day - 1) / 10)]! + digits[(day - 1) % 10]!
}

/** Such as "闰五月廿三". */
export const lunarDayText = (month: number, day: number, isLeap: boolean): string =>
  `${isLeap ? '闰' : ''}${'正二三四五六七八九十冬腊'[month - 1] ?? '正'}月${lunarDayLabel(day)}`

/** "2024-03-05" */
export const isoDate = ({ year, month, day }: DayDate): string =>
  [String(year).padStart(4, '0'), twoDigits(month), twoDigits(day)].join('-')

/** "08:05" */
export const clockText = ({ hour, minute }: Pick<MinuteDate, 'hour' | 'minute'>): string =>
  `${twoDigits(hour)}:${twoDigits(minute)}`

/** "2024年3月5日" */
export const dateText = ({ year, month, day }: DayDate): string => `${year}年${month}月${day}日`

/** "2024年3月5日 08时05分" */
export const momentText = (moment: MinuteDate): string =>
  `${dateText(moment)} ${twoDigits(moment.hour)}时${twoDigits(moment.minute)}分`

/** Reads "2024-3-5" and "2024-03-05". The day may be one that its month doesn't have. */
export function readDate(text: string): DayDate | null {
  const [year = 0, month = 0, day = 0] = (/^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text) ?? [])
    .slice(1)
    .map(Number)
  return month >= 1 && month <= 12 && day >= 1 && day <= 31 ? { year, month, day } : null
}

/** The first date within a text, however it is written: "2024年3月5日 8:05", "2024/3/5", "2024-03-05". */
export function findDate(text: string): DayDate | null {
  const [year = 0, month = 0, day = 0] = (/(\d{4})[年/.-](\d{1,2})[月/.-](\d{1,2})/.exec(text) ?? [])
    .slice(1)
    .map(Number)
  return year ? { year, month, day } : null
}

/** Reads "8:05" and "08:05". */
export function readClock(text: string): { hour: number; minute: number } | null {
  const [hour = 24, minute = 60] = (/^(\d{1,2}):(\d{1,2})$/.exec(text) ?? []).slice(1).map(Number)
  return hour < 24 && minute < 60 ? { hour, minute } : null
}

/** The device's own date and hour. */
export const currentDateParts = (moment = new Date()): HourDate => ({
  year: moment.getFullYear(),
  month: moment.getMonth() + 1,
  day: moment.getDate(),
  hour: moment.getHours(),
})

/** The same with the minute. */
export const currentMinuteParts = (moment = new Date()): MinuteDate => ({
  ...currentDateParts(moment),
  minute: moment.getMinutes(),
})

/** "2024-03-05 08:05" on the device's clock. */
export const formatDateTimeMinute = (moment = new Date()): string => formatDate(moment, 'YYYY-MM-DD HH:mm')
