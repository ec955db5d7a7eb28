import type { Answer } from '../../../contracts/answer.ts'
import { composeAnswer } from '../../questions/compose-answer.ts'
import { readQuestion, type Question } from '../../questions/question.ts'
import { isAboutBody } from './question.ts'

interface Drawn {
  /** Of the card that tells how it ends: 1, 0 or -1. */
  tone: number
  /** Where the cards themselves say what was asked for: who it is, or what two ways are like. */
  verdict?: string | undefined
  /** Of two ways the better one, 1 when it is the first and -1 when it is the second. */
  betterWay?: number
  /** The course that they show, and what the last card says. */
  reasons: string[]
  time?: string
  /** The cards it rests on, by their place in the draw. */
  marks: number[]
}

/** In place of the cards' own words: somebody ill must not read that a stretch of the way is over. */
const ofBody: Record<number, string> = {
  1: '收尾的是张好牌，放宽心休养',
  0: '收尾的牌不好不坏，按医生的安排来',
  [-1]: '收尾的牌沉一些，早点去看，心里也踏实',
}

const withoutStop = (sentence: string) => sentence.replace(/。$/, '')

/** Undefined where the common sentence answers. */
function ownVerdict({ ask, said }: Question, verdict = '', betterWay?: number): string | undefined {
  if (betterWay === undefined) return withoutStop(verdict) || undefined
  // 去深圳还是留在老家 is answered by one of them, 要不要去 by what the ways are like, and 会来吗 by neither.
  if (ask === '择') return said[1 - betterWay]
  return ask === '行' ? withoutStop(verdict) : undefined
}

/** What drawn cards say to the question that was typed; null without one. */
export function answerCards(
  typed: string,
  { tone, verdict, betterWay, reasons, time = '', marks }: Drawn,
): Answer | null {
  const question = readQuestion(typed)
  if (!question) return null
  const own = question.isBeyondCharts ? undefined : ownVerdict(question, verdict, betterWay)
  const said = own ? ([own, own, own] as const) : question.said
  const told = isAboutBody(question.kind) ? [ofBody[tone]!] : reasons.map(withoutStop)
  return composeAnswer(
    { ...question, said },
    {
      grade: 2 * tone,
      reasons: told.map((says) => ({ weight: tone, says })),
      shows: own ? 'others' : 'bond',
      // Of somebody ill no card tells the day.
      time: time && question.kind !== '疾病' ? { text: withoutStop(time), days: 0 } : undefined,
      marks: marks.map((at) => ({ at: String(at), word: '' })),
    },
  )
}
