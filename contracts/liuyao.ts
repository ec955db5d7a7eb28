import { readAnswer } from './answer.ts'
import type { HourDate } from './calendar.ts'
import { UnreadableField, asRecord, flag, isRecord, list, record, text, type JsonRecord } from './read.ts'
import { many, maybe, members, named, oneOf, words, yes, type Of, type Shape } from './shape.ts'

/**
 * 六爻. The compute types "liuyao" (a line from three coins, the hexagrams of a cast), "liuyao-display" (what the board
 * shows), "liuyao-shensha" (labels of its lines) and "liuyao-jieshuo" (the reading). Lists of lines, marks and spirits
 * begin at the bottom line; only the rows of the display begin at the top.
 */

/** "front" is the side with characters. */
export type CoinFace = 'front' | 'back'

/** In requests and answers of "liuyao". The display writes "⚊" for a yang line. */
export type LineSymbol = '—' | '--'

/** A moving yang line, a moving yin line, a still line. */
export type LineMark = '○' | '×' | ''

export interface LiuyaoLines {
  yaoList: LineSymbol[]
  yaoMark: LineMark[]
}

export interface LiuyaoDateInfo extends HourDate {
  /** Month pillars change at a minute. Old records lack it here and have it in `currentMinute` alone. */
  minute?: number
  /** Where a clock abroad showed the time, see `CastTime`. */
  sunAhead?: number
  lunarMonth: number
  lunarDay: number
  yearZhi: string
  hourZhi: string
  dayGan: string
}

export interface LiuyaoCoinRequest {
  mode: 'coin'
  faces: CoinFace[]
}

/**
 * By the moment, by three numbers, or with lines that are known. `dateInfo` is worth sending with known lines too: the
 * answer then names all four pillars.
 */
export type LiuyaoCastRequest = {
  mode: 'paipan'
  dayGan: string
  dayGanZhi: string
  /** What a `LiuyaoResultPayload` holds beside the chart. With it the board comes along as `board`. */
  shown?: object
} & (
  | { method: 'time'; dateInfo: LiuyaoDateInfo; nums: null }
  | { method: 'manual'; dateInfo?: LiuyaoDateInfo; nums: number[] }
  | { yaoData: LiuyaoLines; dateInfo?: LiuyaoDateInfo }
)

export interface LiuyaoCoinLine {
  yao: LineSymbol
  mark: LineMark
  lineClass: 'yao-line-yang' | 'yao-line-yin'
  /** "少阳", "少阴", "老阳" or "老阴" */
  label: string
  isChange: boolean
}

export function readLiuyaoCoinLine(answer: unknown): LiuyaoCoinLine {
  const raw = asRecord(answer)
  const yao = text(raw, 'yao')
  const mark = text(raw, 'mark')
  const lineClass = text(raw, 'lineClass')
  const label = text(raw, 'label')
  if (yao !== '—' && yao !== '--') throw new UnreadableField('yao')
  if (mark !== '' && mark !== '○' && mark !== '×') throw new UnreadableField('mark')
  if (lineClass !== 'yao-line-yang' && lineClass !== 'yao-line-yin') throw new UnreadableField('lineClass')
  if (!label) throw new UnreadableField('label')
  return { yao, mark, lineClass, label, isChange: flag(raw, 'isChange', !!mark) }
}

const hexagram = members({
  /** In full, as in "水火既济". */
  guaName: words,
  /** The palace without 宫, as in "坎". */
  gong: words,
})
export type LiuyaoHexagram = Of<typeof hexagram>

/** 本卦, 变卦, 互卦, 错卦 and 综卦. */
export const liuyaoHexagrams = ['benGua', 'bianGua', 'huGua', 'cuoGua', 'zongGua'] as const
export type LiuyaoHexagrams = Record<(typeof liuyaoHexagrams)[number], LiuyaoHexagram>

/**
 * What "liuyao" answers to a cast. It begins the payload, and after an hour step it can be laid over the former one
 * whole, whatever the method: nothing in it says who asked, or how.
 */
export interface LiuyaoChart extends LiuyaoLines, LiuyaoHexagrams {
  yaoData: LiuyaoLines
  /** Six full names, or six empty texts when the day's stem isn't known. */
  liuShen: string[]
  /** The branches void for the day, as in "子丑". */
  kongWang: string
  ganZhi: { year: string; month: string; day: string; hour: string }
  /** The rest is what the AI page tells of the main hexagram, six entries each. */
  guaci: string
  yaoci: string[]
  shiYing: string[]
  naJia: string[]
  wuxing: string[]
  liuqin: string[]
  liushen: string[]
}

