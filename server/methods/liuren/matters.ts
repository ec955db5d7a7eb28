import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { LiurenMatterLine } from '../../../contracts/liuren.ts'
import { branches } from '../../calendar/ganzhi.ts'
import type { Question } from '../../classics/question.ts'
import type { LiurenLesson } from './lesson.ts'
import type { FoundPattern } from './patterns.ts'
import { elementOf } from './signs.ts'
import { answerLesson } from './verdicts.ts'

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

const riderAt = ({ plate }: LiurenLesson, general: string) =>
  branches.find((branch) => plate.rider(branch) === general)!

const organs: Record<string, string> = {
  金: '肝胆和筋骨',
  木: '脾胃',
  水: '心脏和血脉',
  火: '肺和呼吸',
  土: '肾和泌尿',
}

const directions: Record<string, string> = {
  子: '北',
  丑: '东北',
  寅: '东北',
  卯: '东',
  辰: '东南',
  巳: '东南',
  午: '南',
  未: '西南',
  申: '西南',
  酉: '西',
  戌: '西北',
  亥: '西北',
}

/** Where to look for a lost thing: 玄武 has it. */
export function whereToLook(lesson: LiurenLesson): string {
  const thief = riderAt(lesson, '玄武')
  return `玄武乘${thief}：往${directions[thief]}边找。`
}

/** What a matter asks beside yes and no. */
const more: Partial<Record<QuestionKind, (lesson: LiurenLesson) => string>> = {
  疾病: (lesson) => {
    const tiger = riderAt(lesson, '白虎')
    return `白虎乘${tiger}（${elementOf(tiger)}）：留意${organs[elementOf(tiger)]}。`
  },
  失物: whereToLook,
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
    const asked =
      kind === question?.kind
        ? question
        : { kind, turn: undefined, isUrgent: false, isBirth: false, namesTime: false }
    const { verdict, reasons } = answerLesson(lesson, patterns, asked)
    // Nobody who asks about something else is told of an organ.
    const isTold = kind !== '疾病' || kind === question?.kind
    return `${verdict}${reasons.join('')}${(isTold && more[kind]?.(lesson)) || ''}`
  }
  // Somebody who looks for a person or an animal would take the line on things for his answer.
  const told = question?.kind === '走失' ? matters.filter(([label]) => label !== '失物') : matters
  return told.map(([label, kinds]) => {
    const asked = kinds.find((kind) => kind === question?.kind)
    return { label, text: line(asked ?? kinds[0]), matched: asked !== undefined }
  })
}
