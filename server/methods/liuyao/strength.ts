import { branchRelation } from '../../calendar/branch-relations.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import { branchElement } from '../../calendar/ganzhi.ts'
import type { Figure, LineChange, LineState, Standing } from './lines.ts'

/**
 * How strong a line is, as reasons that can be read out. The rules are those of 增删卜易; the figures are our own scale,
 * by which most of the casts printed there come out as they did.
 */

/** `about` names a line or the hexagram and `says` what is so about it. Above 0 it speaks for the matter. */
export interface Reason {
  weight: number
  about: string
  says: string
}

export const sum = (reasons: readonly Reason[]): number =>
  reasons.reduce((total, { weight }) => total + weight, 0)

type Told = readonly [weight: number, says: (from: string) => string]

const fromMonth: Record<Exclude<Standing, 'clashed'>, Told> = {
  own: [3, () => '临月建，当令'],
  joined: [1.5, (month) => `与月建${month}六合`],
  same: [2, (month) => `与月建${month}同气，得令`],
  borne: [2, (month) => `得月建${month}生`],
  idle: [-1, (month) => `在${month[0]}月休囚`],
  ruled: [-2, (month) => `被月建${month}克`],
}

const fromDay: Record<Exclude<Standing, 'clashed'>, Told> = {
  own: [3, () => '临日辰，有力'],
  joined: [2.5, (day) => `与日辰${day}六合`],
  same: [2, (day) => `有日辰${day}帮扶`],
  borne: [2, (day) => `得日辰${day}生`],
  idle: [0, () => ''],
  ruled: [-2, (day) => `被日辰${day}克`],
}

/** A clash wakes the strong, fills the void and breaks the weak. */
function clashedByDay({ isStirred, isVoid, change }: LineState): Told {
  if (isStirred) return [1.5, (day) => `被日辰${day}冲动，暗中发力`]
  if (change) return [0, () => '']
  if (isVoid) return [0.5, (day) => `旬空被日辰${day}冲起`]
  return [-2.5, (day) => `经不起日辰${day}冲，是日破`]
}

const fromChange: Record<LineChange['back'], Told> = {
  回头生: [4.5, (after) => `动化${after}回头生`],
  回头克: [-4, (after) => `动化${after}回头克`],
  进神: [1.5, (after) => `动化进神${after}，越走越强`],
  退神: [-1, (after) => `动化退神${after}，力量在退`],
  '': [0, () => ''],
}

const sign = (branch: string) => branch + branchElement(branch)

/** What moves, in the open or woken by the day. */
export const isActive = (line: LineState): boolean => !!line.change || line.isStirred

/** In season, or of the day's element, or borne by it: it can do something for others. */
export const isFirm = ({ isInSeason, day }: LineState): boolean =>
  isInSeason || day === 'own' || day === 'same' || day === 'borne'

/** How much of its strength an active line can spend on others: 0 to 1. */
export function reach(line: LineState): number {
  const { branch, change, isVoid, month, day } = line
  if (!change) return 0.8
  // Held by its own change, it has no hand free for others.
  if (change.back === '回头克') return month === 'own' || day === 'own' ? 0.7 : 0
  if (branchRelation(branch, change.branch) === '六合') return 0
  if (change.back === '退神') return isFirm(line) ? 0.7 : 0
  const comesLate = isVoid || change.isVoid || change.isBroken
  if (month === 'clashed') return comesLate ? 0 : 0.6
  if (comesLate) return isFirm(line) ? 0.8 : 0.5
  return isFirm(line) ? 1 : 0.9
}

/**
 * 原神 and 忌神: the active lines that bear a line, stand by it or rule it. A ruler prefers to bear the one that bears
 * the line, unless it is growing itself: then it is `diverted`.
 */
export function influences(line: LineState, lines: readonly LineState[]) {
  const others = lines.filter((other) => other.at !== line.at && isActive(other) && reach(other) > 0)
  const relationOf = (other: LineState) => elementRelation(other.element, line.element)
  const hasBearer = others.some((other) => relationOf(other) === 'bears')
  return others.map((by) => {
    const relation = relationOf(by)
    const isDiverted = relation === 'rules' && hasBearer && by.change?.back !== '进神'
    return { by, kind: isDiverted ? ('diverted' as const) : relation }
  })
}

const deeds: Partial<Record<ReturnType<typeof influences>[number]['kind'], Told>> = {
  bears: [2, (called) => `来生${called}`],
  same: [0.5, (called) => `从旁帮扶${called}`],
  rules: [-2.5, (called) => `来克${called}`],
  diverted: [0.5, (called) => `去生原神，不再克${called}`],
}

const fromOthers = (line: LineState, lines: readonly LineState[], called: string): Reason[] =>
  influences(line, lines).flatMap(({ by, kind }) => {
    const deed = deeds[kind]
    if (!deed) return []
    const [weight, says] = deed
    return {
      weight: weight * reach(by),
      about: by.name,
      says: `${by.change ? '发动' : '暗动'}，${says(called)}`,
    }
  })

interface Weighing {
  /** Lines whose moving says nothing here. */
  ignored?: readonly LineState[]
  /** What the sentences call the line. */
  called?: string
}

export function weigh(
  line: LineState,
  { cast, lines }: Figure,
  { ignored = [], called = '用神' }: Weighing = {},
): Reason[] {
  const { month, day } = cast.pillars
  const tell = ([weight, says]: Told, branch: string): Reason => ({
    weight,
    about: line.name,
    // Where day or month itself is the line, its name says so already.
    says: says(sign(branch)).replace(`临${line.name.slice(0, 2)}，`, ''),
  })
  const broken: Told = [line.change ? -1 : -3, (by) => `被月建${by}冲，是月破`]
  const reasons = [
    tell(line.month === 'clashed' ? broken : fromMonth[line.month], month[1]!),
    tell(line.day === 'clashed' ? clashedByDay(line) : fromDay[line.day], day[1]!),
    ...(line.change ? [tell(fromChange[line.change.back], line.change.branch)] : []),
    ...fromOthers(
      line,
      lines.filter((other) => !ignored.includes(other)),
      called,
    ),
  ]
  // A void that the day's clash has filled is none.
  if (line.isVoid && !line.change && line.day !== 'clashed') {
    const isStrong = sum(reasons) > 0
    const says = isStrong ? '眼下旬空，出空就有力' : '旬空又无力，指望不上'
    reasons.push({ weight: isStrong ? -0.5 : -2, about: line.name, says })
  }
  return reasons.filter(({ says }) => says)
}
