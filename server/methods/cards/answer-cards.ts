import type { Answer } from '../../../contracts/answer.ts'
import { readQuestion } from '../../classics/question.ts'
import { verdictOf } from '../../classics/verdicts.ts'

interface Drawn {
  /** Of the card that tells how it ends: 1, 0 or -1. */
  tone: number
  /** Cards speak in their own words, not in those that the other methods share. */
  verdict: string
  reasons: string[]
  time?: string
  /** The cards it rests on, by their place in the draw. */
  marks: number[]
}

/** What drawn cards say to the question that was typed; null without one. */
export function answerCards(
  typed: string,
  { tone, verdict, reasons, time = '', marks }: Drawn,
): Answer | null {
  const question = readQuestion(typed)
  if (!question) return null
  return {
    kind: question.kind,
    grade: 2 * tone,
    verdict: verdictOf(question, 2 * tone, verdict.replace(/。$/, '')),
    reasons,
    time,
    marks: marks.map((at) => ({ at: String(at), word: '' })),
  }
}
