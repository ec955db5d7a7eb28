import { genderWord } from '@contracts/records/gender'

/** As forms know it. Records, links and requests each have a code of their own: see below. */
export type Gender = 'male' | 'female'

/** What a form offers. */
export const genders = [
  { label: '男', value: 'male' as const },
  { label: '女', value: 'female' as const },
]

/** Each takes any of the codes. Who says nothing is taken for a man. */
export const readGender = (told: unknown): Gender => (genderWord(told) === '女' ? 'female' : 'male')
export const genderNumber = (told: unknown): 1 | 2 => (readGender(told) === 'female' ? 2 : 1)
export const genderSign = (told: unknown): '男' | '女' => (readGender(told) === 'female' ? '女' : '男')
/** As charts are headed. */
export const genderTitle = (told: unknown): '乾造' | '坤造' =>
  readGender(told) === 'female' ? '坤造' : '乾造'
