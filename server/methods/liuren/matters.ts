import type { LiurenMatterLine } from '../../../contracts/liuren.ts'
import type { ElementRelation } from '../../calendar/element-relation.ts'
import { branches, horseBranch } from '../../calendar/ganzhi.ts'
import { matterOf, type MatterKind } from '../../classics/matters.ts'
import { spiritOf } from '../../classics/spirits.ts'
import type { LiurenLesson } from './lesson.ts'
import type { FoundPattern } from './patterns.ts'
import { elementOf, relationOf, rules, stageOf, bears } from './signs.ts'

/** What a lesson says about the ten usual matters. The stem is the asker, the branch the matter or the other side. */

interface Reading {
  lesson: LiurenLesson
  /** By its place among the lines of 毕法赋. */
  has(...lines: number[]): FoundPattern | undefined
}

/** 1: the answer is good, 0: open, -1: bad. */
export type Lean = 1 | 0 | -1

interface Answer {
  text: string
  /** Absent when the answer is neither, such as where to look. */
  lean?: Lean
}

export type MatterAnswer = LiurenMatterLine & Answer

type AnswerMatter = (reading: Reading) => Answer

const voidMark = (lesson: LiurenLesson, branch: string) => (lesson.isVoid(branch) ? '（空）' : '')

/** Reasons and what they weigh; the sum decides, and the reasons on its side are told. */
function weigh(
  reasons: [weight: number, reason: string | false | undefined][],
  words: [good: string, even: string, bad: string],
): { text: string; lean: Lean } {
  const met = reasons.filter(([, reason]) => reason)
  const sum = met.reduce((total, [weight]) => total + weight, 0)
  const told = met.filter(([weight]) => sum === 0 || weight > 0 === sum > 0).map(([, reason]) => reason)
  const lean = sum > 0 ? 1 : sum < 0 ? -1 : 0
  const verdict = words[1 - lean]!
  return { text: told.length ? `${told.slice(0, 3).join('，')}：${verdict}` : verdict, lean }
}

const marriage: AnswerMatter = ({ lesson, has }) => {
  const { onStem, onBranch, uppers, method, isVoid, stem, branch } = lesson
  const empty = [onStem, onBranch].find(isVoid)
  const bearing = bears(onStem, onBranch)
    ? [onStem, onBranch]
    : bears(onBranch, onStem)
      ? [onBranch, onStem]
      : undefined
  const ruling = rules(onStem, onBranch)
    ? [onStem, onBranch]
    : rules(onBranch, onStem)
      ? [onBranch, onStem]
      : undefined
  const verdict = weigh(
    [
      [2, has(21, 22)?.brief],
      [1, has(77)?.brief],
      [1, has(83)?.brief],
      [1, bearing && `${bearing[0]}生${bearing[1]}`],
      [-2, has(63, 64)?.brief],
      [-1, has(75)?.brief],
      [-1, has(76)?.brief],
      [-1, empty && `${empty}落空`],
      [-1, (method === '伏吟' || method === '返吟') && `${method}不利新事`],
      [-1, new Set(uppers).size === 3 && '课体不全'],
      [-1, ruling && `${ruling[0]}克${ruling[1]}`],
    ],
    ['可以谈成，相处得来。', '好坏相当，看双方诚意。', '难成，或成后多磨合。'],
  )
  return { text: `男看日干${stem}，女看日支${branch}。${verdict.text}`, lean: verdict.lean }
}

const weather: AnswerMatter = ({ lesson }) => {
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
  const sky = rain > sun ? '水多，有雨' : sun > rain ? '火多，放晴' : '水火相当，多云'
  const wind = signs.some((branch) => '寅卯'.includes(branch)) ? '，带风' : ''
  return { text: told ? `三传${told}：${sky}${wind}。` : '三传都落空：天气维持原样，变化不大。' }
}

const towards = {
  bears: '来生',
  rules: '来克',
  same: '与它同类',
  isRuledBy: '受它克',
  isBornBy: '由它所生',
}

