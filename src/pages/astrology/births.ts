import type { AstrologyHouseSystem, AstrologyMomentInput } from '@contracts/astrology'
import { timezoneOfProvince } from '@contracts/places/city-table'
import { clockText, isoDate } from '@/utils/dates/dates'
import { datesShown } from '@/utils/dates/shown-time'
import { birthOfTexts, type BornPerson } from '@/utils/people/birth'
import type { PickedPlace } from '@/utils/people/picked-place'
import { findAbroad } from '@/services/people/member-place'
import { standIn } from '@/utils/app/crash-reporter'
import { lastYear } from '@contracts/calendar'

/** A moment on the clock of a place, as far as it has been entered. */
export interface StarMoment {
  /** "1990-06-15", or "" */
  date: string
  /** "12:00", or "" */
  time: string
  place: PickedPlace | null
  /** What a person's record says of the place, when that is none that we know. */
  told?: string
  /** Which of the two, when the clock was set back and showed the time twice. */
  occurrence: 'earlier' | 'later'
  /** Only the date was typed: noon stands for a time that nobody told. */
  isTimeAssumed?: boolean
}

/** Not any more once somebody has stepped on from there. */
export const isNoonAssumed = ({ isTimeAssumed, time }: StarMoment): boolean =>
  Boolean(isTimeAssumed) && time === '12:00'

export interface StarBirth extends StarMoment {
  name: string
  /** What he is to the user, when he was taken from a group. */
  role?: string
}

export const defaultAstrologyPlace: PickedPlace = {
  placeLabel: '广东省 佛山市',
  latitude: 23.0215,
  longitude: 113.1214,
  timezone: 'Asia/Shanghai',
}

export const emptyBirth = (): StarBirth => ({
  name: '',
  date: '',
  time: '',
  place: null,
  occurrence: 'earlier',
})

/** The years for which there are positions. */
export const starYears = { first: 1900, last: lastYear }

/** Whether there is such a day and minute, and positions for it. */
export function isValidAstrologyDateTime(text: string): boolean {
  const instant = /^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(text) ? Date.parse(`${text}Z`) : NaN
  // The language lets a 30th of February run on into March.
  if (!Number.isFinite(instant) || new Date(instant).toISOString().slice(0, 16) !== text) return false
  const year = Number(text.slice(0, 4))
  return year >= starYears.first && year <= starYears.last
}

export const isWholeMoment = ({ date, time, place }: StarMoment): boolean =>
  place !== null && isValidAstrologyDateTime(`${date}T${time}`)

/** What a moment lacks, as a request; "" when it is whole. */
export function gapOf({ date, time, place }: StarMoment): string {
  const isDay = isValidAstrologyDateTime(`${date}T00:00`)
  const gaps = [!isDay && '日期', !(isDay && time) && '时间', !place && '地点'].filter(Boolean)
  return gaps.length ? `请补全${gaps.join('、').replace(/、(?=..$)/, '和')}` : ''
}

/** "美国纽约" for "纽约 · 美国": in other forms a text that begins with its country lies there, whatever the town is called. */
function wordedPlace(label: string): string {
  const [town = '', country = ''] = label.replace(/（.*）/, '').split(/\s*·\s*/)
  return town === country ? town : country + town
}

/** For whoever adds him to his groups. */
export function typedPersonOf(person: StarBirth): Partial<BornPerson> {
  const { name, date, time, place } = person
  const born = birthOfTexts(date, isNoonAssumed(person) ? '' : time)
  return { name, ...born, place: wordedPlace(place?.placeLabel ?? '') }
}

/** In one line, with the town alone of a place in this country: 南海区 of 广东省 佛山市 南海区. */
export function momentText({ date, time, place }: Pick<StarMoment, 'date' | 'time' | 'place'>): string {
  const label = place?.placeLabel ?? ''
  const town = label.includes('·') ? label.split('·')[0]!.trim() : label.split(' ').at(-1)
  return `${datesShown(`${date} ${time}`)} · ${town}`
}

/** By the clock alone, whatever summer time does. Null outside the years with positions. */
export function hoursLater(
  { date, time }: Pick<StarMoment, 'date' | 'time'>,
  hours: number,
): Pick<StarMoment, 'date' | 'time'> | null {
  const moved = new Date(Date.parse(`${date}T${time}Z`) + hours * 3_600_000).toISOString().slice(0, 16)
  return isValidAstrologyDateTime(moved) ? { date: moved.slice(0, 10), time: moved.slice(11) } : null
}

/** On the clock of the place. */
export function currentStarMoment(place = defaultAstrologyPlace): StarMoment {
  // This country writes dates as we do.
  const [date = '', time = ''] = new Date().toLocaleString('sv-SE', { timeZone: place.timezone }).split(' ')
  return { date, time: time.slice(0, 5), place, occurrence: 'earlier' }
}

export const momentInputOf = (
  { date, time, place, occurrence }: StarMoment,
  houseSystem: AstrologyHouseSystem,
): AstrologyMomentInput => ({
  date,
  time,
  latitude: String(place?.latitude ?? ''),
  longitude: String(place?.longitude ?? ''),
  timezone: place?.timezone ?? '',
  place: 'custom',
  placeLabel: place?.placeLabel ?? '',
  occurrence,
  houseSystem,
})

const longestName = 100
const longestPlace = 200

/** The tables of all districts. Null when they didn't come. */
export const loadPlaces = () => import('@/utils/people/places-on-demand').catch(standIn(null))

/**
 * Where somebody in the user's groups was born. It may come late: whoever is picked stands in the form before, and what
 * is typed meanwhile stays.
 */
export async function placeOfMember(member: BornPerson): Promise<Pick<StarBirth, 'place' | 'told'>> {
  const places = await loadPlaces()
  if (!places) return { place: null }
  const placeLabel = member.place.trim().slice(0, longestPlace)
  // A province alone has too many latitudes: the form asks for the city.
  const found = /\s/.test(placeLabel)
    ? places.resolveMemberBirthPlace(member)
    : places.parsePlaceText(placeLabel)
  if (found?.latitude === undefined) {
    const abroad = placeLabel ? await findAbroad(placeLabel) : null
    if (!abroad) return { place: null, told: placeLabel }
    const { longitude, latitude, timezone } = abroad
    return { place: { placeLabel, longitude, latitude, timezone } }
  }
  const { longitude, latitude, province = placeLabel } = found
  return { place: { placeLabel, longitude, latitude, timezone: timezoneOfProvince(province) } }
}

/** What else is known of his birth. */
export function starBirthOf(member: BornPerson): StarBirth {
  const date = member.date ? isoDate(member.date) : ''
  return {
    name: member.name.trim().slice(0, longestName),
    role: member.role,
    date: isValidAstrologyDateTime(`${date}T00:00`) ? date : '',
    time: member.clock ? clockText(member.clock) : '',
    place: null,
    occurrence: 'earlier',
  }
}
