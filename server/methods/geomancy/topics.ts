import type { QuestionKind } from '../../../contracts/answer.ts'
import type { Who } from '../../questions/people.ts'
import type { Question } from '../../questions/question.ts'
import type { Figure, FigureKey, Luck } from './figures.ts'

export interface Topic {
  key: string
  label: string
  /** The house that stands for what is asked. */
  focus: number
  /** The house that it is seen against: the asker, or else the end of the matter. */
  support: number
}

const topicOf = (key: string, label: string, focus: number, support = 1): Topic => ({
  key,
  label,
  focus,
  support,
})

export const topics: readonly Topic[] = [
  topicOf('general', '综合', 1, 4),
  topicOf('love', '感情', 7),
  topicOf('work', '事业', 10),
  topicOf('money', '财运', 2),
  topicOf('study', '学业', 9),
  topicOf('health', '健康', 6),
  topicOf('home', '家宅', 4),
  topicOf('travel', '出行', 9),
  topicOf('children', '子女', 5),
  topicOf('friends', '人际', 11),
]

const topicOfKind: Partial<Record<QuestionKind, string>> = {
  感情: 'love',
  外遇: 'love',
  工作: 'work',
  离职: 'work',
  考试: 'study',
  疾病: 'health',
  求财: 'money',
  生意: 'money',
  讨债: 'money',
  借钱: 'money',
  买卖: 'money',
  买房: 'home',
  住宅: 'home',
  出行: 'travel',
  孕育: 'children',
  见人: 'friends',
}

const topicOfRelative: Partial<Record<Who, string>> = {
  女: 'children',
  子: 'children',
  父: 'home',
  母: 'home',
  祖: 'home',
  偶: 'love',
}

/** For whoever typed a question and picked no topic. What has no house of its own is seen from the asker's. */
export function topicFor(question: Question | undefined): Topic {
  const key =
    question && (question.kind === '家人' ? topicOfRelative[question.who] : topicOfKind[question.kind])
  return topics.find((topic) => topic.key === key) ?? topics[0]!
}

/** What makes a hard figure a good one. */
type Purpose = 'love' | 'travel' | 'contest' | 'ending' | 'keeping'

const welcome: Partial<Record<FigureKey, Purpose[]>> = {
  amissio: ['love', 'ending'],
  via: ['travel'],
  puer: ['contest'],
  carcer: ['keeping'],
  'cauda-draconis': ['ending'],
}

const purposeOfKind: Partial<Record<QuestionKind, Purpose>> = {
  感情: 'love',
  外遇: 'love',
  出行: 'travel',
  比赛: 'contest',
  官司: 'contest',
}

/** To be rid of something, and to hold on to it. */
const endings = /分手|离婚|离职|辞职|辞掉|退出|结束|了断|摆脱|戒掉|戒烟|戒酒|断绝|清仓|脱手|甩掉/
const keepings = /守住|保住|留住|留得住|稳住|守得住|保得住/

export function purposesOf(topic: Topic, matter: string, question: Question | undefined): Set<string> {
  return new Set([
    topic.key,
    ...(question ? [purposeOfKind[question.kind] ?? ''] : []),
    ...(endings.test(matter) ? ['ending'] : []),
    ...(keepings.test(matter) ? ['keeping'] : []),
  ])
}

export const luckOf = ({ key, luck }: Figure, purposes: Set<string>): Luck =>
  welcome[key]?.some((purpose) => purposes.has(purpose)) ? 1 : luck
