import type { VipReportForm } from '@contracts/life-report'
import type { DayDate } from '@contracts/calendar'
import type { CityEntry } from '@contracts/places/city-table'
import { noBirth, type Birth, type ClockTime } from '@/utils/people/birth'
import { findDraft } from '@/utils/storage/form-drafts'

/** By which a birth that was typed is found again, until its report is there. */
export const reportDraft = 'life-report'

/** What the birth form of a report holds. */
export const emptyForm = () => ({
  name: '',
  gender: 'male' as VipReportForm['gender'],
  born: noBirth(),
  /** The date in the calendar in which it was chosen. */
  dateDisplay: '',
  /** By how many minutes the clocks of that time were ahead. */
  summerAhead: 0,
  /** Null also where the tables don't know the place. */
  city: null as CityEntry | null,
  lifeContext: {} as VipReportForm['lifeContext'],
})
export type ReportBirth = ReturnType<typeof emptyForm>

/** As drafts were kept until January 2027. */
interface OlderDraft extends Omit<ReportBirth, 'born'> {
  date: DayDate
  time: ClockTime
  unknownTime: boolean
  birthSelected: boolean
  calendarType: Birth['calendar']
  dstNoAdjust: boolean
  place: string
}

/** The phone may have closed the app while somebody looked up a birth in another one. */
export function formOfDraft(account: string): ReportBirth {
  const form = findDraft<ReportBirth | OlderDraft>(reportDraft, account)?.form
  if (!form) return emptyForm()
  const { name, gender, dateDisplay, summerAhead, city, lifeContext } = form
  const kept = { name, gender, dateDisplay, summerAhead, city, lifeContext }
  if ('born' in form) return { ...kept, born: form.born }
  const { date, time, unknownTime, birthSelected, calendarType, dstNoAdjust, place } = form
  const born: Birth = {
    date: birthSelected ? date : null,
    clock: birthSelected && !unknownTime ? time : null,
    calendar: calendarType,
    place: city?.name ?? place,
    longitude: city?.longitude ?? null,
    clockIs: dstNoAdjust ? 'standard' : 'shown',
  }
  return { ...kept, born }
}

/** The double hour from 1 for 子, which begins at 23:00. */
const doubleHour = (hour: number) => Math.floor(((hour + 1) % 24) / 2) + 1

/** What the server gets. */
export function reportFormOf(
  { name, gender, born, city, lifeContext }: ReportBirth,
  { year, month, day }: DayDate,
): VipReportForm {
  const { clock, clockIs, place } = born
  return {
    name: name.trim(),
    gender,
    year,
    month,
    day,
    solar: 1,
    hour: clock?.hour ?? null,
    minute: clock?.minute ?? null,
    hourIdx: clock ? doubleHour(clock.hour) : 0,
    // As it was worded: 东区 alone lies anywhere, 香港东区 had summers of its own.
    city: place,
    longitude: city?.longitude ?? null,
    latitude: city?.latitude ?? null,
    dstNoAdjust: clockIs === 'standard',
    lifeContext: { ...lifeContext },
  }
}
