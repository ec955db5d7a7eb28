import type { QimenGanzhiHistory } from '../../contracts/qimen/layers.ts'
import { asRecord, listOf, text } from '../../contracts/read.ts'
import { branches, mod } from '../calendar/ganzhi.ts'
import { beijingNow, firstYear, lastYear, readWhole } from '../calendar/moment.ts'
import { monthPillar, pillarYear, yearPillar } from '../calendar/pillars.ts'
import type { Compute } from '../frame/call.ts'
import { palaceOf } from '../methods/qimen/palaces.ts'

/** The civil month in which that of a branch begins: 寅 in February. */
const monthOf = (branch: string) => branches.indexOf(branch) || 12

/** The latest year of a branch up to this one. */
const yearUpTo = (year: number, branch: string) => year - mod(year - 4 - branches.indexOf(branch), 12)

/** The year that runs in a month of this pillar: in January it is still the one before. */
const yearWith = (month: string, year: number) =>
  month && monthPillar(yearPillar(year)[0]!, month[1]!) !== month ? year - 1 : year

/**
 * 干支历: when a palace has its turn, by its branches. For a question the year to come and its month, for a birth the
 * last two such years of the life, or the first one that it will have.
 */
export const compute: Compute = (input): QimenGanzhiHistory & { action: 'display' } => {
  const readYear = (value: unknown) => readWhole(value, '年份', firstYear, lastYear)
  const birthYear = input.fromYear === undefined ? undefined : readYear(input.fromYear)
  const month = text(input, 'currentMonthGanZhi', '')
  const askedYear = readYear(input.currentYear)
  const currentYear =
    birthYear === undefined ? yearWith(month, askedYear) : Math.min(askedYear, pillarYear(beijingNow()))

  const yearRow = (year: number, branch: string) => ({
    yearPart: String(year),
    monthPart: branch,
    isCurrent: year === currentYear,
  })
  const rowsOf = (branch: string) => {
    const latest = yearUpTo(currentYear, branch)
    if (birthYear !== undefined) {
      const lived = [latest - 12, latest].filter((year) => year >= birthYear)
      return (lived.length ? lived : [latest + 12]).map((year) => yearRow(year, branch))
    }
    return [
      yearRow(latest === currentYear ? latest : latest + 12, branch),
      { yearPart: `${monthOf(branch)}月`, monthPart: '', isCurrent: branch === month[1] },
    ]
  }
  const ids = listOf(input, 'palaces', (value) => readWhole(asRecord(value).id, '宫位', 1, 9))
  const byPalace = <Entry>(tell: (branch: string) => Entry) =>
    Object.fromEntries(ids.map((id) => [id, palaceOf(id).branches.map(tell)]))
  return {
    action: 'display',
    ganzhiHistoryMap: byPalace(rowsOf),
    monthTableMap: byPalace((branch) => `${monthOf(branch)}月`),
  }
}
