import type { QimenShanxiangPlate } from '@contracts/qimen/mountain-plate'
import { layChart, type QimenChartRecord } from './qimen-chart'

/** The plate of a building as boards take it. */
export interface MountainPlate
  extends Omit<QimenShanxiangPlate, 'palaces'>, Pick<QimenChartRecord, 'palaces' | 'outerLabels'> {}

export function layMountainPlate({ palaces: answered, ...plate }: QimenShanxiangPlate): MountainPlate {
  const { yearGanzhi, yinYang, currentJu, xunShou, kongWang, zhiFu, zhiShi, maXing } = plate
  const byId = <Value>(read: (palace: (typeof answered)[number]) => Value) =>
    Object.fromEntries(answered.map((palace) => [palace.id, read(palace)]))
  const { palaces, outerLabels } = layChart(
    {
      info: {
        ganzhi: yearGanzhi,
        ju: `${yinYang}遁${currentJu}局`,
        xun: xunShou,
        xunShou,
        xunShouStem: '',
        kongWang,
        zhiFu,
        zhiFuPalace: plate.zhiFuPalace,
        zhiShi,
        zhiShiPalace: plate.zhiShiPalace,
        maXing,
        panType: '山向',
        siHai: {},
        sizhu: {},
      },
      palaces: answered,
      yinGan: byId(({ yinGan }) => yinGan),
      changSheng: { action: 'display', map: byId(({ changSheng }) => changSheng) },
      flying: null,
    },
    answered.map(({ surface }) => surface),
  )
  return { ...plate, palaces, outerLabels }
}
