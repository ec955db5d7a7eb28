import { seasons, trines } from '../../calendar/branch-relations.ts'
import { branchElement, clashBranch, stemElement } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Family, Position } from './judged.ts'
import { familyOfElement, knownPillars } from './signs.ts'
import { positionNames } from './telling.ts'

/** The seven characters around the day's stem, each with one element of its own, as 滴天髓阐微 weighs them. */
export interface Place {
  position: Position
  isBranch: boolean
  character: string
  /** Another one than the character's own when it has turned. */
  element: string
  family: Family
  /** The whole group with which it has turned into one element, such as 申子辰. */
  group: string | undefined
  /** A branch that keeps only a little of the day's element: too little to carry it, too much to drain it. */
  isFaint: boolean
  /** Of 12: a stem 1, a branch 2, that of the month 3. */
  weight: number
}

const faintBranches: Record<string, string> = { 木: '辰未', 火: '未戌', 土: '', 金: '巳未戌', 水: '丑辰' }

/**
 * 三会 with the month in it, or 三合 with the month as its middle, turns wholly into its element. A clash with the
 * middle breaks it.
 */
const turnedGroup = (branches: string[], month: string): string | undefined =>
  [...seasons.filter((group) => group.includes(month)), ...trines.filter((group) => group[1] === month)].find(
    (group) =>
      [...group].every((branch) => branches.includes(branch)) && !branches.includes(clashBranch(group[1]!)),
  )

export function placesOf(pillars: FourPillars): Place[] {
  const dayStem = pillars.day[0]!
  const faint = faintBranches[stemElement(dayStem)]!
  const known = knownPillars(pillars)
  const turned = turnedGroup(
    known.map(([, pillar]) => pillar[1]!),
    pillars.month[1]!,
  )
  const stems = known.filter(([position]) => position !== 'day')
  return [
    ...stems.map(([position, [stem]]): Place => {
      const element = stemElement(stem!)
      return {
        position,
        element,
        family: familyOfElement(dayStem, element),
        character: stem!,
        weight: 1,
        isBranch: false,
        group: undefined,
        isFaint: false,
      }
    }),
    ...known.map(([position, [, branch]]): Place => {
      const group = turned?.includes(branch!) ? turned : undefined
      const element = branchElement(group?.[1] ?? branch!)
      return {
        position,
        element,
        family: familyOfElement(dayStem, element),
        character: branch!,
        group,
        isBranch: true,
        isFaint: !group && faint.includes(branch!),
        weight: position === 'month' ? 3 : 2,
      }
    }),
  ]
}

export const carries = ({ family }: Pick<Place, 'family'>): boolean => family === '比' || family === '印'

export const standsIn = (places: Place[], element: string): boolean =>
  places.some((place) => place.element === element)

export const weightIn = (places: Place[], family: Family): number =>
  places.reduce((sum, place) => sum + (place.family === family ? place.weight : 0), 0)

/** 月支申 */
export const tellPlace = ({ position, isBranch, character }: Place): string =>
  `${positionNames[position]}${isBranch ? '支' : '干'}${character}`
