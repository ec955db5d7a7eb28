import { branchRelation } from '../../calendar/branch-relations.ts'
import {
  branchElement,
  branches,
  clashBranch,
  hourBranch,
  mod,
  pillarAt,
  pillarPosition,
} from '../../calendar/ganzhi.ts'
import { addDays, momentAt, type Moment, type SolarDate } from '../../calendar/moment.ts'
import { monthTermAt, termFrom } from '../../calendar/solar-terms.ts'
import type { LiuyaoCast } from './cast.ts'
import type { Figure, LineState } from './lines.ts'
import { influences } from './strength.ts'
import type { UsefulLine } from './useful-line.ts'

/** 应期: when a matter comes, by what holds its line up. */
export interface Due {
  /** "旬空", "逢合" */
  rule: string
  /** The line and why it waits, as the beginning of a sentence. */
  why: string
  /** The branches of the days or months when it comes, the likelier one first. */
  branches: string[]
  /** Only days after the present decade count. */
  isAfterDecade?: boolean
}

const joinedBranch = (branch: string) => branches.find((other) => branchRelation(branch, other) === '六合')!

const graves: Record<string, string> = { 木: '未', 火: '戌', 金: '丑', 水: '辰', 土: '辰' }

const rulersOf = (line: LineState, lines: readonly LineState[]) =>
  influences(line, lines).flatMap(({ by, kind }) => (kind === 'rules' && by.change ? by : []))

const isTooStrong = ({ month, day, element, at }: LineState, lines: readonly LineState[]) =>
  (month === 'own' || month === 'same') &&
  (day === 'own' || day === 'same') &&
  lines.some((other) => other.at !== at && other.element === element)

const isTooWeak = ({ month, day }: LineState) =>
  (month === 'idle' || month === 'ruled') && (day === 'idle' || day === 'ruled')

const ownTime = ({ at, name, branch, change, isStirred }: LineState): Due =>
  change
    ? { rule: '动爻', why: `${name}发动，逢值逢合而应`, branches: [branch, joinedBranch(branch)] }
    : {
        rule: '静爻',
        why: `${name}${at < 0 ? '' : isStirred ? '暗动，' : '安静，'}逢值逢冲而应`,
        branches: [branch, clashBranch(branch)],
      }

const filled = ({ name, branch }: LineState): Due => ({
  rule: '旬空',
  why: `${name}旬空，出空才应`,
  branches: [branch],
  isAfterDecade: true,
})

const mended = ({ name, branch }: LineState): Due => ({
  rule: '月破',
  why: `${name}月破，逢值逢合补实才应`,
  branches: [branch, joinedBranch(branch)],
})

const madeGood = (line: LineState): Due => (line.isVoid ? filled(line) : mended(line))

/** When what is good comes, or what is held up gets free. The first one weighs most. */
function comes({ cast, lines }: Figure, { line, waitsFor }: UsefulLine): Due[] {
  const { name, branch, element, change } = line
  const grave = graves[element]!
  // 辰 is the grave of all earth but itself.
  const isBuried = branch !== grave && (cast.pillars.day[1] === grave || change?.branch === grave)
  const dues: (Due | false | null)[] = [
    waitsFor && madeGood(waitsFor),
    line.isVoid && filled(line),
    !!change &&
      (change.isVoid || change.isBroken) && {
        rule: change.isVoid ? '化空' : '化破',
        why: `${name}化出的${change.branch}${change.element}${change.isVoid ? '旬空' : '月破'}，填实才应`,
        branches: [change.branch],
        isAfterDecade: change.isVoid,
      },
    line.month === 'clashed' && mended(line),
    change?.back === '回头克' && {
      rule: '受克',
      why: `${name}被化出的${change.branch}${change.element}克住，冲去${change.branch}才应`,
      branches: [clashBranch(change.branch)],
    },
    ...rulersOf(line, lines).map((ruler) => ({
      rule: '受克',
      why: `${ruler.name}克着${name}，冲去${ruler.branch}才应`,
      branches: [clashBranch(ruler.branch)],
    })),
    (line.day === 'joined' || (!!change && branchRelation(branch, change.branch) === '六合')) && {
      rule: '逢合',
      why: `${name}被合住，冲开才应`,
      branches: [clashBranch(branch)],
    },
    isBuried && {
      rule: '入墓',
      why: `${name}入墓于${grave}，冲开才应`,
      branches: [clashBranch(grave)],
    },
    isTooStrong(line, lines) && {
      rule: '太旺',
      why: `${name}太旺，入墓逢冲才收得住`,
      branches: [grave, clashBranch(branch)],
    },
    isTooWeak(line) && {
      rule: '衰弱',
      why: `${name}衰弱，等到当旺才应`,
      branches: branches.filter((each) => branchElement(each) === element),
    },
    ownTime(line),
  ]
  return dues.filter((due) => !!due)
}

