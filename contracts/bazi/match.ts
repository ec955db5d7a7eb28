import { UnreadableField, asRecord, isRecord } from '../read.ts'
import { askedRelation, type Relation } from '../relation.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of, type Shape } from '../shape.ts'

/** Two persons side by side: the compute types "hehun" (the classical rules) and "match-compare" (the other methods). */

/** One person as the matching pages hand him on. */
export interface BaziMatchPerson {
  name: string
  yearGan: string
  yearZhi: string
  monthGan: string
  monthZhi: string
  dayGan: string
  dayZhi: string
  timeGan: string
  timeZhi: string
  /** The same as `timeGan` and `timeZhi`. */
  hourGan: string
  hourZhi: string
  /** The clock at birth, by the solar calendar. */
  year: number
  month: number
  day: number
  hour: number
  minute: number
  gender: '男' | '女'
  lunarYear: number
  lunarMonth: number
  lunarDay: number
  isLeap: boolean
}

/** Genders are 1 for male and 2 for female. */
export interface HehunRequest {
  baziA: BaziMatchPerson
  baziB: BaziMatchPerson
  genderA: number
  genderB: number
  /** What it is asked for. Older servers answer as for a marriage. */
  matchType?: 'zonghe' | MatchCompareRequest['matchType']
  /** What their roles tell. */
  relation?: Relation | null
}

export interface MatchCompareRequest {
  action: 'compare'
  fullA: BaziMatchPerson
  fullB: BaziMatchPerson
  genderA: number
  genderB: number
  matchType: 'hunpei' | 'hezuo' | 'hehuo'
  /** The total score of "hehun". */
  oldScore: number
  year: number
  relation?: Relation | null
}

/** In the order in which the rules are listed. */
export const hehunRules = [
  'shengxiao',
  'nayin',
  'hungong',
  'shizhu',
  'nianzhu',
  'yongshen',
  'shishen',
  'tiaohou',
  'kongwang',
  'xingge',
  'taohua',
  'shensha',
] as const
export type HehunRule = (typeof hehunRules)[number]

/** In the order of their cards. */
export const compareMethods = [
  'chenggu',
  'zhangpanjue',
  'yizhangjing',
  'lingshu',
  'xingzuo',
  'jiuxing',
  'tuiyun',
  'heluo',
  'fendinging',
  'gongdu',
] as const
export type CompareMethod = (typeof compareMethods)[number]

const forEach = <Key extends string, T>(keys: readonly Key[], shape: Shape<T>) =>
  members(Object.fromEntries(keys.map((key) => [key, shape])) as Record<Key, Shape<T>>)

const hehunItem = members({ name: words, score: figure, pass: yes, detail: words })

/** How often 金木水火土 stand in the pillars. */
const elementCounts = named(figure)

const mangpaiKoujue = members({
  nianming: maybe(members({ maleWuxing: words, femaleWuxing: words, text: words })),
  nayin: maybe(
    members({
      male: members({ nayin: words }),
      female: members({ nayin: words }),
      /** The relation "最怕" is a warning. */
      xiangke: maybe(members({ relation: words, judgment: words })),
    }),
  ),
  zongjue: maybe(members({ title: words, steps: many(words) })),
})

const hehun = members({
  totalScore: figure,
  level: words,
  /** Whose grades `level` is one of. Older servers judge every pair as a couple, whatever was asked. */
  gradedAs: oneOf('bond', 'partners', 'marriage'),
  summary: words,
  /** Null for a rule that the server didn't judge. */
  dimensions: forEach(hehunRules, maybe(hehunItem)),
  wuxing: maybe(members({ wxA: elementCounts, wxB: elementCounts })),
  advice: many(words),
  /** Rules met, of `totalCount`; null when they weren't counted. */
  passCount: maybe(figure),
  totalCount: figure,
  /** As what they were judged. Older servers don't say it. */
  relation: (value): Relation | null => askedRelation({ relation: value }),
  mangpaiKoujue: maybe(mangpaiKoujue),
})

export type HehunResult = Of<typeof hehun>
export type HehunItem = Of<typeof hehunItem>
export type MangpaiKoujue = Of<typeof mangpaiKoujue>

/** What the server sends: the element counts stand among the rules. */
export interface HehunAnswer extends Omit<HehunResult, 'dimensions' | 'wuxing'> {
  dimensions: Partial<Record<HehunRule, HehunItem>> & Pick<HehunResult, 'wuxing'>
  /** They are no couple and no partners. Older pages don't read `relation`, and would head a father and his daughter 合婚. */
  isOfKin: boolean
}

export function readHehunResult(answer: unknown): HehunResult {
  const raw = asRecord(answer)
  if (!Number.isFinite(raw.totalScore)) throw new UnreadableField('totalScore')
  return hehun({ ...raw, wuxing: isRecord(raw.dimensions) ? raw.dimensions.wuxing : null })
}

/** What a method found for a person: a text, or a record whose known members the card turns into one line. */
const personData: Shape<string | Record<string, unknown> | null> = (value) =>
  typeof value === 'string' || isRecord(value) ? value : null

const compareItem = members({
  name: words,
  icon: words,
  /** 0 to 100. */
  score: figure,
  label: words,
  details: words,
  dataA: personData,
  dataB: personData,
})

/** A wash of the colour is made by adding two digits to it, so anything else counts as none. */
const sixDigitColor: Shape<string> = (value) =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value) ? value : ''

const matchCompare = members({
  comparison: members({ dimensions: forEach(compareMethods, maybe(compareItem)) }),
  final: members({
    /** 0 to 100, made from the two below. */
    finalScore: figure,
    color: sixDigitColor,
    level: words,
    label: words,
    oldScore: figure,
    newScore: figure,
  }),
})

export type MatchCompareResult = Of<typeof matchCompare>
export type MatchCompareItem = Of<typeof compareItem>

export function readMatchCompareResult(answer: unknown): MatchCompareResult {
  const raw = asRecord(answer)
  for (const name of ['comparison', 'final']) if (!isRecord(raw[name])) throw new UnreadableField(name)
  return matchCompare(raw)
}
