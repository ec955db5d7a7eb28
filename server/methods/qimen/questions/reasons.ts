import { placeName, type Role, type Signs } from './signs.ts'

/** Whether something speaks for what is asked (1), against it (-1) or neither way. */
export type Tone = -1 | 0 | 1

/** What a sign or a palace says, without a full stop. */
export interface Fact {
  tone: Tone
  text: string
  /** The palaces that it names, where they can read it too. */
  palaces: readonly number[]
}

const directions = ['', '北', '西南', '东', '东南', '', '西北', '西', '东北', '南']

export const fact = (tone: Tone, text: string, ...palaces: number[]): Fact => ({ tone, text, palaces })

const doorTones: Record<string, Tone> = { 开: 1, 休: 1, 生: 1, 死: -1, 惊: -1, 伤: -1 }

const troubles: Record<string, string> = { 死: '事情停着不动', 惊: '有虚惊和口舌', 伤: '会有磕碰' }

/** Does the door of a palace help? */
function doorFact(signs: Signs, id: number): Fact {
  const { door } = signs.at(id)
  const tone = doorTones[door] ?? 0
  if (signs.isPressed(id)) return fact(-1, `${door}门受迫，${tone < 0 ? '更不顺' : '帮不上忙'}`)
  if (tone > 0) return fact(1, `有${door}门，路子通`)
  if (tone < 0) return fact(-1, `遇${door}门，${troubles[door]!}`)
  return fact(0, door === '杜' ? '是杜门，会堵一阵' : `是${door}门，不帮也不拦`)
}

/** The same for a palace whose door is the sign itself: then only pressure and the three wonders speak. */
function doorSignFact(signs: Signs, id: number): Fact {
  if (signs.isPressed(id)) return fact(-1, `${signs.at(id).door}门受迫，力量不足`)
  const wonder = signs.wonderIn(id)
  return wonder ? fact(1, `有${wonder}奇，得人帮忙`) : fact(0, '没有三奇，要靠自己')
}

export function helpIn(signs: Signs, id: number, isDoorSign = false): Fact {
  const { tone, text } = isDoorSign ? doorSignFact(signs, id) : doorFact(signs, id)
  return fact(tone, placeName(id) + text, id)
}

/** Where somebody or something is, and how it fares there: "丁（考卷）在坎宫，有休门，路子通" */
export interface Standing extends Fact {
  /** Without how it fares. */
  place: string
}

function standingIn(signs: Signs, role: Role, who: string, tell: (door: Fact) => string): Standing {
  const id = signs.find(role)
  const door = doorFact(signs, id)
  const place = `${signs.called(role)}（${who}）在${placeName(id)}`
  return { ...fact(door.tone, `${place}，${tell(door)}`, id), place }
}

export const standingOf = (signs: Signs, role: Role, who: string): Standing =>
  standingIn(signs, role, who, ({ text }) => text)

const gentleWords = { 1: '平顺', 0: '平稳', [-1]: '要多留意' } as const

/** The same of the sick, the unborn and the family: no door is named that frightens. */
export const gentleStandingOf = (signs: Signs, role: Role, who: string): Standing =>
  standingIn(signs, role, who, ({ tone }) => gentleWords[tone])

export const emptyIn = (id: number): Fact => fact(-1, `${placeName(id)}逢空亡，眼下落不到实处`, id)

/** Void turns a yes into "wait" and all else into a no. */
export const toneInVoid = (tone: Tone): Tone => (tone > 0 ? 0 : -1)

/** Where to look for what is gone. */
export function searchFact(signs: Signs, id: number, verdict: Tone): Fact {
  if (id === 5) return fact(0, verdict < 0 ? '要找，先在近处找' : '就在近处，别往远找')
  const how = verdict < 0 ? '要找，先' : signs.isNear(id) ? '在近处，' : '离得远，'
  return fact(0, `${how}往${directions[id]!}找`)
}
