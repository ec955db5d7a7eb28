import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { LiurenMatterLine } from '../../../contracts/liuren.ts'
import { questionAbout, type Question } from '../../questions/question.ts'
import type { LiurenLesson } from './lesson.ts'
import type { FoundPattern } from './patterns.ts'
import { elementOf } from './signs.ts'
import { answerLesson, riderAt } from './verdicts.ts'

/** What a lesson says about the ten usual matters. Each line is the answer that its question would get. */

type Sky = Pick<Answer, 'grade'> & { word: string; text: string }

export function skyOf(lesson: LiurenLesson): Sky {
  const signs = lesson.sent.filter((branch) => !lesson.isVoid(branch))
  const count = (branches: string, ...generals: string[]) =>
    signs.reduce(
      (sum, branch) =>
        sum + (branches.includes(branch) ? 2 : 0) + (generals.includes(lesson.plate.rider(branch)) ? 1 : 0),
      0,
    )
  const rain = count('亥子', '玄武', '天后', '青龙')
  const sun = count('巳午', '朱雀', '螣蛇')
  const told = signs.map((branch) => `${branch}乘${lesson.plate.rider(branch)}`).join('、')
  const [grade, why, word] =
    rain > sun ? [-2, '水多', '有雨'] : sun > rain ? [2, '火多', '放晴'] : [0, '水火相当', '多云']
  const wind = signs.some((branch) => '寅卯'.includes(branch)) ? '，带风' : ''
  return told
    ? { grade, word, text: `三传${told}：${why}，${word}${wind}。` }
    : { grade: 0, word: '多云', text: '三传都落空：天气维持原样，变化不大。' }
}

const organs: Record<string, string> = {
  金: '肝胆和筋骨',
  木: '脾胃',
  水: '心脏和血脉',
  火: '肺和呼吸',
  土: '肾和泌尿',
}

/** What the place of 白虎 says to somebody ill. */
function whatToWatch(lesson: LiurenLesson): string {
  const tiger = riderAt(lesson, '白虎')
  return `白虎乘${tiger}（${elementOf(tiger)}）：留意${organs[elementOf(tiger)]}。`
}

/** With the kind that stands for a matter when it wasn't asked. */
const matters: [label: string, kinds: [QuestionKind, ...QuestionKind[]]][] = [
  ['婚姻', ['感情', '外遇']],
  ['天时', ['天气']],
  ['家宅', ['住宅', '买房']],
  ['求财', ['求财', '生意', '讨债', '借钱']],
  ['功名', ['工作', '考试', '离职']],
  ['疾病', ['疾病']],
  ['出行', ['出行']],
  ['行人', ['行人', '走失']],
  ['失物', ['失物']],
  ['官讼', ['官司']],
]

export function readMatters(
  lesson: LiurenLesson,
  patterns: FoundPattern[],
  question: Question | undefined,
): LiurenMatterLine[] {
  const line = (kind: QuestionKind) => {
    if (kind === '天气') return skyOf(lesson).text
    const isAsked = kind === question?.kind
    const { verdict, reasons } = answerLesson(lesson, patterns, isAsked ? question : questionAbout(kind))
    // Nobody who asks about something else is told of an organ.
    return `${verdict}${reasons.join('')}${isAsked && kind === '疾病' ? whatToWatch(lesson) : ''}`
  }
  // Somebody who looks for a person or an animal would take the line on things for his answer.
  const told = question?.kind === '走失' ? matters.filter(([label]) => label !== '失物') : matters
  return told.map(([label, kinds]) => {
    const asked = kinds.find((kind) => kind === question?.kind)
    return { label, text: line(asked ?? kinds[0]), matched: asked !== undefined }
  })
}
