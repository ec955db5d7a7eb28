import type { ClockParts } from '@contracts/bazi/chart'
import type { CastTime, MinuteDate } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { figure } from '@contracts/shape'
import { birthClockText, sunAheadIn, timestampOf } from './birth-clock'
import { addMinutes } from './dates'
import { deviceAhead } from './device-clock'

/** By which city a clock time was read as sun time. Records keep it. */
export interface TrueSolarInfo {
  city: string
  longitude: number
  /** Minutes that the sundial was ahead of the clock. */
  timeDiff: number
}

/**
 * A `CastTime` on its way from page to page. It travels whole: in the memory of a page as it is, in an address and in a
 * record as the members that these functions write and read.
 */

export const castTimeOf = (
  [year, month, day, hour, minute]: ClockParts,
  sunAhead = 0,
  zoneAhead = 0,
): CastTime => ({
  year,
  month,
  day,
  hour,
  minute,
  sunAhead,
  zoneAhead,
})

/** The time on a clock that is so many minutes ahead of Beijing's. */
export const onClock = ({ year, month, day, hour, minute }: MinuteDate, zoneAhead: number): CastTime => ({
  year,
  month,
  day,
  hour,
  minute,
  sunAhead: zoneAhead,
  zoneAhead,
})

/** A question about a moment that the device's clock shows. */
export const onDeviceClock = (clock: MinuteDate): CastTime => onClock(clock, deviceAhead(clock))

/** As servers are asked about it. */
export const askedTime = ({ year, month, day, hour, minute, sunAhead }: CastTime) => ({
  year,
  month,
  day,
  hour,
  minute,
  sunAhead,
})

/** Also of what an address or a record says. */
export const isSundial = ({ sunAhead, zoneAhead }: { sunAhead?: unknown; zoneAhead?: unknown }): boolean =>
  Boolean(sunAhead && !zoneAhead)

/** From a record or the decoded values of an address. A part that is missing is 0. */
export const readCastTime = (from: JsonRecord): CastTime => ({
  year: figure(from.year),
  month: figure(from.month),
  day: figure(from.day),
  hour: figure(from.hour),
  minute: figure(from.minute),
  ...aheadIn(from),
})

/** By how much that time is ahead, and of what. */
export const aheadIn = (from: JsonRecord): Required<Pick<CastTime, 'sunAhead' | 'zoneAhead'>> => ({
  sunAhead: sunAheadIn(from),
  zoneAhead: figure(from.zoneAhead),
})

/** What the clocks of the country showed then. */
export const standardTimeOf = (time: CastTime): MinuteDate => addMinutes(time, -time.sunAhead)

/** "立春2/4 09:46～雨水2/19 05:33": beside a clock abroad it must be said whose times these are. */
export function termsText(range = '', { zoneAhead }: { zoneAhead?: number }): string {
  if (!range || !zoneAhead) return range
  // On a small phone it breaks between the two terms alone.
  const unbroken = range.replaceAll(' ', '\u00a0').replace(/[～\p{Script=Han}]/gu, '$&\u2060')
  return `${unbroken} 北京时间`
}

type Ahead = Pick<CastTime, 'sunAhead' | 'zoneAhead'>

/** For a cast that keeps its date and time as texts: what these don't tell. Also where it is 0, see `aheadKept`. */
export const aheadToKeep = ({ sunAhead, zoneAhead = 0 }: Ahead) => ({ sunAhead, zoneAhead })

/** Nothing of casts from before January 2027, which didn't keep it: they are read by the device's clock. */
export const aheadKept = (from: JsonRecord): Partial<Ahead> =>
  String(from.sunAhead ?? '') ? aheadIn(from) : {}

const aheadQuery = ({ sunAhead, zoneAhead }: Ahead) => ({
  sunAhead: sunAhead || undefined,
  zoneAhead: zoneAhead || undefined,
})

/** For the address of a page that reads date and time part by part. Takes a page as well, which can't be spread. */
export const castTimeQuery = ({ year, month, day, hour, minute, sunAhead, zoneAhead }: CastTime) => ({
  year,
  month,
  day,
  hour,
  minute,
  ...aheadQuery({ sunAhead, zoneAhead }),
})

/** For that of a page that knows its moment by milliseconds; beside them stands the clock, see `clockShiftOf`. */
export function castStampQuery({ year, month, day, hour, minute, sunAhead, zoneAhead }: CastTime) {
  const clock: ClockParts = [year, month, day, hour, minute]
  return {
    timestamp: timestampOf(clock),
    castClock: birthClockText(clock),
    ...aheadQuery({ sunAhead, zoneAhead }),
  }
}