/** When what is bad shows itself. */
function threatens({ lines }: Figure, { line, waitsFor }: UsefulLine): Due[] {
  const { name, change } = line
  const dues: (Due | false | null)[] = [
    waitsFor && {
      ...madeGood(waitsFor),
      why: `${waitsFor.name}${waitsFor.isVoid ? '旬空，出空' : '月破，逢值逢合'}时见分晓`,
    },
    change?.back === '回头克' && {
      rule: '回头克',
      why: `克${name}的是化出的${change.branch}${change.element}，应在它当值的时候`,
      branches: [change.branch],
    },
    ...rulersOf(line, lines).map((ruler) => {
      const after = ruler.change!
      const isLate = after.isVoid || after.isBroken
      return {
        rule: '忌神',
        why: isLate
          ? `${ruler.name}克着${name}，化出的${after.branch}${after.element}填实时最重`
          : `${ruler.name}克着${name}，应在它逢值逢合的时候`,
        branches: isLate ? [after.branch] : [ruler.branch, joinedBranch(ruler.branch)],
      }
    }),
    line.isVoid && { ...filled(line), why: `${name}旬空，出空时见分晓` },
  ]
  const found = dues.filter((due) => !!due)
  return found.length ? found : [ownTime(line)]
}

/** `ignored`: lines that do no harm here, though they rule the useful one. */
export function findDues(
  figure: Figure,
  useful: UsefulLine,
  { isGood, ignored }: { isGood: boolean; ignored: readonly LineState[] },
): Due[] {
  const others = figure.lines.filter((line) => !ignored.includes(line))
  return (isGood ? comes : threatens)({ ...figure, lines: others }, useful)
}

/** The next such day after the cast. Null when nobody knows when that was. */
export function nextDay(
  { at, pillars }: LiuyaoCast,
  { branches: wanted, isAfterDecade }: Due,
): (SolarDate & { pillar: string }) | null {
  if (!at) return null
  const today = pillarPosition(pillars.day)
  const first = isAfterDecade ? 10 - (today % 10) : 1
  const steps = Array.from({ length: 12 }, (_, more) => first + more)
  const days = steps.find((step) => wanted.includes(branches[mod(today + step, 12)]!))!
  // From 23:00 on the pillar is that of the next date.
  return { ...addDays(at, days + (at.hour === 23 ? 1 : 0)), pillar: pillarAt(today + days) }
}

const monthAhead = (at: Moment, months: number, branch: string) => {
  const term = termFrom(monthTermAt(at), months * 2)
  return { ...momentAt(term.at), branch, term: term.name }
}

/** The next such month, with the term that begins it. Null when it is that of the cast. */
export function nextMonth({ at, pillars }: LiuyaoCast, { branches: [wanted] }: Due) {
  const months = mod(branches.indexOf(wanted!) - branches.indexOf(pillars.month[1]!), 12)
  return at && months ? monthAhead(at, months, wanted!) : null
}

/**
 * Such a month in the year of the cast (0) or the next one (1), null when none is left. A year begins with 寅, but who
 * says "this year" in January means the one that is about to begin.
 */
export function monthOfYear({ at, pillars }: LiuyaoCast, { branches: wanted }: Due, year: number) {
  const placeOf = (branch: string) => mod(branches.indexOf(branch) - 2, 12)
  const now = placeOf(pillars.month[1]!)
  const years = at && at.month < 3 && now >= 10 ? year + 1 : year
  const ahead = (branch: string) => placeOf(branch) + 12 * years - now
  const found = wanted.find((branch) => ahead(branch) > 0)
  return at && found ? monthAhead(at, ahead(found), found) : null
}

/** Such hours of the day of the cast that are still to come (0), or those of the next day (1). */
export const hoursOfDay = ({ at }: LiuyaoCast, { branches: wanted }: Due, day: number): string[] =>
  wanted.filter(
    (branch) => at && (day > 0 || branches.indexOf(branch) > branches.indexOf(hourBranch(at.hour))),
  )
