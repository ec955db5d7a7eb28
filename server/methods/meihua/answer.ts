import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import { readQuestion } from '../../classics/question.ts'
import { bondWords, mindful, verdictOf } from '../../classics/verdicts.ts'
import { isFavourable, type Witness } from './body-and-use.ts'
import { deedOf, meaningOf, skyOf, type CastToRead } from './reading.ts'
import { uses } from './subjects.ts'
import { nextGoodDay } from './timing.ts'
import { signsOf } from './trigram-signs.ts'

/** What a cast says to the question that was typed, in the words that all methods share. */

/** Whom 体 stands for when somebody else is named. */
const bodies: Partial<Record<QuestionKind, string>> = { 疾病: '病人', 孕育: '母亲', 考试: '考生' }

const grades = { 顺: 2, 偏顺: 1, 平: 0, 偏难: -1, 难: -2 } as const

export function answerHexagram(read: CastToRead): Answer | null {
  const { judgement, moment, matter } = read
  const question = readQuestion(matter)
  if (!question) return null
  const { kind, asksWhen, asksHour } = question
  if (kind === '天气') {
    const { grade, text } = skyOf(read)
    return {
      kind,
      grade,
      verdict: verdictOf(question, grade),
      reasons: [text],
      time: '',
      marks: [],
      help: '',
    }
  }
  const { body, witnesses, label } = judgement
  const grade = grades[label]
  const [use, near, far, changed] = witnesses
  const isSmooth = isFavourable(use.relation)
  const thing = uses[kind] ?? '这件事'
  const who = (question.person !== '日' && bodies[kind]) || '你'
  const course = courseOf([near, far], grade, isSmooth)
  const endsWell = isFavourable(changed.relation)
  // After a no nobody should hold on to a better end.
  const end =
    grade < 0 && endsWell
      ? ''
      : `${endsWell === isSmooth || course?.link ? '' : '不过'}结局看变卦：${deedOf(body, changed)}，${endsWell ? '收尾向好' : '收尾要留神'}。`
  return mindful(question, {
    kind,
    grade,
    verdict: verdictOf(question, grade, kind === '外遇' ? bondWords(grade) : undefined),
    reasons: [
      `体卦${body}（${who}），用卦${use.trigram}（${thing}）：${deedOf(body, use)}，${meaningOf(use)}。`,
      ...(kind === '失物' || kind === '走失'
        ? [`变卦为${changed.trigram}，先往${signsOf(changed.trigram).direction}方找。`]
        : course
          ? [`${course.link}中途见${course.trigram}：${deedOf(body, course)}，${course.sense}。`]
          : []),
      ...(end ? [end] : []),
    ],
    time: asksWhen && !asksHour && grade >= 0 ? nextGoodDay(judgement, moment) : '',
    marks: [
      { at: '体卦', word: who },
      { at: '用卦', word: thing },
    ],
  })
}

/** What happens on the way, where it explains the verdict. */
function courseOf(course: readonly Witness[], grade: number, isSmooth: boolean) {
  const found = (relation: Witness['relation']) => course.find((witness) => witness.relation === relation)
  const [helper, burden] = [found('用生体'), found('用克体')]
  if (grade > 0) return helper && { ...helper, link: '', sense: '有人帮一把' }
  return burden && { ...burden, link: isSmooth ? '不过' : '', sense: '有一重压力' }
}
