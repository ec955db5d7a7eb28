import type { GroupMember } from '@contracts/account/groups'
import type { DayDate, MinuteDate } from '@contracts/calendar'
import { addMinutes, clockText, dateText, readClock, readDate } from '@/utils/dates/dates'
import { readGender, type Gender } from './genders'

export type ClockTime = Pick<MinuteDate, 'hour' | 'minute'>

/** Stands for an hour that nobody knows. */
export const noon: ClockTime = { hour: 12, minute: 0 }

/** When and where somebody was born. */
export interface Birth {
  /** The solar one; null while nobody has told it. */
  date: DayDate | null
  /** Null when nobody knows it. */
  clock: ClockTime | null
  /** In which calendar the date was told. */
  calendar: 'solar' | 'lunar'
  /** As somebody worded it. */
  place: string
  longitude: number | null
  /** "shown": as on that day, perhaps ahead for the summer. "standard": that is off already. "sun": see `momentToCast`. */
  clockIs: 'shown' | 'standard' | 'sun'
  /** From a chart abroad that doesn't name its place: by how many minutes its clock is ahead of Beijing's. */
  zoneAhead?: number
}

/** Somebody as forms hold him and hand him on. */
export interface BornPerson extends Birth {
  name: string
  gender: Gender
  /** What he is to the user; empty for whoever was typed. */
  role: string
}

/** Somebody from the user's groups, as the pickers hand him over. */
export interface PickedPerson extends BornPerson {
  id: number
  mbtiType: string
}

export const noBirth = (): Birth => ({
  date: null,
  clock: null,
  calendar: 'solar',
  place: '',
  longitude: null,
  clockIs: 'shown',
})

/** Pickers call it: no form knows how somebody is stored. */
export function personOf(member: GroupMember): PickedPerson {
  const { birth_year: year, birth_month: month, birth_day: day, birth_hour: hour } = member
  const date = year && month && day ? { year, month, day } : null
  return {
    id: member.id,
    name: member.name,
    gender: readGender(member.gender),
    role: member.role,
    date,
    clock: date && hour !== null ? { hour, minute: member.birth_minute ?? 0 } : null,
    calendar: member.calendar_type,
    place: member.birth_place || (member.birth_longitude === null ? '' : '出生地'),
    longitude: member.birth_longitude,
    clockIs: 'shown',
    mbtiType: member.mbti_type,
  }
}

/** Without whose it is. */
export const birthOf = ({ date, clock, calendar, place, longitude, clockIs, zoneAhead }: Birth): Birth => ({
  date,
  clock,
  calendar,
  place,
  longitude,
  clockIs,
  ...(zoneAhead !== undefined && { zoneAhead }),
})

/**
 * For whoever is added to the user's people: there a clock is that of its day. `ahead` are the minutes by which it was.
 * What a sundial showed can't be told back.
 */
export function memberOf<Known extends Partial<BornPerson>>(person: Known, ahead?: number): Known {
  const moment = momentOf({ ...noBirth(), ...person })
  if (!moment || !person.clock || person.clockIs === 'shown' || person.clockIs === undefined) return person
  if (person.clockIs === 'sun' || ahead === undefined) return { ...person, date: null, clock: null }
  const { hour, minute, ...date } = addMinutes(moment, ahead)
  return { ...person, date, clock: { hour, minute }, clockIs: 'shown' }
}

/** Noon stands for an hour that nobody knows. Null without a date. */
export const momentOf = ({ date, clock }: Pick<Birth, 'date' | 'clock'>): MinuteDate | null =>
  date && { ...date, ...(clock ?? noon) }

/** What a form holds as "1990-03-05" and "08:30", or as empty texts. */
export const birthOfTexts = (date: string, time: string): Pick<Birth, 'date' | 'clock'> => ({
  date: readDate(date),
  clock: readClock(time),
})

/** "1990年5月6日 08:30" */
export const shortMomentText = (moment: MinuteDate): string => `${dateText(moment)} ${clockText(moment)}`

/** What a form says of a person's birth; "" when all of it is known. Nobody reads it back. */
export function noteOf({ name, date, clock }: Pick<BornPerson, 'name' | 'date' | 'clock'>): string {
  if (!date) return `${name}没有记录出生日期，请核对出生时间`
  return clock ? '' : `${name}没有记录出生时辰，暂按中午12点排盘`
}

/** For a form in which only a date was typed. */
export const assumedTimeText = (clock: string): string => `没有输入时间，暂按${clock}，请核对`

/**
 * For a time that came with an address, "12:00". Addresses carry it in place of the sentence: a link could put any words
 * there, and the chart would say them as its own. Nobody says whose birth it is.
 */
export const noteOfAssumed = (time: string | undefined): string =>
  /^([01]\d|2[0-3]):[0-5]\d$/.test(time ?? '') ? `没有记录出生时辰，暂按${time}排盘` : ''

/** Below the moment of a question that a person's birth has taken the place of: who asks about today must notice. */
export const birthCastNote = (person: BornPerson): string =>
  noteOf(person) || `${person.name}的出生时间；问事请点“回到现在”`

/** A lunar birth also names its solar date, for which a row has no room. */
export const withoutSolarDate = (birthTime: string): string => birthTime.replace(/（公历.*）$/, '')
