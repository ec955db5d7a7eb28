import { many, members, words, yes, type Of } from './shape.ts'

/** The compute type "care": whether somebody who asks needs other help than a chart's. */
export interface CareRequest {
  question: string
}

export const readCare = members({
  /** Stands in the place of everything that a chart would say. "" when a chart may answer. */
  said: words,
  /** What `said` tells people to call, each a button: "110". */
  numbers: many(words),
  /** No reading, but the page's case may be kept: what was asked is forbidden, and nobody is in danger. */
  mayKeepCase: yes,
})
export type Care = Of<typeof readCare>
