import type { QimenYearOption } from '../../../contracts/qimen/input.ts'
import { readWhole } from '../../calendar/moment.ts'
import { yearPillar } from '../../calendar/pillars.ts'

/** The years in which a building may have been built, each with its pillar. */

const [first, last] = [1900, 2100]

export function yearOption(year: number): QimenYearOption {
  const ganzhi = yearPillar(year)
  return { year, ganzhi, label: `${year}年（${ganzhi}）` }
}

export const allYears = Array.from({ length: last - first + 1 }, (_, at) => yearOption(first + at))

export const readYear = (value: unknown, label = '建造年份'): number => readWhole(value, label, first, last)
