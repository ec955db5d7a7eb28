import type {
  BaziDayunPeriod,
  BaziLiunianYear,
  BaziLiuriDay,
  BaziLiuyueMonth,
  BaziSelection,
} from '../../../contracts/bazi/chart.ts'
import { branches, pillarAt, pillarPosition, stems, tenGod } from '../../calendar/ganzhi.ts'
import {
  clockMs,
  dateOfDayNumber,
  dayNumber,
  momentAt,
  type ClockMoment,
  type Moment,
} from '../../calendar/moment.ts'
import { lunarAge } from '../../calendar/lunar-date.ts'
import { dayPosition, monthPillar, yearPillar } from '../../calendar/pillars.ts'
import { monthTermAt, termFrom, termsOfYear, type SolarTerm } from '../../calendar/solar-terms.ts'
import type { BaziCast } from './cast.ts'

/** The luck cycles of a birth, and the years, months and days within the one that is looked at. */

export interface LuckStart {
  years: number
  months: number
  days: number
  /** When the first cycle begins. */
  begins: ClockMoment
  /** Yang men and yin women count through the pillars forward, the others back. */
  isForward: boolean
}

export interface Timing {
  daYun: BaziDayunPeriod[]
  liuNian: BaziLiunianYear[]
  liuYue: BaziLiuyueMonth[]
  liuRi: BaziLiuriDay[]
  /** A position in each list. */
  selected: Required<BaziSelection>
}

const cyclesShown = 10

/**
 * Three days to the solar term make a year of life (and so six hours a month, twelve minutes a day). Counted to the
 * second rather than by double hours, which would be up to ten days off.
 */
export function luckStart(birth: Moment, isMale: boolean, yearStem: string): LuckStart {
  const isForward = (stems.indexOf(yearStem) % 2 === 0) === isMale
  const term = monthTermAt(birth)
  const toNext = termFrom(term, 2).exactAt - clockMs(birth)
  // Who was born in the minute of a term may have come some seconds before it.
  const seconds = (isForward ? toNext : Math.max(0, clockMs(birth) - term.exactAt)) / 1000
  const part = (unit: number, within = Infinity) => Math.floor((seconds % within) / unit)
  const [years, months, days] = [part(259_200), part(21_600, 259_200), part(720, 21_600)]
  const begins = Date.UTC(
    birth.year + years,
    birth.month - 1 + months,
    birth.day + days,
    birth.hour + part(30, 720),
    birth.minute + (seconds % 30) * 2,
  )
  return { years, months, days, begins: momentAt(begins), isForward }
}

/** By whom the ages are counted. */
type Born = Pick<BaziCast, 'birth' | 'lunar' | 'pillars'>

function luckPeriods(
  { birth, lunar, pillars: { month, day } }: Born,
  now: Moment,
  start: LuckStart,
): BaziDayunPeriod[] {
  const today = dayNumber(now)
  const changes = (cycles: number) => dayNumber({ ...start.begins, year: start.begins.year + cycles * 10 })
  const period = (
    [startYear, endYear]: [number, number],
    [from, to]: [number, number],
    pillar: string,
  ): BaziDayunPeriod => ({
    startYear,
    endYear,
    startAge: lunarAge(lunar, startYear),
    endAge: lunarAge(lunar, endYear),
    gan: pillar.charAt(0),
    zhi: pillar.charAt(1),
    pillar,
    shiShen: pillar && tenGod(day[0]!, pillar[0]!),
    isTongxian: !pillar,
    isCurrent: from <= today && today < to,
  })
  const first = start.begins.year
  const cycles = Array.from({ length: cyclesShown }, (_, at) => {
    const steps = start.isForward ? at + 1 : -at - 1
    return period(
      [first + at * 10, first + at * 10 + 9],
      [changes(at), changes(at + 1)],
      pillarAt(pillarPosition(month) + steps),
    )
  })
  if (first === birth.year) return cycles
  return [period([birth.year, first - 1], [dayNumber(birth), changes(0)], ''), ...cycles]
}

