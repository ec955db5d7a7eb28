import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { Question } from '../../classics/question.ts'
import { bondWords, mindful, verdictOf } from '../../classics/verdicts.ts'
import { lineNames } from '../../classics/zhouyi.ts'
import type { LineState } from './lines.ts'
import type { Matter } from './matter.ts'
import type { Reason } from './strength.ts'

/** What a cast says to the question that was typed, in the words that all methods share. */

/** What the useful line stands for, where it isn't who asks or somebody named. */
const meanings: Partial<Record<QuestionKind, string>> = {
  求财: '钱财',
  生意: '利润',
  讨债: '这笔钱',
  借钱: '这笔钱',
  买卖: '这笔钱',
  买房: '房子',
  失物: '失物',
  走失: '走失的',
  住宅: '房子',
  工作: '职位',
  离职: '职位',
  考试: '成绩',
  文书: '文书',
  消息: '消息',
  感情: '对方',
  外遇: '对方',
  合作: '对方',
  见人: '对方',
  行人: '在外的人',
  天气: '雨',
  孕育: '孩子',
}

export interface Judged {
  question: Question
  matter: Matter
  useful: LineState
  /** The weightiest first. */
  reasons: readonly Reason[]
  /** 2 to -2 */
  grade: number
  when: string
}

export function answerCast({ question, matter, useful, reasons, grade, when }: Judged): Answer {
  const { kind, asksWhen } = question
  const meaning = matter.stands === '世' ? '你' : matter.person || (meanings[kind] ?? '这件事')
  const side = Math.sign(grade)
  const agreeing = reasons.filter(({ weight }) => (side ? weight * side > 0 : weight > 0))
  const contrary = reasons.find(({ weight }) => (side ? weight * side < 0 : weight < 0))
  // After a no nobody should hold on to what speaks against it.
  const told = agreeing.slice(0, side ? 2 : 1)
  const isTold = contrary && (side >= 0 || !told.length)
  const reasonsTold = [...told, ...(isTold ? [contrary] : [])].map(({ about, says }, at, all) => {
    const isAgain = at > 0 && all[at - 1]!.about === about
    const name = isAgain ? '它' : about === useful.name ? `${about}（${meaning}）` : about
    const link = at > 0 && isTold && at === all.length - 1 ? '不过' : ''
    return `${link}${name}${isAgain && !link ? '又' : ''}${says.replace('用神', matter.person ? `代表${meaning}的这一爻` : meaning).replace('世爻', '世爻（你）')}。`
  })
  // 父母 is the rain, and a good sky is a clear one.
  const own = kind === '天气' ? -grade : grade
  return mindful(question, {
    kind,
    grade: own,
    verdict: verdictOf(question, own, kind === '外遇' ? bondWords(own) : undefined),
    reasons: reasonsTold,
    time: asksWhen && side >= 0 && when ? `${when}前后。` : '',
    marks: [{ at: lineNames[useful.at] ?? useful.name, word: meaning }],
  })
}
