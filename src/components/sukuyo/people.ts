import type { SukuyoPerson } from '@contracts/sukuyo'
import { isoDate } from '@/utils/dates/dates'
import { birthOfTexts, noBirth, type Birth, type BornPerson } from '@/utils/people/birth'

/** With the rest of a person who was picked, for whoever adds him to his people. */
export type NamedBirth = Birth & Pick<BornPerson, 'name'>

/** With empty texts it is nobody yet. */
export const bornOfSukuyo = ({ name, date }: SukuyoPerson): NamedBirth => ({
  ...noBirth(),
  ...birthOfTexts(date, ''),
  name,
})

export const nobody = (): NamedBirth => bornOfSukuyo({ name: '', date: '' })

/** As the charts are asked for. */
export const sukuyoPersonOf = ({ name, date }: NamedBirth): SukuyoPerson => ({
  name: name.trim(),
  date: date ? isoDate(date) : '',
})
