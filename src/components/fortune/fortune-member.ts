import { clockText, isoDate } from '@/utils/dates/dates'
import type { FortuneBirth } from '@/utils/methods/fortune-profile'
import { birthOfTexts, noBirth, type BornPerson } from '@/utils/people/birth'
import { genderSign, readGender } from '@/utils/people/genders'

/**
 * Somebody from the user's groups, and nothing of whoever was there before him: one person's name with another's birth
 * would be stored in the account.
 */
export function fortuneBirthOf({ name, gender, date, clock, place }: BornPerson): FortuneBirth {
  return {
    name,
    gender: genderSign(gender),
    birthDate: date ? isoDate(date) : '',
    birthTime: clock ? clockText(clock) : '',
    ...(place && { birthPlace: place }),
  }
}

/** As the forms of all methods take somebody. */
export const bornOfFortune = ({
  name,
  gender,
  birthDate,
  birthTime,
  birthPlace = '',
}: FortuneBirth): BornPerson => ({
  ...noBirth(),
  ...birthOfTexts(birthDate, birthTime),
  name,
  gender: readGender(gender),
  role: '',
  place: birthPlace,
})
