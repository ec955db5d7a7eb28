import type { Question } from '../../../questions/question.ts'
import type { Due } from './due.ts'
import type { Fact, Standing, Tone } from './reasons.ts'
import type { Role, Signs } from './signs.ts'

/** A question put to a board. */
export interface Inquiry {
  signs: Signs
  kind: Question['kind']
  /** Whose matter it is. */
  person: Role
  /** How the answer calls that one: 你 for who asks. */
  name: string
  isWoman: boolean
  isSecond: boolean
}

/** What the board says to it, not yet in order. */
export interface Finding {
  verdict: Tone
  /** The one on which the verdict rests first. */
  facts: Fact[]
  /** The palaces, with a word for the head of each, and how things stand there where the facts may not tell it. */
  marks: { id: number; word: string; standing?: Standing }[]
  due?: Due
}

/** In matters of the heart 庚 is the man, 乙 the woman. */
export const heartRoles = ({ isWoman }: Pick<Inquiry, 'isWoman'>): { self: Role; partner: Role } =>
  isWoman ? { self: '乙', partner: '庚' } : { self: '庚', partner: '乙' }

export const pronounOf = (partner: Role): string => (partner === '庚' ? '他' : '她')
