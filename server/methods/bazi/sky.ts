import { SearchMoonQuarter, type Body } from 'astronomy-engine'
import { clockMs, momentAt, type ClockMoment, type Moment } from '../../calendar/moment.ts'
import { majorAspects } from '../astrology/aspects.ts'
import { anglesAt, type Place } from '../astrology/houses.ts'
import { longitudeAt, speedAt } from '../astrology/positions.ts'
import { angleTo } from '../astrology/zodiac.ts'

/** The western sky at a moment of Beijing's clock. */

const beijingAheadMs = 8 * 3_600_000
const dateOf = (moment: Moment) => new Date(clockMs(moment) - beijingAheadMs)

/** Degrees from the spring equinox of the date. */
export const longitudeOf = (body: Body, moment: Moment): number => longitudeAt(body, dateOf(moment))

/** Where the ecliptic rises at a place. */
export const ascendantAt = (moment: Moment, place: Place): number => anglesAt(dateOf(moment), place).ascendant

/** Seen from the earth, planets go back for weeks at a time. */
export const isRetrograde = (body: Body, moment: Moment): boolean => speedAt(body, dateOf(moment)) < 0

/** The next of the moon's quarters: 0 new, 1 first quarter, 2 full, 3 last quarter. */
export function nextMoonQuarter(moment: Moment): { quarter: number; at: ClockMoment } {
  const { quarter, time } = SearchMoonQuarter(dateOf(moment))
  return { quarter, at: momentAt(time.date.getTime() + beijingAheadMs) }
}

export const aspects = majorAspects.map(({ angle, label, manner }) => ({
  angle,
  name: label,
  isHard: manner === 'hard',
}))

export type Aspect = (typeof aspects)[number]

/** The aspect that two longitudes form, if they come within the given degrees of one. */
export const aspectBetween = (one: number, other: number, within: number): Aspect | undefined =>
  aspects.find(({ angle }) => Math.abs(Math.abs(angleTo(one, other)) - angle) <= within)
