import { lastYear } from '../../contracts/calendar.ts'
import { isRecord } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'

export interface SolarDate {
  year: number
  month: number
  day: number
}

/** What a clock in Beijing shows. It is never shifted, whatever zone the server or the phone is in. */
export interface Moment extends SolarDate {
  hour: number
  minute: number
  second?: number
  /**
   * By how many minutes it is ahead of that clock, when it is what a sundial showed. Solar terms heed it. Whatever is
   * counted from a moment, as by `addMinutes`, has lost it.
   */
  sunAhead?: number
}

export const firstYear = 1800
export { lastYear }

const msPerDay = 86_400_000

/** To the second, without a sundial. */
export type ClockMoment = Required<Omit<Moment, 'sunAhead'>>

/** Beijing clock time as milliseconds, counted as if it were UTC: for comparing and adding only. */
export const clockMs = ({ year, month, day, hour, minute, second = 0 }: Moment): number =>
  Date.UTC(year, month - 1, day, hour, minute, second)

export function momentAt(ms: number): ClockMoment {
  const at = new Date(ms)
  return {
    year: at.getUTCFullYear(),
    month: at.getUTCMonth() + 1,
    day: at.getUTCDate(),
    hour: at.getUTCHours(),
    minute: at.getUTCMinutes(),
    second: at.getUTCSeconds(),
  }
}

/** The Julian day number, which goes up by one each midnight. */
export const dayNumber = ({ year, month, day }: SolarDate): number =>
  Date.UTC(year, month - 1, day) / msPerDay + 2_440_588

export function dateOfDayNumber(number: number): SolarDate {
  const { year, month, day } = momentAt((number - 2_440_588) * msPerDay)
  return { year, month, day }
}

export const addMinutes = (moment: Moment, minutes: number): ClockMoment =>
  momentAt(clockMs(moment) + minutes * 60_000)

export const addDays = (date: SolarDate, days: number): SolarDate => dateOfDayNumber(dayNumber(date) + days)

export const daysInMonth = (year: number, month: number): number =>
  new Date(Date.UTC(year, month, 0)).getUTCDate()

/** The clock of the server, read in Beijing. Only for requests that name no moment. */
export const beijingNow = (): ClockMoment => momentAt(Date.now() + 8 * 3_600_000)

export const twoDigits = (value: number): string => String(value).padStart(2, '0')

/** "2024-03-05" */
export const isoDate = ({ year, month, day }: SolarDate): string =>
  `${year}-${twoDigits(month)}-${twoDigits(day)}`

/** "2027-03-08T19:30:00+08:00", in Beijing. */
export function beijingTimeText(ms: number): string {
  const { hour, minute, second, ...date } = momentAt(ms + 8 * 3_600_000)
  return `${isoDate(date)}T${[hour, minute, second].map(twoDigits).join(':')}+08:00`
}

/** "3月5日" */
export const monthDayText = ({ month, day }: Omit<SolarDate, 'year'>): string => `${month}月${day}日`

/** "2024年3月5日" */
export const solarText = (date: SolarDate): string => `${date.year}年${monthDayText(date)}`

/** The same of "2024-03-05". Not read like a typed date: it may lie beyond the years that charts are cast for. */
export function solarTextOf(isoDate: string): string {
  const [year, month, day] = isoDate.split('-').map(Number) as [number, number, number]
  return solarText({ year, month, day })
}

/** "3月5日", with the year when it isn't that of the other date. */
export const nearDateText = (date: SolarDate, from: SolarDate): string =>
  date.year === from.year ? monthDayText(date) : solarText(date)

export const weekdayText = (date: SolarDate): string => `星期${'一二三四五六日'[dayNumber(date) % 7]}`

/** A whole number within its limits, or the refusal that names it. Digits as text count too. */
export function readWhole(value: unknown, label: string, min: number, max: number): number {
  const read = typeof value === 'string' && value.trim() ? Number(value) : value
  if (!Number.isInteger(read) || (read as number) < min || (read as number) > max)
    throw new Refusal(`${label}须为${min}至${max}的整数`)
  return read as number
}

/** By how many minutes a moment is ahead of standard time: it may be what a sundial showed. */
export const readSunAhead = (value: unknown): number => readWhole(value ?? 0, '真太阳时差', -1440, 1440)

/** The standard time of a cast: what its clock or sundial showed, less the minutes by which that is ahead. */
export const readStandardTime = (clock: unknown, sunAhead: unknown): Moment =>
  addMinutes(readMoment(clock), -readSunAhead(sunAhead))

export function readSolarDate(value: unknown, label = '日期'): SolarDate {
  if (!isRecord(value)) throw new Refusal(`${label}缺失或格式不正确`)
  const year = readWhole(value.year, `${label}的年份`, firstYear, lastYear)
  const month = readWhole(value.month, `${label}的月份`, 1, 12)
  const day = readWhole(value.day, `${label}的日`, 1, 31)
  if (day > daysInMonth(year, month)) throw new Refusal(`${label}不存在：${year}年${month}月没有${day}日`)
  return { year, month, day }
}

/** Reads "1990-5-12" and "1990-05-12". */
export function readDateText(value: unknown, label: string): SolarDate {
  const parts = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(String(value ?? '').trim())
  if (!parts) throw new Refusal(`${label}缺失或格式不正确`)
  return readSolarDate({ year: parts[1], month: parts[2], day: parts[3] }, label)
}

/** Reads {year, month, day, hour, minute, sunAhead}. An absent hour is noon, the middle of the day. */
export function readMoment(value: unknown, label = '日期'): Moment {
  const date = readSolarDate(value, label)
  const { hour = 12, minute = 0, sunAhead } = value as Record<string, unknown>
  return {
    ...date,
    hour: readWhole(hour, `${label}的小时`, 0, 23),
    minute: readWhole(minute, `${label}的分钟`, 0, 59),
    ...(sunAhead ? { sunAhead: readSunAhead(sunAhead) } : {}),
  }
}
