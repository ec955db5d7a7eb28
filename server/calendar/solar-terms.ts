import { LunarYear } from 'lunar-typescript'
import { clockMs, momentAt, twoDigits, type ClockMoment, type Moment, type SolarDate } from './moment.ts'

/** In the order of the solar year. Even positions are 节, which begin a pillar's month; odd ones are 中气. */
export const termNames =
  '小寒 大寒 立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪 大雪 冬至'.split(
    ' ',
  )

export interface SolarTerm {
  name: string
  year: number
  /** Position in `termNames`. */
  position: number
  /**
   * When it begins: Beijing clock time as of `clockMs`, to the nearest minute. So it is printed, and so it counts: what
   * is cast in the minute that people read in the almanac has the new pillars.
   */
  at: number
  /** The same to about 2 s, for luck cycles, where a minute makes two hours. */
  exactAt: number
}

const years = new Map<number, SolarTerm[]>()

/** The 24 terms that begin within a solar year. */
export function termsOfYear(year: number): SolarTerm[] {
  let terms = years.get(year)
  if (!terms) {
    // The library's list begins with 大雪 and 冬至 of the year before.
    const julianDays = LunarYear.fromYear(year).getJieQiJulianDays()
    terms = termNames.map((name, position) => {
      const days = julianDays[position + 2]! - 2_440_587.5
      const toNearest = (unitMs: number) => Math.round((days * 86_400_000) / unitMs) * unitMs
      return { name, year, position, at: toNearest(60_000), exactAt: toNearest(1000) }
    })
    years.set(year, terms)
  }
  return terms
}

/** The term some places after another, or before it. */
export function termFrom(term: SolarTerm, places: number): SolarTerm {
  const position = term.position + places
  const years = Math.floor(position / 24)
  return termsOfYear(term.year + years)[position - years * 24]!
}

/** The term in force: the last one that has begun. */
export function termAt(moment: Moment): SolarTerm {
  const at = clockMs(moment) - (moment.sunAhead ?? 0) * 60_000
  const terms = termsOfYear(moment.year)
  // Each month has two terms, so only one guess and one step are needed.
  let term = terms[moment.month * 2 - 1]!
  while (term.at > at) term = termFrom(term, -1)
  return term
}

/** The 节 in force, which decides the month pillar. */
export function monthTermAt(moment: Moment): SolarTerm {
  const term = termAt(moment)
  return term.position % 2 ? termFrom(term, -1) : term
}

/**
 * For a date without a time: the day on which a term begins belongs to it as a whole, as almanacs print it.
 * Its last second therefore stands for the day.
 */
export const endOfDay = ({ year, month, day }: SolarDate): ClockMoment => ({
  year,
  month,
  day,
  hour: 23,
  minute: 59,
  second: 59,
})

/** The term that begins on a day. */
export function termStarting(date: SolarDate): SolarTerm | undefined {
  const term = termAt(endOfDay(date))
  const { month, day } = momentAt(term.at)
  return month === date.month && day === date.day ? term : undefined
}

const signs = '水瓶座 双鱼座 白羊座 金牛座 双子座 巨蟹座 狮子座 处女座 天秤座 天蝎座 射手座 摩羯座'.split(' ')

/** The western sign begins with the 中气. Popular tables with fixed dates are up to a day off. */
export const starSign = (moment: Moment): string => {
  const term = termAt(moment)
  return signs[(term.position % 2 ? term : termFrom(term, -1)).position >> 1]!
}

function shortTime(term: SolarTerm): string {
  const { month, day, hour, minute } = momentAt(term.at)
  return `${month}/${day} ${twoDigits(hour)}:${twoDigits(minute)}`
}

/** "立春2/4 16:27～雨水2/19 12:13" */
export function termRange(moment: Moment): string {
  const term = termAt(moment)
  const next = termFrom(term, 1)
  return `${term.name}${shortTime(term)}～${next.name}${shortTime(next)}`
}
