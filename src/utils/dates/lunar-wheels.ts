import type { DayDate, LunarDay, LunarMonth } from '@contracts/calendar'
import { addDays, dayNumber, daysInMonth, lunarDayLabel } from './dates'

/**
 * The year, month and day columns of every date picker. Whatever calendar they show, what counts is the solar date, and
 * the columns are always laid out from it: they can't show one day and mean another.
 */

export type CalendarType = 'solar' | 'lunar'

/** A year of either calendar. The days of its months follow each other from the first day on. */
export interface CalendarYear {
  year: number
  firstDay: DayDate
  months: Pick<LunarMonth, 'value' | 'isLeap' | 'maxDay' | 'label'>[]
}

export type LunarYearSource = (year: number) => Promise<CalendarYear>

/** Solar years, both included. */
export interface YearRange {
  first: number
  last: number
}

export interface DateWheels {
  calendar: CalendarType
  range: YearRange
  shown: CalendarYear
  /** The places of year, month and day in their columns. */
  at: [year: number, month: number, day: number]
  date: DayDate
}

const solarYear = (year: number): CalendarYear => ({
  year,
  firstDay: { year, month: 1, day: 1 },
  months: Array.from({ length: 12 }, (_, index) => ({
    value: index + 1,
    isLeap: false,
    maxDay: daysInMonth(year, index + 1),
    label: `${index + 1}月`,
  })),
})

/** The first weeks of a solar year belong to the lunar year before. */
export const firstYearOf = (calendar: CalendarType, range: YearRange): number =>
  calendar === 'lunar' ? range.first - 1 : range.first

/** The same month and day in the nearest year of the range; the month's last day when it is shorter there. */
export function dateWithin(range: YearRange, { year, month, day }: DayDate): DayDate {
  const nearest = Math.min(range.last, Math.max(range.first, year))
  return { year: nearest, month, day: Math.min(day, daysInMonth(nearest, month)) }
}

/** Month and day of a date as places in a year's columns. Null when the date lies in another year. */
function placeIn({ firstDay, months }: CalendarYear, date: DayDate): [month: number, day: number] | null {
  let day = dayNumber(date) - dayNumber(firstDay)
  for (const [month, { maxDay }] of months.entries()) {
    if (day >= 0 && day < maxDay) return [month, day]
    day -= maxDay
  }
  return null
}

async function yearOf(date: DayDate, calendar: CalendarType, lunarYear: LunarYearSource) {
  if (calendar === 'solar') return solarYear(date.year)
  const year = await lunarYear(date.year)
  return dayNumber(date) < dayNumber(year.firstDay) ? lunarYear(date.year - 1) : year
}

/** Lays the columns out for a date. A year that is known needn't be asked for again. */
export async function wheelsOf(
  date: DayDate,
  calendar: CalendarType,
  range: YearRange,
  lunarYear: LunarYearSource,
  known?: CalendarYear,
): Promise<DateWheels> {
  const shown = known && placeIn(known, date) ? known : await yearOf(date, calendar, lunarYear)
  const place = placeIn(shown, date)
  if (!place) throw new Error('日期资料响应不完整，请重试')
  return { calendar, range, shown, at: [shown.year - firstYearOf(calendar, range), ...place], date }
}

/**
 * The wheels after the user has turned them to other places. In another year the month of the same name is taken, and
 * of a leap month its twin; a month that is too short gives its last day.
 */
export async function turnWheels(
  { calendar, range, shown }: DateWheels,
  [yearAt = 0, monthAt = 0, dayAt = 0]: number[],
  lunarYear: LunarYearSource,
): Promise<DateWheels> {
  const wanted = shown.months[monthAt]!
  const year = firstYearOf(calendar, range) + yearAt
  const turned = year === shown.year ? shown : calendar === 'solar' ? solarYear(year) : await lunarYear(year)
  const twins = turned.months.filter(({ value }) => value === wanted.value)
  const month = twins.find(({ isLeap }) => isLeap === wanted.isLeap) ?? twins[0]!
  const before = turned.months.slice(0, turned.months.indexOf(month))
  const days = before.reduce((sum, { maxDay }) => sum + maxDay, Math.min(dayAt, month.maxDay - 1))
  return wheelsOf(nearestIn(range, addDays(turned.firstDay, days)), calendar, range, lunarYear, turned)
}

/** Lunar years reach beyond the solar ones at both ends. */
function nearestIn({ first, last }: YearRange, date: DayDate): DayDate {
  if (date.year < first) return { year: first, month: 1, day: 1 }
  return date.year > last ? { year: last, month: 12, day: 31 } : date
}

/** The lunar date on the wheels; null while they show the solar calendar. */
export function lunarDayOf({ calendar, shown, at: [, month, day] }: DateWheels): LunarDay | null {
  if (calendar === 'solar') return null
  const { value, isLeap, label } = shown.months[month]!
  return {
    lunarYear: shown.year,
    lunarMonth: value,
    lunarDay: day + 1,
    isLeapMonth: isLeap,
    lunarMonthCn: label,
    lunarDayCn: lunarDayLabel(day + 1),
  }
}
