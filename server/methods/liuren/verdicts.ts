import type { Answer, QuestionKind } from '../../../contracts/answer.ts'
import { sideOfBranch } from '../../../contracts/branch-sides.ts'
import { branchesCombine } from '../../calendar/branch-relations.ts'
import { branches, horseBranch, mod } from '../../calendar/ganzhi.ts'
import { addDays, nearDateText, type Moment } from '../../calendar/moment.ts'
import type { Relative } from '../../classics/hexagram-layout.ts'
import { composeFrom } from '../../questions/compose-answer.ts'
import type { Question, Said } from '../../questions/question.ts'
import type { When } from '../../questions/when.ts'
import { generalTexts } from './generals.ts'
import { sixPlaces, type LiurenLesson } from './lesson.ts'
import type { FoundPattern } from './patterns.ts'
import { bears, rules } from './signs.ts'

/**
 * The answer to a typed question by three signs: the question's own, whether the lesson has substance, and whether a
 * noble helps; for work, exams and papers also by the class of the lesson. Found by the verdicts that 六壬直指御定 gives on lessons; the cases of 壬占汇选 show that no lesson tells
 * what will really come, so the page never claims it.
 */

type Mark = 1 | 0 | -1

const placeNames = ['干上', '支上', '初传', '中传', '末传'] as const

interface Sign {
  mark: Mark
  /** Names the branch that it rests on. */
  reason: string
  /** That branch, to show where it stands. */
  branch?: string | undefined
  /** Where the reason says that it stands. */
  at?: (typeof placeNames)[number]
}

type OwnSign = '官星' | '财星' | '失物' | '驿马' | '两边' | '家宅' | '病' | '行人' | '官司' | '临产'

const ownSigns: Partial<Record<QuestionKind, OwnSign>> = {
  工作: '官星',
  考试: '官星',
  离职: '官星',
  求财: '财星',
  生意: '财星',
  讨债: '财星',
  借钱: '财星',
  失物: '失物',
  出行: '驿马',
  行人: '行人',
  走失: '行人',
  感情: '两边',
  外遇: '两边',
  合作: '两边',
  买卖: '两边',
  住宅: '家宅',
  买房: '家宅',
  疾病: '病',
  官司: '官司',
}

/** These are read from their own sign alone. */
const standAlone = new Set<OwnSign | undefined>(['行人', '官司', '临产'])

const firmSign = (found: string | undefined, good: (branch: string) => string, bad: string): Sign =>
  found ? { mark: 1, reason: good(found), branch: found } : { mark: -1, reason: bad }

/** Neither void nor on a void seat. */
const firmOf = (lesson: LiurenLesson, relative: Relative, among: readonly string[] = sixPlaces(lesson)) =>
  among.find((branch) => lesson.relative(branch) === relative && !lesson.isHollow(branch))

/** Whether 干上 and the transmissions are real: nothing comes of what begins in a void. */
function substanceOf({ onStem, sent, isHollow }: LiurenLesson): Mark {
  if (isHollow(onStem) || isHollow(sent[0])) return -1
  return sent.some(isHollow) ? 0 : 1
}

