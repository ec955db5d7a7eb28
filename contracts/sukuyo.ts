import type { DayDate } from './calendar.ts'
import { UnreadableField, asRecord, list, text } from './read.ts'
import { areGenerations, isMinor } from './relation.ts'
import { figure, many, maybe, members, oneOf, words, yes, type Of, type Shape } from './shape.ts'

/** 宿曜: the compute type "sukuyo". Dates are written as "2024-03-05", and no hour is asked. */

export interface SukuyoPerson {
  date: string
  /** May be empty in a request. */
  name: string
}

export interface SukuyoMatchInput {
  a: SukuyoPerson
  b: SukuyoPerson
  /** A key of `sukuyoSceneGroups`. */
  scene: string
  /** Who is the elder, the superior or the teacher. It says something in the scenes with a `senior`. */
  senior: 'a' | 'b'
}

export interface SukuyoRequests {
  chart: SukuyoPerson & { today: string }
  mansions: Record<never, never>
  match: SukuyoMatchInput & { today: string }
}

export interface SukuyoScene {
  key: string
  name: string
  /** What the senior of the two is called, where there is one. */
  senior?: string
}

/** As what two people are compared. The first group has no heading. */
export const sukuyoSceneGroups: readonly { name: string; scenes: readonly SukuyoScene[] }[] = [
  { name: '', scenes: [{ key: 'general', name: '综合' }] },
  {
    name: '感情',
    scenes: [
      { key: 'crush', name: '暧昧追求' },
      { key: 'lover', name: '恋人' },
      { key: 'spouse', name: '夫妻' },
      { key: 'ex', name: '前任复合' },
    ],
  },
  {
    name: '家庭',
    scenes: [
      { key: 'parent', name: '父母子女', senior: '长辈' },
      { key: 'sibling', name: '兄弟姐妹' },
      { key: 'inlaw', name: '婆媳翁婿', senior: '长辈' },
    ],
  },
  {
    name: '朋友',
    scenes: [
      { key: 'bestie', name: '闺蜜挚友' },
      { key: 'friend', name: '普通朋友' },
      { key: 'roommate', name: '室友' },
    ],
  },
  {
    name: '事业',
    scenes: [
      { key: 'boss', name: '上下级', senior: '上级' },
      { key: 'colleague', name: '同事' },
      { key: 'partner', name: '创业合伙' },
      { key: 'teacher', name: '师徒师生', senior: '师长' },
      { key: 'client', name: '客户甲乙方', senior: '客户' },
    ],
  },
]

/** Nobody is his own mother's elder, and no child teaches a grown-up. Null where the births don't tell. */
export function seniorByBirth(
  scene: string,
  [a, b]: readonly [DayDate, DayDate],
  today: DayDate,
): 'a' | 'b' | null {
  const isTold =
    ['parent', 'inlaw'].includes(scene) || (scene === 'teacher' && isMinor(a, today) !== isMinor(b, today))
  return isTold && areGenerations(a, b) ? (a.year < b.year ? 'a' : 'b') : null
}

const tone = oneOf('good', 'careful', 'mid')
export type SukuyoTone = Of<typeof tone>

const person = members({ date: words, name: words })
const named = maybe(members({ name: words }))

const mansion = members({
  /** "昴" */
  name: words,
  /** "昴宿" */
  full: words,
  /** "昴日鸡" */
  qin: words,
  quadrant: words,
  group: words,
  groupRule: words,
  palaces: many(words),
  stars: figure,
  /** Empty where no copy of the old text has it. */
  shape: words,
  deity: words,
  sutraBirth: words,
  dayPlain: words,
  sutraDay: words,
  sutraCloth: words,
})
export type SukuyoMansion = Of<typeof mansion>

const ringCell = members({
  /** Places ahead of the birth lodge, 0 to 26. */
  offset: figure,
  /** Among the lodges that "mansions" answers. */
  index: figure,
  name: words,
  role: words,
  tone,
  today: yes,
  partner: yes,
  /** Which of the six harms stands here, if any. */
  liuhai: words,
  /** How far the lodge is: "近", "中", "远". */
  band: words,
})
export type SukuyoRingCell = Of<typeof ringCell>

const guideRow = members({
  family: words,
  text: words,
  roles: many(members({ role: words, mansions: many(words) })),
})
export type SukuyoGuideRow = Of<typeof guideRow>

/** The first section of a reading leads it and has no group. */
const section = members({ key: words, title: words, text: words, group: words })
export type SukuyoReadingSection = Of<typeof section>

const calendarDay = members({
  date: words,
  lunarText: words,
  mansion: words,
  /** The weekday as one of the seven luminaries: "日", "月", "火" … */
  yao: words,
  dayName: words,
  special: named,
  personal: members({ role: words, tone, plain: words, liuhai: words }),
})
export type SukuyoCalendarDay = Of<typeof calendarDay>

const chart = members({
  action: words,
  input: person,
  person: members({ name: words, date: words, lunarText: words, birthYao: words, mansion }),
  today: members({
    mansion: words,
    personal: members({ role: words, tone, toneLabel: words, plain: words }),
  }),
  ring: many(ringCell),
  ringGuide: many(guideRow),
  reading: members({ sections: many(section) }),
  calendar: many(calendarDay),
  disclaimer: words,
})
export type SukuyoChart = Of<typeof chart>

const matchCell = members({
  offset: figure,
  index: figure,
  name: words,
  /** Where this lodge stands for the first and for the second person. */
  roleA: words,
  roleB: words,
  toneA: tone,
  toneB: tone,
  natalA: yes,
  natalB: yes,
})
export type SukuyoMatchCell = Of<typeof matchCell>

const direction = members({ role: words, friendly: yes })
const relation = members({
  family: words,
  band: words,
  verdict: members({ label: words }),
  /** What the second person is for the first, and the other way round. */
  ab: direction,
  ba: direction,
})

const matched = members({ name: words, mansion })
const dayRole = members({ role: words })

const matchDay = members({
  date: words,
  lunarText: words,
  mansion: words,
  yao: words,
  both: yes,
  a: dayRole,
  b: dayRole,
  special: named,
})

const match = members({
  action: words,
  input: members({ a: person, b: person, scene: words, senior: oneOf('b', 'a') }),
  a: matched,
  b: matched,
  ring: many(matchCell),
  relation,
  sceneName: words,
  pairDetail: many(members({ key: words, title: words, text: words })),
  guide: many(guideRow),
  reading: members({ sections: many(section) }),
  days: many(matchDay),
  disclaimer: words,
})
export type SukuyoMatchReport = Of<typeof match>

const mansions = members({ action: words, mansions: many(mansion) })
export type SukuyoMansions = Of<typeof mansions>

/** Without these nothing can be drawn. */
function answerTo<Answer>(action: string, needed: readonly string[], shape: Shape<Answer>): Shape<Answer> {
  return (answer) => {
    const raw = asRecord(answer)
    if (text(raw, 'action') !== action) throw new UnreadableField('action')
    for (const name of needed) if (!list(raw, name).length) throw new UnreadableField(name)
    return shape(answer)
  }
}

export const readSukuyoChart = answerTo('chart', ['ring', 'calendar'], chart)
export const readSukuyoMansions = answerTo('mansions', ['mansions'], mansions)
export const readSukuyoMatch = answerTo('match', ['ring', 'days'], match)
