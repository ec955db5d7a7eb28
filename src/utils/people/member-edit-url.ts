import { decodeQuery, type PageQuery } from '@/host/pages'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { clockText, isoDate, readClock, readDate } from '@/utils/dates/dates'
import type { TypedPerson } from './people'

/** The page that adds somebody to a group, with what is known of him, or given an id edits him. */
export function memberEditUrl(
  group: { id: number; name: string },
  memberId?: number,
  typed?: Partial<TypedPerson>,
): string {
  const known = {
    id: memberId,
    groupId: group.id,
    groupName: group.name,
    name: typed?.name?.trim(),
    gender: typed?.gender,
    birthDate: typed?.birth && isoDate(typed.birth),
    birthTime: typed?.birth && typed.isHourKnown !== false ? clockText(typed.birth) : undefined,
    calendar: typed?.birth && typed.calendarType,
    birthPlace: typed?.birthPlace,
  }
  return pageUrlWithQuery('group/member-edit', known)
}

/** What its address tells of somebody new. */
export function readTypedPerson(query: PageQuery): TypedPerson {
  const [date, time] = [readDate(decodeQuery(query.birthDate)), readClock(decodeQuery(query.birthTime))]
  return {
    name: decodeQuery(query.name),
    gender: query.gender === '2' ? 2 : 1,
    birth: date && { ...date, ...(time ?? { hour: 12, minute: 0 }) },
    isHourKnown: !date || time !== null,
    calendarType: query.calendar === 'lunar' ? 'lunar' : 'solar',
    birthPlace: decodeQuery(query.birthPlace),
  }
}
