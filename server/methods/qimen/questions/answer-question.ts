import type { Answer } from '../../../../contracts/answer.ts'
import type { Moment } from '../../../calendar/moment.ts'
import { composeFrom } from '../../../questions/compose-answer.ts'
import { isOfFamily, isWomanCalled, nameOf } from '../../../questions/people.ts'
import { readQuestion, type Question } from '../../../questions/question.ts'
import { palaceOf } from '../palaces.ts'
import type { ReadPalace } from '../readings/palace-reading.ts'
import { tellDue } from './due.ts'
import type { Finding, Inquiry } from './inquiry.ts'
import { findByPair } from './pairs.ts'
import type { Fact, Standing } from './reasons.ts'
import { personOf, readSigns, type BoardPillars } from './signs.ts'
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

/** Matters that are asked for anybody. */
const aboutAnybody = new Set<Answer['kind']>(['疾病', '考试', '家人', '运势', '工作'])

/** A friend or an animal is often the other side of a matter, and a partner is so in love. */
function whoseMatter({ who, people, kind }: Question): Pick<Question, 'who' | 'people'> {
  const isLove = kind === '感情' || kind === '外遇'
  const isTheirs = isLove ? isOfFamily(who) && who !== '偶' : isOfFamily(who) || aboutAnybody.has(kind)
  return isTheirs ? { who, people } : { who: '己', people: [] }
}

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
  const whose = whoseMatter(question)
  const person = personOf(whose)
  const name = nameOf(whose)
  const isOwnIllness = kind === '疾病' && person === '日'
  const finding = findAnswer({
    signs,
    kind,
    isSecond,
    person: (isOwnIllness && asking.birthStem) || person,
    name,
    // Who asks for a daughter's match looks from her side.
    isWoman: (person === '日' ? undefined : isWomanCalled(name)) ?? question.isWoman ?? asking.isWoman,
  })
  const { verdict, facts, marks, due } = finding
  const { answer, told } = composeFrom(question, {
    grade: verdict * 2,
    reasons: facts.map(({ tone, text, palaces }) => ({ weight: tone, says: text, palaces })),
    shows: 'others',
    time: due && tellDue(due, asking.moment, { isSlow: verdict === 0, asksHour: question.asksHour }),
    castOn: asking.moment,
    marks: marks.map(({ id, word }) => ({ at: palaceOf(id).name, word })),
  })
  return { answer, byPalace: splitByPalace(answer, told, finding) }
}

/** How things stand in a palace of which no reason speaks. */
function standingBeside({ grade }: Answer, { tone, text, place }: Standing): string {
  if (tone * grade >= 0) return `${text}。`
  // After a no only the place is told, and not what is good about it.
  return grade < 0 ? `${place}。` : `不过${text}。`
}

function splitByPalace(
  answer: Answer,
  told: readonly Pick<Fact, 'palaces'>[],
  { marks }: Finding,
): BoardAnswer['byPalace'] {
  // Nobody whom no chart may answer reads of his matter in a palace.
  if (!answer.marks.length) return new Map()
  const parts = Array.from({ length: 9 }, (_, at) => at + 1).map((id) => {
    const here = marks.filter((mark) => mark.id === id)
    const reasons = answer.reasons.filter((_, at) => told[at]?.palaces.includes(id))
    const standing = here.flatMap((mark) => (mark.standing ? standingBeside(answer, mark.standing) : []))
    const word = here.map((mark) => mark.word).join('、')
    return [id, { word, text: (reasons.length ? reasons : standing).join('') }] as const
  })
  return new Map(parts.filter(([, { text }]) => text))
}
