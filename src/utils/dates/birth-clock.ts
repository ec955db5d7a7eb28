import type { ClockParts } from '@contracts/bazi/chart'
import { isRecord, type JsonRecord } from '@contracts/read'
import { figure } from '@contracts/shape'
import { clockText, isoDate, readClock, readDate } from './dates'

/**
 * The clock at a birth. Records and links name a birth by its milliseconds, made and read back on the device's clock,
 * so that abroad the same person would get another chart; some hours that a changed clock skipped can't be named at all.
 * Therefore the corrected clock time travels beside them as text, `birthClock`, and wins where it is there.
 */

/** The only place that reads a clock from milliseconds. */
export function clockAt(timestamp: number): ClockParts {
  const moment = new Date(timestamp)
  return [
    moment.getFullYear(),
    moment.getMonth() + 1,
    moment.getDate(),
    moment.getHours(),
    moment.getMinutes(),
  ]
}

export const timestampOf = ([year, month, day, hour, minute]: ClockParts): number =>
  new Date(year, month - 1, day, hour, minute).getTime()

/**
 * By how many minutes the time of a cast is ahead of standard time, see `CastTime`. Addresses name it; records keep it
 * where a sundial's time was asked for, with the city. Older ones of both have none: then it is 0.
 */
export const sunAheadIn = ({ sunAhead, trueSolarInfo }: JsonRecord): number =>
  Math.round(figure(sunAhead) || (isRecord(trueSolarInfo) ? figure(trueSolarInfo.timeDiff) : 0))

/** "1990-05-06 08:30" */
export const birthClockText = ([year, month, day, hour, minute]: ClockParts): string =>
  `${isoDate({ year, month, day })} ${clockText({ hour, minute })}`

/** Reads such a text. */
export function readBirthClock(text: string): ClockParts | null {
  const [dateText = '', timeText = ''] = text.split(' ')
  const date = readDate(dateText)
  const time = readClock(timeText)
  return date && time && [date.year, date.month, date.day, time.hour, time.minute]
}

/**
 * Casts of questions travel in the same way, with `castClock`. By how many ms their pages move a record's timestamp to
 * read the cast's own clock from it: 0 where the device's clock is the one of the cast.
 */
export function clockShiftOf(timestamp: number, castClock = ''): number {
  const clock = readBirthClock(castClock)
  return clock ? timestampOf(clock) - timestamp : 0
}

/** The clock time in the text, or else that of the milliseconds. */
export const birthClockOf = (timestamp: number, birthClock = ''): ClockParts =>
  readBirthClock(birthClock) ?? clockAt(timestamp)
