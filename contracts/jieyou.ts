import { asRecord, flag, integer, isRecord, listOf, text, UnreadableField, type JsonRecord } from './read.ts'
import { liuyaoRow } from './liuyao.ts'
import {
  asItStands,
  figure,
  many,
  maybe,
  members,
  named,
  oneOf,
  words,
  yes,
  type Of,
  type Shape,
} from './shape.ts'
import { shortPalaceName, ziweiPalace, type ZiweiPalace } from './ziwei/chart.ts'

/** 解忧: one question, six charts of its minute, and a reading of all of them together. */

/** POST /jieyou/cast, answered by {id}. The same formKey is the same question. */
export interface JieyouCastRequest {
  /** 4 to 200 characters, counted in 16-bit units as text fields do. */
  question: string
  gender: '男' | '女'
  ziweiOptions: JieyouZiweiOptions
  /** By how many minutes the clock of whoever asks is ahead of Beijing's. */
  zoneAhead?: number
  formKey?: string
}

export interface JieyouZiweiOptions {
  algorithm: 'default' | 'zhongzhou'
  /** "forward": a new day from 23:00; "current": from midnight. */
  dayDivide: 'forward' | 'current'
}

const jieyouStatuses = ['pending', 'analyzing', 'success', 'failed', 'exhausted'] as const
export type JieyouStatus = (typeof jieyouStatuses)[number]

/** One chart in short. */
export interface JieyouBrief {
  key: string
  name: string
  ok: boolean
  /** What it says of the question, where its method can tell, and on a line of its own what it looks like. */
  brief: string
  /** How it answers the question, 2 to -2. Undefined for a chart that wasn't cast and in older records. */
  grade?: number
  /** Its verdict in a few words, by the sign of the grade. */
  verdict?: string
  /** What that rests on. */
  reason?: string
}

/** GET /jieyou/records/{id}, the answers to /jieyou/unlock and /jieyou/retry, and the entries of /jieyou/records. */
export interface JieyouRecord {
  id: number
  question: string
  gender: string
  /** What the clock showed where it was asked: "2027-01-31T09:05". */
  castTime: string
  status: JieyouStatus
  /** Markdown; "" until the reading is there. */
  aiResponse: string
  /** Empty in lists. */
  briefs: JieyouBrief[]
  /** How many charts say yes and how many no; "" in lists and older records. */
  verdict: string
  /** What the chart that speaks most clearly rests on. */
  reason: string
  /** How many of the six charts were cast. */
  okCount: number
  canViewPans: boolean
  /** A reading that began and never ended may be started again. */
  canResume: boolean
  /** Why no reading can begin now, in a sentence for the user; "" when one can. */
  refusal: string
  retryMax: number | undefined
  retryCount: number
}

function readBrief(value: unknown): JieyouBrief {
  const raw = asRecord(value, 'briefs')
  return {
    key: text(raw, 'key'),
    name: text(raw, 'name', ''),
    ok: flag(raw, 'ok', false),
    brief: text(raw, 'brief', ''),
    grade: integer(raw, 'grade', undefined),
    verdict: text(raw, 'verdict', ''),
    reason: text(raw, 'reason', ''),
  }
}

export function readJieyouRecord(answer: unknown): JieyouRecord {
  const raw = asRecord(answer)
  const status = jieyouStatuses.find((each) => each === raw.status)
  if (!status) throw new UnreadableField('status')
  const briefs = listOf(raw, 'briefs', readBrief)
  return {
    id: integer(raw, 'id'),
    question: text(raw, 'question', ''),
    gender: text(raw, 'gender', ''),
    castTime: text(raw, 'castTime', ''),
    status,
    aiResponse: text(raw, 'aiResponse', ''),
    briefs,
    verdict: text(raw, 'verdict', ''),
    reason: text(raw, 'reason', ''),
    okCount: integer(raw, 'okCount', briefs.filter(({ ok }) => ok).length),
    canViewPans: flag(raw, 'canViewPans', true),
    canResume: flag(raw, 'canResume', false),
    refusal: text(raw, 'refusal', ''),
    retryMax: integer(raw, 'retryMax', undefined),
    retryCount: integer(raw, 'retryCount', 0),
  }
}

export interface JieyouRecordPage {
  list: JieyouRecord[]
  total: number
}

