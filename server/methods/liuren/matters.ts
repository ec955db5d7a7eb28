import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import type { LiurenMatterLine } from '../../../contracts/liuren.ts'
import { questionAbout, type Question } from '../../questions/question.ts'
import type { LiurenLesson } from './lesson.ts'
import type { FoundPattern } from './patterns.ts'
import { elementOf, isYang } from './signs.ts'
import { answerLesson, riderAt } from './verdicts.ts'

/** What a lesson says about the ten usual matters. Each line is the answer that its question would get. */

type Sky = Pick<Answer, 'grade'> & { word: string; text: string }

/** 天罡, “指阴主雨，指阳晴”: the branch below 辰 decides. Water and fire in the transmissions only add or take away. */
export function skyOf(lesson: LiurenLesson): Sky {
  const signs = lesson.sent.filter((branch) => !lesson.isVoid(branch))
  const count = (branches: string, ...generals: string[]) =>
    signs.reduce(
      (sum, branch) =>
        sum + (branches.includes(branch) ? 2 : 0) + (generals.includes(lesson.plate.rider(branch)) ? 1 : 0),
      0,
    )
  const water = count('亥子', '玄武', '天后', '青龙') - count('巳午', '朱雀', '螣蛇')
  const seat = lesson.plate.under('辰')
  const isWet = !isYang(seat)
  const [word, ruled] = isWet ? ['有雨', '阴'] : ['放晴', '阳']
  const isWeakened = isWet ? water < 0 : water > 0
  const seen = water > 0 ? '水多' : '火多'
  const beside = isWeakened
    ? `；不过三传${seen}，${isWet ? '下不久' : '或有阵雨'}`
    : water
      ? `，三传也是${seen}`
      : ''
  const wind = signs.some((branch) => '寅卯'.includes(branch)) ? '，还带风' : ''
  const grade = (isWet ? -1 : 1) * (isWeakened ? 1 : 2)
  return { grade, word, text: `天罡（辰）加${seat}，指${ruled}主${isWet ? '雨' : '晴'}${beside}${wind}。` }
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