/** Checked for its lines and names only: the rest is handed on unread. */
export function readLiuyaoChart(answer: unknown): LiuyaoChart {
  const raw = asRecord(answer)
  for (const name of ['yaoList', 'yaoMark', 'liuShen'])
    if (list(raw, name).length !== 6) throw new UnreadableField(name)
  for (const name of liuyaoHexagrams) text(record(raw, name), 'guaName')
  return raw as unknown as LiuyaoChart
}

export type LiuyaoGender = 'male' | 'female' | ''

/** The moment, the matter and who asks, frozen when the cast begins. */
export interface LiuyaoCastContext {
  solarDate: string
  lunarDate: string
  weekDay: string
  yearGanZhi: string
  monthGanZhi: string
  dayGanZhi: string
  hourGanZhi: string
  /** Two digits. */
  currentHour: string
  currentMinute: string
  dateInfo: LiuyaoDateInfo | null
  occupy: string
  gender: LiuyaoGender
}

/** What the casting page hands to the result page, and what a history record keeps as `rawData`. */
export interface LiuyaoResultPayload extends LiuyaoChart, LiuyaoCastContext {
  /** "时间卦", "随机卦" or "指定卦" */
  method: string
  originalMethod: 'time' | 'yao' | 'manual-direct' | 'manual'
  originalNums?: { num1: number; num2: number; num3: number } | null
  originalYaoList?: LineSymbol[]
  originalYaoMark?: LineMark[]
  /** Tells this cast from an equal one of the same minute. Its hour steps keep it. */
  castKey?: string
}

// ---- The display ----

export const liuyaoDisplayVersion = 'liuyao-display-v1'

export const liuyaoRow = members({
  /** "上爻" to "初爻" */
  label: words,
  liuShenShort: words,
  /** Key of its style: "qinglong", "zhuque", "gouchen", "tengshe", "baihu" or "xuanwu". */
  liuShenClass: words,
  liuQin: words,
  tianGan: words,
  diZhi: words,
  /** The branch is void for the day. */
  isKong: yes,
  /** "⚊" or "--" */
  yaoXiang: words,
  hasDong: yes,
  yaoMark: words,
  /** "世", "应" or "" */
  shiYing: words,
  isGuaShen: yes,
  /** A relative that the hexagram lacks lies hidden under this line. */
  fuShen: yes,
  fuShenLiuQin: words,
  fuShenGanZhi: words,
  /** The line after its change; empty when the line doesn't move. */
  bianYaoXiang: words,
  bianLiuQin: words,
  bianTianGan: words,
  bianDiZhi: words,
  bianIsKong: yes,
  /** Empty until the answer of "liuyao-shensha" is there. */
  shenshaLabels: many(words),
})
export type LiuyaoDisplayRow = Of<typeof liuyaoRow>

const spirits = many(members({ name: words, value: words }))
export type LiuyaoSpirits = Of<typeof spirits>

const anyRecord: Shape<JsonRecord | null> = (value) => (isRecord(value) ? value : null)

const hexReference = members({
  /** Its name in the classic, "既济". */
  shortName: words,
  /** 卦辞 */
  yijing: words,
  /** The same in today's words. */
  plain: words,
  /**
   * Only lines that move, by their place from the bottom, 1 to 6; 7 is 用九 or 用六. `label` is "初九", `plain` the text
   * retold.
   */
  movingLinesByIndex: named(members({ label: words, text: words, plain: words })),
})
export type LiuyaoHexReference = Of<typeof hexReference>

const display = members({
  /** The payload, with what the server could add to it. */
  rawData: anyRecord,
  /** What the reading is built from, to be sent back as it is. */
  liuyaoRawForJieshuo: anyRecord,
  solarDate: words,
  lunarDate: words,
  weekDay: words,
  yearGanZhi: words,
  monthGanZhi: words,
  dayGanZhi: words,
  hourGanZhi: words,
  currentHour: words,
  currentMinute: words,
  dateInfo: anyRecord as Shape<LiuyaoDateInfo | null>,
  /** The solar term in force. */
  jieQiInfo: words,
  occupy: words,
  gender: oneOf('male', 'female', ''),
  method: words,
  benGua: hexagram,
  bianGua: hexagram,
  huGua: hexagram,
  cuoGua: hexagram,
  zongGua: hexagram,
  benGuaGong: words,
  bianGuaGong: words,
  /** "八纯卦", "一世卦" to "五世卦", "游魂卦" or "归魂卦" */
  guaXing: words,
  yaoList: many(words),
  yaoMark: many(words),
  liuShen: many(words),
  hasDongYao: yes,
  /** The same as `kongWangDay`. */
  kongWang: words,
  kongWangYear: words,
  kongWangMonth: words,
  kongWangDay: words,
  kongWangHour: words,
  /** The body's branch. */
  guaShen: words,
  /** Its line from the bottom, 0 to 5, or -1 when no line has that branch. */
  guaShenYaoIndex: ((value) => (typeof value === 'number' ? value : -1)) as Shape<number>,
  yiMa: words,
  taoHua: words,
  riLu: words,
  reportMetadata: members({ yuePo: words, guiRen: words }),
  moreShenshaFallback: spirits,
  /** What the classic says, by name of the hexagram. */
  hexReferences: named(hexReference),
  /** The top line first. */
  yaoDisplay: many(liuyaoRow),
})
export type LiuyaoDisplay = Of<typeof display>

