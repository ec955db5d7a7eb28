import type { LunduanPeriod, LunduanTone } from '../../../contracts/bazi/lunduan.ts'
import { lunarAge } from '../../calendar/lunar-date.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Listener } from '../../classics/listener.ts'

/**
 * What four pillars mean, as `judge` finds it. Whoever needs strength, pattern or favourable elements takes them from
 * here, so that nobody is told two things.
 */
export interface Judged {
  /** `hour` is "" when the hour is unknown. */
  pillars: FourPillars
  isMale: boolean
  /** Every stem of the chart but the day's own: the three visible ones, then the hidden ones from year to hour. */
  signs: Sign[]
  /**
   * How much of the chart an element (木), a stem (甲), a family (财) or a god (正财) makes up; all of it is 8, without
   * an hour 6. The day's own stem counts among elements and stems, and isn't its own 比肩. Ask by `weightOf`.
   */
  weights: Readonly<Record<string, number>>
  strength: Strength
  root: {
    level: '重根' | '轻根' | '无根'
    /** The pillars' branches that it stands on. */ branches: string[]
  }
  pattern: Pattern
  special: SpecialPattern | null
  useful: UsefulElements
  /** The luck periods that have a pillar. None when only the pillars are known, or no hour. */
  periods: LunduanPeriod[]
  /** The year whose pillar is in force today; 0 when nobody said. */
  nowYear: number
  /** The lunar year of birth, 0 when nobody said. */
  birthYear: number
}

/** What a stem is to the day's: 比肩 劫财, 食神 伤官, 偏财 正财, 七杀 正官, 偏印 正印. */
export type Family = '比' | '食' | '财' | '官' | '印'

export type Position = keyof FourPillars

export interface Sign {
  stem: string
  element: string
  god: string
  family: Family
  position: Position
  /** On top of its pillar, the first one hidden in the branch, or one of the others there. */
  layer: 'visible' | 'main' | 'hidden'
  weight: number
  /** Year's and month's stem hold each other (五合): neither does harm. */
  isBound: boolean
}

export interface Strength {
  isStrong: boolean
  level: '身旺' | '偏旺' | '中和' | '偏弱' | '身弱'
  /** From -12 to 12: 身旺 begins at 6, 偏旺 at 2, 中和 at -2, 偏弱 at -5. */
  points: number
  /** The same from 0 to 100. */
  pct: number
  basis: string[]
}

export interface Pattern {
  /** Such as 正官格 or 建禄格. */
  name: string
  /** The god it is named after; that of the month's branch for 建禄格, 阳刃格 and 月劫格. */
  god: string
  family: Family
  grade: '成格' | '破而有救' | '破格' | '平常'
  /** How it was found. */
  basis: string[]
  /** What forms it, what breaks it, and what saves it from that. */
  ok: string[]
  bad: string[]
  save: string[]
}

/** Takes the pattern's place. */
export interface SpecialPattern {
  /** Such as 从财格 or 丁壬化木格. */
  name: string
  kind: '化气' | '专旺' | '从'
  /** What fills the chart; '' where several do and none is the heaviest (从势格). */
  element: string
  /** The element that serves it best. */
  yong: string
  basis: string[]
}

export type ElementTag = '用' | '喜' | '忌' | '仇' | '闲'

export interface UsefulElements {
  method: '顺势' | '调候' | '扶抑'
  /** Each tag belongs to one element. */
  yong: string
  xi: string
  ji: string
  chou: string
  xian: string
  /** The tag of an element. */
  tags: Record<string, ElementTag>
  basis: string[]
}

/** How a luck period or a year suits the chart. */
export interface PillarGrade {
  /** The sum of both halves, of which one counts twice. */
  score: number
  byStem: number
  byBranch: number
  /** Why elements tell little of this person's luck. */
  openness: '中和' | '极弱' | null
  /** The 三合 that the luck period's branch completes with the chart, and what it turns into. */
  group: { branches: string; element: string } | null
  /** A strong day's stem made works count more, or officers less. */
  isSpent: boolean
  /** Stem and branch pull different ways: five of the ten years are the better ones. */
  betterHalf: 'first' | 'second' | null
  /** 顺 平顺 平 缓 守 */
  grade: string
  tone: LunduanTone
  /** The pillar's stem and the first one hidden in its branch. */
  stem: GradedStem
  main: GradedStem
}

export interface GradedStem {
  stem: string
  god: string
  family: Family
  tag: ElementTag
}

/** An element, a stem, a family or a god: 木, 甲, 财 or 正财. */
const isOf = ({ stem, element, god, family }: Sign, name: string) =>
  name === family || name === god || name === element || name === stem

const stands = (layers: Sign['layer'][], { signs }: Judged, name: string) =>
  signs.some((sign) => layers.includes(sign.layer) && isOf(sign, name))

/** The questions that the rules ask. `name` is an element, a stem, a family or a god: 木, 甲, 财 or 正财. */
export const weightOf = ({ weights }: Judged, name: string): number => weights[name] ?? 0
export const isHeavy = (judged: Judged, name: string): boolean => weightOf(judged, name) >= 2
/** What isn't there at all is light too. */
export const isLight = (judged: Judged, name: string): boolean => weightOf(judged, name) < 1.5
/** On the stem of the year, the month or the hour. */
export const isVisible = (judged: Judged, name: string): boolean => stands(['visible'], judged, name)
/** The first stem that a branch hides. */
export const isMain = (judged: Judged, name: string): boolean => stands(['main'], judged, name)
export const isThere = (judged: Judged, name: string): boolean => stands(['visible', 'main'], judged, name)

/** As the luck cycles count it. Null when the year of birth isn't known. */
export const ageIn = ({ birthYear }: Pick<Judged, 'birthYear'>, year: number): number | null =>
  birthYear ? lunarAge({ year: birthYear }, year) : null

export const lastSchoolAge = 18

/** Work, money and love are no matters of somebody who still goes to school. */
export const isChild = (age: number | null): boolean => age !== null && age <= lastSchoolAge

/** From then on parents lean on their children, not the other way round. */
export const parentsAreOld = 46

/** The last year in which people are told of posts and money to be made. */
export const lastWorkingAge = 60

export const isRetired = (age: number | null): boolean => age !== null && age > lastWorkingAge

/** Who reads a judgement, today or in another year. */
export const listenerIn = (judged: Judged, year: number): Listener => ({
  ages: [year ? ageIn(judged, year) : null],
})

type WithPeriods = Pick<Judged, 'periods' | 'nowYear'>

export const periodIn = ({ periods }: WithPeriods, year: number): LunduanPeriod | undefined =>
  periods.find(({ startYear, endYear }) => startYear <= year && year <= endYear)

/**
 * The luck period in force. The luck changes on a day, so in the year of its change the chart may name the neighbour
 * of the one that holds the year. A chart from the device may be years old, though, and then the year decides.
 */
export const currentPeriod = ({ periods, nowYear }: WithPeriods): LunduanPeriod | undefined =>
  periods.find(
    ({ isCurrent, startYear, endYear }) => isCurrent && startYear - 1 <= nowYear && nowYear <= endYear + 1,
  ) ?? periodIn({ periods, nowYear }, nowYear)
