import type { LiurenReading } from '../../../contracts/liuren.ts'
import type { ElementRelation } from '../../calendar/element-relation.ts'
import type { LiurenLesson } from './lesson.ts'
import type { LessonName } from './names.ts'
import type { FoundPattern } from './patterns.ts'
import { relationOf } from './signs.ts'

/** The reading below a lesson, composed of its patterns, its positions and its names. */

/** Which patterns weigh most: the transmissions as a whole, 干上, both uppers, then nobles, 丁 and 白虎. */
const byWeight = [
  [11, 13, 14, 27, 28, 29, 30, 31, 32, 33, 34, 74, 82, 95],
  [7, 9, 15, 16, 57, 59, 61],
  [21, 22, 35, 36, 55, 63, 64, 75, 76, 77, 78, 79, 80, 83, 84, 85, 86, 87, 88],
  [25, 26, 43, 44, 45, 46, 47, 48, 49, 50, 69, 91],
].flat()

const weightOf = ({ line }: FoundPattern) => (byWeight.includes(line) ? byWeight.indexOf(line) : 100 + line)

export const strongestFirst = (patterns: FoundPattern[]): FoundPattern[] =>
  patterns.toSorted((one, other) => weightOf(one) - weightOf(other))

/** Lines that say the opposite of each other. A lesson may well show both. */
const opposites: [number[], number[]][] = [
  // Those involved agree, or they don't.
  [
    [21, 22, 77],
    [63, 64, 75, 76],
  ],
  // Go on, or stay.
  [
    [18, 52],
    [17, 55, 73],
  ],
  [
    [9, 10],
    [7, 12],
  ],
  // Others help, or stand in the way.
  [
    [31, 47],
    [32, 49, 50],
  ],
  [[83], [84]],
  [[11], [70, 91]],
]

/** Those that a stronger one contradicts. */
function overruled(ordered: FoundPattern[]): FoundPattern[] {
  const lines = ordered.map(({ line }) => line)
  return opposites.flatMap((sides) => {
    const [strongest] = lines.filter((line) => sides.some((side) => side.includes(line)))
    const weaker = sides.find((side) => strongest !== undefined && !side.includes(strongest)) ?? []
    return ordered.filter(({ line }) => weaker.includes(line))
  })
}

/** What an upper does to the sign that it stands for. */
const towardsMe: Record<ElementRelation, string> = {
  bears: '来生，得人帮扶',
  rules: '来克，受到压力',
  same: '同类，不多不少',
  isRuledBy: '受制，自己能掌握',
  isBornBy: '耗去力气，多有付出',
}

const place = ({ plate, relative, isVoid, isHollow }: LiurenLesson, branch: string) =>
  `${branch}（${relative(branch)}）乘${plate.rider(branch)}${isVoid(branch) ? '，旬空' : isHollow(branch) ? '，坐空' : ''}`

function positions(lesson: LiurenLesson): string {
  const { stem, branch, onStem, onBranch, sent } = lesson
  const course = ['初传', '中传', '末传'].map((name, at) => `${name}${place(lesson, sent[at]!)}`).join('；')
  return [
    `日干${stem}是自己，干上${place(lesson, onStem)}：${towardsMe[relationOf(onStem, stem)]}。`,
    `日支${branch}是对方和所问的事，支上${place(lesson, onBranch)}：${towardsMe[relationOf(onBranch, branch)]}。`,
    `${course}。`,
  ].join('\n')
}

export function readLesson(
  lesson: LiurenLesson,
  names: LessonName[],
  patterns: FoundPattern[],
): LiurenReading {
  const ordered = strongestFirst(patterns)
  const weaker = overruled(ordered)
  return {
    missing: false,
    fallback: patterns.length < 2,
    keTiNames: names.map(({ name }) => name),
    keYi: ordered.length
      ? `${ordered
          .filter((pattern) => !weaker.includes(pattern))
          .slice(0, 4)
          .map(({ brief }) => brief)
          .join('；')}。`
      : '',
    jieYue: positions(lesson),
    duanYue: names.map(({ name, text }) => `${name}：${text}`).join('\n'),
    classics: ordered
      .map(
        (pattern) => `${weaker.includes(pattern) ? '另有一层，' : ''}${pattern.text}（“${pattern.title}”）`,
      )
      .join('\n'),
  }
}
