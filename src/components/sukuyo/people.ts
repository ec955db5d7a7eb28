import type { SukuyoPerson } from '@contracts/sukuyo'
import { isoDate } from '@/utils/dates/dates'
import { birthOf } from '@/utils/people/birth'
import type { MemberPick } from '@/utils/people/people'

/** "1990-05-06", or "" for a member whose birthday isn't whole. */
export function memberBirthDate(member: MemberPick): string {
  const { date } = birthOf(member)
  return date ? isoDate(date) : ''
}

export const nobody = (): SukuyoPerson => ({ name: '', date: '' })
