import { elementRelation } from '../../calendar/element-relation.ts'
import { branchDirection, branchElement, branchFrom, stemElement } from '../../calendar/ganzhi.ts'
import { lodgeOf, type TurnedPlate } from '../../classics/turned-plate.ts'
import type { Thing } from './things.ts'

/**
 * Where a lost thing is, read from the plate of 大六壬 by 六壬大全 and 六壬心镜. The books tell of strayed animals and
 * treat things alike.
 */

const rules = (one: string, other: string) =>
  elementRelation(branchElement(one), branchElement(other)) === 'rules'

export interface Thief {
  /** The branch that 玄武 rides. */
  branch: string
  direction: string
  /** The branch that says where he put it. */
  hides: string
  hiding: string
}

const hidingPlaces: Record<string, string> = {
  金: '在水里或近水处',
  水: '在草木之间',
  木: '在炉灶旁边',
  火: '埋在土里，或在高处',
  土: '在石头、瓦砾之间',
}

const riddenBy = (plate: TurnedPlate, general: string) =>
  [...'子丑寅卯辰巳午未申酉戌亥'].find((branch) => plate.rider(branch) === general)!

export function findThief(plate: TurnedPlate, day: string): Thief {
  const branch = riddenBy(plate, '玄武')
  // On 甲 days he covers his tracks when he rides the day's own branch.
  const isHidden = day[0] === '甲' && branch === day[1]
  const hides = isHidden ? branchFrom(branch, -3) : plate.over(branch)
  return {
    branch,
    direction: branchDirection(isHidden ? plate.under(hides) : branch),
    hides,
    hiding: hidingPlaces[branchElement(hides)]!,
  }
}

export type Chance = '找得到' | '难找到' | '说不定'

/** The fourth lesson ruling the first brings it back, the second ruling the third keeps it away. */
export function chanceOf({ lessons: [first, second, third, fourth] }: TurnedPlate): Chance {
  const returns = rules(fourth.upper, first.upper)
  const isKept = rules(second.upper, third.upper)
  return returns === isKept ? '说不定' : returns ? '找得到' : '难找到'
}

/** The day's stem holds whoever took it: 玄武, or 螣蛇 where the generals run forward. */
export function isEasier(plate: TurnedPlate, day: string): boolean {
  const holds = (general: string) =>
    elementRelation(stemElement(day[0]!), branchElement(riddenBy(plate, general))) === 'rules'
  return holds('玄武') || (plate.isForward && holds('螣蛇'))
}

const fates: Record<string, string> = {
  玄武: '被人拿走了',
  天空: '被人拿走了',
  六合: '有人替你收着',
  太阴: '有人替你收着',
  贵人: '在机关、单位或失物招领处',
  朱雀: '在机关、单位或失物招领处',
}

export interface Whereabouts {
  /** The earth branch on which it stands: also the day on which it turns up. */
  earth: string
  direction: string
  fate: string
  /** It stands on the day's own place. */
  comesBack: boolean
  isHeld: boolean
  isTaken: boolean
}

export function findThing(plate: TurnedPlate, day: string, { branch, isAnimal }: Thing): Whereabouts {
  const earth = plate.under(branch)
  return {
    earth,
    direction: branchDirection(earth),
    fate: fates[plate.rider(branch)] ?? (isAnimal ? '自己走失的' : '自己掉落或放忘了'),
    comesBack: earth === day[1] || earth === lodgeOf(day[0]!),
    isHeld: rules(earth, branch),
    isTaken: ['玄武', '天空'].includes(plate.rider(branch)),
  }
}
