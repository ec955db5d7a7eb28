import {
  qimenInputVersion,
  type QimenInputMeta,
  type QimenInputProjection,
} from '../../contracts/qimen/input.ts'
import { number } from '../../contracts/read.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { castMountain, readDegree } from '../methods/qimen/mountain-plate.ts'
import { allYears, readYear, yearOption } from '../methods/qimen/years.ts'

function project(degree: number, year: number): QimenInputProjection {
  const { seat, facing, isYang, third, ju, yearPillar } = castMountain({ degree, buildYear: year })
  return {
    shan: { name: seat.name, xiang: facing.name, yinYang: isYang ? '阳' : '阴' },
    params: {
      degree,
      year,
      subJuIdx: third,
      currentJu: ju,
      xiangZhi: facing.branch,
      yearGanzhi: yearPillar,
    },
  }
}

/** What casting pages show while they are filled in. */
export const compute: Compute = (
  input,
): (QimenInputMeta | QimenInputProjection) & { version: string; action: string } => {
  const version = qimenInputVersion
  if (input.action === 'meta') {
    const now = readYear(input.currentYear, '年份')
    const quickYears = [now - 1, now, now + 1].map(yearOption)
    return { version, action: 'meta', yearOptions: allYears, quickYears }
  }
  if (input.action === 'project') {
    const degree = readDegree(number(input, 'degree'))
    return { version, action: 'project', ...project(degree, readYear(input.year)) }
  }
  throw new Refusal('未知的奇门资料查询')
}
