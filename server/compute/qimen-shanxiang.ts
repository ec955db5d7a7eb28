import type { QimenShanxiangPlate } from '../../contracts/qimen/mountain-plate.ts'
import { number, text } from '../../contracts/read.ts'
import { readWhole } from '../calendar/moment.ts'
import { Refusal, badField, type Compute } from '../frame/call.ts'
import { plateAnswer } from '../methods/qimen/answer.ts'
import { castMountain, readDegree } from '../methods/qimen/mountain-plate.ts'
import { readOwner } from '../methods/qimen/owner.ts'
import { markPalace } from '../methods/qimen/palace-marks.ts'
import { readYear } from '../methods/qimen/years.ts'

const variants = ['main', 'traditional', 'standalone']

/** 山向盘: the plate of a building. */
export const compute: Compute = (input): QimenShanxiangPlate & { action: 'chart' } => {
  const variant = text(input, 'variant', 'main')
  if (input.action !== 'chart') throw new Refusal('未知的山向查询')
  if (!variants.includes(variant)) throw badField('山向盘类型')
  const degree = readDegree(number(input, 'degree'))
  const buildYear = readYear(input.buildYear)
  const third = input.subJuIdx === undefined ? undefined : readWhole(input.subJuIdx, '局序', 0, 2)
  const cast = castMountain({ degree, buildYear, third })
  const { seat, facing, voids } = cast
  const { palaces, yinGan, changSheng } = plateAnswer(cast)
  const yinYang = cast.isYang ? '阳' : '阴'
  return {
    action: 'chart',
    variant,
    buildYear,
    degree,
    subJuIdx: cast.third,
    shanName: seat.name,
    xiangName: facing.name,
    yinYang,
    jie: cast.term,
    currentJu: cast.ju,
    zhi: seat.branch,
    xiangZhi: facing.branch,
    shanGong: seat.palace,
    xiangGong: facing.palace,
    arrowDeg: cast.arrow,
    timeStem: cast.pillar[0]!,
    yearGanzhi: cast.yearPillar,
    xunShou: cast.decade + cast.hiddenStem,
    kongWang: voids,
    maXing: cast.horse,
    zhiFu: cast.star,
    zhiFuPalace: cast.starAt,
    zhiShi: `${cast.door}门`,
    zhiShiPalace: cast.doorAt,
    shan: { name: seat.name, xiang: facing.name, yinYang },
    nanMingPalaceInfo: readOwner(cast, text(input, 'nanBirthGanzhi', ''), '男主人年命'),
    nvMingPalaceInfo: readOwner(cast, text(input, 'nvBirthGanzhi', ''), '女主人年命'),
    palaces: palaces.map((palace) => ({
      ...palace,
      yinGan: yinGan[palace.id]!,
      changSheng: changSheng.map[palace.id]!,
      surface: markPalace({ ...palace, stems: palace.stemSky + palace.stemEarth }, voids),
    })),
  }
}
