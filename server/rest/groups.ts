import type { Database } from 'better-sqlite3'
import type {
  GroupCalls,
  GroupMember,
  MemberFields,
  MemberGroup,
  PickerData,
} from '../../contracts/account/groups.ts'
import { readSolarDate } from '../calendar/moment.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { answers, type ColumnOf } from '../frame/answers.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { changesIn, filledIn, numberIn, textIn, wholeIn } from '../frame/fields.ts'
import {
  addGroup,
  addMember,
  changeGroup,
  changeMember,
  groupsOf,
  membersOf,
  profileOfSelf,
  selfMember,
  type MemberChanges,
} from '../accounts/groups.ts'
import { roomFor } from '../accounts/room.ts'
import { saveProfile } from '../accounts/profile.ts'

const defaultIcon = '👥'

/** The id in the path. Somebody else's group doesn't exist for the caller. */
function groupIn({ db, user, params }: Call<'groupId'>): MemberGroup {
  const group = groupsOf(db, user().id).find(({ id }) => id === Number(params.groupId))
  if (!group) throw new Refusal('群组不存在或已删除', 404)
  return group
}

function memberIn({ db, user, params }: Call<'memberId'>): GroupMember {
  const member = membersOf(db, user().id).find(({ id }) => id === Number(params.memberId))
  if (!member) throw new Refusal('成员不存在或已删除', 404)
  return member
}

const groupName = ({ body }: Call) => filledIn(body, 'name', '群组名称', 32)
const groupIcon = ({ body }: Call) => textIn(body, 'icon', '群组图标', 16)

function createGroup(call: Call): MemberGroup {
  const group = { name: groupName(call), icon: groupIcon(call) ?? defaultIcon }
  const { id } = answerOnce(
    call,
    () => {
      roomFor(call.db, call.user().id, 'groups')()
      return { id: addGroup(call.db, call.user().id, group.name, group.icon) }
    },
    (made) => changeGroup(call.db, made.id, group),
  )
  return { id, ...group, member_count: 0 }
}

function updateGroup(call: Call<'groupId'>): null {
  const { id, icon } = groupIn(call)
  changeGroup(call.db, id, { name: groupName(call), icon: groupIcon(call) ?? icon })
  return null
}

/** Its members go with it, but for the owner himself when there is another group for him. */
function deleteGroup(call: Call<'groupId'>): null {
  const { db, user } = call
  const { id } = groupIn(call)
  db.transaction(() => {
    const self = selfMember(db, user().id)
    const next = groupsOf(db, user().id).find((group) => group.id !== id)
    if (self?.group_id === id && next) changeMember(db, self.id, { group_id: next.id })
    db.prepare('DELETE FROM member_groups WHERE id = ?').run(id)
  })()
  return null
}

/** The members of a body that are there; whoever changes one field leaves the others alone. */
function memberChanges({ body }: Call<never, MemberFields>, before?: GroupMember): MemberChanges {
  const role = textIn(body, 'role', '身份', 16)
  // The owner's own mark neither goes nor comes: a second one could never be deleted.
  if (role === 'self' && before?.role !== 'self') throw new Refusal('身份不能是“self”，请换一个称呼')
  const changes: MemberChanges = changesIn({
    name: body.name === undefined ? undefined : filledIn(body, 'name', '姓名', 32),
    gender: (wholeIn(body, 'gender', '性别', 1, 2) ?? undefined) as 1 | 2 | undefined,
    role: before?.role === 'self' || role === undefined ? undefined : (role ?? ''),
    birth_year: wholeIn(body, 'birthYear', '出生年份', 1800, 2100),
    birth_month: wholeIn(body, 'birthMonth', '出生月份', 1, 12),
    birth_day: wholeIn(body, 'birthDay', '出生日', 1, 31),
    birth_hour: wholeIn(body, 'birthHour', '出生时间的小时', 0, 23),
    birth_minute: wholeIn(body, 'birthMinute', '出生时间的分钟', 0, 59),
    calendar_type: calendarIn(body),
    birth_place: orEmpty(textIn(body, 'birthPlace', '出生地点', 100)),
    birth_longitude: numberIn(body, 'birthLongitude', '出生地经度', -180, 180),
    notes: orEmpty(textIn(body, 'notes', '备注', 200)),
    mbti_type: orEmpty(textIn(body, 'mbtiType', '人格类型', 4)),
  } satisfies Record<ColumnOf<keyof MemberFields>, unknown>)
  const { birth_year: year, birth_month: month, birth_day: day } = { ...before, ...changes }
  if (year && month && day) readSolarDate({ year, month, day }, '出生日期')
  return changes
}

const orEmpty = (value: string | null | undefined) => (value === null ? '' : value)

function calendarIn({ calendarType }: { calendarType?: unknown }): GroupMember['calendar_type'] | undefined {
  if (calendarType === undefined || calendarType === 'solar' || calendarType === 'lunar') return calendarType
  throw badField('历法')
}

function createMember(call: Call<'groupId', MemberFields>): { id: number } {
  const { id: groupId } = groupIn(call)
  const member = { ...memberChanges(call), name: filledIn(call.body, 'name', '姓名', 32) }
  return answerOnce(
    call,
    () => {
      roomFor(call.db, call.user().id, 'members')()
      return { id: addMember(call.db, groupId, member) }
    },
    ({ id }) => changeMember(call.db, id, { ...member, group_id: groupId }),
  )
}

function updateMember(call: Call<'memberId', MemberFields>): null {
  const { db, user } = call
  const member = memberIn(call)
  const changes = memberChanges(call, member)
  db.transaction(() => {
    changeMember(db, member.id, changes)
    if (member.role === 'self') saveProfile(db, user().id, profileOfSelf({ ...member, ...changes }, changes))
  })()
  return null
}

function deleteMember(call: Call<'memberId'>): null {
  const { id, role } = memberIn(call)
  if (role === 'self') throw new Refusal('默认命主不能删除')
  call.db.prepare('DELETE FROM group_members WHERE id = ?').run(id)
  return null
}

function moveMember(call: Call<'memberId', GroupCalls['moveMember']>): null {
  const { id } = memberIn(call)
  const group = groupIn({ ...call, params: { groupId: String(call.body.groupId) } })
  changeMember(call.db, id, { group_id: group.id })
  return null
}

const pickerData = ({ db, user }: Call): PickerData => ({
  groups: groupsOf(db, user().id),
  members: membersOf(db, user().id),
})

export function onAccountMerge(db: Database, fromUserId: number, toUserId: number): void {
  const [from, to] = [fromUserId, toUserId].map((id) => selfMember(db, id))
  if (from && to) changeMember(db, from.id, { role: '' })
  db.prepare('UPDATE member_groups SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

const groups = ({ db, user }: Call) => groupsOf(db, user().id)
const allMembers = ({ db, user }: Call) => membersOf(db, user().id)

function membersOfGroup(call: Call<'groupId'>): GroupMember[] {
  const { id } = groupIn(call)
  return allMembers(call).filter((member) => member.group_id === id)
}

export const routes = answers<GroupCalls>('group', {
  getGroups: groups,
  createGroup,
  updateGroup,
  deleteGroup,
  getMembers: membersOfGroup,
  createMember,
  getAllMembers: allMembers,
  getPickerData: pickerData,
  updateMember,
  deleteMember,
  moveMember,
})