/** Begins each new chart, so that nothing of the one before stays on the page. */
export const emptyLiuyaoDisplay = (): LiuyaoDisplay => display(null)

export interface LiuyaoDisplayRequest {
  /** A `LiuyaoResultPayload`, maybe an old one; yang lines may be "⚊". */
  data: JsonRecord
}

export interface LiuyaoDisplayAnswer {
  version: typeof liuyaoDisplayVersion
  display: LiuyaoDisplay
  /** For "liuyao-shensha", to be sent back as it is. */
  shenshaCtx: JsonRecord
}

export function readLiuyaoDisplay(answer: unknown): LiuyaoDisplayAnswer {
  const raw = asRecord(answer)
  if (raw.version !== liuyaoDisplayVersion) throw new UnreadableField('version')
  const shenshaCtx = record(raw, 'shenshaCtx')
  const read = display(record(raw, 'display'))
  if (read.yaoDisplay.length !== 6) throw new UnreadableField('yaoDisplay')
  return { version: liuyaoDisplayVersion, display: read, shenshaCtx }
}

// ---- Labels and spirits ----

export interface LiuyaoShenshaRequest {
  ctx: JsonRecord
  view: 'more-v1'
}

const shensha = members({
  /** Whether each line moves, the bottom one first. */
  movingFlags: many(yes),
  /** Six lists, the bottom line first: give the row at position i (0 at the top) the list at 5 − i. */
  movingLabels: many(many(words)),
  wholeFlags: members({ liuChongGua: yes, liuHeGua: yes, wholeFuYin: yes, wholeFanYin: yes }),
  moreShensha: spirits,
})
export type LiuyaoShenshaAnswer = Of<typeof shensha>

export function readLiuyaoShensha(answer: unknown): LiuyaoShenshaAnswer {
  const raw = asRecord(answer)
  list(raw, 'movingFlags')
  return shensha(raw)
}

// ---- The reading ----

export interface LiuyaoJieshuoRequest {
  action: 'buildJieshuo'
  /** `liuyaoRawForJieshuo`. It decides the reading, with the matter and who asks. */
  raw: JsonRecord
  occupy: string
  gender: string
  benGuaGong: string
  guaShen: string
  guaShenYaoIndex: number
  liuShen: string[]
  benGuaName: string
  bianGuaName: string
  shenshaExt: LiuyaoShenshaAnswer | object
}

const section = members({ narrative: words })

const reading = members({
  answer: readAnswer,
  category: members({ name: words }),
  theoryCard: members({
    /** Empty when the matter names nothing that the rules know. */
    categoryName: words,
    hitKeyword: words,
    categoryFallback: yes,
    suggestedName: words,
    suggestedReason: words,
    yongShenList: many(words),
  }),
  flow: members({
    verdict: members({
      tone: oneOf('good', 'mixed-good', 'mixed-bad', 'bad', 'mixed'),
      toneLabel: words,
      headline: words,
      keyReasons: many(words),
      actionable: words,
    }),
    siDuan: members({ section1: section, section2: section, section3: section }),
    narrative: members({
      speedDraw: words,
      anchors: many(
        members({ title: words, subtitle: words, defOnce: words, duanyu: many(members({ text: words })) }),
      ),
      yingQi: members({ lines: many(members({ rule: words, expect: words })), note: words }),
    }),
    /** Null: nothing is known of 风水专断. */
    zongHe: maybe(
      members({
        fengshui: members({
          totalHits: words,
          totalItems: words,
          subjects: many(members({ title: words, items: many(members({ hit: yes, text: words })) })),
        }),
      }),
    ),
  }),
})
export type LiuyaoJieshuoAnswer = Of<typeof reading>

export function readLiuyaoJieshuo(answer: unknown): LiuyaoJieshuoAnswer {
  const raw = asRecord(answer)
  record(record(raw, 'flow'), 'verdict')
  return reading(raw)
}
