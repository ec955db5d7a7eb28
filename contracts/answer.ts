import { isRecord } from './read.ts'
import { figure, many, members, oneOf, words, yes } from './shape.ts'

/**
 * What a chart says to the question that was typed. Every method that answers questions sends it as `answer` in its
 * reply, and the page draws it directly below the chart. Without a question there is none.
 */
export interface Answer {
  kind: QuestionKind
  /** 2 to -2: 顺 偏顺 平 偏难 难. A method that knows three steps gives 2, 0 and -2. In 天气 2 is a clear sky. */
  grade: number
  /** One sentence, or two when somebody may be in danger. */
  verdict: string
  /** Up to three sentences that name the palace, line or position they rest on. */
  reasons: string[]
  /** Which of them, from 0, speaks against the one before it. */
  turnsAt?: number
  /** When it will be, where the chart tells it; else ''. */
  time: string
  /** Where on the chart to look: a palace, a line or a position by the method's own name, with a word for its head. */
  marks: { at: string; word: string }[]
  /** Somebody asks whether to give up what he has, and the grade tells how well it holds: 顺 beside 先别走 would say go. */
  isAboutKeeping?: boolean
}

/** What people ask about: one list for all methods. */
export const questionKinds = [
  '求财',
  '生意',
  '讨债',
  '借钱',
  '买卖',
  '买房',
  '住宅',
  '工作',
  '离职',
  '考试',
  '文书',
  '感情',
  '外遇',
  '合作',
  '失物',
  '走失',
  '行人',
  '消息',
  '出行',
  '见人',
  '比赛',
  '官司',
  '疾病',
  '孕育',
  '天气',
  '家人',
  '运势',
  '其他',
] as const
export type QuestionKind = (typeof questionKinds)[number]

const gradeWords = ['难', '偏难', '平', '偏顺', '顺'] as const
export type GradeWord = (typeof gradeWords)[number]

export const gradeWord = (grade: number): GradeWord =>
  gradeWords[Math.max(0, Math.min(4, Math.round(grade) + 2))] ?? '平'

const answer = members({
  kind: oneOf(...questionKinds),
  grade: figure,
  verdict: words,
  reasons: many(words),
  time: words,
  marks: many(members({ at: words, word: words })),
  isAboutKeeping: yes,
})

/** What stands beside the verdict. A sky has no good or bad one, and no chart stands behind an answer without reasons. */
export const wordBeside = ({ kind, grade, reasons, isAboutKeeping }: Answer): GradeWord | null =>
  reasons.length && kind !== '天气' && !isAboutKeeping ? gradeWord(grade) : null

/** Null without a question, and from older servers and kept records: the page then shows what it always did. */
export function readAnswer(value: unknown): Answer | null {
  if (!isRecord(value)) return null
  const read = answer(value)
  return read.verdict ? read : null
}
