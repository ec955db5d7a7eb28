import type { DayDate } from './calendar.ts'
import { UnreadableField, asRecord, record } from './read.ts'
import { figure, many, maybe, members, oneOf, words, yes, type Of } from './shape.ts'

/** 五运六气: the compute type "wuyun". Its year begins on the day of 大寒. */

export type WuyunRequest = DayDate &
  (
    | { action: 'current' }
    | { action: 'constitution'; birthYear: number; birthMonth: number; birthDay: number }
  )

const named = members({ name: words })

const analysis = members({
  /** The year's pillar. */
  ganzhi: words,
  /** "土运太过" */
  fortune: members({ text: words }),
  climatic: members({ celestial: named, terrestrial: named }),
  /** What the year is called for the way in which its parts meet, such as 天符. */
  relation: members({ relations: many(words) }),
  currentHostFortune: members({ element: words }),
  currentGuestFortune: members({ text: words }),
  currentHostQi: named,
  currentGuestQi: named,
  currentOverlay: maybe(members({ relation: words, isGood: yes })),
})

const enhanced = members({
  yunZheng: words,
  fortuneDetail: maybe(
    members({ climate: words, influence: words, caution: many(words), diet: many(words) }),
  ),
  qiStepHealth: maybe(members({ focus: words, tea: words, food: many(words) })),
  overlayJudgment: maybe(members({ text: words, advice: words })),
})
export type WuyunReading = Of<typeof enhanced>

const qiStep = members({
  step: words,
  hostQi: words,
  guestQi: words,
  relation: words,
  relationClass: oneOf('rel-good', 'rel-bad', ''),
  isCurrent: yes,
  relationExplain: words,
  relationAdvice: words,
  focus: words,
  tea: words,
  guestCaution: words,
})
export type WuyunQiStep = Of<typeof qiStep>

const current = members({
  analysis,
  fortuneStepName: words,
  qiStepName: words,
  enhanced: maybe(enhanced),
  qiStepTable: many(qiStep),
})
export type WuyunCurrent = Of<typeof current>

export function readWuyunCurrent(answer: unknown): WuyunCurrent {
  record(asRecord(answer), 'analysis')
  return current(answer)
}

/** Colours are written with "#". */
const kind = members({ id: words, name: words, color: words })

const innate = members({
  ganzhi: words,
  fortune: members({ text: words }),
  climatic: maybe(members({ celestialText: words, terrestrialText: words })),
  /** `score` is a share, 0 to 1. */
  primary: members({ id: words, name: words, color: words, desc: words, score: figure }),
  secondary: maybe(kind),
  /** What speaks for which type. */
  factors: many(members({ type: words, source: words, typeName: words, reason: words })),
})
export type WuyunInnate = Of<typeof innate>

const compare = members({
  riskLevel: words,
  riskColor: words,
  warnings: many(words),
  benefits: many(words),
  suggestions: many(words),
})
export type WuyunComparison = Of<typeof compare>

const constitution = members({ innate, compare: maybe(compare) })
export type WuyunConstitution = Of<typeof constitution>

export function readWuyunConstitution(answer: unknown): WuyunConstitution {
  const raw = record(asRecord(answer), 'innate')
  if (!constitution(answer).innate.primary.id)
    throw new UnreadableField(raw.primary ? 'primary.id' : 'primary')
  return constitution(answer)
}
