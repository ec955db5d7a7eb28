import { lunarDateOf, lunarDayText } from '../../calendar/lunar-date.ts'
import { addDays, isoDate, type SolarDate } from '../../calendar/moment.ts'
import { say, type Listener } from '../../classics/listener.ts'
import { dayNameOf, lodgeNames, lodgeOfDay, luminaryOf, placesAhead, specialDayOf } from './lodge-of-day.ts'
import { dayOf, specialDayNote } from './relation-texts.ts'
import { harmAt, roles, toneOf } from './three-nines.ts'

/** How far calendars look ahead. */
const calendarDays = 30

export const comingDays = (today: SolarDate): SolarDate[] =>
  Array.from({ length: calendarDays }, (_, count) => addDays(today, count))

/** A day as it is for everybody. */
export function describeDay(date: SolarDate) {
  const special = specialDayOf(date)
  return {
    date: isoDate(date),
    lunarText: lunarDayText(lunarDateOf(date)),
    mansion: lodgeNames[lodgeOfDay(date)]!,
    yao: luminaryOf(date),
    special: special ? { name: special } : null,
  }
}

export const dayNameOn = (date: SolarDate): string => dayNameOf(lunarDateOf(date).day)

/** A day for somebody born under a lodge. */
export function dayFor(lodge: number, date: SolarDate, listener: Listener) {
  const places = placesAhead(lodge, lodgeOfDay(date))
  const role = roles[places]!
  const tone = toneOf(role)
  const special = specialDayOf(date)
  return {
    role,
    tone,
    plain: say(listener, dayOf[role]) + (special ? specialDayNote(special, tone) : ''),
    liuhai: harmAt(places),
  }
}
