import { UnreadableField, asRecord } from '../read.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of } from '../shape.ts'

/** What can be drawn over the plate of a building: the compute type "qimen-shanxiang-fengshui". */

export const fengshuiSwitches = ['fsHq', 'fsYn', 'fsJc', 'fsTh', 'fsWc', 'fsShw', 'fsJs'] as const
export type FengshuiSwitch = (typeof fengshuiSwitches)[number]

export interface QimenFengshuiRequest extends Record<FengshuiSwitch, boolean> {
  action: 'display'
  degree: number
  buildYear: number
  /** 黄泉煞 is read for the build year and so many years more. */
  hqYearOffset: number
  nanBirthGanzhi: string
  nvBirthGanzhi: string
}

const calendar = members({
  hqViewYear: figure,
  hqViewYearGanzhi: words,
  hqYearPickerList: many(members({ label: words, offset: figure })),
  hqYearPickerIdx: figure,
})

const youNianStar = members({ star: words, luck: oneOf('吉', '凶', '中') })
export type QimenYouNianStar = Of<typeof youNianStar>

const mark = { label: words, cls: words }

const display = members({
  /** Anything but 0 means that there is an arrow: its size is the board's. */
  arrowHeight: figure,
  /** `rotationDeg` is clockwise from the bottom of the board, the north. */
  huangquanOverlay: maybe(members({ hasHuangquan: yes, rotationDeg: figure, noHitText: words })),
  youNianResult: maybe(members({ stars: named(youNianStar) })),
  /** From a branch to its officer. */
  jianChuResult: maybe(members({ map: named(words) })),
  palaceFsMarks: named(many(members(mark))),
  /** `posStyle` places a mark on the rim of the board, as `rimStyle` does. */
  outerFsMarks: many(members({ ...mark, posStyle: words })),
})

const inPalace = maybe(members({ zhi: words, palaceName: words }))
const inPalaces = maybe(members({ zhi: words, palaceNames: words }))

const details = members({
  /** What the 游年 star of each palace means. */
  youNianTexts: many(members({ star: words, text: words })),
  huangquanResult: maybe(members({ hasHuangquan: yes, hqZhi: words })),
  huangquanText: words,
  taoHuaShan: inPalace,
  taoHuaXiang: inPalace,
  wenChangShan: inPalaces,
  wenChangXiang: inPalaces,
  /** No source tells it: null. */
  shiHuWeiResult: maybe(
    members({ shanName: words, shiNames: words, huNames: words, weiNames: words, anName: words }),
  ),
  jieShaResult: maybe(members({ jieShaName: words, palaceName: words })),
})

const fengshui = members({ calendar, display, details })
export type QimenFengshui = Of<typeof fengshui>

export function readFengshui(answer: unknown): QimenFengshui {
  const raw = asRecord(answer)
  for (const name of ['selection', 'calendar', 'display', 'details'])
    if (!raw[name]) throw new UnreadableField(name)
  return fengshui(raw)
}

/**
 * Where a direction of the compass leaves a board whose top is the south: the place of a mark on its rim, in parts of
 * the board's own size.
 */
export function rimStyle(degree: number): string {
  const angle = (degree * Math.PI) / 180
  const [right, down] = [-Math.sin(angle), Math.cos(angle)]
  const reach = Math.max(Math.abs(right), Math.abs(down))
  const [left, top] = [right, down].map((way) => `${Math.round(50 + (50 * way) / reach)}%`)
  return `left:${left};top:${top};transform:translate(-${left},-${top})`
}

/** On the left or right edge, where signs stand below each other. */
export const isOnSide = (degree: number): boolean =>
  Math.abs(Math.sin((degree * Math.PI) / 180)) > Math.SQRT1_2
