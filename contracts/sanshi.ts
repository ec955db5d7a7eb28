import type { MinuteDate } from './calendar.ts'
import { asRecord } from './read.ts'
import { figure, many, maybe, members, oneOf, words, yes, type Of } from './shape.ts'

/** 三式合一: one moment by 奇门遁甲 and by 大六壬, with what both say together. The compute type "sanshi". */

export interface SanshiRequest extends MinuteDate {
  /** See `CastTime`. Older apps leave it out. */
  sunAhead?: number
  question: string
}

const luck = oneOf('ji', 'xiong', 'unknown', 'neutral')
export type SanshiLuck = Of<typeof luck>

/** Servers name patterns by a text or by an object with a name. */
const patternNames = (value: unknown): string[] =>
  (Array.isArray(value) ? (value as unknown[]) : [])
    .map((each) => words(each) || members({ name: words })(each).name)
    .filter(Boolean)

/** A list, or a text as it is. */
const joined = (separator: string) => (value: unknown) =>
  Array.isArray(value) ? value.map(words).filter(Boolean).join(separator) : words(value)

const both = <T>(each: (value: unknown) => T) => members({ qimen: each, liuren: each })

const signs = members({ signals: many(members({ source: words, content: words, nature: luck })) })
export type SanshiSignal = Of<typeof signs>['signals'][number]

const qimen = members({
  dunType: words,
  ju: words,
  jieqi: words,
  zhiFu: words,
  zhiShi: words,
  patterns: patternNames,
})

const liuren = members({ keti: words, sanChuan: joined(' → '), tianJiang: joined('、') })

const answer = members({
  meta: members({
    input: maybe(members({ year: figure, month: figure, day: figure, hour: figure, minute: figure })),
    question: words,
    engines_status: both(yes),
  }),
  combined_analysis: maybe(
    members({
      overallLevel: oneOf('daji', 'ji', 'xiong', 'daxiong', 'unknown', 'neutral'),
      overallJudgment: words,
      breakdown: maybe(both(luck)),
    }),
  ),
  sanshi: members({ qimen: maybe(qimen), liuren: maybe(liuren) }),
  signals: both(signs),
  /** Why a method has no answer. */
  errors: both(words),
})
export type SanshiAnswer = Of<typeof answer>

export function readSanshi(value: unknown): SanshiAnswer {
  const raw = asRecord(value)
  const { qimen: cast, liuren: lesson } = members({ qimen: asGiven, liuren: asGiven })(raw.sanshi)
  // Two members have an older name each.
  return answer({
    ...raw,
    sanshi: {
      qimen: cast && { ...cast, patterns: cast.patterns ?? cast.geju },
      liuren: lesson && { ...lesson, sanChuan: lesson.sanChuan ?? lesson.threeTransmissions },
    },
  })
}

const asGiven = maybe((value) => asRecord(value))
