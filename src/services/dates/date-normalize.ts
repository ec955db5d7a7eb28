import type { CastTime, MinuteDate, NormalizedValues } from '@contracts/calendar'
import { onClock, type TrueSolarInfo } from '@/utils/dates/cast-time'
import { addMinutes } from '@/utils/dates/dates'
import type { Birth } from '@/utils/people/birth'
import { requestCalendar } from './calendar'

/** From the time on the clock to the time for which a chart is cast. The server computes it. */
async function normalizeDate<Operation extends keyof NormalizedValues>(
  operation: Operation,
  { year, month, day, hour, minute }: MinuteDate,
  where: { longitude?: number; place?: string },
): Promise<NormalizedValues[Operation]> {
  const date = { year, month, day, hour, minute }
  const { value } = await requestCalendar({ action: 'dateNormalize', operation, date, ...where })
  // The answer was read for this very operation.
  return value as NormalizedValues[Operation]
}

/** What the sundial of a city shows at a time of the clock. It may fall on another day. */
export async function readBySun(
  clock: MinuteDate,
  { name, longitude }: { name: string; longitude: number },
): Promise<MinuteDate & { trueSolarInfo: TrueSolarInfo }> {
  const { timeDiffMinutes: timeDiff, ...sun } = await normalizeDate('solar', clock, { longitude })
  return { ...sun, trueSolarInfo: { city: name, longitude, timeDiff } }
}

/** Takes off what the clocks of a place were ahead for the summer. Without a place it was probably China. */
export const toStandardTime = (clock: MinuteDate, place = '') =>
  normalizeDate('dst', clock, place ? { place } : {})

/** The time for which a birth is cast. */
export interface BirthMoment extends MinuteDate {
  /** By how many minutes the clock was ahead for the summer. */
  ahead: number
  /** By how many the standard time there is ahead of Beijing's. */
  zoneAhead: number
  /** And was put back. */
  dstAdjusted: boolean
  trueSolarInfo: TrueSolarInfo | null
}

/** An hour that nobody knows stands in the moment as it is to be cast. */
export async function momentToCast(
  { clock, clockIs, place, zoneAhead: known }: Pick<Birth, 'clock' | 'clockIs' | 'place' | 'zoneAhead'>,
  moment: MinuteDate,
  /** For true solar time. */
  city: { name: string; longitude: number } | null = null,
): Promise<BirthMoment> {
  const { adjusted, ahead, ...told } = await toStandardTime(moment, place)
  const { zoneAhead: ofPlace, ...standard } = told
  // A chart by the sun knows its birth by Beijing's clock.
  const zoneAhead = clockIs === 'sun' ? 0 : known || ofPlace
  const dstAdjusted = adjusted && clock !== null && clockIs === 'shown'
  const { year, month, day, hour, minute } = dstAdjusted ? standard : moment
  const time = { year, month, day, hour, minute }
  // Sundials are read from Beijing's clock, wherever they stand.
  const read = city ? await readBySun(addMinutes(time, -zoneAhead), city) : { ...time, trueSolarInfo: null }
  return { ...read, ahead: clock ? ahead : 0, zoneAhead, dstAdjusted }
}

/** On its way to a chart. */
export const castTimeOfBirth = (moment: BirthMoment): CastTime =>
  moment.trueSolarInfo
    ? { ...onClock(moment, 0), sunAhead: moment.trueSolarInfo.timeDiff }
    : onClock(moment, moment.zoneAhead)

const lengthOf = (minutes: number) => (minutes % 60 ? `${minutes}分钟` : `${minutes / 60}小时`)

/** Without a place it was China's own. A village's summer time would sound as if only the village had it. */
const summerOf = (place: string) => (place ? '当地夏令时期间' : '我国夏令时期间（1986-1991）')

/** `place` is empty where nobody has told it. */
export const summerTimeNote = (place: string, ahead = 60): string =>
  `出生时间处于${summerOf(place)}，钟表比标准时间快${lengthOf(ahead)}，排盘将自动按标准时间换算（-${lengthOf(ahead)}）`

/** Below a person's birth, when his clock has been put back already. */
export const summerTimeDone = (ahead: number): string => `当时是夏令时，已减${lengthOf(ahead)}`

/** For pages that leave the correction to the user. */
export const summerTimeHint = (place: string, ahead = 60): string =>
  `出生日期处于${summerOf(place)}，当时钟表比标准时间快${lengthOf(ahead)}；若您记录的是钟表时间，请按【钟表时间减${lengthOf(ahead)}】选择时辰（如钟表15:30实为14:30，应选未时）`
