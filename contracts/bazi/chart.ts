import { UnreadableField, asRecord, isRecord, type JsonRecord } from '../read.ts'
import {
  figure,
  many,
  maybe,
  members,
  named,
  oneOf,
  someMembers,
  words,
  yes,
  type Of,
  type Shape,
} from '../shape.ts'
import {
  assistShapes,
  pairShapes,
  tuiyunShapes,
  type BaziAssistReadings,
  type BaziPairReadings,
  type BaziTuiyunPage,
} from './assist.ts'

/** The compute type "bazi-result": a birth with its luck cycles and the readings of the auxiliary methods. */

export const baziResultVersion = 'bazi-result-v1'

/** [year, month 1 to 12, day, hour, minute] as the clock showed them: no time zone ever shifts them. */
export type ClockParts = [year: number, month: number, day: number, hour: number, minute: number]

export interface BaziChartRequest {
  birth: ClockParts
  /** By how many minutes `birth` is ahead of standard time, when a sundial's time was asked for. */
  sunAhead?: number
  now: ClockParts
  /** For the record only. */
  timeZone: string
  /** 1 male, 2 female. */
  gender: number
  /** 1: the day changes at 23:00. 2: at midnight (早晚子时). */
  sect: number
  unknownHour: boolean
  /** Positions in the lists of the chart on screen. A missing one means the current period, year, month or day. */
  selection?: BaziSelection
  action?: 'pair' | 'tuiyun'
  /** With "pair": the method that compares. */
  target?: BaziPairTarget
  opponent?: BaziOpponent
  /** With "tuiyun": the first of five years. */
  startYear?: number
}

export type BaziSelection = Partial<Record<'dayun' | 'liunian' | 'liuyue' | 'liuri', number>>
export type BaziPairTarget = 'lingshu' | 'xingzuo'

export interface BaziOpponent {
  birthYear: number
  birthMonth: number
  birthDay: number
  gender: number
}

// The four pillars. `time` is the hour pillar, empty while the hour is unknown.

const perPillar = <T>(shape: Shape<T>) => members({ year: shape, month: shape, day: shape, time: shape })

/** The elements as the app's colours are named. */
const element = oneOf('jin', 'mu', 'shui', 'huo', 'tu', '')

const hiddenStem = members({
  gan: words,
  /** The ten god in short form, such as "官". */
  shiShenSimple: words,
})

const basic = members({
  yearGan: words,
  yearZhi: words,
  monthGan: words,
  monthZhi: words,
  dayGan: words,
  dayZhi: words,
  timeGan: words,
  timeZhi: words,
  zodiac: words,
  /** "八" or "闰二", without 月. */
  lunarMonth: words,
  /** "十五". */
  lunarDay: words,
  unknownHour: yes,
  birthYear: figure,
  /** By which ages count; 0 in charts of older versions. */
  lunarYear: figure,
})

// Luck cycles

const dayunPeriod = members({
  /** Unique among the periods. */
  startYear: figure,
  endYear: figure,
  /** By the count in which a newborn is one (虚岁), like all ages here. */
  startAge: figure,
  endAge: figure,
  /** Both are empty for the years before the first luck cycle (童限). */
  gan: words,
  zhi: words,
  pillar: words,
  shiShen: words,
  isTongxian: yes,
  /** In force today: the luck changes on the day told by `qiYunMonth` and `qiYunDay`, not with the year. */
  isCurrent: yes,
})

const liunianYear = members({
  year: figure,
  age: figure,
  gan: words,
  zhi: words,
  shiShen: words,
  isCurrentYear: yes,
})

const liuyueMonth = members({
  /** 1 for the month of 寅, which begins with 立春, to 12. */
  month: figure,
  gan: words,
  zhi: words,
  shiShen: words,
  /** The 节 that begins it, with the day, such as "立春 2/4". */
  jieqi: words,
})

const liuriDay = members({
  /** "2/4". */
  dateShort: words,
  gan: words,
  zhi: words,
  shiShen: words,
})

const timingPillar = members({ gan: words, zhi: words, ganSs: words })

const timingColumns = members({
  curDayun: timingPillar,
  curLiunian: timingPillar,
  dayunCanggan: many(hiddenStem),
  liunianCanggan: many(hiddenStem),
  dayunNayin: words,
  liunianNayin: words,
  dayunChangSheng: words,
  liunianChangSheng: words,
  dayunZiZuo: words,
  liunianZiZuo: words,
  dayunKongWang: words,
  liunianKongWang: words,
  dayunShensha: many(words),
  liunianShensha: many(words),
  /** The element of each stem and of each branch. */
  ganColors: named(element),
  zhiColors: named(element),
})

const shenshaDetail = members({
  /** Unique in the list. */
  name: words,
  nature: oneOf('ji', 'xiong', 'zhong'),
  explanation: words,
})

const lunarInfo = members({
  lunarYear: figure,
  lunarMonth: figure,
  lunarDay: figure,
  isLeapMonth: yes,
})

