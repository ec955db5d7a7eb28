import type { Answer } from '@contracts/answer'

/** What a chart says to the question, in one paragraph for a text. */
export const answerWords = ({ verdict, reasons, time }: Answer): string => verdict + reasons.join('') + time
