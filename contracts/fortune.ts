import { UnreadableField, asRecord, integer, record } from './read.ts'
import { many, maybe, members, words, yes, type Of } from './shape.ts'

/** POST /api/v2/fortune/card: the day as it goes with somebody's birth. The server writes every text of it. */

export const fortuneViewVersion = 2

/** Somebody's birth as the device keeps it. */
export interface FortuneProfile {
  /** Empty when nobody knows a name worth showing. */
  name: string
  gender: '男' | '女'
  /** Solar, "1990-05-03". */
  birthDate: string
  /** "08:30", or "" when the hour isn't known. */
  birthTime: string
  /** Its clocks may have been ahead for the summer. */
  birthPlace?: string
  setupDone: true
  /** When it was last changed, in milliseconds. */
  updateTime: number
}

/** The current year's 五运六气 for somebody, as its page hands it over. */
export const wuyunSummary = members({
  ganzhi: words,
  fortune: words,
  celestial: words,
  terrestrial: words,
  qiStep: words,
  overlay: words,
  innate: maybe(members({ primaryName: words, primaryColor: words, secondaryName: words })),
  compare: maybe(
    members({
      riskLevel: words,
      riskColor: words,
      warnings: many(words),
      benefits: many(words),
      suggestions: many(words),
    }),
  ),
  enhanced: maybe(
    members({
      yunZheng: words,
      climate: words,
      influence: words,
      caution: many(words),
      diet: many(words),
      qiStepFocus: words,
      qiStepTea: words,
      overlayText: words,
      overlayAdvice: words,
    }),
  ),
  birthDateText: words,
  memberName: words,
})
export type WuyunFortuneData = Of<typeof wuyunSummary>

export interface FortuneCardRequest extends FortuneProfile {
  /** The birth time is then noon and stands for the whole day. */
  unknownHour: boolean
  wuyunData: (WuyunFortuneData & { saveTime: number }) | null
  viewVersion: typeof fortuneViewVersion
  /** The device's clock; date as "2024-3-5". */
  clock: { timeZone: string; now: number; date: string; hour: number }
}

/** A short text that unfolds. Any of its members may be empty. */
const sectionData = members({
  tag: words,
  clamp: words,
  body: words,
  bullets: many(words),
  detail: members({ sections: many(members({ label: words, text: words })) }),
  summary: words,
  brief: words,
})
const section = members({ key: words, title: words, data: sectionData })
export type FortuneSectionEntry = Of<typeof section>

const groupCard = members({
  /** "mingge" begins folded. */
  key: words,
  title: words,
  featured: maybe(members({ title: words, data: sectionData })),
  sections: many(section),
})
export type FortuneGroupCard = Of<typeof groupCard>

const fortune = members({
  zodiac: maybe(members({ symbol: words, name: words })),
  /** The day in a word of two characters, and in a sentence. */
  word: words,
  line: words,
  /** The twelve double hours from 子. */
  hours: many(members({ name: words, isGood: yes, isBest: yes, isNow: yes })),
})
export type FortuneOfDay = Of<typeof fortune>

const view = members({ fortune, todayMeta: words, groupCards: many(groupCard) })

export interface FortuneCardAnswer {
  viewVersion: typeof fortuneViewVersion
  view: Of<typeof view>
  /** The server left something out. */
  partial: boolean
}

export function readFortuneCard(answer: unknown): FortuneCardAnswer {
  const raw = asRecord(answer)
  if (integer(raw, 'viewVersion') !== fortuneViewVersion) throw new UnreadableField('viewVersion')
  // An empty card would look like a day without anything to say.
  record(record(raw, 'view'), 'fortune')
  return { viewVersion: fortuneViewVersion, view: view(raw.view), partial: yes(raw.partial) }
}
