import { combinedStem } from '../../../calendar/branch-relations.ts'
import { voidBranches } from '../../../calendar/ganzhi.ts'
import type { FourPillars } from '../../../calendar/pillars.ts'
import { isWomanCalled } from '../../../questions/people.ts'
import type { Question } from '../../../questions/question.ts'
import { isPressed } from '../palace-marks.ts'
import { byNumber, palaceOf } from '../palaces.ts'
import type { ReadPalace } from '../readings/palace-reading.ts'
import { homeOfDoor, homeOfStar } from '../readings/standing.ts'
import { hidingStem, stemOnBoard } from '../rotating-plate.ts'

/**
 * What stands for what on a board: a stem of heaven, a star, a door or a god by its one character; 日 and 时 for the stems
 * of the moment, 符 and 使 for 值符 and 值使 where they stand now, and the six relations by name.
 */
export type Role = string

/** Whose matter it is: who asks (日), or a relative. */
type Relative = '日' | '女' | '儿' | '父' | '母' | '偶' | '兄'

const relativeOf: Record<Question['who'], Relative> = {
  己: '日',
  女: '女',
  子: '儿',
  父: '父',
  母: '母',
  祖: '父',
  偶: '偶',
  亲: '兄',
  友: '兄',
  // The board knows no animals: they belong to the young ones of the house.
  宠: '儿',
}

export function personOf({ who, people }: Pick<Question, 'who' | 'people'>): Relative {
  const isGrandmother = who === '祖' && people.some((each) => each.who === who && isWomanCalled(each.word))
  return isGrandmother ? '母' : relativeOf[who]
}

/** The pillars of a board's moment, and the one that turned it. */
export interface BoardPillars extends FourPillars {
  pillar: string
}

/** The signs of a whole board and how their palaces are. Undefined for a part of one, which can't answer a question. */
export function readSigns(palaces: readonly ReadPalace[], { year, month, day, hour, pillar }: BoardPillars) {
  const byId = new Map(palaces.map((palace) => [palace.id, palace]))
  const hiding = hidingStem(pillar)
  // Only on the flying plate the centre has signs of its own; else what lies there lodges beside another stem.
  const isFlying = !!byId.get(5)?.star
  const home = palaces.find(({ id, earth }) => (id !== 5 || isFlying) && earth.includes(hiding))?.id
  const chiefDoor = home && (palaceOf(home).door || '中')
  const earthHolds = (id: number, stem: string) => byId.get(id)?.earth.startsWith(stem)
  const first = palaces.find(({ id }) => earthHolds(id, '戊'))?.id
  const chief = palaces.find(({ god }) => god === '符')?.id
  const doorAt = palaces.find(({ door }) => !!door && door === chiefDoor)?.id
  if (byId.size < 9 || !first || !chief || !doorAt) return undefined

  // The stems lie upwards in 阳遁.
  const isYang = earthHolds(byNumber(first, 1), '己')
  const voids = voidBranches(pillar)
  const relations: Record<Relative | '时', string> = {
    父: stemOnBoard(year),
    母: combinedStem(year[0]!),
    日: stemOnBoard(day),
    偶: combinedStem(day[0]!),
    兄: stemOnBoard(month),
    时: stemOnBoard(hour),
    儿: stemOnBoard(hour),
    女: combinedStem(hour[0]!),
  }
  const signOf = (role: Role) => (relations as Record<string, string>)[role] ?? role

  const at = (id: number) => byId.get(id)!
  const find = (role: Role): number => {
    const sign = signOf(role)
    // 甲 hides beneath 值符.
    if (sign === '符' || sign === '甲') return chief
    if (sign === '使') return doorAt
    return palaces.find(({ star, door, god, heaven }) => [star, door, god, ...heaven].includes(sign))!.id
  }
  const called = (role: Role): string => {
    if (role === '日' || role === '时') return `${role}干${signOf(role)}`
    if (role === '符') return '值符'
    if (role === '使') return '值使'
    if (homeOfStar(role)) return `天${role}`
    return homeOfDoor(role) ? `${role}门` : signOf(role)
  }
  return {
    at,
    find,
    called,
    signOf,
    isYang,
    /** In the hour of a 甲 nothing on the board has moved. */
    isStill: pillar.startsWith('甲'),
    isYangDay: '甲丙戊庚壬'.includes(day[0]!),
    voidsIn: (id: number) => palaceOf(id).branches.filter((branch) => voids.includes(branch)),
    /** One void branch is enough. */
    isVoid: (id: number) => palaceOf(id).branches.some((branch) => voids.includes(branch)),
    isNear: (id: number) => id === 5 || [1, 8, 3, 4].includes(id) === isYang,
    isPressed: (id: number) => isPressed(at(id).door, id),
    /** 三奇 */
    wonderIn: (id: number) => [...at(id).heaven].find((stem) => '乙丙丁'.includes(stem)),
  }
}

export type Signs = NonNullable<ReturnType<typeof readSigns>>

export const placeName = (id: number): string => `${palaceOf(id).trigram}宫`
