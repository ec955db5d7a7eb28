import type { DayDate } from '@contracts/calendar'

/** What was typed so far of a date, and of a time when there is one. */
export interface TypedMoment extends DayDate {
  time: { hour: number; minute: number } | null
}

/**
 * Reads digits in a row, "199005060830" or the first eight or ten of them, and numbers apart, "1990.5.6 8:30". Null while
 * something is missing. What no calendar has, such as a 13th month, is told as "invalid".
 */
export function readTypedMoment(text: string): TypedMoment | 'invalid' | null {
  const numbers = text.normalize('NFKC').match(/\d+/g) ?? []
  const digits = numbers.join('')
  if (numbers.length < 3 && ![8, 10, 12].includes(digits.length)) return digits.length > 12 ? 'invalid' : null
  const parts = numbers.length < 3 ? [digits.slice(0, 4), ...(digits.slice(4).match(/../g) ?? [])] : numbers
  if (parts[0]!.length !== 4) return 'invalid'
  const [year = 0, month = 0, day = 0, hour, minute = 0] = parts.map(Number)
  const isValid = month >= 1 && month <= 12 && day >= 1 && day <= 31 && (hour ?? 0) < 24 && minute < 60
  return isValid ? { year, month, day, time: hour === undefined ? null : { hour, minute } } : 'invalid'
}
