import { elementRelation } from '../../calendar/element-relation.ts'
import { branchElement, branches, clashBranch, voidBranches } from '../../calendar/ganzhi.ts'
import { branchRelation } from '../../calendar/branch-relations.ts'
import { relatedLines } from '../../classics/hexagram-cast.ts'
import {
  layOut,
  type HexagramLayout,
  type LaidOutLine,
  type Relative,
} from '../../classics/hexagram-layout.ts'
import { lineNames } from '../../classics/zhouyi.ts'
import type { LiuyaoCast } from './cast.ts'

/** How each line of a cast stands to the month, the day and its own change. Labels and the reading both rest on it. */

/** What a line gets from the month's or the day's branch, the strongest word first. */
export type Standing = 'own' | 'clashed' | 'joined' | 'same' | 'borne' | 'ruled' | 'idle'

function standing(line: string, under: string): Standing {
  const relation = branchRelation(line, under)
  if (line === under) return 'own'
  if (relation === '六冲') return 'clashed'
  if (relation === '六合') return 'joined'
  const element = elementRelation(branchElement(under), branchElement(line))
  return element === 'same' ? 'same' : element === 'bears' ? 'borne' : element === 'rules' ? 'ruled' : 'idle'
}

export interface LineChange {
  branch: string
  element: string
  relative: Relative
  /** What the new line does to the old one. */
  back: '回头生' | '回头克' | '进神' | '退神' | ''
  isVoid: boolean
  isBroken: boolean
}

export interface LineState extends LaidOutLine {
  /** From the bottom, 0 to 5; -1 for what isn't one of the six lines. */
  at: number
  /** "世爻妻财丑土", "四爻父母午火" */
  name: string
  month: Standing
  day: Standing
  /** The month has its element or bears it. */
  isInSeason: boolean
  isVoid: boolean
  /** 暗动: still, but woken by the day's clash. */
  isStirred: boolean
  change: LineChange | null
}

function changeOf(line: LaidOutLine, after: LaidOutLine, month: string, empty: string): LineChange {
  const { branch, element, relative } = after
  const relation = elementRelation(element, line.element)
  // Two branches of one element: it grows or fades by the way they follow each other.
  const steps = branches.indexOf(branch) - branches.indexOf(line.branch)
  const grows = steps === 0 ? '' : steps > 0 ? '进神' : '退神'
  return {
    branch,
    element,
    relative,
    back:
      relation === 'same' ? grows : relation === 'bears' ? '回头生' : relation === 'rules' ? '回头克' : '',
    isVoid: empty.includes(branch),
    isBroken: clashBranch(month) === branch,
  }
}

interface Place {
  at: number
  /** "世爻", "四爻" or what else the line is to the hexagram. */
  title: string
  after?: LaidOutLine | undefined
}

export function stateOf(
  line: LaidOutLine,
  { pillars }: Pick<LiuyaoCast, 'pillars'>,
  { at, title, after }: Place,
): LineState {
  const [month, day, empty] = [pillars.month[1]!, pillars.day[1]!, voidBranches(pillars.day)]
  const inMonth = standing(line.branch, month)
  const onDay = standing(line.branch, day)
  const season = elementRelation(branchElement(month), line.element)
  const isInSeason = inMonth !== 'clashed' && (season === 'same' || season === 'bears')
  return {
    ...line,
    at,
    name: title + line.relative + line.branch + line.element,
    month: inMonth,
    day: onDay,
    isInSeason,
    isVoid: empty.includes(line.branch),
    // A day of earth strengthens the earth that it clashes with.
    isStirred: !after && onDay === 'clashed' && (isInSeason || line.element === branchElement(day)),
    change: after ? changeOf(line, after, month, empty) : null,
  }
}

/** A cast with everything that labels and reading ask of it. */
export interface Figure {
  cast: LiuyaoCast
  main: HexagramLayout
  changed: HexagramLayout
  /** The bottom line first. */
  lines: LineState[]
  world: LineState
  response: LineState
}

export function figureOf(cast: LiuyaoCast): Figure {
  const main = layOut(cast.lines)
  const changed = layOut(relatedLines(cast).changed, main.palace)
  const lines = main.lines.map((line, at) =>
    stateOf(line, cast, {
      at,
      title: at === main.world ? '世爻' : at === main.response ? '应爻' : lineNames[at]!,
      after: cast.moving.includes(at) ? changed.lines[at]! : undefined,
    }),
  )
  return { cast, main, changed, lines, world: lines[main.world]!, response: lines[main.response]! }
}

/** Whether lines 1 and 4, 2 and 5, 3 and 6 clash, or join. */
const facing = ({ lines }: HexagramLayout, relation: '六冲' | '六合') =>
  [0, 1, 2].every((at) => branchRelation(lines[at]!.branch, lines[at + 3]!.branch) === relation)

export const isClashing = (hexagram: HexagramLayout) => facing(hexagram, '六冲')
export const isJoining = (hexagram: HexagramLayout) => facing(hexagram, '六合')
