import { branches, clashBranch, growthStage, hiddenStems, stemElement, stems } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Judged, Strength } from './judged.ts'
import { carries, tellPlace, type Place } from './places.ts'
import { branchesOf } from './signs.ts'

function levelOf(points: number): Strength['level'] {
  if (points >= 6) return '身旺'
  if (points >= 2) return '偏旺'
  if (points >= -2) return '中和'
  return points >= -5 ? '偏弱' : '身弱'
}

/** In the month in which the day's element grows, even a faint branch carries it. */
const risingMonths: Record<string, string> = { 木: '', 火: '未', 土: '', 金: '未戌', 水: '丑' }

/** What a character adds to the day's element, or takes from it. */
function pointsOf(place: Place, element: string): number {
  const isRising = place.position === 'month' && risingMonths[element]!.includes(place.character)
  if (place.isFaint) return isRising ? place.weight : 0
  return carries(place) ? place.weight : -place.weight
}

/** Born in its own season and standing on another branch too: never weak (滴天髓阐微: 旺神在提纲). Earth has no season. */
function isInSeason(places: Place[], element: string): boolean {
  const branches = places.filter(({ isBranch }) => isBranch)
  const month = branches.find(({ position }) => position === 'month')!
  return (
    element !== '土' &&
    month.element === element &&
    branches.filter((branch) => branch.element === element).length > 1 &&
    !branches.some(({ character }) => character === clashBranch(month.character))
  )
}

/** Whatever is of the day's own element or bears it carries the day; all the rest drains it. */
export function strengthOf({ day, hour }: FourPillars, places: Place[]): Strength {
  const element = stemElement(day[0]!)
  const counted = places.map((place) => ({ place, worth: pointsOf(place, element) }))
  const sum = counted.reduce((total, { worth }) => total + worth, 0)
  const isHeld = isInSeason(places, element) && sum < 2
  const whole = isHeld ? 2 : sum
  // Nine of the twelve points are known without an hour.
  const points = hour ? whole : Math.trunc((whole * 4) / 3) || 0
  const told = (is: (worth: number) => boolean) =>
    counted
      .filter(({ worth }) => is(worth))
      .map(({ place, worth }) => `${tellPlace(place)}${Math.abs(worth) || ''}`)
      .join('，')
  const turned = places.find(({ group }) => group)
  const lines: [is: boolean, line: string][] = [
    [true, `帮身：${told((worth) => worth > 0) || '没有'}`],
    [true, `耗身：${told((worth) => worth < 0) || '没有'}`],
    [!!turned, `地支${turned?.group}会成${turned?.element}局，都按${turned?.element}算`],
    [counted.some(({ worth }) => !worth), `${told((worth) => !worth)}只藏一点${element}，不增不减`],
    [isHeld, `${day[0]}生当令之月，地支又有根，不作弱论`],
    [!hour, '时辰不明，按六字推算'],
  ]
  return {
    isStrong: points >= 0,
    points,
    level: levelOf(points),
    pct: Math.round(((12 + points) / 24) * 100),
    basis: lines.filter(([is]) => is).map(([, line]) => line),
  }
}

/** Where the day's element stands firm: born, in office or at its height, seen from its yang stem. */
function rootsOf(dayStem: string): { firm: string[]; slight: string[] } {
  const element = stemElement(dayStem)
  const yang = stems.find((stem) => stemElement(stem) === element)!
  const firm =
    element === '土'
      ? [...'辰戌丑未巳午']
      : branches.filter((branch) => ['长生', '临官', '帝旺'].includes(growthStage(yang, branch)))
  const hides = (branch: string) => hiddenStems[branch]!.some((stem) => stemElement(stem) === element)
  return { firm, slight: branches.filter((branch) => hides(branch) && !firm.includes(branch)) }
}

export function rootOf(pillars: FourPillars): Judged['root'] {
  const { firm, slight } = rootsOf(pillars.day[0]!)
  const standing = (among: string[]) => branchesOf(pillars).filter((branch) => among.includes(branch))
  const [strong, weak] = [standing(firm), standing(slight)]
  if (strong.length) return { level: '重根', branches: strong }
  return { level: weak.length ? '轻根' : '无根', branches: weak }
}
