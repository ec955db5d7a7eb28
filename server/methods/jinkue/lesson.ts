import {
  branchElement,
  branches,
  elements,
  mod,
  stemElement,
  stems,
  voidBranches,
} from '../../calendar/ganzhi.ts'
import {
  elementBornBy,
  elementRelation,
  seasonalState,
  strengthUnder,
} from '../../calendar/element-relation.ts'
import type { Moment } from '../../calendar/moment.ts'
import { hourPillar } from '../../calendar/pillars.ts'
import { generals, nobleOf, type NobleSettings } from '../../classics/nobles.ts'
import { monthGeneralNames } from '../../calendar/month-general.ts'

/** The four positions of a lesson, from the top: 人元, 贵神, 将神 and 地分. */
export const placeKeys = ['干', '神', '将', '方'] as const
export type PlaceKey = (typeof placeKeys)[number]

export interface Place {
  /** 地分 has none. */
  stem: string
  /** 人元 has none. */
  branch: string
  /** Of the spirit or the general. */
  name: string
}

export type Places = Record<PlaceKey, Place>

/** The positions with all that a reading rests on. */
export interface Lesson {
  /** The day's pillar. */
  day: string
  /** When it was cast; a plate of another method has pillars only. */
  at?: Moment | undefined
  places: Places
  /** 课外: 旺相休囚死 by the month, "" when the month isn't known. */
  outer: Record<PlaceKey, string>
  /** Names of the spirits on each position. */
  spirits: Record<PlaceKey, string[]>
}

export interface PlacesCast extends NobleSettings {
  /** The day's pillar. */
  day: string
  /** Branches of the hour, of the month's general and of the earth (地分). */
  hour: string
  general: string
  earth: string
}

/** The stem that a branch has on this day (五子元遁). */
const stemOn = (day: string, branch: string) => hourPillar(day[0]!, branch)[0]!

export function spiritPlace(day: string, position: number): Place {
  const { name, branch } = generals[mod(position, 12)]!
  return { stem: stemOn(day, branch), branch, name }
}

export function generalPlace(day: string, position: number): Place {
  const at = mod(position, 12)
  const branch = branches[at]!
  return { stem: stemOn(day, branch), branch, name: monthGeneralNames[at]! }
}

export function castPlaces({ day, hour, general, earth, ...settings }: PlacesCast): Places {
  const noble = nobleOf(day[0]!, hour, settings)
  // The plate isn't turned here: the noble's own branch decides which way the spirits follow.
  const forward = '亥子丑寅卯辰'.includes(noble) ? 1 : -1
  const [from, to] = [branches.indexOf(noble), branches.indexOf(earth)]
  return {
    干: { stem: stemOn(day, earth), branch: '', name: '' },
    神: spiritPlace(day, (to - from) * forward),
    将: generalPlace(day, branches.indexOf(general) + to - branches.indexOf(hour)),
    方: { stem: '', branch: earth, name: '' },
  }
}

// ---- What follows from the four ----

export const elementOf = ({ stem, branch }: Place): string =>
  branch ? branchElement(branch) : stemElement(stem)

export const isYang = ({ stem, branch }: Place): boolean =>
  (branch ? branches.indexOf(branch) : stems.indexOf(stem)) % 2 === 0

export const isVoid = (day: string, { branch }: Place): boolean =>
  !!branch && voidBranches(day).includes(branch)

/** How many of the four are yang. 人元 and 地分 are always alike. */
export const countYang = (places: Places): number => placeKeys.filter((key) => isYang(places[key])).length

/** 用爻: the one that differs from the other three, else 将神; only when all are yang 贵神. */
export function usedPlace(places: Places): '神' | '将' {
  const yang = countYang(places)
  if (yang === 4) return '神'
  const isAlone = yang === 3 ? !isYang(places.神) : yang === 1 && isYang(places.神)
  return isAlone ? '神' : '将'
}

/** The strongest of the four: ruled by none of the others, and borne by the one that is left beside it. */
export function strongestElement(places: Places): string {
  const all = placeKeys.map((key) => elementOf(places[key]))
  const free = elements.filter(
    (element) => all.includes(element) && !all.some((other) => elementRelation(other, element) === 'rules'),
  )
  return free.find((element) => free.some((other) => elementBornBy(other) === element)) ?? free[0]!
}

/** 课内: 旺相休囚死 among the four. */
export const innerStrength = (places: Places, key: PlaceKey): string =>
  strengthUnder(strongestElement(places), elementOf(places[key]))

/** 课外: the same by the month. */
export const outerStrengths = (places: Places, month: string) =>
  Object.fromEntries(placeKeys.map((key) => [key, seasonalState(elementOf(places[key]), month)])) as Record<
    PlaceKey,
    string
  >

/** What two positions do to each other, the acting one first: "将克神", "干生方", or "神将比" when they are alike. */
export type Tie = `${PlaceKey}${'生' | '克'}${PlaceKey}` | `${PlaceKey}${PlaceKey}比`

export interface PlaceTie {
  tie: Tie
  from: PlaceKey
  to: PlaceKey
}

export function tieBetween(places: Places, one: PlaceKey, other: PlaceKey): PlaceTie {
  const relation = elementRelation(elementOf(places[one]), elementOf(places[other]))
  if (relation === 'same') return { tie: `${one}${other}比`, from: one, to: other }
  const acts = relation === 'bears' || relation === 'rules'
  const verb = relation === 'bears' || relation === 'isBornBy' ? '生' : '克'
  const [from, to] = acts ? [one, other] : [other, one]
  return { tie: `${from}${verb}${to}`, from, to }
}

/** All six pairs, from the top down. */
export const tiesOf = (places: Places): PlaceTie[] =>
  placeKeys.flatMap((one, at) => placeKeys.slice(at + 1).map((other) => tieBetween(places, one, other)))
