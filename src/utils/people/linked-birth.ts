import type { CastTime, MinuteDate } from '@contracts/calendar'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { birthClockText, readBirthClock } from '@/utils/dates/birth-clock'
import { standardTimeOf } from '@/utils/dates/cast-time'
import { genderNumber, readGender, type Gender } from './genders'

/** A chart's birth on its way to the form of another method, where it must give the same day and hour. */
export interface LinkedBirth {
  name: string
  gender: Gender
  /** What he is to the user; empty for whoever was typed. */
  role: string
  /** Corrected for summer time already. */
  clock: MinuteDate
  /** By how many minutes it is ahead of Beijing's, for a chart by a clock abroad. */
  zoneAhead: number
  /** For a chart by the sun. */
  city: { name: string; longitude: number } | null
  /** The hour before midnight still counts to its day. */
  isDayUntilMidnight: boolean
  /** "12:00", where nobody told the hour. */
  assumedTime: string | undefined
}

export function birthFormUrl(
  route: 'bazi/bazi' | 'ziwei/ziwei',
  { clock, ...birth }: Omit<LinkedBirth, 'clock' | 'zoneAhead'> & { clock: CastTime },
): string {
  const { name, gender, role, city, isDayUntilMidnight, assumedTime } = birth
  // Without its city a sundial's time stays as it is.
  const { year, month, day, hour, minute } = city ? standardTimeOf(clock) : clock
  return pageUrlWithQuery(route, {
    name,
    gender: genderNumber(gender),
    role: role || undefined,
    birthClock: birthClockText([year, month, day, hour, minute]),
    zoneAhead: (!city && clock.zoneAhead) || undefined,
    city: city?.name,
    longitude: city?.longitude,
    untilMidnight: isDayUntilMidnight ? 1 : undefined,
    assumedTime,
  })
}

/** Null for an address that brings none. */
export function readLinkedBirth(query: PageQuery): LinkedBirth | null {
  const parts = readBirthClock(decodeQuery(query.birthClock))
  if (!parts) return null
  const [year, month, day, hour, minute] = parts
  const longitude = Number.parseFloat(query.longitude ?? '')
  const isPlace = Math.abs(longitude) <= 180
  return {
    name: decodeQuery(query.name),
    gender: readGender(query.gender),
    role: decodeQuery(query.role),
    clock: { year, month, day, hour, minute },
    zoneAhead: Number.parseInt(query.zoneAhead ?? '', 10) || 0,
    city: isPlace ? { name: decodeQuery(query.city) || '出生地', longitude } : null,
    isDayUntilMidnight: query.untilMidnight === '1',
    assumedTime: decodeQuery(query.assumedTime) || undefined,
  }
}
