import type { QuestionKind } from '../../../contracts/answer.ts'
import { isOfFamily } from '../../questions/people.ts'
import { readQuestion } from '../../questions/question.ts'

/** The side of life that a question is about. */
export type Aspect = 'love' | 'career' | 'money'

const aspects: Partial<Record<QuestionKind, Aspect>> = {
  感情: 'love',
  外遇: 'love',
  工作: 'career',
  离职: 'career',
  合作: 'career',
  考试: 'career',
  比赛: 'career',
  官司: 'career',
  求财: 'money',
  生意: 'money',
  讨债: 'money',
  借钱: 'money',
  买卖: 'money',
  买房: 'money',
  住宅: 'money',
}

/** These may be about any side of life. */
const general = new Set<QuestionKind>(['其他', '运势', '家人'])

const allAspects: Aspect[] = ['love', 'career', 'money']

/** `otherwise` when the question doesn't tell; none when it is about something else, such as a lost key. */
export function aspectsOf(typed: string, otherwise = allAspects): Aspect[] {
  const question = readQuestion(typed)
  if (!question || general.has(question.kind)) return otherwise
  const { kind, who } = question
  // "他会回来吗": whoever asks cards for somebody without a name asks for a heart, not for a traveller.
  const isLongedFor = kind === '行人' && !isOfFamily(who) && /[他她]/.test(typed)
  const aspect = isLongedFor ? 'love' : aspects[kind]
  return aspect ? [aspect] : []
}

export const isAboutBody = (kind: QuestionKind | undefined): boolean => kind === '疾病' || kind === '孕育'

export const isAboutHealth = (question: string): boolean => isAboutBody(readQuestion(question)?.kind)
