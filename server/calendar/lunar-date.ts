import { LunarYear } from 'lunar-typescript'
import { Refusal } from '../frame/call.ts'
import {
  addDays,
  dateOfDayNumber,
  dayNumber,
  firstYear,
  lastYear,
  readWhole,
  type Moment,
  type SolarDate,
} from './moment.ts'

export interface LunarMonth {
  year: number
  month: number
  isLeap: boolean
  days: number
  /** Day number of its first day. */
  first: number
}

export interface LunarDate {
  year: number
  month: number
  day: number
  isLeap: boolean
}

/**
 * 虚岁 in a year: a newborn is one, and everybody gets a year older with the lunar year. Whoever was born in January is
 * mostly still of the year before.
 */
export const lunarAge = (birth: Pick<LunarDate, 'year'>, year: number): number => year - birth.year + 1

const monthNames = ['正', '二', '三', '四', '五', '六', '七', '八', '九', '十', '冬', '腊']
const digits = [...'〇一二三四五六七八九']
const tens = ['初', '十', '廿', '三十']

/** "正月", "闰二月", "腊月" */
export const lunarMonthName = ({ month, isLeap }: { month: number; isLeap: boolean }): string =>
  `${isLeap ? '闰' : ''}${monthNames[month - 1]}月`

/** "初一", "初十", "十五", "二十", "廿一", "三十" */
export function lunarDayName(day: number): string {
  if (day === 10) return '初十'
  if (day === 20) return '二十'
  if (day === 30) return '三十'
  return tens[Math.floor(day / 10)]! + digits[day % 10]!
}

/** "正月廿五" */
export const lunarDayText = (date: LunarDate): string => lunarMonthName(date) + lunarDayName(date.day)

/** "农历2024年闰二月初一" */
export const lunarDateText = (date: LunarDate): string =>
  `农历${date.year}年${lunarMonthName(date)}${lunarDayName(date.day)}`

/** "二〇二四年闰二月初一" */
export const lunarDateInWords = (date: LunarDate): string =>
  `${[...String(date.year)].map((digit) => digits[Number(digit)]).join('')}年${lunarDayText(date)}`

const lunarYears = new Map<number, LunarMonth[]>()

/** The months of a lunar year in order, a leap month after its twin. */
export function monthsOfLunarYear(year: number): LunarMonth[] {
  let months = lunarYears.get(year)
  if (!months) {
    months = LunarYear.fromYear(year)
      .getMonthsInYear()
      .map((month) => ({
        year,
        month: Math.abs(month.getMonth()),
        isLeap: month.isLeap(),
        days: month.getDayCount(),
        first: month.getFirstJulianDay(),
      }))
    lunarYears.set(year, months)
  }
  return months
}

export function lunarDateOf(date: SolarDate): LunarDate {
  const at = dayNumber(date)
  const isBefore = at < monthsOfLunarYear(date.year)[0]!.first
  const months = monthsOfLunarYear(isBefore ? date.year - 1 : date.year)
  const { year, month, isLeap, first } = months.findLast((each) => each.first <= at)!
  return { year, month, isLeap, day: at - first + 1 }
}

/** 虚岁 on a day. */
export const ageOn = (birth: SolarDate, today: SolarDate): number =>
  lunarAge(lunarDateOf(birth), lunarDateOf(today).year)

/** The lunar day that a reading of the moment counts: like the day pillar it begins at 23:00. */
export const lunarDateAt = (moment: Moment): LunarDate =>
  lunarDateOf(moment.hour === 23 ? addDays(moment, 1) : moment)

/** Undefined for a month or a day that the year doesn't have. */
export function solarDateOf({ year, month, day, isLeap }: LunarDate): SolarDate | undefined {
  const found = monthsOfLunarYear(year).find((each) => each.month === month && each.isLeap === isLeap)
  if (!found || day < 1 || day > found.days) return undefined
  return dateOfDayNumber(found.first + day - 1)
}

/** The first days of 1800 belong to the lunar year before. */
export const readLunarYear = (value: unknown): number => readWhole(value, '农历年份', firstYear - 1, lastYear)

export function readLunarMonth(year: unknown, month: unknown, isLeap: unknown): LunarMonth {
  const wanted = { year: readLunarYear(year), month: readWhole(month, '农历月份', 1, 12), isLeap: !!isLeap }
  const found = monthsOfLunarYear(wanted.year).find(
    (each) => each.month === wanted.month && each.isLeap === wanted.isLeap,
  )
  if (!found) throw new Refusal(`农历月份不存在：${wanted.year}年没有${lunarMonthName(wanted)}`)
  return found
}
