import type { TrueSolarInfo } from '@/utils/dates/cast-time'
import type { MinuteDate, NormalizedValues } from '@contracts/calendar'
import { requestCalendar } from './calendar'

/** From the time on the clock to the time for which a chart is cast. The server computes it. */
export async function normalizeDate<Operation extends keyof NormalizedValues>(
  operation: Operation,
  year: number | string,
  month: number | string,
  day: number | string,
  hour: number | string = 12,
  minute: number | string = 0,
  longitude?: number | string,
): Promise<NormalizedValues[Operation]> {
  const { value } = await requestCalendar({
    action: 'dateNormalize',
    operation,
    date: {
      year: Number(year),
      month: Number(month),
      day: Number(day),
      hour: Number(hour),
      minute: Number(minute),
    },
    ...(longitude === undefined ? {} : { longitude: Number(longitude) }),
  })
  // The answer was read for this very operation.
  return value as NormalizedValues[Operation]
}

type Part = number | string

/** True solar time at a longitude in degrees east. It may fall on another day than the clock's. */
export const toTrueSolarTime = (
  year: Part,
  month: Part,
  day: Part,
  hour: Part | undefined,
  minute: Part | undefined,
  longitude: Part,
) => normalizeDate('solar', year, month, day, hour, minute, longitude)

/** What the sundial of a city shows at a time of the clock. */
export async function readBySun(
  { year, month, day, hour, minute }: MinuteDate,
  { name, longitude }: { name: string; longitude: number },
): Promise<MinuteDate & { trueSolarInfo: TrueSolarInfo }> {
  const { timeDiffMinutes: timeDiff, ...sun } = await toTrueSolarTime(
    year,
    month,
    day,
    hour,
    minute,
    longitude,
  )
  return { ...sun, trueSolarInfo: { city: name, longitude, timeDiff } }
}

export const checkSummerTimeHit = (year: Part, month: Part, day: Part, hour?: Part, minute?: Part) =>
  normalizeDate('dst-hit', year, month, day, hour, minute)

export const convertSummerTimeToStandard = (year: Part, month: Part, day: Part, hour?: Part, minute?: Part) =>
  normalizeDate('dst', year, month, day, hour, minute)

export const summerTimeNote = (): string =>
  '出生时间处于我国夏令时期间（1986-1991），钟表比标准时间快1小时，排盘将自动按标准时间换算（-1小时）'

/** Below a person's birth, when his clock has been put back already. */
export const summerTimeDone = '当时是夏令时，已减1小时'

/** For pages that leave the correction to the user. */
export const summerTimeHint = (): string =>
  '出生日期处于我国夏令时期间（1986-1991），当时钟表比标准时间快1小时；若您记录的是钟表时间，请按【钟表时间减1小时】选择时辰（如钟表15:30实为14:30，应选未时）'
