import type { QimenFlyingStars } from '../../../contracts/qimen/chart.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { byNumber } from './palaces.ts'

/** 时家紫白: the nine stars of a double hour. */

const stars = [
  ['一白', '贪狼', 'water', '一白入中，宜谋划求知，和气生财。'],
  ['二黑', '巨门', 'earth', '二黑入中，宜静养守成，留意身体。'],
  ['三碧', '禄存', 'wood', '三碧入中，易起争执，遇事宜缓。'],
  ['四绿', '文曲', 'wood', '四绿入中，利文书考试，诸事细心。'],
  ['五黄', '廉贞', 'earth', '五黄入中，宜守不宜动，忌动土远行。'],
  ['六白', '武曲', 'metal', '六白入中，利决断任事，得长者相助。'],
  ['七赤', '破军', 'metal', '七赤入中，防口舌与失物，言语宜慎。'],
  ['八白', '左辅', 'earth', '八白入中，利置业积财，稳中有进。'],
  ['九紫', '右弼', 'fire', '九紫入中，喜庆临门，宜公开行事。'],
] as const

/** The star that a day's 子 hour has in the centre: by the day's branch, in 阳遁 and in 阴遁. */
const firstStars = { yang: [1, 4, 7], yin: [9, 6, 3] }

function starInCentre(dayBranch: string, hourBranch: string, isYang: boolean): number {
  // 子午卯酉, 丑未辰戌, 寅申巳亥.
  const group = branches.indexOf(dayBranch) % 3
  const hours = branches.indexOf(hourBranch)
  return isYang ? byNumber(firstStars.yang[group]!, hours) : byNumber(firstStars.yin[group]!, -hours)
}

export function flyingStars(dayBranch: string, hourBranch: string, isYang: boolean): QimenFlyingStars {
  const centre = starInCentre(dayBranch, hourBranch, isYang)
  const starAt = (id: number) => {
    const places = id - 5
    const number = byNumber(centre, isYang ? places : -places)
    const [shortName, name, element] = stars[number - 1]!
    return { number, star: shortName + name, shortName, color: `var(--chart-${element})` }
  }
  return {
    koujue: stars[centre - 1]![3],
    map: Object.fromEntries([1, 2, 3, 4, 5, 6, 7, 8, 9].map((id) => [id, starAt(id)])),
  }
}
