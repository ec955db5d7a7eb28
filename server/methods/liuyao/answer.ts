import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import { branchDirection } from '../../calendar/ganzhi.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { lineNames } from '../../classics/zhouyi.ts'
import { composeAnswer } from '../../questions/compose-answer.ts'
import type { Question } from '../../questions/question.ts'
import type { When } from '../../questions/when.ts'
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
  when: When
  castOn: SolarDate | null
}

export function answerCast({ question, matter, useful, reasons, grade, when, castOn }: Judged): Answer {
  const { kind } = question
  // In a contest 世 is the side that one is on.
  const own = kind === '比赛' ? '你这边' : '你'
  const meaning = matter.stands === '世' ? own : matter.person || (meanings[kind] ?? '这件事')
  const useName = matter.person ? `代表${meaning}的这一爻` : meaning
  // 父母 is the rain, and a good sky is a clear one.
  const side = kind === '天气' ? -1 : 1
  return composeAnswer(question, {
    grade: grade * side,
    reasons: reasons.map(({ weight, about, says }) => ({
      weight: weight * side,
      about: about === useful.name ? `${about}（${meaning}）` : about,
      says: says.replace('用神', useName).replace('世爻', `世爻（${own}）`),
    })),
    shows: 'bond',
    time: { text: `${when.text}前后`, days: when.days },
    castOn,
    where: `${meaning}在${useful.branch}，先往${branchDirection(useful.branch)}找`,
    marks: [{ at: lineNames[useful.at] ?? useful.name, word: meaning }],
  })
}
