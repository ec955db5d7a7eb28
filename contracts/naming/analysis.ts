import type { CastTime, MinuteDate } from '../calendar.ts'
import { asRecord, number, record } from '../read.ts'
import { figure, many, maybe, members, named, oneOf, words, type Of } from '../shape.ts'
import type { NamingBasic } from './proposals.ts'

/** The compute type "nameAnalysis": what is said of a whole name. A section may be missing. */

export interface NameAnalysisRequest {
  action: 'analyze'
  fullName: string
  yearZhi: string | null
  basic: NamingBasic | null
  birthMonth: number
  birthDay: number
  currentAge: number
  gender: 'male' | 'female'
  /** The whole moment: on the day on which the sun changes its sign, the hour decides. */
  birth: MinuteDate & Partial<Pick<CastTime, 'sunAhead'>>
}

const partRule = members({ reason: words, radicals: many(words) })

const zodiac = members({
  shengxiao: words,
  totalScore: figure,
  sanhe: many(words),
  liuhe: words,
  sanHui: many(words),
  xiChong: words,
  xiangHai: words,
  chars: many(
    members({
      char: words,
      zodiacScore: figure,
      /** Old strokes. */
      stroke: figure,
      wuxing: words,
      radical: words,
      favorable: many(partRule),
      unfavorable: many(partRule),
    }),
  ),
  suggestions: many(words),
})

const sixRelations = members({
  shengxiao: words,
  summary: members({ good: figure, neutral: figure, bad: figure }),
  positions: many(
    members({
      label: words,
      char: words,
      zodiacScore: figure,
      desc: words,
      ageRange: words,
      relations: many(members({ label: words, level: words, verdict: words })),
    }),
  ),
})

const bazi = members({
  score: figure,
  dayGan: words,
  dayWuxing: words,
  shenQiangRuo: words,
  yueLing: words,
  tongDangPct: figure,
  yiDangPct: figure,
  wuxingCount: named(figure),
  lackWuxing: many(words),
  xiyong: many(words),
  jishen: many(words),
  charAnalysis: many(
    members({ char: words, wuxing: words, status: oneOf('good', 'bad', 'neutral'), desc: words }),
  ),
})

const sound = members({
  score: figure,
  charDetails: many(members({ char: words, pinyin: words, toneLabel: words })),
  /** "平" or "仄" for each character. */
  pingze: many(words),
  issues: many(words),
})

const hexagram = members({
  benMingGua: members({
    fullName: words,
    upperName: words,
    upperElement: words,
    lowerName: words,
    lowerElement: words,
    desc: words,
  }),
  /** As written today: of the whole name, and of the given one. */
  totalStrokes: figure,
  nameStrokes: figure,
  daYunList: many(members({ startAge: figure, endAge: figure, fullName: words, desc: words })),
  currentDaYun: maybe(members({ startAge: figure, desc: words })),
  currentLiuNian: many(members({ age: figure, yaoName: words, yaoValue: words, phase: words, label: words })),
  currentAge: figure,
})

/** `type` is its luck; `basis` tells which strokes were added up. */
const strokeNumber = members({ heShu: words, gua: words, type: words, text: words, basis: words })

const shuli = members({
  strokeBasis: words,
  zongGe: figure,
  zong: strokeNumber,
  renGe: figure,
  ren: strokeNumber,
  diGe: figure,
  di: strokeNumber,
  cha: maybe(members({ value: words, text: words })),
  stars: maybe(members({ ren: words, zong: words })),
})

const constellation = members({
  constellation: maybe(members({ name: words, element: words, traits: words })),
  nayinWuxing: words,
  wuxingFortune: words,
  constellationFortune: maybe(members({ title: words, desc: words })),
})

const nameAnalysis = members({
  totalScore: figure,
  /** 极佳, 优秀, 良好, 中等, 偏差 or 不佳 */
  grade: words,
  scores: members({ zodiac: figure, bazi: figure, sound: figure }),
  zodiac: maybe(zodiac),
  sixRelations: maybe(sixRelations),
  bazi: maybe(bazi),
  sound: maybe(sound),
  hexagram: maybe(hexagram),
  shuli: maybe(shuli),
  constellation: maybe(constellation),
  suggestions: many(words),
})
export type NameAnalysisResult = Of<typeof nameAnalysis>

/** Without its scores it is no analysis. */
export function readNameAnalysis(answer: unknown): NameAnalysisResult {
  const raw = asRecord(answer)
  number(raw, 'totalScore')
  record(raw, 'scores')
  return nameAnalysis(raw)
}
