import type { Answer, QuestionKind } from '../../contracts/answer.ts'
import type { SolarDate } from '../calendar/moment.ts'
import { daysLeft } from './deadline.ts'
import type { Question } from './question.ts'
import type { When } from './when.ts'

/** What a chart says to a question becomes one answer here, whatever the method. */

export interface Reason {
  /** Above 0 it speaks for what is asked, below against it, and at 0 neither way. */
  weight: number
  /** The line or position that it is about, where several reasons may be about the same. */
  about?: string
  /** Without a full stop. */
  says: string
}

export interface Judgement<Given extends Reason = Reason> {
  /** 2 to -2 */
  grade: number
  /** The weightiest first. */
  reasons: readonly Given[]
  /** Of two people a chart shows how firm their bond is, or also whether there is somebody else. */
  shows: 'bond' | 'others'
  time?: When | undefined
  /** The day of the cast, where it is known: from there a deadline counts. */
  castOn?: SolarDate | null | undefined
  /** Where to look for what is lost, without a full stop. */
  where?: string | undefined
  marks: Answer['marks']
}

const arrivals = new Set<QuestionKind>(['行人', '消息'])
const nearMatters = new Set<QuestionKind>([...arrivals, '失物', '走失', '疾病', '出行', '见人'])

/** Who reads that it won't be long doesn't expect to wait for longer. */
const soonDays = (kind: QuestionKind) => (nearMatters.has(kind) ? 10 : 75)

/** Some good sentences promise that it comes soon. */
const promisesSoon = ({ ask, kind }: Question) => ask === '时' || arrivals.has(kind)

/** The sentence alone, without a full stop, for whoever puts several side by side. */
export function sentenceFor(
  question: Question,
  { grade, shows, time }: Pick<Judgement, 'grade' | 'shows' | 'time'>,
): string {
  const [good, open, bad] = shows === 'bond' ? question.saidOfBond : question.said
  if (grade < 0) return bad
  const isLate = time && promisesSoon(question) && time.days > soonDays(question.kind)
  return grade > 0 && !isLate ? good : open
}

const mostReasons = 3

/** As many as there is room for: those that agree with the grade, then the weightiest of the others, which says that it turns. */
function chooseReasons<Given extends Reason>(
  { grade, reasons }: Judgement<Given>,
  kind: QuestionKind,
  room: number,
): (Given & { turns: boolean })[] {
  // An open matter is told from its weightier side, unless that says how fast somebody comes who is to be waited for.
  const side = Math.sign(grade) || (arrivals.has(kind) ? -1 : Math.sign(reasons[0]?.weight ?? 0) || 1)
  const agreeing = reasons.filter(({ weight }) => weight * side >= 0)
  const contrary = reasons.find(({ weight }) => weight * side < 0)
  // After a no nobody should hold on to what speaks against it.
  const isTold = contrary && (grade >= 0 || !agreeing.length)
  const told = agreeing.slice(0, isTold ? room - 1 : room)
  const turns = grade !== 0 || told.some(({ weight }) => weight)
  return [...told.map((reason) => ({ ...reason, turns: false })), ...(isTold ? [{ ...contrary, turns }] : [])]
}

/** What follows on the same line doesn't name it again. */
const again = ['', '它又', '它还']

const tellReasons = (reasons: (Reason & { turns: boolean })[]): string[] =>
  reasons.map(({ about = '', says, turns }, at) => {
    const isSame = about !== '' && reasons[at - 1]?.about === about
    return `${turns ? '不过' : ''}${isSame ? (turns ? '它' : again[at]!) : about}${says}。`
  })

const withStop = (sentence: string) => sentence.replace(/。?$/, '。')

const lost = new Set<QuestionKind>(['失物', '走失'])
/** Nobody looks for a cat by a date that is further away. */
const longestSearchDays = 30

/** A good sky is a clear one, but not to whoever waits for rain. */
const forRain = <Given extends Reason>(judgement: Judgement<Given>): Judgement<Given> => ({
  ...judgement,
  grade: 0 - judgement.grade,
  reasons: judgement.reasons.map((reason) => ({ ...reason, weight: 0 - reason.weight })),
})

export const composeAnswer = (question: Question, given: Judgement): Answer =>
  composeFrom(question, given).answer

/** With the reasons that it tells, for whoever gave them more than their words. */
export function composeFrom<Given extends Reason>(
  question: Question,
  given: Judgement<Given>,
): { answer: Answer; told: Given[] } {
  const judgement = question.isForRain ? forRain(given) : given
  const { kind, said, isBeyondCharts, asksWhen, asked } = question
  if (isBeyondCharts) {
    const answer = { kind, grade: 0, verdict: withStop(said[0]), reasons: [], time: '', marks: [] }
    return { answer, told: [] }
  }
  const { marks, castOn, where } = judgement
  // After a no nobody waits.
  const time = judgement.grade >= 0 && asksWhen ? judgement.time : undefined
  const left = castOn ? daysLeft(asked, castOn) : undefined
  // What comes after the day that was asked for is no yes.
  const grade = time && left !== undefined && time.days > left ? 0 : judgement.grade
  const isTold = time && !(lost.has(kind) && time.days > longestSearchDays)
  const judged = { ...judgement, grade, time }
  const ways = where && lost.has(kind) ? [withStop(where)] : []
  const told = chooseReasons(judged, kind, mostReasons - ways.length)
  const turnsAt = told.findIndex(({ turns }) => turns)
  const answer = {
    kind,
    grade,
    verdict: withStop(sentenceFor(question, judged)),
    reasons: [...tellReasons(told), ...ways],
    ...(turnsAt > 0 && { turnsAt }),
    time: isTold ? withStop(time.text) : '',
    marks,
    ...(question.isAboutKeeping && { isAboutKeeping: true }),
  }
  return { answer, told }
}
