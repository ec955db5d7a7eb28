import { members, words, type Of } from './shape.ts'

/** The compute type "care": whether somebody who asks a lot needs other help than a text that answers nobody. */
export interface CareRequest {
  question: string
}

export const readCare = members({
  /** Stands in the place of the lot. Mostly "". */
  said: words,
  /** Stands above it, where that isn't sure. */
  help: words,
})
export type Care = Of<typeof readCare>