/** The signs of a passing pillar, and what its stem is to the day's. */
function passing(pillar: string, dayStem: string) {
  const [gan, zhi] = [...pillar] as [string, string]
  return { gan, zhi, shiShen: tenGod(dayStem, gan) }
}

/**
 * Ten years of a period. The one in force also holds this year while the year of its change runs: the luck changes on
 * a day of its own, so that the year belongs to two periods.
 */
export function yearsOf(
  { startYear, endYear, isCurrent }: BaziDayunPeriod,
  { birth, lunar, pillars }: Born,
  thisYear: number,
): BaziLiunianYear[] {
  const first = isCurrent && thisYear >= birth.year ? Math.min(startYear, thisYear) : startYear
  const last = isCurrent ? Math.max(endYear, thisYear) : endYear
  return Array.from({ length: last - first + 1 }, (_, at) => ({
    year: first + at,
    age: lunarAge(lunar, first + at),
    ...passing(yearPillar(first + at), pillars.day[0]!),
    isCurrentYear: first + at === thisYear,
  }))
}

/** The solar terms that begin the twelve months of a pillar's year. */
function monthTerms(year: number): SolarTerm[] {
  const spring = termsOfYear(year)[2]!
  return Array.from({ length: 12 }, (_, at) => termFrom(spring, at * 2))
}

function monthOf(term: SolarTerm, at: number, yearStem: string, dayStem: string): BaziLiuyueMonth {
  const { month, day } = momentAt(term.at)
  return {
    month: at + 1,
    ...passing(monthPillar(yearStem, branches[(at + 2) % 12]!), dayStem),
    jieqi: `${term.name} ${month}/${day}`,
  }
}

function daysOf(first: number, next: number, dayStem: string): BaziLiuriDay[] {
  return Array.from({ length: next - first }, (_, at) => {
    const date = dateOfDayNumber(first + at)
    return { dateShort: `${date.month}/${date.day}`, ...passing(pillarAt(dayPosition(date)), dayStem) }
  })
}

/**
 * Lists and positions for a selection. What wasn't selected is the current one where the list holds it, else the
 * first. A position may be left over from a longer list, so it is brought back into this one.
 */
export function timingOf(
  born: Born,
  now: Moment,
  thisYear: number,
  start: LuckStart,
  selection: BaziSelection,
): Timing {
  const dayStem = born.pillars.day[0]!
  const today = dayNumber(now)

  const daYun = luckPeriods(born, now, start)
  // Past the last cycle that one is shown; before the birth the first.
  const isPast = thisYear > daYun.at(-1)!.endYear
  const running = isPast ? daYun.length - 1 : daYun.findIndex(({ isCurrent }) => isCurrent)
  const dayun = placeIn(daYun, selection.dayun, running)

  const liuNian = yearsOf(daYun[dayun]!, born, thisYear)
  const liunian = placeIn(liuNian, selection.liunian, thisYear - liuNian[0]!.year)

  const { year, gan } = liuNian[liunian]!
  const terms = monthTerms(year)
  const firstDay = (term: SolarTerm) => dayNumber(momentAt(term.at))
  const isRunning = (term: SolarTerm) => firstDay(term) <= today && today < firstDay(termFrom(term, 2))
  const liuyue = placeIn(terms, selection.liuyue, terms.findIndex(isRunning))

  const first = firstDay(terms[liuyue]!)
  const liuRi = daysOf(first, firstDay(termFrom(terms[liuyue]!, 2)), dayStem)
  const liuri = placeIn(liuRi, selection.liuri, today - first)

  return {
    daYun,
    liuNian,
    liuYue: terms.map((term, at) => monthOf(term, at, gan, dayStem)),
    liuRi,
    selected: { dayun, liunian, liuyue, liuri },
  }
}

function placeIn(list: unknown[], selected: number | undefined, current: number): number {
  if (selected !== undefined) return Math.min(Math.max(selected, 0), list.length - 1)
  return current >= 0 && current < list.length ? current : 0
}
