import type { Answer } from '../../../contracts/answer.ts'
import { composeAnswer, type Reason } from '../../questions/compose-answer.ts'
import { readQuestion } from '../../questions/question.ts'
import { isFavourable, type Witness } from './body-and-use.ts'
import { deedOf, meaningOf, skyOf, type CastToRead } from './reading.ts'
import { bodyOf, uses } from './subjects.ts'
import { nextGoodDay } from './timing.ts'
import { signsOf } from './trigram-signs.ts'

/** What a cast says to the question that was typed, in the words that all methods share. */

const grades = { 顺: 2, 偏顺: 1, 平: 0, 偏难: -1, 难: -2 } as const

export function answerHexagram(read: CastToRead): Answer | null {
  const { judgement, moment, matter } = read
  const question = readQuestion(matter)
  if (!question) return null
  const { kind, asksHour } = question
  if (kind === '天气') {
    const { grade, text } = skyOf(read)
    const reasons = [{ weight: grade, says: text.replace(/。$/, '') }]
    return composeAnswer(question, { grade, reasons, shows: 'bond', marks: [] })
  }
  const { body, witnesses, label } = judgement
  const grade = grades[label]
  const [use, near, far, changed] = witnesses
  const thing = uses[kind] ?? '这件事'
  const who = bodyOf(question)
  const isLost = kind === '失物' || kind === '走失'
  const endsWell = isFavourable(changed.relation)
  return composeAnswer(question, {
    grade,
    reasons: [
      {
        weight: isFavourable(use.relation) ? 3 : -3,
        says: `体卦${body}（${who}），用卦${use.trigram}（${thing}）：${deedOf(body, use)}，${meaningOf(use)}`,
      },
      ...(isLost
        ? [{ weight: 0, says: `变卦为${changed.trigram}，先往${signsOf(changed.trigram).direction}方找` }]
        : courseOf(body, [near, far])),
      {
        weight: endsWell ? 1 : -1,
        says: `结局看变卦：${deedOf(body, changed)}，${endsWell ? '收尾向好' : '收尾要留神'}`,
      },
    ],
    shows: 'bond',
    castOn: moment,
    time: asksHour ? undefined : nextGoodDay(judgement, moment, grade === 0),
    marks: [
      { at: '体卦', word: who },
      { at: '用卦', word: thing },
    ],
  })
}

const meetings: Partial<Record<Witness['relation'], [weight: number, says: string]>> = {
  用生体: [2, '有人帮一把'],
  用克体: [-2, '有一重压力'],
}

/** Who helps or hinders on the way. 互 may hold the same trigram twice. */
function courseOf(body: string, course: readonly Witness[]): Reason[] {
  return course.flatMap((witness, at) => {
    const [weight, says] = meetings[witness.relation] ?? []
    if (!weight || course.findIndex(({ trigram }) => trigram === witness.trigram) < at) return []
    return { weight, says: `中途见${witness.trigram}：${deedOf(body, witness)}，${says}` }
  })
}