const home: AnswerMatter = ({ lesson, has }) => {
  const { onBranch, branch, plate } = lesson
  const meanings: Record<ElementRelation, [meaning: string, lean: Lean]> = {
    bears: ['家里添助力，住得安稳', 1],
    rules: ['家里有压力，先处理要紧的事', -1],
    same: ['家中平平，维持现状', 0],
    isRuledBy: ['家里的事你们做得了主', 1],
    isBornBy: ['家里开销大，留意漏洞', -1],
  }
  const [meaning, lean] = meanings[relationOf(onBranch, branch)]
  const special = has(60, 62, 71, 88)
  return {
    text: `支上${onBranch}${voidMark(lesson, onBranch)}乘${plate.rider(onBranch)}，${towards[relationOf(onBranch, branch)]}（日支${branch}）：${meaning}。${special ? `${special.brief}。` : ''}`,
    lean,
  }
}

const money: AnswerMatter = ({ lesson, has }) => {
  const { sent, relative, isVoid, plate, onStem } = lesson
  const warning = has(14, 27, 28, 58)
  const more = warning ? `${warning.brief}。` : ''
  const found = sent.filter((branch) => relative(branch) === '妻财')
  const real = found.find((branch) => !isVoid(branch))
  if (real)
    return {
      text: `${placeName(lesson, real)}${real}是财，乘${plate.rider(real)}：有财可求。${more}`,
      lean: warning ? 0 : 1,
    }
  if (found.length)
    return { text: `${found.join('')}是财却落空：眼前拿不到，过了这一旬再看。${more}`, lean: -1 }
  if (relative(onStem) === '妻财' && !isVoid(onStem))
    return { text: `三传无财，干上${onStem}是财：近处有小财，不必远求。${more}`, lean: 0 }
  return { text: `三传不见财：求财吃力，先守住手里的。${more}`, lean: -1 }
}

const placeName = ({ sent }: LiurenLesson, branch: string) =>
  ['初传', '中传', '末传'][sent.indexOf(branch)] ?? ''

const office: AnswerMatter = ({ lesson }) => {
  const { sent, relative, isVoid, stem, branch, onStem, onBranch } = lesson
  const places = [...new Set([onStem, onBranch, ...sent])].filter((each) => !isVoid(each))
  const official = places.find((each) => relative(each) === '官鬼')
  const paper = places.find((each) => relative(each) === '父母')
  const salary = places.find((each) => each === spiritOf('日禄', stem))
  const horse = places.find((each) => each === horseBranch(branch))
  const child = places.find((each) => relative(each) === '子孙')
  return weigh(
    [
      [2, official && `官星${official}在`],
      [1, paper && `文书${paper}在`],
      [1, salary && `日禄${salary}在`],
      [1, horse && `驿马${horse}动`],
      [-2, child && `子孙${child}伤官星`],
      [-1, !official && '不见官星'],
    ],
    ['求职、考试有望。', '有机会也有阻力，多准备一手。', '这次难如愿，先打基础。'],
  )
}

const organs: Record<string, string> = {
  金: '肝胆和筋骨',
  木: '脾胃',
  水: '心脏和血脉',
  火: '肺和呼吸',
  土: '肾和泌尿',
}

const illness: AnswerMatter = ({ lesson, has }) => {
  const { plate, sent, relative, isVoid } = lesson
  const tiger = branches.find((branch) => plate.rider(branch) === '白虎')!
  const cure = has(68)
  const ghost = sent.find((branch) => relative(branch) === '官鬼')
  const [course, lean]: [string, Lean] = cure
    ? [`${cure.brief}。`, 1]
    : ghost && isVoid(ghost)
      ? [`病神${ghost}落空：新病好得快，久病要小心。`, 0]
      : ghost
        ? [`病神${ghost}在传中：要认真治。`, -1]
        : ['三传不见病神：不算重。', 1]
  return {
    text: `白虎乘${tiger}（${elementOf(tiger)}）：留意${organs[elementOf(tiger)]}。${course}以医生诊断为准。`,
    lean,
  }
}