const readers: Record<OwnSign, (lesson: LiurenLesson) => Sign> = {
  官星: (lesson) =>
    firmSign(firmOf(lesson, '官鬼'), (branch) => `官星${branch}不空`, '官星不现或落空，势头弱'),
  财星: (lesson) => {
    // Water days have their hidden money in the decade's 丁 (毕法赋, line 26).
    const hidden =
      '壬癸'.includes(lesson.stem) &&
      sixPlaces(lesson).find((branch) => lesson.decadeStem(branch) === '丁' && !lesson.isHollow(branch))
    return firmSign(
      firmOf(lesson, '妻财') ?? (hidden || undefined),
      (branch) => `财星${branch}不空`,
      '财星不现或落空，财气弱',
    )
  },
  失物: (lesson) =>
    firmSign(firmOf(lesson, '妻财'), (branch) => `财星${branch}不空`, '财星不现或落空，线索少'),
  驿马: (lesson) => {
    const horse = horseBranch(lesson.branch)
    const isFirm = sixPlaces(lesson).includes(horse) && !lesson.isHollow(horse)
    return firmSign(
      isFirm ? horse : undefined,
      (branch) => `驿马${branch}不空，走得动`,
      '驿马不现或落空，走得慢',
    )
  },
  两边: ({ onStem, onBranch, branch, lodge }) => {
    const pairs: [string, string][] = [
      [onStem, onBranch],
      [onStem, branch],
      [onBranch, lodge],
    ]
    const bound = pairs.find(([one, other]) => branchesCombine(one, other))
    if (bound) return { mark: 1, reason: `${bound.join('')}相合，两边有意`, branch: bound[0] }
    return rules(onStem, onBranch) || rules(onBranch, onStem)
      ? { mark: -1, reason: `${onStem}${onBranch}相克，容易有分歧`, branch: onStem }
      : { mark: 0, reason: '' }
  },
  家宅: ({ onBranch, branch, plate, isVoid }) => {
    if (isVoid(onBranch) || rules(onBranch, branch) || bears(branch, onBranch))
      return { mark: -1, reason: `支上的${onBranch}帮不上家宅`, branch: onBranch }
    return bears(onBranch, branch) || generalTexts[plate.rider(onBranch)]!.isKind
      ? { mark: 1, reason: `支上的${onBranch}护着家宅`, branch: onBranch }
      : { mark: 0, reason: '' }
  },
  病: ({ onBranch, isHollow, method }) => {
    if (isHollow(onBranch)) return { mark: 1, reason: `支上的${onBranch}落空，病会退`, branch: onBranch }
    return method === '返吟' ? { mark: -1, reason: '返吟，容易反复' } : { mark: 0, reason: '' }
  },
  行人: ({ onStem, onBranch, branch, plate }) => {
    const horse = horseBranch(branch)
    if (onStem === horse || onBranch === horse) return { mark: 1, reason: `驿马${horse}到门`, branch: horse }
    // 天罡: how far he is on his way.
    const seat = plate.under('辰')
    if ('辰戌丑未'.includes(seat)) return { mark: 1, reason: '天罡加季，快到头了' }
    return '子午卯酉'.includes(seat)
      ? { mark: 0, reason: '天罡加仲，走到半路' }
      : { mark: -1, reason: '天罡加孟，刚起头' }
  },
  官司: (lesson) => {
    const officer = firmOf(lesson, '官鬼', lesson.sent)
    return officer
      ? { mark: -1, reason: `三传有官鬼${officer}，压力不小`, branch: officer }
      : { mark: 1, reason: '三传没有落实的官鬼，压力不大' }
  },
  // What is void lets go.
  临产: (lesson) => {
    const { onStem, sent, isHollow } = lesson
    const mark = -substanceOf(lesson) as Mark
    const empty = isHollow(onStem) ? onStem : sent[0]
    return {
      mark,
      reason: mark > 0 ? `${empty}落空，生得快` : mark < 0 ? '干上和三传都实，还要等' : '干上和三传有实有空',
      ...(mark > 0 && { branch: empty }),
    }
  },
}

function substance(lesson: LiurenLesson, kind: QuestionKind): Sign {
  const { onStem, sent, isHollow } = lesson
  const isOnStem = isHollow(onStem)
  const isFrail = kind === '疾病' || kind === '孕育'
  const mark = kind === '疾病' ? (isOnStem ? -1 : 0) : substanceOf(lesson)
  if (mark > 0) return { mark, reason: '干上和三传都实，根基稳' }
  if (!mark) return { mark, reason: kind === '疾病' ? '干上不空' : '开头实，后面有空' }
  return {
    mark,
    reason: isOnStem
      ? `干上的${onStem}落空，${isFrail ? '人还虚' : '底气不足'}`
      : `初传的${sent[0]}落空，开头不顺`,
    branch: isOnStem ? onStem : sent[0],
    at: isOnStem ? '干上' : '初传',
  }
}

const noble = ({ onStem, nobles, isHollow }: LiurenLesson): Sign => ({
  mark: nobles.includes(onStem) ? 1 : 0,
  reason: `贵人${onStem}临身，${isHollow(onStem) ? '出了旬帮得上' : '有人帮'}`,
  branch: onStem,
})

