import { genderIfTold } from '@contracts/records/gender'

/** As forms know it. Records, links and requests each have a code of their own: see below. */
export type Gender = 'male' | 'female'

/** What a form offers. */
export const genders = [
  { label: '男', value: 'male' as const },
  { label: '女', value: 'female' as const },
]

/** Who says nothing is taken for a man. It takes any of the codes, as all below do. */
export const readGender = (told: unknown): Gender => (genderIfTold(told) === '女' ? 'female' : 'male')
export const genderNumber = (told: unknown): 1 | 2 => (readGender(told) === 'female' ? 2 : 1)
/** As charts are asked for: the members' 2 is their 0. */
export const genderBit = (told: unknown): 0 | 1 => (readGender(told) === 'female' ? 0 : 1)
export const genderSign = (told: unknown): '男' | '女' => (readGender(told) === 'female' ? '女' : '男')
/** In lists of people. */
export const genderMark = (told: unknown): '♂' | '♀' => (readGender(told) === 'female' ? '♀' : '♂')
/** As charts are headed. */
export const genderTitle = (told: unknown): '乾造' | '坤造' =>
  readGender(told) === 'female' ? '坤造' : '乾造'
