import { standIn } from '@/utils/app/crash-reporter'
import type { DayDate, LunarDay } from '@contracts/calendar'
import type { GroupMember, MemberFields } from '@contracts/account/groups'
import { findAbroad } from '@/services/people/member-place'
import { changedFields } from '@/utils/changed-fields'
import { clockText, dateText } from '@/utils/dates/dates'
import { noon, type BornPerson } from '@/utils/people/birth'
import { ownRole, rolePresets } from '@/utils/people/people'

/** A person while he is being edited. */
export interface MemberForm {
  name: string
  gender: 1 | 2
  isOwner: boolean
  /** One of the presets, or "". */
  preset: string
  /** What the user calls him when no preset fits. */
  customRole: string
  /** The solar date. */
  birth: DayDate | null
  calendarType: 'solar' | 'lunar'
  hour: number
  minute: number
  isHourKnown: boolean
  birthPlace: string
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
    gender: member?.gender ?? 1,
    isOwner: role === ownRole,
    preset: isPreset ? role : otherRole,
    customRole: isPreset ? '' : role,
    birth: year ? { year, month: month ?? 1, day: day ?? 1 } : null,
    calendarType: member?.calendar_type ?? 'solar',
    hour: hour ?? 12,
    minute: (hour !== null && member?.birth_minute) || 0,
    isHourKnown: !year || hour !== null,
    birthPlace: member?.birth_place ?? '',
    notes: member?.notes ?? '',
  }
}

const newcomer = { birth_year: null, birth_month: null, birth_day: null, birth_hour: null }

/** Somebody new, of whom another form knows something. */
export const formOfTyped = ({ name, gender, date, clock, calendar, place }: BornPerson): MemberForm => ({
  ...formOf(),
  name,
  gender,
  birth: date,
  calendarType: calendar,
  ...(clock ?? noon),
  isHourKnown: !date || clock !== null,
  birthPlace: place,
})

/** As the server takes it. */
export function fieldsOf(form: MemberForm, birthLongitude: number | null): MemberFields {
  const { birth, hour, minute } = form
  const clock = birth && form.isHourKnown ? { hour, minute } : null
  const role = form.preset === otherRole ? form.customRole.trim() : form.preset
  return {
    name: form.name.trim(),
    gender: form.gender,
    // The owner keeps his mark, whatever is sent.
    role: form.isOwner ? ownRole : role || null,
    birthYear: birth?.year ?? null,
    birthMonth: birth?.month ?? null,
    birthDay: birth?.day ?? null,
    birthHour: clock?.hour ?? null,
    birthMinute: clock?.minute ?? null,
    calendarType: form.calendarType,
    birthPlace: form.birthPlace.trim() || null,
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
export function birthText({ birth, isHourKnown, hour, minute }: MemberForm, lunar: LunarDay | null): string {
  if (!birth) return ''
  const clock = isHourKnown ? ` ${clockText({ hour, minute })}` : ''
  return lunar
    ? `农历${lunar.lunarYear}年${lunar.lunarMonthCn}${lunar.lunarDayCn}${clock}（公历${dateText(birth)}）`
    : dateText(birth) + clock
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
