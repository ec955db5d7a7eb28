import {
  shortPalaceName,
  ziweiMutagens,
  type ZiweiFlight,
  type ZiweiPalace,
  type ZiweiStar,
} from '../../../contracts/ziwei/chart.ts'
import { branches, mod } from '../../calendar/ganzhi.ts'
import { transformationsOf, type ZiweiSchool } from './transformations.ts'

/**
 * The twelve palaces as a ring. A palace is told by its index, from 寅 (0) to 丑 (11), and its name by how far it lies
 * from the palace that counts as 命宫: the birth's own, or that of a decade, a year …
 */

/** What readings look at, be it cast here or sent back by a page. */
export interface ZiweiBoard {
  school: ZiweiSchool
  /** By index. */
  palaces: ZiweiPalace[]
  /** Where each star of the birth stands. */
  starAt: ReadonlyMap<string, number>
  /** 命宫 and 身宫 */
  soul: number
  body: number
}

/** From 命宫 on, with the names that charts have: 仆役 is shown as 交友. */
export const palaceNames = [
  '命宫',
  '父母',
  '福德',
  '田宅',
  '官禄',
  '仆役',
  '迁移',
  '疾厄',
  '财帛',
  '子女',
  '夫妻',
  '兄弟',
]

export { shortPalaceName }

const shortNames = palaceNames.map(shortPalaceName)

export const isPalaceName = (name: string): boolean => shortNames.includes(shortPalaceName(name))

export const indexOfBranch = (branch: string): number => mod(branches.indexOf(branch) - 2, 12)
export const branchOfIndex = (index: number): string => branches[mod(index + 2, 12)]!

/** The palace of that name, counted from the one that is 命宫. */
export const palaceAt = (from: number, name: string): number =>
  mod(from + shortNames.indexOf(shortPalaceName(name)), 12)

/** What a palace is called, counted from the one that is 命宫. */
export const palaceNameFrom = (from: number, index: number): string => palaceNames[mod(index - from, 12)]!

/** 三方四正: the palace itself, the two that go with it, and the one opposite. */
export const reachOf = (index: number): number[] => [0, 4, 6, 8].map((places) => mod(index + places, 12))

const oppositeOf = (index: number): number => mod(index + 6, 12)

/** An empty palace borrows the main stars of the one opposite. */
export function mainStarsOf(
  { palaces }: Pick<ZiweiBoard, 'palaces'>,
  index: number,
): { stars: ZiweiStar[]; isBorrowed: boolean } {
  const own = palaces[index]!.majorStars
  return own.length
    ? { stars: own, isBorrowed: false }
    : { stars: palaces[oppositeOf(index)]!.majorStars, isBorrowed: true }
}

/** 飞星: the four stars that a palace's stem changes, and where they stand. */
export const fliesFrom = (
  { palaces, starAt, school }: Pick<ZiweiBoard, 'palaces' | 'starAt' | 'school'>,
  index: number,
): ZiweiFlight[] =>
  transformationsOf(palaces[index]!.heavenlyStem, school).flatMap((starName, at) => {
    const targetIndex = starAt.get(starName)
    return targetIndex === undefined ? [] : [{ starName, type: ziweiMutagens[at]!, targetIndex }]
  })
