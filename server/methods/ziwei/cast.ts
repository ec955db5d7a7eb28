import type { JsonRecord } from '../../../contracts/read.ts'
import { stems } from '../../calendar/ganzhi.ts'
import { lunarDateOf, type LunarDate } from '../../calendar/lunar-date.ts'
import { pillarsBySun, yearPillar, type FourPillars } from '../../calendar/pillars.ts'
import { readZiweiBirth, type ZiweiBirth } from './birth.ts'
import { boardOf } from './board.ts'
import { birthChart, type BirthChart } from './library.ts'
import type { ZiweiBoard } from './ring.ts'

export interface ZiweiCast extends ZiweiBoard, Omit<BirthChart, 'palaces'> {
  birth: ZiweiBirth
  /** Of the day that counts. Its year is the chart's, from 正月初一 on. */
  lunar: LunarDate
  /** The pillar of that year, "丁巳". */
  year: string
  /** By the terms, like those of a BaZi chart: before 正月初一 their year may be another one. */
  pillars: FourPillars
}

export function castOf(birth: ZiweiBirth): ZiweiCast {
  const { palaces, ...chart } = birthChart(birth)
  const lunar = lunarDateOf(birth.day)
  const year = yearPillar(lunar.year)
  return {
    ...boardOf(palaces, birth.config.algorithm),
    ...chart,
    birth,
    lunar,
    year,
    pillars: pillarsBySun(birth.standard, birth.clock, birth.config.dayDivide === 'forward' ? 1 : 2),
  }
}

/** 甲 丙 戊 庚 壬 */
export const isYang = (pillar: string): boolean => stems.indexOf(pillar[0]!) % 2 === 0

/** From whatever a page knows of a birth; refuses what names no hour, and dates that don't exist. */
export const castZiwei = (input: JsonRecord): ZiweiCast => castOf(readZiweiBirth(input))
