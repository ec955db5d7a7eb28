import { branches, hourBranch, mod, pillarAt, stems } from './ganzhi.ts'
import { dayNumber, type Moment, type SolarDate } from './moment.ts'
import { endOfDay, monthTermAt } from './solar-terms.ts'

/** Each pillar is its stem and its branch, as in "甲子". */
export interface FourPillars {
  year: string
  month: string
  day: string
  hour: string
}

export const pillarNames: Readonly<FourPillars> = { year: '年柱', month: '月柱', day: '日柱', hour: '时柱' }

/** 1: the day changes at 23:00. 2: at midnight (早晚子时); the hour pillar is the same under both. */
export type Sect = 1 | 2

/** Where a date's pillar stands among the sixty, not yet cut to them. */
export const dayPosition = (date: SolarDate): number => dayNumber(date) + 49

/** The pillar that begins in a solar year at 立春, or in a lunar one with its first day. */
export const yearPillar = (year: number): string => pillarAt(year - 4)

/** The hour pillar that follows from a day's stem (五鼠遁). */
export function hourPillar(dayStem: string, branch: string): string {
  const stem = stems[(stems.indexOf(dayStem) * 2 + branches.indexOf(branch)) % 10]!
  return stem + branch
}

/** The pillar of a month, or of a palace counted like one, that follows from a year's stem (五虎遁). */
export function monthPillar(yearStem: string, branch: string): string {
  const monthsAfterSpring = mod(branches.indexOf(branch) - 2, 12)
  return stems[(stems.indexOf(yearStem) * 2 + 2 + monthsAfterSpring) % 10]! + branch
}

/** The solar year whose pillar is in force: until 立春 it is the one before. */
export function pillarYear(moment: Moment): number {
  const term = monthTermAt(moment)
  return term.year - (term.position === 0 ? 1 : 0)
}

export function fourPillars(moment: Moment, sect: Sect = 1): FourPillars {
  const term = monthTermAt(moment)
  // 小寒 still belongs to the year before, and so does its month.
  const year = pillarYear(moment)
  const months = year * 12 + (term.position === 0 ? 12 : term.position / 2)
  const today = dayPosition(moment)
  const late = moment.hour === 23 ? 1 : 0
  return {
    year: yearPillar(year),
    month: pillarAt(months + 13),
    day: pillarAt(today + (sect === 1 ? late : 0)),
    hour: hourPillar(stems[mod(today + late, 10)]!, hourBranch(moment.hour)),
  }
}

/**
 * The pillars of a birth or a cast by the sun at its place: what a sundial showed decides the day and the hour. Year and
 * month follow the solar terms, which begin everywhere at once.
 */
export function pillarsBySun(standard: Moment, sundial: Moment, sect: Sect = 1): FourPillars {
  const { year, month } = fourPillars(standard)
  return { ...fourPillars(sundial, sect), year, month }
}

/** Year, month and day of a date without a time. */
export function datePillars(date: SolarDate): Omit<FourPillars, 'hour'> {
  const { year, month, day } = fourPillars(endOfDay(date), 2)
  return { year, month, day }
}
