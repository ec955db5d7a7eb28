import { figure, many, maybe, members, named, oneOf, words, yes, type Of } from '../shape.ts'
import { readHeluoResult } from './heluo.ts'
import { readYizhangjingResult } from './yizhangjing.ts'

/**
 * What the auxiliary methods say about a birth. Each method is one file of the server, found by its place, and gives
 * the members named here:
 *
 * | server/methods/bazi/assist/… | members of the answer |
 * |---|---|
 * | fendinging.ts | `fendinging` |
 * | tuiyun.ts | `tuiyunData`; its `years(cast, startYear)` the five-year page |
 * | chenggu.ts | `chengguResult` |
 * | zhangpanjue.ts | `zhangpanjueResult`, `zpjStarBasic` |
 * | jiuxing.ts | `jiuxingResult`, `nextYearResult`, `solutionMethods` |
 * | chuangong.ts | `chuangongResult`, `chuangongChart`, `nextYearChuangong`, `nextYearChuangongChart` |
 * | gongdu.ts | `gongduResult` |
 * | xingzuo.ts | `xingzuoJiedu`, `xingzuoName`; its `pair(cast, other)` the comparison |
 * | transits.ts | `transitProfile` |
 * | lingshu.ts | `lingshuResult`; its `pair(cast, other)` the comparison |
 * | heluo.ts | `heluoResult` |
 * | yizhangjing.ts | `yizhangjingResult` |
 * | stage.ts | `stageNote` |
 *
 * Each exports `compute(cast)`. A method that can't speak, say because the hour is unknown, gives {}. Two files are
 * still missing: fendinging.ts waits for a reliable text of the hundred verses, chuangong.ts for the rule by which the
 * palaces are counted.
 */

/** A paragraph under its heading. */
const passage = members({ title: words, text: words })
const labelled = members({ label: words, value: words })

// 分定经

const fendinging = members({
  num: words,
  gua: words,
  /** Year stem and hour stem. */
  key: words,
  geju: words,
  shichenXing: words,
  shichenJie: words,
  panduan: words,
  gejushi: words,
  jiye: words,
  xiongdi: words,
  xingcang: words,
  hunyin: words,
  zixi: words,
  shoucheng: words,
})

// 推运占, with 称骨 and 掌判诀

const yearFortune = { yunqiNum: words, liunianName: words, yunqiGuaci: words, liunianGuaci: words }

const tuiyunData = members({ age: figure, lunarMonth: figure, lunarDay: figure, ...yearFortune })
const tuiyunYear = members({ year: figure, age: figure, ...yearFortune })

const chengguResult = members({
  /** Liang, for comparing and drawing. */
  weight: figure,
  /** Such as "四两二钱". */
  totalDisplay: words,
  level: words,
  levelLabel: words,
  levelColor: words,
  /** "男" or "女". */
  gender: words,
  /** The verse itself. */
  poem: words,
  /** What the verse says, retold. */
  meaning: words,
})

const zhangpanjueResult = members({
  genderLabel: words,
  qualityInfo: maybe(members({ level: words, quality: figure, desc: words })),
  stars: many(words),
  starCounts: named(figure),
  yearStar: words,
  monthStar: words,
  dayStar: words,
  hourStar: words,
  interpretations: many(members({ star: words, degreeVerse: words })),
})

// 九星照命 and 串宫

const jiuxingStar = members({
  name: words,
  luckText: words,
  wuxing: words,
  duanyu: maybe(members({ male: words, female: words, advice: words })),
})

const yearReading = {
  age: figure,
  star: jiuxingStar,
  liunianNayin: words,
  liunianZhuyun: words,
  tianAnalysis: words,
  diAnalysis: words,
  zongheAnalysis: words,
}

const jiuxingResult = members({
  genderText: words,
  ...yearReading,
  enriched: maybe(
    members({
      alias: maybe(members({ alias: words })),
      gejue: words,
      xiangxi: maybe(members({ title: words, ancientText: words })),
      /** "躲", or another word for going along with the star. */
      action: words,
      duxingText: words,
      huajieText: words,
    }),
  ),
  birthNayin: words,
})

const nextYearResult = members({ year: figure, yearGanzhi: words, ...yearReading })
const solutionMethod = members({ title: words, desc: words })

const chuangong = {
  zhaoming: words,
  chuangong: words,
  luckText: words,
  chuangongInfo: maybe(members({ typeText: words, desc: words })),
  duanyu: maybe(members({ general: words, detail: words, advice: words })),
}
const chuangongResult = members(chuangong)
const nextYearChuangong = members({ year: figure, age: figure, ...chuangong })

const chuangongPalace = members({
  palace: words,
  ganZhi: words,
  spirit: words,
  phase: words,
  /** "吉", "凶" or another word. */
  fortuneLevel: words,
})
const chuangongChart = members({ targetYear: figure, fateGanZhi: words, palaces: many(chuangongPalace) })

// 宫度论命: the degree of the sun and of the life palace on the twelve branches

const gongdu = {
  /** A branch. */
  gong: words,
  /** 0 to 29. */
  du: figure,
}

const gongduResult = members({
  /** The life palace. */
  ...gongdu,
  /** Lord of the palace, one of the seven 政. */
  lord: words,
  /** The lodge in which the degree lies, with the degree within it, such as "角3度"; "" when it isn't worked out. */
  mansion: words,
  sun: members(gongdu),
  /** How it was found, step by step. */
  steps: many(words),
  sections: many(passage),
})

// 星座解读

const relation = members({
  key: words,
  label: words,
  /** Signs that go well together in this relation, with their dates. */
  tags: many(members({ name: words, dates: words })),
  text: words,
})

