import {
  branches,
  horseBranch,
  hourBranch,
  pillarAt,
  pillarPosition,
  voidBranches,
} from '../../calendar/ganzhi.ts'
import { lunarDateAt } from '../../calendar/lunar-date.ts'
import type { Moment } from '../../calendar/moment.ts'
import { hourPillar, pillarsBySun, type FourPillars } from '../../calendar/pillars.ts'
import { termAt, termNames } from '../../calendar/solar-terms.ts'
import { castPlate, type Plate } from './rotating-plate.ts'

/** 阴盘奇门: which ju a moment has, and its plate. */

export interface Ju {
  isYang: boolean
  /** 1 to 9. */
  ju: number
}

/** "阳遁7局" */
export const juText = ({ isYang, ju }: Ju): string => `${isYang ? '阳' : '阴'}遁${ju}局`

/** Reads "阳遁七局" and "阳遁7局"; undefined for anything else. */
export function readJu(text: unknown): Ju | undefined {
  const [, dun, number = ''] = /^([阳阴])遁([一二三四五六七八九1-9])局$/.exec(String(text ?? '')) ?? []
  if (!dun) return undefined
  return { isYang: dun === '阳', ju: Number(number) || '一二三四五六七八九'.indexOf(number) + 1 }
}

/** 阳遁 from the minute of 冬至 to that of 夏至. */
function isYangDun(moment: Moment): boolean {
  const { position } = termAt(moment)
  return position >= termNames.indexOf('冬至') || position < termNames.indexOf('夏至')
}

/** A leap month counts by its own number. */
function findYinJu(moment: Moment, standard: Moment, { year }: FourPillars): Ju {
  const { month, day } = lunarDateAt(moment)
  const number = (branch: string) => branches.indexOf(branch) + 1
  const sum = number(year[1]!) + month + day + number(hourBranch(moment.hour))
  return { isYang: isYangDun(standard), ju: sum % 9 || 9 }
}

/** A double hour has twelve ke of ten minutes, whose stems follow from its own as hours follow from a day. */
export function kePillar({ hour, minute }: Moment, hourStem: string): string {
  const minutes = (hour % 2 ? 0 : 60) + minute
  return hourPillar(hourStem, branches[Math.floor(minutes / 10)]!)
}

/** The pillar that turns a plate, and what goes by it. */
export interface TurningPillar {
  pillar: string
  /** The 甲 pillar at the head of its decade. */
  decade: string
  voids: string
  horse: string
}

export function turnedBy(pillar: string): TurningPillar {
  const position = pillarPosition(pillar)
  return {
    pillar,
    decade: pillarAt(position - (position % 10)),
    voids: voidBranches(pillar),
    horse: horseBranch(pillar[1]!),
  }
}

/** The plate of a moment, in any school. */
export interface MomentPlate extends Plate, Ju, TurningPillar {
  pillars: FourPillars
  /** Only on a 刻盘. */
  ke?: string
}

/**
 * The moment may be what a sundial showed, `standard` the clock's then: solar terms begin by that. No source gives a ju of
 * their own to the ke plates: they keep the hour's.
 */
export function castYin(
  moment: Moment,
  { customJu = '', isKe = false, standard = moment } = {},
): MomentPlate {
  const pillars = pillarsBySun(standard, moment)
  const ju = readJu(customJu) ?? findYinJu(moment, standard, pillars)
  const ke = isKe ? kePillar(moment, pillars.hour[0]!) : undefined
  const pillar = ke ?? pillars.hour
  return { ...castPlate({ ...ju, pillar }), ...ju, pillars, ke, ...turnedBy(pillar) }
}