/** GET /jieyou/records?page=&pageSize=: the newest first. */
export function readJieyouRecordPage(answer: unknown): JieyouRecordPage {
  const raw = asRecord(answer)
  const list = listOf(raw, 'list', readJieyouRecord)
  return { list, total: integer(raw, 'total', list.length) }
}

// ---- The charts ----

const pillars = members({
  yearGan: words,
  yearZhi: words,
  monthGan: words,
  monthZhi: words,
  dayGan: words,
  dayZhi: words,
  hourGan: words,
  hourZhi: words,
})
export type JieyouPillars = Of<typeof pillars>

const qimenPan = members({
  info: members({ ju: words, zhiFu: words, zhiShi: words, kongWang: words, maXing: words }),
  /** Empty when the plate has no outer stems. */
  yinGan: asItStands,
})
export type JieyouQimenPan = Of<typeof qimenPan>

const hexagram = members({ guaName: words })

const liuyaoPan = members({
  paiPan: members({
    benGua: hexagram,
    bianGua: hexagram,
    huGua: hexagram,
    cuoGua: hexagram,
    zongGua: hexagram,
  }),
})
export type JieyouLiuyaoPan = Of<typeof liuyaoPan>

const liurenPan = members({
  /** `kongWang`: the branches void for the day. */
  info: members({ yueJiang: words, zhanShi: words, jieqi: words, kongWang: words }),
  sanChuan: members({
    chuanMethod: words,
    chuanSubType: words,
    chuChuan: words,
    zhongChuan: words,
    moChuan: words,
  }),
  /** The first lesson first. */
  siKe: many(members({ shang: words, xia: words })),
  /** The general that rides on a branch of the heavenly plate. */
  tianJiang: named(words),
  /** Of a branch: its stem in the day's decade, "" for a void one. */
  tianGan: named(words),
  /** Of each transmission: what it is to the day's stem. */
  liuQin: named(words),
  /** The heavenly branch above each earthly one, from 子 on. */
  pan: members({ tianPan: many(words) }),
})
export type JieyouLiurenPan = Of<typeof liurenPan>

/** The lesson as plain text; its rows stand in the display. */
const jinkouPan = members({ output: words })
export type JieyouJinkouPan = Of<typeof jinkouPan>

const qiazhiPan = members({
  base: members({
    /** The branch on which the hour falls. */
    gongName: words,
    shiChenName: words,
    category: members({ label: words }),
    bagua: words,
  }),
  /** By branch: what it is called from there on, and how it is lit. */
  palaces: named(words),
  fortuneLevel: named(oneOf('green', 'red', 'yellow')),
})
export type JieyouQiazhiPan = Of<typeof qiazhiPan>

const zhugePan = members({
  /** The counted characters. */
  chars: words,
  strokesStr: words,
  strokeSum: figure,
  signNumber: figure,
  original: words,
  modern: words,
})
export type JieyouZhugePan = Of<typeof zhugePan>

const pans = members({
  qimen: maybe(qimenPan),
  liuyao: maybe(liuyaoPan),
  liuren: maybe(liurenPan),
  jinkou: maybe(jinkouPan),
  qiazhi: maybe(qiazhiPan),
  zhuge: maybe(zhugePan),
})
export type JieyouPans = Of<typeof pans>

const natalQimen = members({
  pan: qimenPan,
  ganzhi: pillars,
  /** Exactly "1990-05-17 08:30". */
  birthTime: words,
  /** Of a birth abroad. */
  zoneAhead: figure,
})
export type JieyouNatalQimen = Of<typeof natalQimen>

const natalBazi = members({
  sizhu: asItStands,
  dayGan: words,
  dayGanWuxing: words,
  kongWang: many(words),
  /** By 金 木 水 火 土. */
  wuxingCount: named(figure),
  gender: words,
})
export type JieyouNatalBazi = Of<typeof natalBazi>

const ziweiPeriod = maybe(
  members({
    heavenlyStem: words,
    earthlyBranch: words,
    /** Of the palace in the astrolabe. */
    index: figure,
    /** Four stars in the order 禄 权 科 忌. */
    mutagen: many(words),
  }),
)

/** Those of the Ziwei page. A bare astrolabe tells 命宫 by its name alone, and 身宫 by a word of its own. */
const natalPalace: Shape<ZiweiPalace> = (value) => {
  const palace = ziweiPalace(value)
  const isBody = isRecord(value) && value.isBodyPalace === true
  return {
    ...palace,
    isSoulPalace: palace.isSoulPalace || shortPalaceName(palace.name) === '命',
    isBodyBranchPalace: palace.isBodyBranchPalace || isBody,
  }
}

