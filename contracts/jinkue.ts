import { readAnswer } from './answer.ts'
import type { MinuteDate } from './calendar.ts'
import { UnreadableField, asRecord, flag, list, record, type JsonRecord } from './read.ts'
import { asItStands, many, maybe, members, named, oneOf, words, yes, type Of, type Shape } from './shape.ts'

/**
 * 金口诀: the compute types "jinkue" (a lesson) and "jinkue-page" (what the result page asks about it), and the
 * requests below /paipan. Four positions make up a lesson: 人元 `renyuan`, 贵神 `guishen`, 将神 `jiangshen` and 地分,
 * whose branch is `difen` and whose position is `difenDisplay`.
 */

export const jinkuePositions = ['renyuan', 'guishen', 'jiangshen', 'difenDisplay'] as const
export type JinkuePositionKey = (typeof jinkuePositions)[number]

// ---- The lesson ----

export interface JinkueLessonRequest {
  action: 'computeKeshi'
  view?: 'page-v3'
  dayGan: string
  dayZhi: string
  monthZhi: string
  hourZhi: string
  hour: number
  difen: string
  yearGan: string
  yearZhi: string
  monthGan: string
  hourGan: string
  lunarMonth: number
  /** "jiaojie" when absent. */
  huanjiangMode?: 'jiaojie' | 'zhongqi'
  /** "niuyang" when absent. */
  guirenMode?: 'niuyang' | 'jianniuyang'
  /** "maoyou" when absent. */
  guishenType?: 'maoyou' | 'day' | 'night'
  /**
   * The clock of the cast. With it the server finds pillars, term and general to the minute itself; without it the
   * branches above count, and the general is the one of `monthZhi`.
   */
  year?: number
  month?: number
  day?: number
  minute?: number
  /** By how many minutes the moment is ahead of standard time, when a sundial's time was asked for. */
  sunAhead?: number
}

/** One of the four rows. 人元 has no branch, 地分 no stem; only 贵神 and 将神 have a name. */
export const keshiPosition = members({
  gan: words,
  zhi: words,
  /** The spirit's or the general's name, as in "太常" and "河魁". */
  name: words,
  ganzhi: words,
  wuxing: words,
  yinyang: words,
  /** Both strengths in words, for readers of plain text. */
  wuxingStatus: words,
  /** 旺, 相, 休, 囚 or 死 among the four positions. */
  wuxingStatusInner: words,
  /** The same by the month. */
  wuxingStatusOuter: words,
  /** The position that the reading starts from (用爻): 贵神 or 将神. */
  isYong: yes,
  isKong: yes,
  motionTagsArr: many(words),
  shensha: many(words),
})
export type KeshiPosition = Of<typeof keshiPosition>

const fourPositions = {
  renyuan: keshiPosition,
  guishen: keshiPosition,
  jiangshen: keshiPosition,
  difenDisplay: keshiPosition,
}

const relation = members({ rel: words, duanyu: words })
const timing = members({ method: words, result: words, note: words })
export type JinkueRelation = Of<typeof relation>
export type JinkueTiming = Of<typeof timing>

const dunfaView = members({
  result: members({
    title: words,
    /** Further iterations stand beside this one, up to 11. */
    canIterate: yes,
    keshi: many(
      members({
        label: words,
        gan: words,
        zhi: words,
        name: words,
        wuxing: words,
        /** The stem differs from the lesson's. */
        changed: yes,
        note: words,
      }),
    ),
    duanyu: words,
    extra: many(members({ label: words, value: words })),
  }),
  /** Goes into the follow-up request as it stands. */
  assist: asItStands,
})
export type JinkueDunfaView = Of<typeof dunfaView>

/** By kind ("shensha" or "motion"), position and name: what the sheet of a spirit or a motion tag says. */
const details = named(named(named(members({ title: words, lines: many(words) }))))
export type JinkueDetails = Of<typeof details>

const lesson = members({
  ...fourPositions,
  yongYao: members({ key: oneOf('guishen', 'jiangshen', 'difen', ''), summary: words }),
  jieqiDisplay: words,
  /** The month's general, as in "戌 河魁". */
  yuejiang: words,
  /** The day's void branches, as in "戌亥". */
  rikong: words,
  /** The pillar that opens the day's decade, as in "甲子". */
  xunshou: words,
  /** The element that this decade lacks, "无" when it lacks none. */
  sidaKongwang: words,
  /** Begins with "动象：" when anything moves. */
  motionSummary: words,
  /** "xiong" marks a malefic spirit. */
  shenshaNatureView: named(members({ key: words, label: words })),
  /** From a spirit's name to its style class, "shensha-xiong" or "". */
  chuanrenShenshaClasses: named(words),
  siweiGuanxi: many(relation),
  yingqi: many(timing),
  /**
   * By method ("renyuan", "yishen", "huanjiang", "tianqi") and iteration, from "1". A method that no book explains is
   * absent, and has no button.
   */
  dunfaViews: named(named(dunfaView)),
  publicDetails: details,
})
export type JinkueLesson = Of<typeof lesson>

export function readJinkueLesson(answer: unknown): JinkueLesson {
  const raw = asRecord(answer)
  record(raw, 'yongYao')
  for (const position of jinkuePositions) record(raw, position)
  return lesson(raw)
}

// ---- The reading ----

const section = members({
  label: words,
  text: words,
  /** "shensha_overlay": the text has one line for each spirit. */
  source: words,
  verse_text: words,
  analysis: words,
  categoryBreakdown: named(words),
  shenshaOverlay: many(words),
})
export type JinkueSection = Of<typeof section>