const byClass = new Set<QuestionKind>(['工作', '考试', '文书'])

/** 课体: where one fight alone decides, the matter goes straight. */
function classOf({ method, subtype }: LiurenLesson): Sign {
  if (subtype === '元首') return { mark: 1, reason: '课体是元首，名正言顺' }
  if (subtype === '重审') return { mark: 1, reason: '课体是重审，想周全就稳' }
  return { mark: -1, reason: `课体是${method === '比用' ? subtype : method}，要多费周折` }
}

export const riderAt = ({ plate }: LiurenLesson, general: string): string =>
  branches.find((branch) => plate.rider(branch) === general)!

/** Where to look for a lost thing: 玄武 has it. */
/** An animal isn't stolen: the branch of its own sign tells where it is, else the one above the day's. */
function whereToLook(lesson: LiurenLesson, kind: QuestionKind, { branch = lesson.onBranch }: Sign): string {
  const thief = riderAt(lesson, '玄武')
  return kind === '走失'
    ? `${branch}为走失的方位：往${sideOfBranch(branch)}边找`
    : `玄武乘${thief}：往${sideOfBranch(thief)}边找`
}

/** How soon a child comes: good and bad don't answer that. */
const ofBirth: Said = ['快了', '就在这阵子', '还没到时候']

/** Lines of 毕法赋 that may warn of something in a matter, and what to watch then. */
const warningLines: Partial<Record<QuestionKind, number[]>> = {}
const warningKinds: [QuestionKind[], number[]][] = [
  [
    ['工作', '考试', '离职'],
    [32, 49, 50, 59],
  ],
  [
    ['求财', '生意', '讨债', '借钱'],
    [14, 15, 16, 27, 28, 57, 58],
  ],
  [
    ['感情', '外遇'],
    [63, 64, 75, 76, 84, 88],
  ],
  [
    ['合作', '买卖'],
    [63, 75, 76, 84, 88],
  ],
  [
    ['住宅', '买房'],
    [30, 35, 62, 65, 71, 80, 87, 88],
  ],
  [['疾病'], [61, 69, 91]],
  [['失物'], [35]],
  [['出行'], [51, 55, 66, 73]],
  [['官司'], [32, 63, 70]],
  [
    ['文书', '见人', '运势', '其他'],
    [16, 49, 50, 59, 73, 84],
  ],
]
for (const [kinds, lines] of warningKinds) for (const kind of kinds) warningLines[kind] = lines

const cautions: Record<number, string> = {
  14: '见好就收',
  15: '防人骗',
  16: '口头答应的还不算数',
  27: '来路不清的钱不能拿',
  28: '有风险，量力而行',
  30: '家里多走动',
  32: '防人排挤',
  35: '看好门窗财物',
  49: '上面的人眼下帮不上，多靠自己',
  50: '答应的事要落到纸上',
  51: '路上有关卡，证件带齐',
  55: '走熟路更稳',
  57: '先算清成本',
  58: '不要垫钱',
  59: '没弄清的先问明白',
  61: '早些看医生',
  62: '留意家人健康',
  63: '各让一步',
  64: '有话当面说开',
  65: '休整一阵再动工',
  66: '行程会耽搁，早作安排',
  69: '早些看医生',
  70: '少争执，注意身体',
  71: '留意家人健康',
  73: '留好退路',
  75: '说话和气些',
  76: '少猜疑，当面问',
  80: '歇一歇',
  84: '防中途变卦',
  87: '换个角度想',
  88: '都没看清，慢一点',
  91: '早些看医生',
}

export interface LessonAnswer extends Answer {
  /** What to watch, after a good or an open answer. */
  warnings: string[]
  /** The signs with what each says, for whoever follows the judgement step by step. */
  signs: { label: string; text: string }[]
  /** Numbers of the lines of 毕法赋 that speak to this question. */
  lines: number[]
}