const xingzuoJiedu = members({
  element: oneOf('火', '土', '风', '水', ''),
  name: words,
  symbol: words,
  dateRange: words,
  badges: many(words),
  attributes: many(labelled),
  keywords: many(labelled),
  lucky: many(labelled),
  /** What people of the element have in common. */
  elementTraits: many(words),
  /** The three thirds of the sign; `isOwn` marks the one of the birth. */
  decans: many(
    members({
      title: words,
      badge: words,
      isOwn: yes,
      tags: many(words),
      traits: many(members({ label: words, tags: many(words) })),
      advice: words,
    }),
  ),
  themes: many(members({ icon: words, name: words, text: words })),
  /** Where the planets stood at birth. */
  planets: many(members({ icon: words, planet: words, sign: words, text: words })),
  planetsNote: words,
  rulers: many(members({ kind: words, planet: words, meaning: words })),
  /** The sign and the one across the sky. */
  axis: many(members({ label: words, sign: words, brief: words, text: words })),
  coreMessage: words,
  advancedFocus: words,
  weekly: many(members({ description: words, advice: words })),
  /** One for each entry of `weekly`. */
  weeklyDateRanges: many(words),
  relations: many(relation),
})

const transitProfile = members({
  /** When the positions hold, and from where the houses are counted. */
  note: words,
  planets: many(
    members({
      symbol: words,
      name: words,
      /** Such as "双鱼座 12°". */
      position: words,
      house: words,
      aspect: maybe(members({ name: words, isHard: yes })),
      retrograde: yes,
      brief: words,
      detail: words,
      retrogradeNote: words,
      advice: words,
    }),
  ),
})

// 生命灵数

const lingshuResult = members({
  /** 1 to 9, or 11, 22 and 33. */
  lifePathNumber: figure,
  /** Such as "1+9+9+0+5+6=30，3+0=3". */
  derivation: words,
  title: words,
  birthdayNumber: figure,
  /** How often each digit from 1 to 9 stands in the birth date, in this order. */
  counts: many(figure),
  missingNumbers: many(figure),
  /** Filled lines of the three by three grid. */
  lines: many(members({ numbers: words, name: words, text: words })),
  keywords: many(words),
  sections: many(passage),
})

// Comparison with a second person

const compatibility = members({
  /** 0 to 100. */
  score: figure,
  label: words,
  sections: many(members({ key: words, title: words, text: words, score: maybe(figure) })),
  /** The love pairing. It is shown for partners only; others see the comparison of their views of love. */
  love: maybe(passage),
})

/** Each member is null where its method has nothing to say. */
export const assistShapes = {
  fendinging: maybe(fendinging),
  tuiyunData: maybe(tuiyunData),
  chengguResult: maybe(chengguResult),
  zhangpanjueResult: maybe(zhangpanjueResult),
  zpjStarBasic: named(words),
  jiuxingResult: maybe(jiuxingResult),
  nextYearResult: maybe(nextYearResult),
  solutionMethods: many(solutionMethod),
  chuangongResult: maybe(chuangongResult),
  chuangongChart: maybe(chuangongChart),
  nextYearChuangong: maybe(nextYearChuangong),
  nextYearChuangongChart: maybe(chuangongChart),
  gongduResult: maybe(gongduResult),
  xingzuoJiedu: maybe(xingzuoJiedu),
  xingzuoName: words,
  transitProfile: maybe(transitProfile),
  lingshuResult: maybe(lingshuResult),
  heluoResult: maybe(readHeluoResult),
  yizhangjingResult: maybe(readYizhangjingResult),
  /** Which part of a life the methods speak of, for a child and for the old; "" between. */
  stageNote: words,
  /** 盲派 and 格局. They need the judgement of the chart and are null until the server has it. */
  blindAnalysis: maybe(many(passage)),
  patternAnalysis: maybe(many(passage)),
}

/** The five-year page of 推运占. */
export const tuiyunShapes = { tuiyunYearsList: many(tuiyunYear), tuiyunYearsTitle: words }

/** An answer about a pair has the members of the method that was asked. */
export const pairShapes = {
  vsLingshuResult: maybe(lingshuResult),
  vsLingshuCompat: maybe(compatibility),
  vsXingzuoResult: maybe(xingzuoJiedu),
  vsXingzuoCompat: maybe(compatibility),
  lovePhilosophy: words,
}

type Members<Shapes> = { [Name in keyof Shapes]: Of<Shapes[Name]> }

export type BaziAssistReadings = Members<typeof assistShapes>
export type BaziTuiyunPage = Members<typeof tuiyunShapes>
export type BaziPairReadings = Members<typeof pairShapes>

export type Passage = Of<typeof passage>
export type Labelled = Of<typeof labelled>
export type FendingingResult = Of<typeof fendinging>
export type TuiyunReading = Of<typeof tuiyunData>
export type TuiyunYear = Of<typeof tuiyunYear>
export type ChengguResult = Of<typeof chengguResult>
export type ZhangpanjueResult = Of<typeof zhangpanjueResult>
export type JiuxingStar = Of<typeof jiuxingStar>
export type JiuxingResult = Of<typeof jiuxingResult>
export type NextYearFortune = Of<typeof nextYearResult>
export type SolutionMethod = Of<typeof solutionMethod>
export type ChuangongResult = Of<typeof chuangongResult>
export type ChuangongPalace = Of<typeof chuangongPalace>
export type ChuangongChart = Of<typeof chuangongChart>
export type XingzuoJiedu = Of<typeof xingzuoJiedu>
export type TransitProfile = Of<typeof transitProfile>
export type LingshuResult = Of<typeof lingshuResult>
export type PairCompatibility = Of<typeof compatibility>
