import type { QimenFengshui } from '../../contracts/qimen/fengshui.ts'
import { flag, integer, number } from '../../contracts/read.ts'
import { yearPillar } from '../calendar/pillars.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { readFengshuiOf } from '../methods/qimen/feng-shui.ts'
import { readDegree } from '../methods/qimen/mountain-plate.ts'
import { allYears, readYear } from '../methods/qimen/years.ts'

/** What can be drawn over the plate of a building. */
export const compute: Compute = (
  input,
): QimenFengshui & { selection: { degree: number; buildYear: number } } => {
  if (input.action !== 'display') throw new Refusal('未知的风水查询')
  const degree = readDegree(number(input, 'degree'))
  const buildYear = readYear(input.buildYear)
  const hqViewYear = readYear(buildYear + integer(input, 'hqYearOffset', 0), '黄泉年份')
  const hqViewYearGanzhi = yearPillar(hqViewYear)
  return {
    selection: { degree, buildYear },
    calendar: {
      hqViewYear,
      hqViewYearGanzhi,
      hqYearPickerList: allYears.map(({ year, label }) => ({ label, offset: year - buildYear })),
      hqYearPickerIdx: allYears.findIndex(({ year }) => year === hqViewYear),
    },
    ...readFengshuiOf({
      degree,
      yearBranch: yearPillar(buildYear)[1]!,
      viewPillar: hqViewYearGanzhi,
      wants: {
        blossom: flag(input, 'fsTh', false),
        learning: flag(input, 'fsWc', false),
        robber: flag(input, 'fsJs', false),
      },
    }),
  }
}