/** 天气 has a rule of its own. */
export function answerLesson(
  lesson: LiurenLesson,
  patterns: FoundPattern[],
  question: Question,
  at?: Moment,
): LessonAnswer {
  const { kind, isBirth } = question
  const own = isBirth ? '临产' : ownSigns[kind]
  const isAlone = standAlone.has(own)
  const ownSign: Sign = own ? readers[own](lesson) : { mark: 0, reason: '' }
  const found = isAlone
    ? [ownSign]
    : [ownSign, substance(lesson, kind), noble(lesson), ...(byClass.has(kind) ? [classOf(lesson)] : [])]
  const sum = found.reduce((total, { mark }) => total + mark, 0)
  const side = Math.sign(sum) as Mark
  const telling = found.filter(({ mark, reason }) => reason && (mark || isAlone))

  const lines = (warningLines[kind] ?? []).filter((line) => {
    // One noble can't both help and fail him.
    if (line === 49 && lesson.nobles.includes(lesson.onStem)) return false
    return patterns.some((pattern) => pattern.line === line)
  })
  const against = side > 0 ? telling.filter(({ mark }) => mark < 0) : []
  const cautious = [...new Set(lines.map((line) => cautions[line]!))]

  const said = ofBirth[1 - side]!
  const isDue = isBirth && !question.isBeyondCharts
  const { answer, told } = composeFrom(isDue ? { ...question, said: [said, said, said] } : question, {
    // A birth that isn't due yet is no bad news.
    grade: isBirth && side < 0 ? 0 : Math.max(-2, Math.min(sum, 2)),
    reasons: [
      ...telling.map((sign) => ({ weight: sign.mark, says: sign.reason, sign })),
      ...(telling.length ? [] : [{ weight: 0, says: '课里好坏都不明显', sign: undefined }]),
    ],
    where: whereToLook(lesson, kind, ownSign),
    castOn: at,
    shows: isBirth ? 'others' : 'bond',
    time: kind === '疾病' || side < 0 ? undefined : tellDays(lesson, side > 0, at),
    marks: [],
  })
  return {
    ...answer,
    marks: marksOf(
      lesson,
      told.flatMap(({ sign }) => sign ?? []),
    ),
    warnings: side < 0 ? [] : [...against.map(({ reason }) => reason), ...cautious].slice(0, 2),
    signs: [
      { label: '所问', text: ownSign.reason || '这类事没有专看的一处，看根基与贵人' },
      ...(isAlone
        ? []
        : [
            { label: '根基', text: found[1]!.reason },
            { label: '贵人', text: found[2]!.mark ? found[2]!.reason : '贵人不在干上' },
            ...found.slice(3).map(({ reason }) => ({ label: '课体', text: reason })),
          ]),
    ].map(({ label, text }) => ({ label, text: `${text}。` })),
    lines,
  }
}

/** The coming days on the branches of the transmissions. Who has to wait doesn't wait for the day of the cast. */
function tellDays({ sent, branch }: LiurenLesson, fromToday: boolean, at: Moment | undefined): When {
  const daysUntil = (sign: string) =>
    mod(branches.indexOf(sign) - branches.indexOf(branch), 12) || (fromToday ? 0 : 12)
  const days = [...new Set(sent)].toSorted((one, other) => daysUntil(one) - daysUntil(other))
  // From 23:00 on the day's branch is that of the next date.
  const first = at && addDays(at, at.hour === 23 ? 1 : 0)
  const dateOf = (sign: string) => (first ? `（${nearDateText(addDays(first, daysUntil(sign)), at)}）` : '')
  return {
    text: `留意${days.map((sign) => `${sign}日${dateOf(sign)}`).join('、')}`,
    days: daysUntil(days[0]!),
  }
}

/** A branch that the reason doesn't place is marked where it stands first. */
function marksOf(lesson: LiurenLesson, signs: Sign[]): Answer['marks'] {
  const places = sixPlaces(lesson)
  const marks = signs.flatMap(({ branch, at }) => {
    const place = at ?? placeNames[places.indexOf(branch ?? '')]
    return branch && place ? [{ at: place, word: branch }] : []
  })
  return marks.filter(({ at }, place) => marks.findIndex((mark) => mark.at === at) === place)
}
