import { asRecord, integer, record, text } from './read.ts'
import { figure, many, maybe, members, words, type Of } from './shape.ts'

/** 土亭秘诀, the reading of one year for one person: the compute type "tuting". */

export interface TutingRequest {
  /** "1990-01-01T12:00:00", as the clock showed it. */
  birthDate: string
  /** See `CastTime`. Older apps leave it out. */
  sunAhead?: number
  /** Always noon. */
  queryDate: string
  surname: string
}

const monthReading = members({ index: figure, label: words, texts: many(words) })
export type TutingMonthReading = Of<typeof monthReading>

const answer = members({
  entry: members({
    /** "震之豫", and the three numbers under which the book has it: "441". */
    title: words,
    heading: words,
    note: words,
    /** 大象 */
    imagery: words,
    /** The hexagram before and after its line has moved, and the place of the latter in the 周易. */
    sourceHex: words,
    targetHex: words,
    targetHexNumber: figure,
    judgments: many(members({ rowIndex: figure, texts: many(words) })),
    monthReadings: many(monthReading),
  }),
  meta: members({ surname: words }),
  birth: members({
    solar: words,
    lunarText: words,
    lunarMonthSize: figure,
    lunarDay: figure,
    yearGanzhi: words,
    monthGanzhi: words,
    dayGanzhi: words,
    hourGanzhi: words,
  }),
  query: members({ solar: words, lunarText: words, yearGanzhi: words }),
  /** The birthday as it falls in the year that was asked about. */
  calcBasis: members({ lunarMonthSize: figure, monthGanzhi: words, dayGanzhi: words }),
  calculation: members({
    /** 虚岁 */
    nominalAge: figure,
    yearCode: figure,
    monthCode: figure,
    dayCode: figure,
    upperRaw: figure,
    upperIndex: figure,
    middleRaw: figure,
    middleIndex: figure,
    lowerRaw: figure,
    lowerIndex: figure,
  }),
  currentMonthReading: maybe(monthReading),
  /** Surnames by the five tones; empty where nobody has the table. */
  surnameProfile: many(members({ ruleKey: words, ruleLabel: words, element: words })),
})
export type TutingReading = Of<typeof answer>

/** Without its entry or its three numbers it is none. */
export function readTuting(from: unknown): TutingReading {
  const raw = asRecord(from)
  text(record(raw, 'entry'), 'title')
  const numbers = record(raw, 'calculation')
  for (const part of ['upperIndex', 'middleIndex', 'lowerIndex']) integer(numbers, part)
  return answer(from)
}
