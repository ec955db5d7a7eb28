import { splitSurname } from '../../../contracts/naming/surnames.ts'
import { castByNumbers } from '../../classics/hexagram-cast.ts'
import { characterOf, soundsOf, type Character, type Sound } from '../../classics/characters.ts'
import { hexagramOf, type Hexagram } from '../../classics/zhouyi.ts'
import { Refusal } from '../../frame/call.ts'

export interface NameChar extends Character, Sound {
  char: string
}

export interface Name {
  surname: NameChar[]
  given: NameChar[]
}

export const charsOf = ({ surname, given }: Name): NameChar[] => [...surname, ...given]

export const textOf = (chars: readonly NameChar[]): string => chars.map(({ char }) => char).join('')

/** Looks up each character of a surname or of a whole name: the surname 解 is xiè. */
export const readChars = (text: string): NameChar[] => lookUp(text, false)

/** The same for what stands after a surname: 宁 is níng there. */
export const readGiven = (text: string): NameChar[] => lookUp(text, true)

function lookUp(text: string, isGiven: boolean): NameChar[] {
  const characters = [...text].map((char) => {
    const known = characterOf(char)
    if (!known) throw new Refusal(`“${char}”不在字库中，请使用汉字`)
    return { char, ...known }
  })
  const sounds = soundsOf(text, { isGiven })
  return characters.map((character, at) => ({ ...character, ...sounds[at]! }))
}

/** Refuses what isn't a surname with a name of Chinese characters after it. */
export function readName(fullName: string): Name {
  const surname = splitSurname(fullName)
  const given = fullName.slice(surname.length)
  if (!surname || !given) throw new Refusal('请输入完整姓名')
  return { surname: readChars(surname), given: readGiven(given) }
}

const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)

/** 天格, 人格, 地格, 外格 and 总格, by old strokes. */
export interface FiveNumbers {
  heaven: number
  person: number
  earth: number
  outer: number
  total: number
}

export function fiveNumbers({ surname, given }: Name): FiveNumbers {
  const [family, own] = [surname, given].map((chars) => chars.map(({ kangxi }) => kangxi)) as [
    number[],
    number[],
  ]
  const [isCompound, isSingle] = [family.length > 1, own.length === 1]
  const total = sum(family) + sum(own)
  const person = family.at(-1)! + own[0]!
  return {
    heaven: isCompound ? sum(family) : family[0]! + 1,
    person,
    earth: sum(own) + (isSingle ? 1 : 0),
    // What a missing half lacks counts as one.
    outer: total - person + (isCompound ? 0 : 1) + (isSingle ? 1 : 0),
    total,
  }
}

/** 本命卦: the surname above, the given name below, by strokes as written today. */
export function nameHexagram({ surname, given }: Name): Hexagram {
  const [upper, lower] = [surname, given].map((chars) => sum(chars.map(({ strokes }) => strokes)))
  return hexagramOf(castByNumbers([upper!, lower!]).lines)
}
