import { Body, HourAngle, Observer } from 'astronomy-engine'
import type { CalendarAnswers, NormalizedValues } from '../../contracts/calendar.ts'
import { number, text } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'
import { clockAhead } from './birth-clock.ts'
import { addMinutes, clockMs, readMoment, type Moment } from './moment.ts'

/** Minutes that a sundial at the longitude (degrees east) is ahead of a clock on standard Beijing time. */
export function sundialAhead(moment: Moment, longitude: number): number {
  const utc = new Date(clockMs(moment) - 8 * 3_600_000)
  // At the zone's own meridian only the equation of time is left, at most 17 minutes.
  const hours = HourAngle(Body.Sun, utc, new Observer(0, 120, 0)) + 12 - moment.hour - moment.minute / 60
  const equationOfTime = (((hours + 36) % 24) - 12) * 60
  return (longitude - 120) * 4 + equationOfTime
}

export function trueSolarTime(moment: Moment, longitude: number): NormalizedValues['solar'] {
  const timeDiffMinutes = Math.round(sundialAhead(moment, longitude))
  return { ...minuteOf(addMinutes(moment, timeDiffMinutes)), timeDiffMinutes }
}

const minuteOf = ({ year, month, day, hour, minute }: Moment) => ({ year, month, day, hour, minute })

export function normalizeDate(input: Record<string, unknown>): CalendarAnswers['dateNormalize'] {
  const moment = readMoment(input.date)
  const place = text(input, 'place', '')
  switch (input.operation) {
    case 'dst-hit':
      return { value: clockAhead(moment, place).summer > 0 }
    case 'dst': {
      const { summer: ahead, zone: zoneAhead } = clockAhead(moment, place)
      return { value: { ...minuteOf(addMinutes(moment, -ahead)), adjusted: ahead > 0, ahead, zoneAhead } }
    }
    case 'solar': {
      const longitude = number(input, 'longitude', NaN)
      if (!(Math.abs(longitude) <= 180)) throw new Refusal('经度须为-180至180的数字')
      return { value: trueSolarTime(moment, longitude) }
    }
    default:
      throw new Refusal('时间换算方式（operation）不正确')
  }
}
