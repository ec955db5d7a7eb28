import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import { branchDirection } from '../../calendar/ganzhi.ts'
import { chapters, type Chapter } from '../../classics/chapters.ts'
import { composeAnswer } from '../../questions/compose-answer.ts'
import { readQuestion, type Question } from '../../questions/question.ts'
import { judge, nameUsed, type Reason } from './judgement.ts'
import { strongestElement, usedPlace, type Lesson } from './lesson.ts'
import { weather } from './matter-signs.ts'
import { fullNames } from './ties.ts'
import { timesBeside, type AnswerTimes } from './timing.ts'

/** What a lesson says to the question that was typed, in the words that all methods share. */

export function matterKindOf(matter: string): Chapter | undefined {
  const question = readQuestion(matter)
  return question && chapters[question.kind]
}

const grades = { 事可成: 2, 事缓: 0, 事不成: -2 } as const

/** The strongest element makes the sky. */
const skies: Record<string, number> = { 火: 2, 水: -2 }

/** The craft's own words for the position that stands for the matter. */
const plainly: Record<string, string> = { 用爻得生: '事情有扶持', 用爻受克: '事情受牵制' }

/** About these nobody waits for a day. */
const timeless: QuestionKind[] = ['天气', '外遇', '运势', '家人']

/** 应期 beside the answer. */
export const timesFor = (
  lesson: Lesson,
  { kind, asksHour, isBeyondCharts }: Question,
  grade: number,
): AnswerTimes =>
  timeless.includes(kind) || isBeyondCharts ? { ways: [] } : timesBeside(lesson, { grade, kind, asksHour })

export function answerMatter(lesson: Lesson, matter: string): Answer | null {
  const question = readQuestion(matter)
  if (!question) return null
  const { kind } = question
  const { places } = lesson
  if (kind === '天气') {
    const top = strongestElement(places)
    const grade = skies[top] ?? 0
    const reasons = [{ weight: grade, says: `四位以${top}最旺，不受克制，主${weather[top]!}` }]
    return composeAnswer(question, { grade, reasons, shows: 'bond', marks: [] })
  }
  const { verdict, hollow, strength, signs } = judge(lesson, chapters[kind])
  const grade = grades[verdict]
  const reasons = [...hollow, ...signs, ...strength]
    .sort((one, other) => Math.abs(other.weight) - Math.abs(one.weight))
    // One tie may speak for the matter and for its position: the weightier says it.
    .filter(
      ({ ground, weight }, at, all) => weight && all.findIndex((other) => other.ground === ground) === at,
    )
    .map(({ ground, says, weight }: Reason) => ({ weight, says: `${ground}，${plainly[says] ?? says}` }))
  const used = fullNames[usedPlace(places)]
  const { branch } = places[usedPlace(places)]
  return composeAnswer(question, {
    grade,
    reasons: reasons.length
      ? reasons
      : [{ weight: 0, says: `${nameUsed(places)}力量平平，没有帮助，也没有阻碍` }],
    shows: 'bond',
    time: timesFor(lesson, question, grade).when,
    castOn: lesson.at,
    where: `${used}在${branch}，先往${branchDirection(branch)}找`,
    marks: [{ at: used, word: '用' }],
  })
}
