import { figure, many, maybe, members, oneOf, words, yes, type Of } from '../shape.ts'

/** 河洛理数: the hexagrams of a birth and of its luck periods, years, months and days. */

/** Six values from the bottom line up, 1 for a yang line; empty when there is no figure to draw. */
const lines = many(figure)

/** Position of a line, 0 at the bottom. */
const position = figure

const gua = members({
  /** The full name, "水火既济". The texts of 一撮金 are found by it. */
  name: words,
  lines,
  /** 象义 */
  xiangyi: words,
  /** 易经断 */
  yijing: words,
  /** What its line says in today's words: some are hard, and nobody shall be left alone with them. */
  plain: words,
})

const yaoMark = members({ pos: position, type: oneOf('阳', '阴'), isYuantang: yes })

const momentGua = {
  guaName: words,
  guaShort: words,
  lines,
  /** The line that speaks for the time. Without it the page marks the 元堂. */
  yaoPos: maybe(position),
  yijing: words,
}

const liunianGua = members({ age: figure, yearGanZhi: words, ...momentGua })
const monthDayGua = members(momentGua)

const dayunGua = members({
  /** Such as "1-9岁". */
  period: words,
  /** Unique among the periods. */
  startAge: figure,
  guaName: words,
  guaShort: words,
  yaoName: words,
  yaoType: words,
  yaoPos: position,
  luck: words,
  /** "great", "good" or "neutral" choose the colour. */
  luckLevel: words,
  /** "先天卦", or "后天卦" for the periods of the later hexagram. */
  source: words,
  yijing: words,
  plain: words,
  liunianList: many(liunianGua),
})

const timing = members({
  matchedDayun: maybe(dayunGua),
  matchedLiunian: maybe(liunianGua),
  matchedLiuyue: maybe(monthDayGua),
  matchedLiuri: maybe(monthDayGua),
  /** The active line of the year, month and day hexagrams. */
  activeYuantang: position,
  allLiuyueGua: many(monthDayGua),
  allLiuriGua: many(monthDayGua),
})

export const readHeluoResult = members({
  /** "乾造" or "坤造". */
  genderLabel: words,
  /** Such as "中元". */
  sanYuan: words,
  isZhizun: yes,
  yearGanzhi: words,
  monthGanzhi: words,
  dayGanzhi: words,
  hourGanzhi: words,
  tianShu: figure,
  diShu: figure,
  tianGuaName: words,
  diGuaName: words,
  tianGuaNum: figure,
  diGuaNum: figure,
  /** How the numbers came about; line breaks are kept. */
  numDetail: words,
  xiantian: gua,
  houtian: gua,
  xiantianYao: many(yaoMark),
  houtianYao: many(yaoMark),
  yuantang: members({ name: words, yaoType: words }),
  xtYuantang: maybe(position),
  htYuantang: maybe(position),
  /** 值年断 */
  zhinian: words,
  dayunList: many(dayunGua),
  timing,
})

export type HeluoResult = Of<typeof readHeluoResult>
export type HeluoGua = Of<typeof gua>
export type HeluoYaoMark = Of<typeof yaoMark>
export type HeluoDayunGua = Of<typeof dayunGua>
export type HeluoLiunianGua = Of<typeof liunianGua>
export type HeluoMonthDayGua = Of<typeof monthDayGua>
export type HeluoTiming = Of<typeof timing>
