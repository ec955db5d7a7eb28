import type { QuestionKind } from '../../../contracts/answer.ts'
import { readQuestion } from '../../classics/question.ts'
import { matterOf, type MatterKind } from '../../classics/matters.ts'

/** The side of life that a question is about. */
export type Aspect = 'love' | 'career' | 'money'

const aspects: Partial<Record<MatterKind, Aspect>> = {
  婚姻: 'love',
  工作: 'career',
  考试: 'career',
  比赛: 'career',
  官非: 'career',
  合作: 'career',
  财运: 'money',
  家宅: 'money',
}

const allAspects: Aspect[] = ['love', 'career', 'money']

/** "他会回来吗": whoever asks cards for somebody without a name asks for a heart, not for a traveller. */
const isLongedFor = (question: string) => {
  const { kind, person } = readQuestion(question)!
  return kind === '行人' && person === '日' && /[他她]/.test(question)
}

/** `otherwise` when the question doesn't tell; none when it is about something else, such as a lost key. */
export function aspectsOf(question: string, otherwise = allAspects): Aspect[] {
  const matter = matterOf(question)
  if (!matter) return otherwise
  const aspect = isLongedFor(question) ? 'love' : aspects[matter]
  return aspect ? [aspect] : []
}

export const isAboutBody = (kind: QuestionKind | undefined): boolean => kind === '疾病' || kind === '孕育'

export const isAboutHealth = (question: string): boolean => isAboutBody(readQuestion(question)?.kind)
