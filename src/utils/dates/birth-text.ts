import { hourToBranch, type Profile } from '@contracts/account/account'
import { clockText, dateText } from './dates'

type Birth = Pick<Profile, 'birthYear' | 'birthMonth' | 'birthDay' | 'birthHour' | 'birthMinute'>

/** "1990年5月3日 08:30（辰时）", the date alone when the hour isn't known, "" without a date. */
export function birthText(
  { birthYear, birthMonth, birthDay, birthHour, birthMinute }: Birth,
  /** By which the double hour is named; the clock may have been ahead for the summer. */
  standardHour = birthHour,
): string {
  if (!birthYear || !birthMonth || !birthDay) return ''
  const date = dateText({ year: birthYear, month: birthMonth, day: birthDay })
  if (birthHour === null || standardHour === null) return date
  return `${date} ${clockText({ hour: birthHour, minute: birthMinute ?? 0 })}（${hourToBranch(standardHour)}时）`
}
