import type { Answer } from '../../../../contracts/answer.ts'
import type { Moment } from '../../../calendar/moment.ts'
import { readQuestion } from '../../../classics/question.ts'
import { isBeyondCharts, mindful, verdictOf } from '../../../classics/verdicts.ts'
import { palaceOf } from '../palaces.ts'
import type { ReadPalace } from '../readings/palace-reading.ts'
import { tellDue } from './due.ts'
import type { Finding, Inquiry } from './inquiry.ts'
import { findByPair } from './pairs.ts'
import { tellBeside, tellReasons } from './reasons.ts'
import { placeName, readSigns, type BoardPillars } from './signs.ts'
import { findBySign } from './single-signs.ts'

/** What is asked of a board, and by whom. */
export interface Asking {
  question: string
  isWoman: boolean
  /** When the board was cast. */
  moment: Moment
  /** The stem of the asker's year of birth, where it is known: it stands for who is ill. */
  birthStem?: string
}

export interface BoardAnswer {
  answer: Answer
  /** What it rests on in each palace that has a part in it, with the word in the palace's head. */
  byPalace: Map<number, { word: string; text: string }>
}

export const findAnswer = (inquiry: Inquiry): Finding => findByPair(inquiry) ?? findBySign(inquiry)

/** Undefined without a question, and for a board with missing palaces. */
export function answerQuestion(
  palaces: readonly ReadPalace[],
  pillars: BoardPillars,
  asking: Asking,
): BoardAnswer | undefined {
  const question = readQuestion(asking.question)
  const signs = question && readSigns(palaces, pillars)
  if (!signs) return undefined
  const { kind, isSecond } = question
  const isOwnIllness = kind === '疾病' && question.person === '日'
  const finding = findAnswer({
    signs,
    kind,
    isSecond,
    person: (isOwnIllness && asking.birthStem) || question.person,
    isWoman: question.isWoman ?? asking.isWoman,
  })
  const { verdict, facts, marks, due } = finding
  const reasons = tellReasons(kind, verdict, facts)
  const time =
    due && verdict >= 0 && question.asksWhen
      ? tellDue(due, asking.moment, { isSlow: verdict === 0, asksHour: question.asksHour })
      : ''
  return {
    answer: mindful(question, {
      kind,
      grade: verdict * 2,
      verdict: verdictOf(question, verdict),
      reasons,
      time: time && `${time}。`,
      marks: marks.map(({ id, word }) => ({ at: palaceOf(id).name, word })),
    }),
    byPalace: isBeyondCharts(question) ? new Map() : splitByPalace(kind, finding, reasons),
  }
}

function splitByPalace(
  kind: Answer['kind'],
  { verdict, marks }: Finding,
  reasons: readonly string[],
): BoardAnswer['byPalace'] {
  const parts = Array.from({ length: 9 }, (_, at) => at + 1).map((id) => {
    const here = marks.filter((mark) => mark.id === id)
    const told = reasons.filter((reason) => reason.includes(placeName(id)))
    const standing = here.flatMap((mark) => (mark.standing ? tellBeside(kind, verdict, mark.standing) : []))
    const word = here.map((mark) => mark.word).join('、')
    return [id, { word, text: (told.length ? told : standing).join('') }] as const
  })
  return new Map(parts.filter(([, { text }]) => text))
}