const natalZiwei = members({
  astrolabe: members({
    palaces: many(natalPalace),
    fiveElementsClass: words,
    soul: words,
    body: words,
    lunarDate: words,
  }),
  horoscope: maybe(members({ decadal: ziweiPeriod, yearly: ziweiPeriod })),
  calculationProfile: maybe(
    members({ algorithm: oneOf('zhongzhou', 'default'), dayDivide: oneOf('current', 'forward') }),
  ),
})
export type JieyouNatalZiwei = Of<typeof natalZiwei>

// ---- What the board draws ----

const stem = members({ char: words, color: words })

const plate = members({
  /** In the order in which they are drawn: 4 9 2, 3 5 7, 8 1 6. */
  palaces: many(
    members({
      id: figure,
      god: words,
      godRumu: yes,
      showKongWang: yes,
      star: words,
      door: words,
      doorStyle: members({ color: words, fontStyle: words }),
      menpo: yes,
      stemSkyList: many(stem),
      stemEarthList: many(stem),
    }),
  ),
  maPosition: oneOf('top-left', 'top-right', 'bottom-left', 'bottom-right', ''),
  /** `leftArr` and `rightArr` have a text for each row of the grid. */
  outerLabels: members({ top: words, bottom: words, leftArr: many(words), rightArr: many(words) }),
})
export type JieyouQimenPlateDisplay = Of<typeof plate>

const jinkouRow = members({
  label: words,
  isYong: yes,
  gan: words,
  zhi: words,
  name: words,
  /** The motion tags stand right after the value, not after the whole line. */
  motionCol: yes,
  motionTagsArr: many(words),
  wuxing: words,
  inner: words,
  outer: words,
  isKong: yes,
  shenshaRows: many(many(words)),
})
export type JieyouJinkouRow = Of<typeof jinkouRow>

const baziColumn = members({
  label: words,
  isDay: yes,
  shiShen: words,
  gan: words,
  /** 金 木 水 火 or 土, as all elements here. */
  ganWx: words,
  zhi: words,
  zhiWx: words,
  cangGan: many(members({ ch: words, wx: words })),
  cangSs: many(words),
  naYin: words,
  changSheng: words,
})
export type JieyouBaziColumn = Of<typeof baziColumn>

const display = members({
  version: words,
  /** Empty when every part was made. */
  errors: many(words),
  baziCols: many(baziColumn),
  qimen: maybe(plate),
  natal: maybe(plate),
  /** `nature` is true for the spirits that bode ill. */
  jinkou: maybe(members({ rows: many(jinkouRow), nature: named(yes) })),
})
export type JieyouPanDisplay = Of<typeof display>

export const jieyouDisplayVersion = 'jieyou-display-v1'

const liuyaoDisplay = members({
  benGong: words,
  bianGong: words,
  /** The main hexagram's place in its palace, "一世卦". */
  guaXing: words,
  kongWang: words,
  /** The branch that the month breaks, and that of the body: "" where nobody says them. */
  yuePo: words,
  guaShen: words,
  /** Six lines, the top one first. Each needs its `bianYaoXiang`: whatever isn't "⚊" is drawn broken. */
  yaoDisplay: many(liuyaoRow),
})
export type JieyouLiuyaoDisplay = Of<typeof liuyaoDisplay>

/** GET /jieyou/records/{id}/pans. A chart that couldn't be cast is null, and the others stand. */
const bundle = members({
  question: words,
  gender: words,
  /** As in the record. */
  castTime: words,
  /** As asked; 0 in older records, which are cast by Beijing's clock. */
  zoneAhead: figure,
  ganzhi: pillars,
  pans,
  natalQimen: maybe(natalQimen),
  mingli: maybe(
    members({ birthTime: words, gender: words, bazi: maybe(natalBazi), ziwei: maybe(natalZiwei) }),
  ),
  display: maybe(display),
  liuyaoDisplay: maybe(liuyaoDisplay),
})
export type JieyouPanBundle = Of<typeof bundle>

export function readJieyouPanBundle(answer: unknown): JieyouPanBundle {
  if (!isRecord(answer) || !isRecord(answer.pans)) throw new UnreadableField('pans')
  return bundle(answer satisfies JsonRecord)
}
