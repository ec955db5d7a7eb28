import { decodeQuery, type PageQuery } from '@/host/pages'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { clockText, isoDate } from '@/utils/dates/dates'
import { birthOfTexts, memberOf, noBirth, type BornPerson } from './birth'
import { genderNumber, readGender } from './genders'

/** The page that adds somebody to a group, with what a form knows of him, or given an id edits him. */
export function memberEditUrl(
  group: { id: number; name: string },
  memberId?: number,
  typed: Partial<BornPerson> = {},
): string {
  const { name, gender, date, clock, calendar, place } = memberOf(typed)
  const known = {
    id: memberId,
    groupId: group.id,
    groupName: group.name,
    name: name?.trim(),
    gender: gender && genderNumber(gender),
    birthDate: date ? isoDate(date) : undefined,
    birthTime: date && clock ? clockText(clock) : undefined,
    calendar: date ? calendar : undefined,
    birthPlace: place,
  }
  return pageUrlWithQuery('group/member-edit', known)
}

/** What its address tells of somebody new. */
export const readTypedPerson = (query: PageQuery): BornPerson => ({
  ...noBirth(),
  ...birthOfTexts(decodeQuery(query.birthDate), decodeQuery(query.birthTime)),
  name: decodeQuery(query.name),
  gender: readGender(query.gender),
  role: '',
  calendar: query.calendar === 'lunar' ? 'lunar' : 'solar',
  place: decodeQuery(query.birthPlace),
})
