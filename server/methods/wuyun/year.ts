import { branches, elements, stems } from '../../calendar/ganzhi.ts'
import { elementRelation, elementRuling, type ElementRelation } from '../../calendar/element-relation.ts'
import { dayNumber, momentAt, type SolarDate } from '../../calendar/moment.ts'
import { termNames, termsOfYear } from '../../calendar/solar-terms.ts'
import { yearPillar } from '../../calendar/pillars.ts'

/** A year of 五运六气, after 运气要诀. It begins on the day of 大寒, two weeks before that of the pillars. */

export interface Qi {
  /** "少阴" */
  name: string
  /** "君火" */
  nature: string
  element: string
}

const qi = (name: string, nature: string): Qi => ({ name, nature, element: nature[1]! })

/** In the order in which they come as guests, and in which they govern heaven from 子 on, one place late. */
export const sixQi = [
  qi('厥阴', '风木'),
  qi('少阴', '君火'),
  qi('太阴', '湿土'),
  qi('少阳', '相火'),
  qi('阳明', '燥金'),
  qi('太阳', '寒水'),
]

export const qiText = ({ name, nature }: Qi): string => name + nature

export interface WuyunYear {
  pillar: string
  /** Of the year's movement. */
  element: string
  /** 太过; else 不及. */
  isStrong: boolean
  /** Neither of them comes through: 平气. */
  isEven: boolean
  /**
   * Whose weather the year has: a weak movement leaves the field to the one that rules it. In an even year it is the
   * movement's own, and no more than in others.
   */
  prevailing: string
  /** Place of 司天 in `sixQi`; 在泉 stands opposite. */
  celestialAt: number
  celestial: Qi
  terrestrial: Qi
  relations: string[]
  /** 运政, the year's name by its movement. */
  character: string
}

const meetings: Record<ElementRelation, string> = {
  same: '天符',
  bears: '顺化',
  rules: '天刑',
  isRuledBy: '不和',
  isBornBy: '小逆',
}

/** Where each movement meets its own branch: 岁会. */
const ownBranches: Record<string, string> = { 木: '卯', 火: '午', 土: '辰戌丑未', 金: '酉', 水: '子' }

const characters = {
  strong: '发生 赫曦 敦阜 坚成 流衍'.split(' '),
  weak: '委和 伏明 卑监 从革 涸流'.split(' '),
  even: '敷和 升明 备化 审平 静顺'.split(' '),
}

export function yearOf(pillar: string): WuyunYear {
  const [stem, branch] = [stems.indexOf(pillar[0]!), branches.indexOf(pillar[1]!)]
  // 甲己 earth, and each next stem the element that follows.
  const element = elements[(stem + 2) % 5]!
  const isStrong = stem % 2 === 0
  const celestialAt = (branch + 1) % 6
  const [celestial, terrestrial] = [sixQi[celestialAt]!, sixQi[(celestialAt + 3) % 6]!]
  const meeting = elementRelation(celestial.element, element)
  const isEven = isStrong ? meeting === 'rules' : meeting === 'same' || meeting === 'bears'
  const isOnOwnBranch = ownBranches[element]!.includes(pillar[1]!)
  return {
    pillar,
    element,
    isStrong,
    isEven,
    prevailing: isStrong || isEven ? element : elementRuling(element),
    celestialAt,
    celestial,
    terrestrial,
    relations: [
      meetings[meeting],
      ...(isOnOwnBranch ? ['岁会'] : []),
      ...(isOnOwnBranch && meeting === 'same' ? ['太乙天符'] : []),
      ...(terrestrial.element === element ? [isStrong ? '同天符' : '同岁会'] : []),
      ...(isEven ? ['平气'] : []),
    ],
    character: characters[isEven ? 'even' : isStrong ? 'strong' : 'weak'][elements.indexOf(element)]!,
  }
}

/** "土运太过", "火运平气" */
export const movementText = ({ element, isStrong, isEven }: WuyunYear): string =>
  `${element}运${isEven ? '平气' : isStrong ? '太过' : '不及'}`

/** The day on which a term begins, which belongs to it as a whole. */
export const termDay = (year: number, name: string): number =>
  dayNumber(momentAt(termsOfYear(year)[termNames.indexOf(name)]!.at))

/** The solar year on whose 大寒 the year of a date began. */
export const startingYear = (date: SolarDate): number =>
  date.year - (dayNumber(date) < termDay(date.year, '大寒') ? 1 : 0)

export const yearAt = (date: SolarDate): WuyunYear => yearOf(yearPillar(startingYear(date)))
