import { genderWord } from '@contracts/records/gender'

/** As the app knows it. Records, links and requests each have a code of their own: see below. */
export type Gender = 'male' | 'female'

/** What a form offers. */
export const genders = [
  { label: '男', value: 'male' as const },
  { label: '女', value: 'female' as const },
]

/** From any of the codes. Who says nothing is taken for a man. */
export const readGender = (told: unknown): Gender => (genderWord(told) === '女' ? 'female' : 'male')

export const genderNumber = (gender: Gender): 1 | 2 => (gender === 'female' ? 2 : 1)
export const genderSign = (gender: Gender): '男' | '女' => (gender === 'female' ? '女' : '男')
/** As charts are headed. */
export const genderTitle = (gender: Gender): '乾造' | '坤造' => (gender === 'female' ? '坤造' : '乾造')
