import type {
  QimenGuishenMap,
  QimenMinggongMap,
  QimenYuejiangDisplay,
} from '../../../contracts/qimen/layers.ts'
import { boundBranch } from '../../calendar/branch-relations.ts'
import { branchFrom, branches, mod } from '../../calendar/ganzhi.ts'
import type { Moment } from '../../calendar/moment.ts'
import { monthGeneral, monthGeneralNames } from '../../calendar/month-general.ts'
import { generalNames } from '../../classics/nobles.ts'

/** What stands on the twelve branches around a board. */

const ringFrom = (first: string, names: readonly string[], direction: 1 | -1): Record<string, string> =>
  Object.fromEntries(names.map((name, place) => [branchFrom(first, place * direction), name]))

/** 贵神: the noble on his own branch, the others after him. */
export function nobleRing(noble: string): QimenGuishenMap {
  const isForwards = '亥子丑寅卯辰'.includes(noble)
  return { guirenDizhi: noble, shenMap: ringFrom(noble, generalNames, isForwards ? 1 : -1) }
}

const officers = [...'建除满平定执破危成收开闭']
const gatesOfHeaven = ['太冲', '小吉', '从魁']
const doorsOfEarth = ['除', '定', '危', '开']

/**
 * The branch of 月将, who changes with the 中气. From somebody who names the month alone it can't be told which half of it
 * is meant: there he changes with the 节.
 *
 * @param standard the moment by standard time
 */
export const generalOf = (monthBranch: string, standard?: Moment): string =>
  standard ? monthGeneral(standard).branch : boundBranch(monthBranch)

/** 月将 and 建除, both standing on the hour. */
export function generalRing(general: string, hourBranch: string): QimenYuejiangDisplay {
  const names = branches.map((_, place) => monthGeneralNames[branches.indexOf(branchFrom(general, place))]!)
  const yuejiangMap = ringFrom(hourBranch, names, 1)
  const jianchuMap = ringFrom(hourBranch, officers, 1)
  const standing = (map: Record<string, string>, wanted: string[]) =>
    branches.filter((branch) => wanted.includes(map[branch]!))
  return {
    currentYuejiang: general,
    yuejiangMap,
    jianchuMap,
    tianmenNames: gatesOfHeaven,
    dihuNames: doorsOfEarth,
    tianmen: standing(yuejiangMap, gatesOfHeaven),
    dihu: standing(jianchuMap, doorsOfEarth),
  }
}

const houses = '命宫 财帛 兄弟 田宅 男女 奴仆 夫妻 疾厄 迁移 官禄 福德 相貌'.split(' ')

/** From 子 back to the lunar month, and with the hour put there on to 卯; the other houses go backwards. */
export function houseRing(lunarMonth: number, hourBranch: string): QimenMinggongMap {
  const place = 1 - lunarMonth + branches.indexOf('卯') - branches.indexOf(hourBranch)
  const current = branches[mod(place, 12)]!
  return { current, gongMap: ringFrom(current, houses, -1) }
}
