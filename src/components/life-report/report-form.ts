import type { VipReportForm } from '@contracts/life-report'
import type { DayDate } from '@contracts/calendar'
import type { CityEntry } from '@contracts/places/city-table'

/** By which a birth that was typed is found again, until its report is there. */
export const reportDraft = 'life-report'

/** What the birth form of a report holds. */
export interface ReportBirth {
  name: string
  gender: VipReportForm['gender']
  /** Solar. */
  date: DayDate
  /** On the clock; null when unknown. */
  time: { hour: number; minute: number } | null
  dstNoAdjust: boolean
  city: CityEntry | null
  /** As his record words it, where the tables don't know it. */
  place: string
  lifeContext: VipReportForm['lifeContext']
}

/** The double hour from 1 for 子, which begins at 23:00. */
const doubleHour = (hour: number) => Math.floor(((hour + 1) % 24) / 2) + 1

/** What the server gets. */
export function reportFormOf({
  name,
  gender,
  date,
  time,
  dstNoAdjust,
  city,
  place,
  lifeContext,
}: ReportBirth): VipReportForm {
  return {
    name: name.trim(),
    gender,
    year: date.year,
    month: date.month,
    day: date.day,
    solar: 1,
    hour: time?.hour ?? null,
    minute: time?.minute ?? null,
    hourIdx: time ? doubleHour(time.hour) : 0,
    city: city?.name ?? place,
    longitude: city?.longitude ?? null,
    latitude: city?.latitude ?? null,
    dstNoAdjust,
    lifeContext: { ...lifeContext },
  }
}
