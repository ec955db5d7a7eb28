import type { Answer } from '../../contracts/answer.ts'

/** What a chart says to the question. */
export interface Said {
  /** 2 to -2, as in `Answer`. A chart that only knows good from bad says 1 and -1, and one without a vote nothing. */
  grade?: number
  /** What it rests on; of an open answer what there is to say on both sides. */
  reason: string
  /** All of it in one line, for whoever sees no grade. */
  line: string
}

/** Null only without a question, and nobody comes to 解忧 without one. */
export function sayAnswer(answer: Answer | null | undefined): Said {
  const { verdict, grade, reasons, turnsAt } = answer ?? { verdict: '', grade: 0, reasons: [] }
  // An open answer needs both of its sides.
  const why = grade === 0 && turnsAt ? reasons.slice(turnsAt - 1, turnsAt + 1).join('') : (reasons[0] ?? '')
  return { grade, reason: grade === 0 ? verdict + why : why, line: verdict + why }
}
