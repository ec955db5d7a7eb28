import type { LiuyaoDisplayRow } from '../liuyao.ts'
import { figure, many, members, words, yes, type Of } from '../shape.ts'

/** 演卦, the hexagram of a chart: the compute type "qimen-yangua-view". */

const line = members({
  liuShenShort: words,
  liuQin: words,
  diZhi: words,
  /** "—" for a yang line. */
  yaoXiang: words,
  isGuaShen: yes,
  shiYing: words,
  yaoMark: words,
  fuShen: yes,
  fuShenLiuQin: words,
  fuShenGanZhi: words,
  bianYaoXiang: words,
  bianLiuQin: words,
  bianDiZhi: words,
})
export type QimenYanguaLine = Of<typeof line>

const hexagram = members({ guaName: words, gong: words })

const view = members({
  label: words,
  /** Why there is no hexagram. */
  note: words,
  benGua: hexagram,
  bianGua: hexagram,
  hasDongYao: yes,
  dongYao: figure,
  /** In the order in which they are drawn. */
  yaoDisplay: many(line),
  guaShen: words,
  kongWangDay: words,
})

export type QimenYanguaAnswer = Of<typeof view>

/** With the lines as the boards of 六爻 draw them. */
export interface QimenYanguaView extends Omit<QimenYanguaAnswer, 'yaoDisplay'> {
  rows: LiuyaoDisplayRow[]
}

const lineNames = ['上爻', '五爻', '四爻', '三爻', '二爻', '初爻']

export function readYanguaView(answer: unknown): QimenYanguaView {
  const { yaoDisplay, ...read } = view(answer)
  const isVoid = (branch: string) => branch !== '' && read.kongWangDay.includes(branch)
  const drawn = (line: string) => line && (line === '—' ? '⚊' : '--')
  const rows = yaoDisplay.map((line, at): LiuyaoDisplayRow => ({
    ...line,
    label: lineNames[at] ?? '',
    liuShenClass: '',
    tianGan: '',
    bianTianGan: '',
    shenshaLabels: [],
    yaoXiang: drawn(line.yaoXiang),
    bianYaoXiang: drawn(line.bianYaoXiang),
    isKong: isVoid(line.diZhi),
    bianIsKong: isVoid(line.bianDiZhi),
    hasDong: line.yaoMark !== '',
  }))
  return { ...read, rows }
}
