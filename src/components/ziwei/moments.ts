import { lastYear } from '@contracts/calendar'
import type { ZiweiInputEcho, ZiweiScope, ZiweiYear } from '@contracts/ziwei/chart'

/** A year, month, day or hour of a life, as one asks for it. */
export interface ZiweiMoment {
  scope: Extract<ZiweiScope, 'yearly' | 'monthly' | 'daily' | 'hourly'>
  /** A day of it. */
  date: string
  /** 子 is 0. Absent: that of the birth. */
  hour?: number
}

/**
 * A day of a lunar year, as near to the day and month now shown as it can be: the year begins by 20 February, and a day
 * of January would still belong to the one before. '' where no calendar reaches.
 */
export function dayOfYear(
  { year, age }: Pick<ZiweiYear, 'year' | 'age'>,
  { birthDate, horoscopeDate }: Pick<ZiweiInputEcho, 'birthDate' | 'horoscopeDate'>,
): string {
  if (year > lastYear) return ''
  if (age === 1) return birthDate
  const day = horoscopeDate.slice(5)
  // Each year has that one.
  const known = day === '02-29' ? '02-28' : day
  return `${year}-${known > '02-21' ? known : '02-21'}`
}

/** On the day of birth the hours begin with that of the birth. */
export const isHourLived = (
  hour: number,
  { birthDate, horoscopeDate, timeIndex }: Pick<ZiweiInputEcho, 'birthDate' | 'horoscopeDate' | 'timeIndex'>,
): boolean => horoscopeDate !== birthDate || hour >= (timeIndex ?? 0)
