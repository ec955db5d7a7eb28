import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import { readQuestion } from '../../classics/question.ts'
import { isBeyondCharts, mindful, verdictOf } from '../../classics/verdicts.ts'
import { isAboutBody } from './question.ts'

interface Drawn {
  /** Of the card that tells how it ends: 1, 0 or -1. */
  tone: number
  /** The course that the cards show. It answers how something goes on, not whether it rains tomorrow. */
  verdict: string
  /** The verdict is what was asked for, such as which of two ways is the better one. */
  isAsked?: boolean
  reasons: string[]
  time?: string
  /** The cards it rests on, by their place in the draw. */
  marks: number[]
}

/** In place of the cards' own words: somebody ill must not read that a stretch of the way is over. */
const ofBody: Record<number, string> = {
  1: '收尾的是张好牌，放宽心休养。',
  0: '收尾的牌不好不坏，按医生的安排来。',
  [-1]: '收尾的牌沉一些，早点去看，心里也踏实。',
}

const courses = new Set<QuestionKind>(['感情', '求财', '生意', '合作', '住宅', '家人', '运势', '其他'])

/** What drawn cards say to the question that was typed; null without one. */
export function answerCards(
  typed: string,
  { tone, verdict, isAsked, reasons, time = '', marks }: Drawn,
): Answer | null {
  const question = readQuestion(typed)
  if (!question) return null
  const { kind } = question
  const isOwn = isAsked && !isBeyondCharts(question)
  const own = isOwn || courses.has(kind) ? verdict.replace(/。$/, '') : undefined
  return mindful(question, {
    kind,
    grade: 2 * tone,
    verdict: verdictOf(isOwn ? { ...question, turn: undefined } : question, 2 * tone, own),
    reasons: isAboutBody(kind) ? [ofBody[tone]!] : reasons,
    // After a no nobody waits.
    time: tone < 0 || kind === '疾病' ? '' : time,
    marks: marks.map((at) => ({ at: String(at), word: '' })),
  })
}