const journey: AnswerMatter = ({ lesson, has }) => {
  const { onStem, onBranch, stem, branch } = lesson
  const blocked = has(51, 55)
  if (blocked) return { text: `${blocked.text}暂缓出门。`, lean: -1 }
  const way = (upper: string, lower: string): Lean => (rules(upper, lower) ? -1 : bears(upper, lower) ? 1 : 0)
  const told = ['顺利', '平常', '有阻']
  const [land, water] = [way(onStem, stem), way(onBranch, branch)]
  return {
    text: `陆路看干上${onStem}：${told[1 - land]}；水路看支上${onBranch}：${told[1 - water]}。`,
    lean: land === water ? land : 0,
  }
}

const traveller: AnswerMatter = ({ lesson, has }) => {
  const { sent, stem, branch, onBranch, isVoid } = lesson
  const horse = horseBranch(branch)
  const grave = stageOf(stem, '墓')
  if (has(55)) return { text: '前后都被网住：人还动不了身。', lean: -1 }
  if (isVoid(sent[0])) return { text: `初传${sent[0]}落空：还没有动身。`, lean: -1 }
  if (isVoid(horse)) return { text: `驿马${horse}落空：还没有动身。`, lean: -1 }
  if (sent[0] === grave || sent[2] === grave)
    return { text: `日墓${grave}入传：走到尽头就回来，快到了。`, lean: 1 }
  if (onBranch === horse) return { text: `驿马${horse}已到支上：人快到了。`, lean: 1 }
  return { text: `驿马${horse}没有进门，也不见日墓：还在路上，要再等等。`, lean: 0 }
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

const loss: AnswerMatter = ({ lesson, has }) => {
  const thief = Object.keys(directions).find((branch) => lesson.plate.rider(branch) === '玄武')!
  const caught = has(39)
  return {
    text: `玄武乘${thief}${voidMark(lesson, thief)}：往${directions[thief]}边找。${caught ? `${caught.brief}。` : ''}`,
  }
}

const lawsuit: AnswerMatter = ({ lesson, has }) => {
  const { stem, branch, onStem, onBranch } = lesson
  const both = has(63)
  if (both) return { text: `${both.text}宜和解。`, lean: 0 }
  const verdict = weigh(
    [
      [1, rules(onBranch, branch) && `支上${onBranch}克对方`],
      [1, bears(onStem, stem) && `干上${onStem}生我`],
      [1, rules(stem, branch) && `${stem}克${branch}`],
      [-1, rules(onStem, stem) && `干上${onStem}克我`],
      [-1, bears(onBranch, branch) && `支上${onBranch}生对方`],
      [-1, rules(branch, stem) && `${branch}克${stem}`],
    ],
    ['我方占上风。', '势均力敌，宜和解。', '对方占上风，宜和解。'],
  )
  return { text: `我方看日干${stem}，对方看日支${branch}。${verdict.text}`, lean: verdict.lean }
}

const matters: [label: string, kinds: MatterKind[], answer: AnswerMatter][] = [
  ['婚姻', ['婚姻'], marriage],
  ['天时', ['天气'], weather],
  ['家宅', ['家宅'], home],
  ['求财', ['财运'], money],
  ['功名', ['工作', '考试'], office],
  ['疾病', ['疾病'], illness],
  ['出行', ['出行'], journey],
  ['行人', ['行人'], traveller],
  ['失物', ['失物'], loss],
  ['官讼', ['官非'], lawsuit],
]

export function readMatters(lesson: LiurenLesson, patterns: FoundPattern[], matter: string): MatterAnswer[] {
  const asked = matterOf(matter)
  const has = (...lines: number[]) => patterns.find(({ line }) => lines.includes(line))
  return matters.map(([label, kinds, answer]) => ({
    label,
    ...answer({ lesson, has }),
    matched: !!asked && kinds.includes(asked),
  }))
}
