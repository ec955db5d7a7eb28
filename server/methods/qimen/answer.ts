import type { QimenChartAnswer } from '../../../contracts/qimen/chart.ts'
import { flyingStars } from './flying-stars.ts'
import { stagesAt } from './palace-marks.ts'
import { palaceOf } from './palaces.ts'
import type { Plate } from './rotating-plate.ts'
import type { TraditionalPlate } from './traditional-plate.ts'
import { juText, type MomentPlate } from './yin-plate.ts'

/** What a plate shows in and around its palaces, whoever cast it. */
export function plateAnswer({
  palaces,
  lodge,
}: Plate): Pick<QimenChartAnswer, 'palaces' | 'yinGan' | 'changSheng'> {
  const centre = palaces.find(({ id }) => id === 5)!
  const hidden = (id: number, stem: string) => {
    // The centre's own is shown where it lodges: around the board there is no place for it.
    if (id === 5) return ''
    return id === lodge ? stem + centre.hidden : stem
  }
  return {
    palaces: palaces.map(({ id, star, door, god, heaven, earth }) => ({
      id,
      name: palaceOf(id).name,
      star,
      door,
      god,
      stemSky: heaven,
      stemEarth: earth,
      diDoor: palaceOf(id).door,
    })),
    yinGan: Object.fromEntries(palaces.map((palace) => [palace.id, hidden(palace.id, palace.hidden)])),
    changSheng: {
      action: 'display',
      map: Object.fromEntries(palaces.map(({ id, heaven, earth }) => [id, stagesAt(id, heaven + earth)])),
    },
  }
}

/** The cast of a yin plate in the form in which pages take it. */
export function yinAnswer(cast: MomentPlate): QimenChartAnswer {
  const { pillars, ke } = cast
  const { year, month, day, hour } = pillars
  return {
    ...plateAnswer(cast),
    info: {
      ganzhi: [year, month, day, hour, ...(ke ? [ke] : [])].join(' '),
      ju: juText(cast),
      xun: `${cast.decade}旬`,
      xunShou: cast.decade,
      xunShouStem: cast.hiddenStem,
      kongWang: cast.voids,
      zhiFu: cast.star,
      zhiFuPalace: cast.starAt,
      zhiShi: `${cast.door}门`,
      zhiShiPalace: cast.doorAt,
      maXing: cast.horse,
      panType: '阴盘',
      siHai: {},
      sizhu: { ngan: year[0]!, ygan: month[0]!, rgan: day[0]!, tgan: hour[0]!, ...pillars },
    },
    flying: flyingStars(day[1]!, hour[1]!, cast.isYang),
  }
}

/** The same of 转盘 and 飞盘. Their hidden stem of the centre stays there. */
export function traditionalAnswer(cast: TraditionalPlate): QimenChartAnswer {
  const { info, ...answer } = yinAnswer(cast)
  const palaceWith = (isIt: (palace: (typeof cast.palaces)[number]) => boolean) =>
    palaceOf(cast.palaces.find(isIt)!.id).name
  return {
    ...answer,
    yinGan: Object.fromEntries(cast.palaces.map(({ id, hidden }) => [id, hidden])),
    info: {
      ...info,
      panType: cast.plate === 'feipan' ? '飞盘' : '转盘',
      siHai: {
        zhiFu: palaceOf(cast.starAt).name,
        zhiShi: palaceOf(cast.doorAt).name,
        geng: palaceWith(({ heaven }) => heaven.includes('庚')),
        maXing: palaceWith(({ id }) => palaceOf(id).branches.includes(cast.horse)),
      },
    },
  }
}
