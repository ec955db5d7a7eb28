import type { MinuteDate } from '@contracts/calendar'

const beijingOffset = 480

/** The device's time, as views that depend on the day are told it. */
export interface Clock {
  /** Such as "Asia/Shanghai". */
  timeZone: string
  /** Milliseconds since 1970. */
  now: number
  /** Year, month and day, "2024-3-5". */
  date: string
}

/** By how many minutes the device's clock is ahead of Beijing's standard time when it shows a moment. */
export function deviceAhead({ year, month, day, hour, minute }: MinuteDate): number {
  const offsetAt = (...at: [number, number, number?, number?, number?]) =>
    -new Date(...at).getTimezoneOffset()
  // Where clocks agree with Beijing's today, a question about an old summer isn't cast an hour off either.
  const thisYear = new Date().getFullYear()
  if ([0, 6].every((season) => offsetAt(thisYear, season) === beijingOffset)) return 0
  // Before there were zones the clocks of a town had odd seconds.
  return Math.round(offsetAt(year, month - 1, day, hour, minute)) - beijingOffset
}

export const deviceTimeZone = (): string =>
  Intl.DateTimeFormat().resolvedOptions().timeZone || 'Asia/Shanghai'

/** With `dateOnly` the moment is the day's first, so that all requests of a day are the same. */
export function currentClock({ dateOnly = false } = {}): Clock {
  const moment = new Date()
  if (dateOnly) moment.setHours(0, 0, 0, 0)
  return {
    timeZone: deviceTimeZone(),
    now: moment.getTime(),
    date: [moment.getFullYear(), moment.getMonth() + 1, moment.getDate()].join('-'),
  }
}
