import { pillarAt } from '../../calendar/ganzhi.ts'
import { clockMs, momentAt, type Moment } from '../../calendar/moment.ts'
import { dayPosition } from '../../calendar/pillars.ts'
import { termAt, termsOfYear, type SolarTerm } from '../../calendar/solar-terms.ts'
import { juOfTerm, termsFromSolstice } from './term-ju.ts'
import type { Ju } from './yin-plate.ts'

/** Which ju a moment has in the traditional schools. */

/** 拆补, 置闰, 茅山, 鸣法. */
export type JuMethod = 'chaibu' | 'zhirun' | 'maoshan' | 'mingfa'

export interface TraditionalJu extends Ju {
  /** The solar term whose ju it is. With 置闰 that needn't be the one in force. */
  term: string
  /** "上元", "中元", "下元" */
  yuan: string
  /** 符头: the 甲 or 己 day by which the yuan goes. */
  head: string
}

const yuans = ['上元', '中元', '下元'] as const

/** The day changes at 23:00, for the moment of a term as for that of a cast. */
const dayOf = (moment: Moment): number => dayPosition(moment) + (moment.hour === 23 ? 1 : 0)

/** Days go in fives from 甲 or 己, and in three yuan from 甲子, 己卯, 甲午 and 己酉. */
const headOf = (day: number): number => day - (day % 5)
const yuanOf = (day: number): number => Math.floor(day / 5) % 3

const hourMs = 3_600_000

/** The moment may be what a sundial showed, `standard` the clock's then: solar terms begin by that. */
export function juOf(moment: Moment, method: JuMethod, standard = moment): TraditionalJu {
  const today = dayOf(moment)
  const juIn = (term: string, yuan: number, head = headOf(today)): TraditionalJu => {
    const { isYang, ju } = juOfTerm(term)
    return { term, yuan: yuans[yuan]!, isYang, ju: ju[yuan]!, head: pillarAt(head) }
  }
  if (method === 'zhirun') return juIn(leapingTerm(today, moment.year), yuanOf(today))
  const term = termAt(standard)
  if (method === 'chaibu') return juIn(term.name, yuanOf(today))
  if (method === 'mingfa') {
    const firstDay = dayOf(momentAt(term.at))
    return juIn(term.name, yuanOf(firstDay), headOf(firstDay))
  }
  // 茅山 counts sixty double hours from the minute of the term.
  const fiveDays = Math.floor((clockMs(standard) - term.at) / (120 * hourMs))
  return juIn(term.name, Math.min(fiveDays, 2))
}

/**
 * 置闰: each half of the year begins on the 上元 day nearest to its solstice and gives fifteen days to each term. When
 * the next half begins late, 芒种 or 大雪 comes twice.
 */
function leapingTerm(today: number, year: number): string {
  const halves = [year - 1, year, year + 1].flatMap((each) =>
    termsOfYear(each)
      .filter(({ name }) => name === '冬至' || name === '夏至')
      .map((solstice) => ({ solstice, begins: nearestUpperDay(solstice) })),
  )
  const { solstice, begins } = halves.findLast((half) => half.begins <= today)!
  const terms = Math.min(Math.floor((today - begins) / 15), 11)
  return termsFromSolstice[termsFromSolstice.indexOf(solstice.name) + terms]!
}

function nearestUpperDay(solstice: SolarTerm): number {
  const day = dayOf(momentAt(solstice.at))
  const past = day % 15
  return past <= 7 ? day - past : day - past + 15
}
