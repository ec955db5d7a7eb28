import type { OnceMade } from '../call-fields.ts'
import { asRecord, integer, listOf, number, text } from '../read.ts'

/** People for whom charts are cast, in the user's own groups. */

export interface MemberGroup {
  id: number
  name: string
  icon: string
  member_count: number
}

export interface GroupMember {
  id: number
  group_id: number
  name: string
  /** 1 male, 2 female. */
  gender: 1 | 2
  /** "self" for the account's owner, else whatever the user calls the person; "" when he doesn't. */
  role: string
  sort_order: number
  /** Always the solar date, whatever `calendar_type` says. */
  birth_year: number | null
  birth_month: number | null
  birth_day: number | null
  /** Null when the hour isn't known. */
  birth_hour: number | null
  birth_minute: number | null
  /** In which calendar the user entered the date, and wants to see it. */
  calendar_type: 'solar' | 'lunar'
  birth_place: string
  /** Degrees east. */
  birth_longitude: number | null
  notes: string
  mbti_type: string
}

export interface PickerData {
  groups: MemberGroup[]
  members: GroupMember[]
}

/** A person as a form sends him; `GroupMember` tells what the fields hold. */
export interface MemberFields {
  name: string
  gender: 1 | 2
  role: string | null
  birthYear: number | null
  birthMonth: number | null
  birthDay: number | null
  birthHour: number | null
  birthMinute: number | null
  calendarType: 'solar' | 'lunar'
  birthPlace: string | null
  birthLongitude: number | null
  notes: string | null
  mbtiType?: string | null
}

interface GroupFields {
  name: string
  icon: string
}

export interface GroupCalls {
  getGroups: object
  createGroup: GroupFields & OnceMade
  updateGroup: GroupFields & { groupId: number }
  deleteGroup: { groupId: number }
  getMembers: { groupId: number }
  createMember: MemberFields & OnceMade & { groupId: number }
  getAllMembers: object
  getPickerData: object
  updateMember: Partial<MemberFields> & { memberId: number }
  deleteMember: { memberId: number }
  moveMember: { memberId: number; groupId: number }
}

function readMemberGroup(value: unknown): MemberGroup {
  const raw = asRecord(value, 'groups')
  return {
    id: integer(raw, 'id'),
    name: text(raw, 'name', ''),
    icon: text(raw, 'icon', ''),
    member_count: integer(raw, 'member_count', 0),
  }
}

function readGroupMember(value: unknown): GroupMember {
  const raw = asRecord(value, 'members')
  const whole = (name: string) => integer(raw, name, undefined) ?? null
  return {
    id: integer(raw, 'id'),
    group_id: integer(raw, 'group_id', 0),
    name: text(raw, 'name', ''),
    gender: integer(raw, 'gender', 1) === 2 ? 2 : 1,
    role: text(raw, 'role', ''),
    sort_order: integer(raw, 'sort_order', 0),
    birth_year: whole('birth_year'),
    birth_month: whole('birth_month'),
    birth_day: whole('birth_day'),
    birth_hour: whole('birth_hour'),
    birth_minute: whole('birth_minute'),
    calendar_type: text(raw, 'calendar_type', '') === 'lunar' ? 'lunar' : 'solar',
    birth_place: text(raw, 'birth_place', ''),
    birth_longitude: number(raw, 'birth_longitude', undefined) ?? null,
    notes: text(raw, 'notes', ''),
    mbti_type: text(raw, 'mbti_type', ''),
  }
}

export function readPickerData(answer: unknown): PickerData {
  const raw = asRecord(answer)
  return { groups: listOf(raw, 'groups', readMemberGroup), members: listOf(raw, 'members', readGroupMember) }
}