const chartShapes = {
  basic,
  ganWuxing: perPillar(element),
  zhiWuxing: perPillar(element),
  shiShen: perPillar(
    members({
      /** "日元" for the day's stem. */
      ganSimple: words,
    }),
  ),
  hiddenGan: perPillar(many(hiddenStem)),
  naYin: perPillar(words),
  /** The growth stage of the day's stem at each branch (地势). */
  changSheng: perPillar(words),
  /** The growth stage of each stem on its own branch (自坐). */
  ziZuo: perPillar(words),
  kongWang: perPillar(words),
  /** Names; their explanations stand in `shenshaDetailList`. */
  shenSha: perPillar(many(words)),
  shenshaDetailList: many(shenshaDetail),
  specialPillars: members({ taiYuan: words, mingGong: words, shenGong: words }),
  taiYuanNayin: words,
  mingGongNayin: words,
  shenGongNayin: words,
  /** 旺相休囚死 of the five elements in the month of birth. */
  wangxiang: words,
  /** From the birth to the first luck cycle. All null when the hour is unknown. */
  qiYun: members({ startYear: maybe(figure), startMonth: maybe(figure), startDay: maybe(figure) }),
  /** The stems of the years in which the luck changes, such as "丁、壬", with month and day of the change. */
  qiYunTiangan: words,
  qiYunMonth: words,
  qiYunDay: words,
  /** The year in force today, which changes with 立春. Nobody else asks a clock for it. */
  currentYear: figure,
  daYun: many(dayunPeriod),
  /** The years of the selected period, its months and days; each list belongs to the selection in the one before. */
  liuNian: many(liunianYear),
  liuYue: many(liuyueMonth),
  liuRiList: many(liuriDay),
  currentDayunIndex: figure,
  currentLiunianIndex: figure,
  currentLiuyueIndex: figure,
  currentLiuriIndex: figure,
  currentDayun: maybe(dayunPeriod),
  currentLiunian: maybe(liunianYear),
  currentLiuyue: maybe(liuyueMonth),
  currentLiuri: maybe(liuriDay),
  timingColumns,
  lunarInfoEnhanced: lunarInfo,
  birthYear: figure,
  birthLunarMonth: figure,
  birthLunarDay: figure,
}

export type BaziChart = { [Name in keyof typeof chartShapes]: Of<(typeof chartShapes)[Name]> }
export type BaziBasic = BaziChart['basic']
export type BaziPerPillar<T> = { year: T; month: T; day: T; time: T }
export type BaziElement = Of<typeof element>
export type BaziHiddenStem = Of<typeof hiddenStem>
export type BaziDayunPeriod = Of<typeof dayunPeriod>
export type BaziLiunianYear = Of<typeof liunianYear>
export type BaziLiuyueMonth = Of<typeof liuyueMonth>
export type BaziLiuriDay = Of<typeof liuriDay>
export type BaziTimingColumns = Of<typeof timingColumns>
export type ShenshaDetail = Of<typeof shenshaDetail>

/** What the server sends. */
export interface BaziChartAnswer extends BaziChart, Partial<BaziAssistReadings> {
  version: typeof baziResultVersion
}
export interface BaziPairAnswer extends Partial<BaziPairReadings> {
  version: typeof baziResultVersion
}
export interface BaziTuiyunAnswer extends BaziTuiyunPage {
  version: typeof baziResultVersion
}

/** What the app asked for later and keeps with the chart for days without a network. */
export interface BaziLaterReadings {
  shenshuResult: JsonRecord
  lunduanResult: JsonRecord
  lunduanDuanyuData: JsonRecord
}

/** Whether the answer came from the device, and when that was kept, in ms. */
interface Snapshotted {
  offlineSnapshot: boolean
  snapshotTime?: number
}

/**
 * A chart as the result page takes it. The page copies every member into its own state, so none may ever be called
 * like a thing that the page keeps for itself (`name`, `gender`, `timestamp`, `activeTab`, `caseForm` …).
 */
export interface BaziChartResult extends BaziChartAnswer, Partial<BaziLaterReadings>, Snapshotted {}
export interface BaziPairResult extends BaziPairAnswer, Snapshotted {}
export interface BaziTuiyunResult extends BaziTuiyunAnswer, Snapshotted {}

export type BaziResultFor<Request extends BaziChartRequest> = Request extends { action: 'pair' }
  ? BaziPairResult
  : Request extends { action: 'tuiyun' }
    ? BaziTuiyunResult
    : BaziChartResult

const readChart = members(chartShapes)
const readAssist = someMembers(assistShapes)
const readAllAssist = members(assistShapes)
const readPair = someMembers(pairShapes)
const readTuiyun = members(tuiyunShapes)

/** A page before its chart: every member is there and empty. */
export const emptyBaziAnswer = (): Required<BaziChartAnswer> => ({
  version: baziResultVersion,
  ...readChart({}),
  ...readAllAssist({}),
})

export type BaziAnswer = BaziChartAnswer | BaziPairAnswer | BaziTuiyunAnswer

/** Throws when the answer is no answer to the request. Members that nobody knows are dropped. */
export function readBaziAnswer({ action }: Pick<BaziChartRequest, 'action'>, answer: unknown): BaziAnswer {
  const raw = asRecord(answer)
  if (raw.version !== baziResultVersion) throw new UnreadableField('version')
  const version = baziResultVersion
  if (action === 'pair') return { version, ...readPair(raw) }
  if (action === 'tuiyun') return { version, ...readTuiyun(raw) }
  if (!isRecord(raw.basic)) throw new UnreadableField('basic')
  return { version, ...readChart(raw), ...readAssist(raw) }
}
