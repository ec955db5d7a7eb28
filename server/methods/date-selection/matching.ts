import type { ZeriTag } from '../../../contracts/zeri.ts'
import { branchRelation } from '../../calendar/branch-relations.ts'
import { clashBranch } from '../../calendar/ganzhi.ts'
import { noblesOf } from '../../classics/nobles.ts'
import { standardTime } from '../../calendar/birth-clock.ts'
import { type Moment, type SolarDate } from '../../calendar/moment.ts'
import { datePillars, fourPillars } from '../../calendar/pillars.ts'

type Pillars = ReturnType<typeof datePillars>

/** 天乙贵人 of a stem. */
export const isNobleOf = (stemPillar: string, branch: string): boolean =>
  noblesOf(stemPillar[0]!).includes(branch)

/** Somebody for whom a day is chosen. */
export interface Party {
  pillars: Pillars
  yearBranch: string
}

/** By the date alone, which for a birth after 23:00 is the next one: older apps send no time, and many don't know it. */
export function partyOf(birth: SolarDate): Party {
  const pillars = datePillars(birth)
  return { pillars, yearBranch: pillars.year[1]! }
}

/** By the clock at the birth, as the person's own chart has it: 立春 has its minute, and some summers an hour too much. */
export function partyBornAt(clock: Moment, place?: string): Party {
  const pillars = fourPillars(standardTime(clock, place))
  return { pillars, yearBranch: pillars.year[1]! }
}

export const isClash = (one: string, other: string): boolean => clashBranch(one) === other

export interface PersonalMatch {
  hasTianYi: boolean
  dayZhiChong: boolean
  points: number
  tags: ZeriTag[]
}

/** How a day goes with somebody's chart. */
export function matchDay({ pillars, yearBranch }: Party, day: string): PersonalMatch {
  const branch = day[1]!
  const hasTianYi = [pillars.year, pillars.day].some((own) => isNobleOf(own, branch))
  const dayZhiChong = isClash(pillars.day[1]!, branch)
  const relation = branchRelation(yearBranch, branch)
  const isBound = relation === '六合'
  const isTogether = relation === '三合'
  const tags: ZeriTag[] = []
  if (hasTianYi) tags.push({ type: 'good', text: '天乙贵人' })
  if (isBound || isTogether) tags.push({ type: 'good', text: isBound ? '六合命主' : '三合命主' })
  if (dayZhiChong) tags.push({ type: 'bad', text: '冲日柱' })
  const points = (hasTianYi ? 8 : 0) + (isBound || isTogether ? 6 : 0) - (dayZhiChong ? 15 : 0)
  return { hasTianYi, dayZhiChong, points, tags }
}
