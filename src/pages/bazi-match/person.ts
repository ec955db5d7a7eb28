import type { BaziMatchPerson } from '@contracts/bazi/match'
import type { MinuteDate, Pillars } from '@contracts/calendar'
import { figure } from '@contracts/shape'
import { cnlunarSource, pillarsOfCast } from '@/services/dates/calendar'
import { momentToCast } from '@/services/dates/date-normalize'
import { clockText, dateText, isoDate } from '@/utils/dates/dates'
import { readRecord } from '@/utils/json'
import { birthOfTexts, momentOf, noBirth, type BornPerson } from '@/utils/people/birth'
import { genderSign, readGender, type Gender, genderNumber } from '@/utils/people/genders'

/** One of the two as the form holds him. */
export interface MatchPerson extends BornPerson {
  /** By how many minutes the time is ahead of standard time, when it comes from a chart cast by the sun. */
  sunAhead: number
  birthTime: string
  /** What is to be said of it. */
  birthHint: string
  /** Null until the calendar has answered. */
  cast: CastBirth | null
}

/** A birth in standard time, and its pillars. */
interface CastBirth {
  moment: MinuteDate
  pillars: Pillars
}

export const newPerson = (gender: Gender): MatchPerson => ({
  ...noBirth(),
  name: '',
  role: '',
  gender,
  sunAhead: 0,
  birthTime: '',
  birthHint: '',
  cast: null,
})

/** For the form's own address, by which a reload fills it again. */
export function personText({
  name,
  role,
  gender,
  place,
  date,
  clock,
  clockIs,
  sunAhead,
}: MatchPerson): string {
  const birth = { date: date && isoDate(date), clock: clock && clockText(clock), clockIs, sunAhead }
  return JSON.stringify({ name, role, gender: genderNumber(gender), place, ...birth })
}

/** Null for what no form has written. */
export function readMatchPerson(text: string): MatchPerson | null {
  const read = readRecord(text)
  if (!read) return null
  const { name, role, gender, place, date, clock, clockIs, sunAhead } = read
  return {
    ...newPerson(readGender(gender)),
    ...birthOfTexts(String(date ?? ''), String(clock ?? '')),
    name: String(name ?? ''),
    role: String(role ?? ''),
    place: String(place ?? ''),
    clockIs: clockIs === 'standard' || clockIs === 'sun' ? clockIs : 'shown',
    sunAhead: figure(sunAhead),
  }
}

/** Nobody told the hour: what needs its pillar is left out of the match. */
export const isHourAssumed = ({ date, clock }: MatchPerson): boolean => date !== null && !clock

/** Below the birth in the form. */
export const shownHint = (person: MatchPerson): string =>
  isHourAssumed(person) ? '时辰不详，不比时柱' : person.birthHint

/** The match's page and the AI read it there. */
export const birthTextOf = (person: MatchPerson): string =>
  isHourAssumed(person) ? `${dateText(person.date!)}（${shownHint(person)}）` : person.birthTime

/** The same pillars as in the person's own chart: the summer's hour is taken off, and the exact time counts. */
export async function castBirth(person: MatchPerson): Promise<CastBirth> {
  const { year, month, day, hour, minute, zoneAhead } = await momentToCast(person, momentOf(person)!)
  const moment = { year, month, day, hour, minute }
  return { moment, pillars: await pillarsOfCast({ ...moment, sunAhead: person.sunAhead || zoneAhead }) }
}

/** A chart may have been cast with 早晚子时, which keeps the day until midnight. A match doesn't. */
export const castHint = ({ moment }: CastBirth, { clock }: MatchPerson): string =>
  [
    moment.hour !== clock?.hour && `夏令时已减1小时，按${clockText(moment)}排盘`,
    moment.hour === 23 && '23点起按次日排日柱，不分早晚子时',
  ]
    .filter(Boolean)
    .join('；')

/** As the match's page takes him. The calendar keeps its answers: the pillars on the screen aren't asked for again. */
export async function fullPerson(person: MatchPerson, nameless: string): Promise<BaziMatchPerson> {
  const { name, gender } = person
  const { moment, pillars } = await castBirth(person)
  const { year, month, day, hour, minute } = moment
  const lunar = await cnlunarSource.solarToLunar(year, month, day)
  const [yearGan = '', yearZhi = ''] = pillars.year
  const [monthGan = '', monthZhi = ''] = pillars.month
  const [dayGan = '', dayZhi = ''] = pillars.day
  const [timeGan = '', timeZhi = ''] = isHourAssumed(person) ? '' : pillars.hour
  return {
    name: name.trim() || nameless,
    yearGan,
    yearZhi,
    monthGan,
    monthZhi,
    dayGan,
    dayZhi,
    timeGan,
    timeZhi,
    hourGan: timeGan,
    hourZhi: timeZhi,
    year,
    month,
    day,
    hour,
    minute,
    gender: genderSign(gender),
    lunarYear: lunar?.lunarYear ?? year,
    lunarMonth: lunar?.lunarMonth ?? month,
    lunarDay: lunar?.lunarDay ?? day,
    isLeap: lunar?.isLeapMonth ?? false,
  }
}
