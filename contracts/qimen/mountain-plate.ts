import { UnreadableField, asRecord } from '../read.ts'
import { figure, many, maybe, members, named, words, yes, type Of } from '../shape.ts'
import { chartPalace } from './chart.ts'
import { palaceSurface } from './layers.ts'

/** The plate of a building (山向): "qimen-shanxiang" with its hexagram "qimen-sanban". */

export interface QimenShanxiangRequest {
  action: 'chart'
  /** "main" beside a yin plate, "traditional" beside 转盘 and 飞盘, "standalone" on the pages of its own. */
  variant: 'main' | 'traditional' | 'standalone'
  /** The facing, 0 to 360. */
  degree: number
  buildYear: number
  /** 0 to 2: which third of the mountain, when it isn't to follow from the degree. */
  subJuIdx?: number
  /** The pillars of the years in which the man and the woman of the house were born. */
  nanBirthGanzhi?: string
  nvBirthGanzhi?: string
}

/** As in a chart, with its hidden stems, its growth stages by stem and its marks. */
const around = members({ yinGan: words, changSheng: named(words), surface: palaceSurface })
const palace = (value: unknown) => ({ ...chartPalace(value), ...around(value) })

const shan = members({ name: words, xiang: words, yinYang: words })

/** How somebody fares in the building. */
const owner = maybe(members({ effect: words }))

const plate = members({
  variant: words,
  buildYear: figure,
  degree: figure,
  subJuIdx: figure,
  shanName: words,
  xiangName: words,
  /** "阳" or "阴". */
  yinYang: words,
  jie: words,
  currentJu: figure,
  /** The branches of seat and facing. */
  zhi: words,
  xiangZhi: words,
  /** Clockwise from the top of the board, the south. */
  arrowDeg: figure,
  timeStem: words,
  yearGanzhi: words,
  xunShou: words,
  kongWang: words,
  maXing: words,
  /** Palaces of seat and facing. */
  shanGong: figure,
  xiangGong: figure,
  shan,
  zhiFu: words,
  zhiFuPalace: figure,
  /** "惊门" */
  zhiShi: words,
  zhiShiPalace: figure,
  palaces: many(palace),
  nanMingPalaceInfo: owner,
  nvMingPalaceInfo: owner,
})
export type QimenShanxiangPlate = Of<typeof plate>

export function readShanxiangPlate(
  answer: unknown,
  { variant }: Partial<Pick<QimenShanxiangRequest, 'variant'>>,
): QimenShanxiangPlate {
  const raw = asRecord(answer)
  const read = plate(raw)
  if (variant && read.variant !== variant) throw new UnreadableField('variant')
  if (new Set(read.palaces.map(({ id }) => id)).size !== 9) throw new UnreadableField('palaces')
  return read
}

export interface QimenSanbanRequest {
  action: 'display'
  variant: 'main' | 'traditional' | 'standalone'
  mountain: string
  layer: 'di' | 'ren' | 'tian'
}

const sanban = members({
  guaName: words,
  gong: words,
  yaoList: many(members({ liuQin: words, ganZhi: words, isYang: yes, shiYing: words })),
})
export type QimenSanbanDisplay = Of<typeof sanban>

/** Null when no rule is known for it. */
export function readSanban(answer: unknown): QimenSanbanDisplay | null {
  const raw = asRecord(answer)
  if (!Object.hasOwn(raw, 'display')) throw new UnreadableField('display')
  return maybe(sanban)(raw.display)
}
