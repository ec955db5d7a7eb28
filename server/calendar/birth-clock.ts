import { isNearShanghai, matchCityByName, timezoneOfProvince } from '../../contracts/places/city-table.ts'
import { zoneAbroad } from '../methods/astrology/places.ts'
import { instantsOf, offsetAt } from './local-time.ts'
import { addMinutes, isoDate, twoDigits, type Moment } from './moment.ts'

/**
 * What the clock at a birthplace was ahead for the summer. A chart counts by standard time, wherever somebody was born.
 */

const minuteMs = 60_000
const beijingOffset = 480

/** China had summer time as a whole from 1986 to 1991. Before 1950 the zone tells of the clocks in the city of Shanghai. */
export const chinaZone = (year: number, isInShanghai: boolean): string =>
  year < 1950 && !isInShanghai ? 'Etc/GMT-8' : 'Asia/Shanghai'

/**
 * The zone of a place that people worded themselves. A village or a hospital is in no table, and in China; so is
 * whatever nobody has named.
 */
function zoneOf(place: string, year: number): string {
  const text = place.trim().replace(/^中国\s*/, '')
  const zone = timezoneOfProvince(text)
  if (zone !== 'Asia/Shanghai') return zone
  const city = matchCityByName(text)
  if (!text || city) return chinaZone(year, city !== null && isNearShanghai(city))
  return zoneAbroad(text) ?? chinaZone(year, false)
}

/** The islands had Japan's time in the war, all year round. */
const islandOffset = new Map(
  ['Asia/Taipei', 'Asia/Hong_Kong', 'Asia/Macau'].map((zone) => [zone, beijingOffset]),
)

/** What a clock showed at a place, against the two times that a chart may count by. In minutes. */
export interface ClockAhead {
  /** For the summer. An hour that came twice counts as summer time. */
  summer: number
  /** What its standard time is ahead of Beijing's. */
  zone: number
}

export function clockAhead(clock: Moment, place = ''): ClockAhead {
  const zone = zoneOf(place, clock.year)
  const offset = (instant: Date) => offsetAt(zone, instant) / minuteMs
  const [instant] = instantsOf(zone, isoDate(clock), `${twoDigits(clock.hour)}:${twoDigits(clock.minute)}`)
  // South of the equator it is summer in January.
  const seasons = [0, 6].map((month) => offset(new Date(Date.UTC(clock.year, month))))
  const standard = islandOffset.get(zone) ?? Math.min(...seasons)
  return {
    summer: Math.max(0, Math.round(offset(instant!) - standard)),
    zone: Math.round(standard) - beijingOffset,
  }
}

/**
 * The time that a chart is cast for, from what the clock showed. Day and hour are those of the place; solar terms begin
 * everywhere at once.
 */
export function standardTime(clock: Moment, place?: string): Moment & { isSummer: boolean } {
  const { summer, zone } = clockAhead(clock, place)
  const moment = summer ? addMinutes(clock, -summer) : clock
  return { ...moment, ...(zone && { sunAhead: zone }), isSummer: summer > 0 }
}
