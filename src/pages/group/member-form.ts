import { standIn } from '@/utils/app/crash-reporter'
import type { DayDate, LunarDay } from '@contracts/calendar'
import type { GroupMember, MemberFields } from '@contracts/account/groups'
import { findAbroad } from '@/services/people/member-place'
import { changedFields } from '@/utils/changed-fields'
import { clockText, dateText } from '@/utils/dates/dates'
import type { Birth, BornPerson, ClockTime } from '@/utils/people/birth'
import { ownRole, rolePresets } from '@/utils/people/people'
import { genderNumber, readGender, type Gender } from '@/utils/people/genders'

type ToldBirth = Pick<Birth, 'date' | 'clock' | 'calendar' | 'place'>

/** A person while he is being edited. */
export interface MemberForm {
  name: string
  gender: Gender
  isOwner: boolean
  /** One of the presets, or "". */
  preset: string
  /** What the user calls him when no preset fits. */
  customRole: string
  born: ToldBirth
  notes: string
}

export const otherRole = '其他'

/** Somebody stored, or somebody new. */
export function formOf(member?: GroupMember): MemberForm {
  const { birth_year: year, birth_month: month, birth_day: day, birth_hour: hour } = member ?? newcomer
  const role = member?.role ?? ''
  const isPreset = !role || rolePresets.includes(role)
  return {
    name: member?.name ?? '',
    gender: readGender(member?.gender),
    isOwner: role === ownRole,
    preset: isPreset ? role : otherRole,
    customRole: isPreset ? '' : role,
    born: {
      date: year ? { year, month: month ?? 1, day: day ?? 1 } : null,
      clock: year && hour !== null ? { hour, minute: member?.birth_minute ?? 0 } : null,
      calendar: member?.calendar_type ?? 'solar',
      place: member?.birth_place ?? '',
    },
    notes: member?.notes ?? '',
  }
}

const newcomer = { birth_year: null, birth_month: null, birth_day: null, birth_hour: null }

/** Somebody new, of whom another form knows something. */
export const formOfTyped = ({ name, gender, date, clock, calendar, place }: BornPerson): MemberForm => ({
  ...formOf(),
  name,
  gender,
  born: { date, clock, calendar, place },
})

/** As forms waited on the phone for a login until January 2027. */
interface OlderForm extends Omit<MemberForm, 'born' | 'gender'>, ClockTime {
  gender: 1 | 2
  birth: DayDate | null
  calendarType: Birth['calendar']
  isHourKnown: boolean
  birthPlace: string
}

/** What waited on the phone. An older version doesn't know each field. */
export function formOfKept(kept: MemberForm | OlderForm): MemberForm {
  const gender = readGender(kept.gender)
  if ('born' in kept) return { ...formOf(), ...kept, gender }
  const { birth: date, calendarType: calendar, hour, minute, isHourKnown, birthPlace: place, ...form } = kept
  return {
    ...formOf(),
    ...form,
    gender,
    born: { date, clock: date && isHourKnown ? { hour, minute } : null, calendar, place },
  }
}

/** Nobody is asked for the hour before there is a date. */
export const isHourUnknown = ({ date, clock }: ToldBirth): boolean => date !== null && !clock

/** As the server takes it. */
export function fieldsOf(form: MemberForm, birthLongitude: number | null): MemberFields {
  const { date, clock, calendar, place } = form.born
  const role = form.preset === otherRole ? form.customRole.trim() : form.preset
  return {
    name: form.name.trim(),
    gender: genderNumber(form.gender),
    // The owner keeps his mark, whatever is sent.
    role: form.isOwner ? ownRole : role || null,
    birthYear: date?.year ?? null,
    birthMonth: date?.month ?? null,
    birthDay: date?.day ?? null,
    birthHour: clock?.hour ?? null,
    birthMinute: clock?.minute ?? null,
    calendarType: calendar,
    birthPlace: place.trim() || null,
    birthLongitude: birthLongitude || null,
    notes: form.notes.trim() || null,
  }
}

/** What was changed on somebody stored. A longitude alone is no change: it was looked up for the place as it stands. */
export const changesOf = (form: MemberForm, birthLongitude: number | null, stored: GroupMember) =>
  changedFields(fieldsOf(formOf(stored), birthLongitude), fieldsOf(form, birthLongitude), [
    ['birthYear', 'birthMonth', 'birthDay', 'calendarType'],
    ['birthHour', 'birthMinute'],
    ['birthPlace', 'birthLongitude'],
  ])

/** "1990年6月15日 08:30", or "农历1990年五月廿三 08:30（公历1990年6月15日）". */
export function birthText({ date, clock }: ToldBirth, lunar: LunarDay | null): string {
  if (!date) return ''
  const time = clock ? ` ${clockText(clock)}` : ''
  return lunar
    ? `农历${lunar.lunarYear}年${lunar.lunarMonthCn}${lunar.lunarDayCn}${time}（公历${dateText(date)}）`
    : dateText(date) + time
}

/**
 * Degrees east of a place in the user's own words; null when they don't name one. Undefined when the tables didn't come:
 * whoever casts for this person then finds the place by its name.
 */
export async function findLongitude(place: string): Promise<number | null | undefined> {
  if (!place.trim()) return null
  const places = await import('@/utils/people/places-on-demand').catch(standIn(undefined))
  const found = places && (places.parsePlaceText(place) ?? (await findAbroad(place)))
  return places && (found?.longitude ?? null)
}
