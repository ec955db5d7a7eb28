import type { AstrologyHouseSystem, AstrologyMomentInput } from '@contracts/astrology'
import { addMinutes, clockText, isoDate } from '@/utils/dates/dates'
import { datesShown } from '@/utils/dates/shown-time'
import { birthOf, birthOfTexts, noBirth, noon, type Birth, type BornPerson } from '@/utils/people/birth'
import { wordedPlace, type PickedPlace } from '@/utils/people/picked-place'
import { lastYear, type DayDate } from '@contracts/calendar'

/** A moment on the clock of a place, as far as it has been entered. */
export interface StarMoment extends Birth {
  /** Where on the globe its place lies: null where nobody finds it, undefined as long as nobody has looked. */
  site?: PickedPlace | null
  /** Which of the two, when the clock was set back and showed the time twice. */
  occurrence: 'earlier' | 'later'
  /** Only the date was typed: noon stands for a time that nobody told. */
  isNoonTaken?: boolean
}

export type StarBirth = StarMoment & Pick<BornPerson, 'name' | 'role'>

export const defaultAstrologyPlace: PickedPlace = {
  placeLabel: '广东省 佛山市',
  latitude: 23.0215,
  longitude: 113.1214,
  timezone: 'Asia/Shanghai',
}

export const placeAt = (site: PickedPlace): Pick<StarMoment, 'site' | 'place' | 'longitude'> => ({
  site,
  place: wordedPlace(site.placeLabel),
  longitude: site.longitude,
})

/** Of "1990-06-15" and "12:00". */
export const starMomentOf = (date: string, time: string, site: PickedPlace): StarMoment => ({
  ...noBirth(),
  ...birthOfTexts(date, time),
  ...placeAt(site),
  occurrence: 'earlier',
})

export const emptyBirth = (): StarBirth => ({ ...noBirth(), name: '', role: '', occurrence: 'earlier' })

/** The years for which there are positions. */
export const starYears = { first: 1900, last: lastYear }

export const hasPositions = ({ year }: DayDate): boolean => year >= starYears.first && year <= starYears.last

/** "1990-06-15", or "". */
export const dayText = ({ date }: Pick<StarMoment, 'date'>): string => (date ? isoDate(date) : '')

/** "12:00", or "" as long as nobody has told it. */
export const timeText = ({ clock, isNoonTaken }: Pick<StarMoment, 'clock' | 'isNoonTaken'>): string =>
  clock || isNoonTaken ? clockText(clock ?? noon) : ''

/** What a moment lacks, as a request; "" when it is whole. */
export function gapOf(moment: StarMoment): string {
  const isDay = moment.date !== null && hasPositions(moment.date)
  const gaps = [!isDay && '日期', !(isDay && timeText(moment)) && '时间', !moment.site && '地点'].filter(
    Boolean,
  )
  return gaps.length ? `请补全${gaps.join('、').replace(/、(?=..$)/, '和')}` : ''
}

export const isWholeMoment = (moment: StarMoment): boolean => !gapOf(moment)

/** In one line, with the town alone of a place in this country: 南海区 of 广东省 佛山市 南海区. */
export function momentText(moment: Pick<StarMoment, 'date' | 'clock' | 'isNoonTaken' | 'site'>): string {
  const label = moment.site?.placeLabel ?? ''
  const town = label.includes('·') ? label.split('·')[0]!.trim() : label.split(' ').at(-1)
  return `${datesShown(`${dayText(moment)} ${timeText(moment)}`)} · ${town}`
}

/** By the clock alone, whatever summer time does. Null outside the years with positions. */
export function hoursLater(
  { date, clock }: Pick<StarMoment, 'date' | 'clock'>,
  hours: number,
): Pick<StarMoment, 'date' | 'clock'> | null {
  if (!date) return null
  const { hour, minute, ...day } = addMinutes({ ...date, ...(clock ?? noon) }, Math.round(hours * 60))
  return hasPositions(day) ? { date: day, clock: { hour, minute } } : null
}

/** On the clock of the place. */
export function currentStarMoment(site = defaultAstrologyPlace): StarMoment {
  // This country writes dates as we do.
  const [date = '', time = ''] = new Date().toLocaleString('sv-SE', { timeZone: site.timezone }).split(' ')
  return starMomentOf(date, time.slice(0, 5), site)
}

export const momentInputOf = (
  moment: StarMoment,
  houseSystem: AstrologyHouseSystem,
): AstrologyMomentInput => ({
  date: dayText(moment),
  time: timeText(moment),
  latitude: String(moment.site?.latitude ?? ''),
  longitude: String(moment.site?.longitude ?? ''),
  timezone: moment.site?.timezone ?? '',
  place: 'custom',
  placeLabel: moment.site?.placeLabel ?? '',
  occurrence: moment.occurrence,
  houseSystem,
})

const longestName = 100
/** Somebody from the user's groups, until `findSite` has told where that was. */
export const starBirthOf = (person: BornPerson): StarBirth => ({
  ...birthOf(person),
  name: person.name.trim().slice(0, longestName),
  role: person.role,
  date: person.date && hasPositions(person.date) ? person.date : null,
  occurrence: 'earlier',
})
