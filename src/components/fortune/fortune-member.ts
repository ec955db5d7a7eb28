import { clockText, isoDate } from '@/utils/dates/dates'
import type { FortuneBirth } from '@/utils/methods/fortune-profile'
import { birthOf } from '@/utils/people/birth'
import type { MemberPick } from '@/utils/people/people'

/**
 * Somebody from the user's groups, and nothing of whoever was there before him: one person's name with another's birth
 * would be stored in the account.
 */
export function birthOfMember(member: MemberPick): FortuneBirth {
  const { name, gender, date, clock, place } = birthOf(member)
  return {
    name,
    gender: gender === 2 ? '女' : '男',
    birthDate: date ? isoDate(date) : '',
    birthTime: clock ? clockText(clock) : '',
    ...(place && { birthPlace: place }),
  }
}
