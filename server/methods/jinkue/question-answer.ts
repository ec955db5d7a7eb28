import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { JinkueTiming } from '../../../contracts/jinkue.ts'
import type { MatterKind } from '../../classics/matters.ts'
import { chapters, readQuestion, type Question } from '../../classics/question.ts'
import { bondWords, isBeyondCharts, mindful, verdictOf } from '../../classics/verdicts.ts'
import { judge, nameUsed, type Reason } from './judgement.ts'
import { strongestElement, usedPlace, type Lesson } from './lesson.ts'
import { weather } from './matter-signs.ts'
import { fullNames } from './ties.ts'
import { arrivals, timingsBeside } from './timing.ts'

/** What a lesson says to the question that was typed, in the words that all methods share. */

export function matterKindOf(matter: string): MatterKind | undefined {
  const question = readQuestion(matter)
  return question && chapters[question.kind]
}

const grades = { 事可成: 2, 事缓: 0, 事不成: -2 } as const

/** The strongest element makes the sky. */
const skies: Record<string, number> = { 火: 2, 水: -2 }

/** The craft's own words for the position that stands for the matter. */
const plainly: Record<string, string> = { 用爻得生: '事情有扶持', 用爻受克: '事情受牵制' }

const tell = ({ ground, says }: Reason) => `${ground}，${plainly[says] ?? says}。`

/** About these nobody waits for a day. */
const timeless: QuestionKind[] = ['天气', '外遇', '运势', '家人']

/** 应期 beside the answer. Days say nothing to who asks for the hour. */
export const timesFor = ({ day, places }: Lesson, question: Question, grade: number): JinkueTiming[] =>
  timeless.includes(question.kind) || question.asksHour || isBeyondCharts(question)
    ? []
    : timingsBeside(day, places, { grade, kind: question.kind })

export function answerMatter(lesson: Lesson, matter: string): Answer | null {
  const question = readQuestion(matter)
  if (!question) return null
  const { kind, asksWhen } = question
  const { places } = lesson
  if (kind === '天气') {
    const top = strongestElement(places)
    const grade = skies[top] ?? 0
    const reasons = [`四位以${top}最旺，不受克制，主${weather[top]!}。`]
    return { kind, grade, verdict: verdictOf(question, grade), reasons, time: '', marks: [], help: '' }
  }
  const { verdict, hollow, strength, signs } = judge(lesson, chapters[kind])
  const grade = grades[verdict]
  const reasons = [...hollow, ...signs, ...strength]
    .sort((one, other) => Math.abs(other.weight) - Math.abs(one.weight))
    // One tie may speak for the matter and for its position: the weightier says it.
    .filter(({ ground }, at, all) => all.findIndex((other) => other.ground === ground) === at)
  const good = reasons.filter(({ weight }) => weight > 0)
  const bad = reasons.filter(({ weight }) => weight < 0)
  // "Wait" doesn't go with a first reason that says how fast somebody comes.
  const isLate = grade < 0 || (grade === 0 && arrivals.includes(kind))
  const [agreeing, contrary] = isLate ? [bad, good] : [good, bad]
  const told = agreeing.slice(0, 2).map(tell)
  // After a no nobody should hold on to what speaks against it.
  const but = grade < 0 && told.length ? undefined : contrary[0]
  const [timing] = timesFor(lesson, question, grade)
  const all = [...told, ...(but ? [(told.length ? '不过' : '') + tell(but)] : [])]
  return mindful(question, {
    kind,
    grade,
    verdict: verdictOf(question, grade, kind === '外遇' ? bondWords(grade) : undefined),
    reasons: all.length ? all : [`${nameUsed(places)}力量平平，没有帮助，也没有阻碍。`],
    time: asksWhen && timing ? `${timing.result}。` : '',
    marks: [{ at: fullNames[usedPlace(places)], word: '用' }],
  })
}