const labelled = members({ label: words, text: words })

export const practicalReadingSource = 'server-practical-duanyu'

/** Whatever the rules don't say is empty, and the page leaves it out. */
export const jinkueReading = members({
  answer: readAnswer,
  keTi: words,
  fandingFanwei: words,
  conclusionText: words,
  yongYaoSummary: words,
  yongYaoQushiText: words,
  kongSummary: words,
  motionSummary: words,
  matterCategory: words,
  sourceText: words,
  source: words,
  siweiRelations: many(relation),
  yingqiItems: many(timing),
  integratedItems: many(labelled),
  integratedText: words,
  combinedSections: many(section),
  primaryGejuItems: many(labelled),
  ironVerdict: maybe(
    members({
      headline: words,
      gate: many(members({ flag: words, basis: words, verdict: words })),
      steps: many(members({ no: words, step: words, basis: words, verdict: words })),
      cautions: many(words),
      remedy: many(words),
    }),
  ),
  missing: yes,
})
export type JinkueReading = Of<typeof jinkueReading>

/** What a reading is made from: the lesson on the screen and the matter. */
export interface JinkueReadingExtra extends Record<JinkuePositionKey, KeshiPosition> {
  yongYaoSummary: string
  motionSummary: string
  yongYaoKey: string
  rikong: string
  dayGan: string
  matter: string
  topic: string
  siweiGuanxi: JinkueRelation[]
  yingqi: JinkueTiming[]
  /** The clock of the cast: an answer names dates by it. */
  moment?: MinuteDate
}

/** POST /paipan/jinkue-practical-assist. The AI chat page reads it too. */
export interface JinkuePracticalRequest extends JinkueReadingExtra {
  yearGan: string
  yearZhi: string
  monthGan: string
  monthZhi: string
  dayZhi: string
  hourGan: string
  hourZhi: string
  ganZhi: Record<'year' | 'month' | 'day' | 'hour', string>
  yuejiang: string
  xunshou: string
  sidaKongwang: string
  shensha: Record<'renyuan' | 'guishen' | 'jiangshen' | 'difen', string>
  keTi: string
  fandingFanwei: string
  kongSummary: string
  yongYaoQushiText: string
  siweiRelations: JinkueRelation[]
  yingqiItems: JinkueTiming[]
  gender: string
}

export function readJinkuePractical(answer: unknown): JinkueReading {
  return jinkueReading(record(asRecord(answer), 'jieshuoData'))
}

// ---- What the page asks about its lesson ----

export const jinkuePageVersion = 'jinkue-page-v1'

/** The lesson as the page holds it. */
export interface JinkuePageData extends Record<JinkuePositionKey, KeshiPosition> {
  renyuanShenshaArr: string[]
  guishenShenshaArr: string[]
  jiangshenShenshaArr: string[]
  difenShenshaArr: string[]
  matter: string
  topic: string
}

export interface JinkuePageRequests {
  details: { data: JinkuePageData }
  supplement: { data: JinkuePageData; existing: JinkueSection[] }
  jieshuo: { items: JinkueAssistItem[]; extra: JinkueReadingExtra }
}
export type JinkuePageAction = keyof JinkuePageRequests

const pageValues = {
  details,
  supplement: many(section),
  jieshuo: jinkueReading,
} satisfies Record<JinkuePageAction, Shape<unknown>>

export interface JinkuePageAnswer<Action extends JinkuePageAction> {
  version: typeof jinkuePageVersion
  value: Of<(typeof pageValues)[Action]>
  /** False when the details are only the short ones. */
  knowledgeAvailable: boolean
}

export const readJinkuePage =
  <Action extends JinkuePageAction>(action: Action) =>
  (answer: unknown): JinkuePageAnswer<Action> => {
    const raw = asRecord(answer)
    if (raw.version !== jinkuePageVersion) throw new UnreadableField('version')
    return {
      version: jinkuePageVersion,
      value: pageValues[action](raw.value) as Of<(typeof pageValues)[Action]>,
      knowledgeAvailable: flag(raw, 'knowledgeAvailable', true),
    }
  }

// ---- The requests beside it ----

const assistItem = members({ id: words, title: words, lines: many(labelled) })
export type JinkueAssistItem = Of<typeof assistItem>

/** POST /paipan/jinkue-fengshui-assist. An empty list is a whole answer: there is nothing to add. */
export const readJinkueAssistItems = (answer: unknown): JinkueAssistItem[] =>
  list(asRecord(answer), 'items').map(assistItem)

const dunfaDuanyu = members({ name: words, duanyu: words })
export interface JinkueDunfaAssist {
  matchedDuanyu: Of<typeof dunfaDuanyu>[]
  extra: JsonRecord
}

/** POST /paipan/jinkue-dunfa-assist, asked with the `assist` of a view. */
export function readJinkueDunfaAssist(answer: unknown): JinkueDunfaAssist {
  const raw = asRecord(answer)
  return { matchedDuanyu: list(raw, 'matchedDuanyu').map(dunfaDuanyu), extra: asItStands(raw.extra) }
}

/** POST /paipan/jinkue-fangwei-fengshui */
export interface JinkueFangweiRequest {
  dayGan: string
  /** Branch of the position that the reading starts from, "" when there is none. */
  yongYaoZhi: string
}

export const readJinkueFangwei = members({
  fangweiShensha: many(members({ name: words, fang: words, duanyu: words })),
  changsheng: maybe(members({ state: words, duanyu: words })),
})
export type JinkueFangwei = Of<typeof readJinkueFangwei>
