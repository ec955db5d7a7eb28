import type { Database } from 'better-sqlite3'
import type { GroupMember, MemberGroup } from '../../contracts/account/groups.ts'
import { changesIn } from '../frame/fields.ts'
import { changeRow, insertRow } from '../frame/rows.ts'
import { nameOf, userRow, type UserRow } from './users.ts'

/** The people in somebody's groups, as they are stored. Every question names the owner of the groups. */

export const groupsOf = (db: Database, userId: number) =>
  db
    .prepare(
      `SELECT id, name, icon, (SELECT count(*) FROM group_members WHERE group_id = member_groups.id) AS member_count
       FROM member_groups WHERE user_id = ? ORDER BY id`,
    )
    .all(userId) as MemberGroup[]

export const membersOf = (db: Database, userId: number) =>
  db
    .prepare(
      `SELECT * FROM group_members WHERE group_id IN (SELECT id FROM member_groups WHERE user_id = ?)
       ORDER BY role = 'self' DESC, group_id, sort_order, id`,
    )
    .all(userId) as GroupMember[]

export function addGroup(db: Database, userId: number, name: string, icon: string): number {
  const insert = db.prepare('INSERT INTO member_groups (user_id, name, icon) VALUES (?, ?, ?)')
  return Number(insert.run(userId, name, icon).lastInsertRowid)
}

export function changeGroup(
  db: Database,
  id: number,
  { name, icon }: Pick<MemberGroup, 'name' | 'icon'>,
): void {
  db.prepare('UPDATE member_groups SET name = ?, icon = ? WHERE id = ?').run(name, icon, id)
}

export type MemberChanges = Partial<Omit<GroupMember, 'id' | 'group_id'>>

export function addMember(db: Database, groupId: number, member: MemberChanges & { name: string }): number {
  const last = db.prepare('SELECT max(sort_order) FROM group_members WHERE group_id = ?').pluck().get(groupId)
  return insertRow(db, 'group_members', { ...member, group_id: groupId, sort_order: Number(last ?? 0) + 1 })
}

export function changeMember(db: Database, id: number, changes: MemberChanges & { group_id?: number }): void {
  changeRow(db, 'group_members', id, changes)
}

export const selfMember = (db: Database, userId: number) =>
  membersOf(db, userId).find(({ role }) => role === 'self')

/** One birth is one thing: half of it from another page would be nobody's. */
const birthParts = ['birth_year', 'birth_month', 'birth_day', 'birth_hour', 'birth_minute'] as const
const placeParts = ['province', 'city', 'district', 'birth_longitude'] as const

const someOf = (names: readonly string[], saved: object) => names.some((name) => name in saved)

/**
 * Whoever owns the account has one birth, in his profile and as the member who stands for him. Carries over to the
 * member what was just saved in the profile. `mayAdd`: also when there is no such member yet.
 */
export function syncSelfMember(
  db: Database,
  userId: number,
  saved: Partial<UserRow>,
  { mayAdd = false } = {},
): void {
  const user = userRow(db, userId)
  const self = selfMember(db, userId)
  if (self) return changeMember(db, self.id, memberOf(user, saved))
  if (!mayAdd) return
  const groupId = groupsOf(db, userId)[0]?.id ?? addGroup(db, userId, '我的群组', '👥')
  addMember(db, groupId, { ...memberOf(user, user), name: nameOf(db, user), role: 'self' })
}

function memberOf(user: UserRow, saved: Partial<UserRow>): MemberChanges {
  const { birth_year, birth_month, birth_day, birth_hour, birth_minute, birth_longitude } = user
  return {
    ...changesIn({
      name: saved.nick_name ?? undefined,
      gender: saved.gender ?? undefined,
      mbti_type: saved.mbti_type ?? undefined,
    }),
    ...(someOf(birthParts, saved) && { birth_year, birth_month, birth_day, birth_hour, birth_minute }),
    ...(someOf(placeParts, saved) && {
      birth_place: [user.province, user.city, user.district].filter(Boolean).join(' '),
      birth_longitude,
    }),
  }
}

/**
 * The other way round. His name stays: among his people he may use the one in his papers, and everybody reads that of
 * the profile.
 */
export function profileOfSelf(member: GroupMember, changes: MemberChanges): Partial<UserRow> {
  const { birth_year, birth_month, birth_day, birth_hour, birth_minute, birth_longitude } = member
  const [province = null, city = null, ...district] = member.birth_place.split(/\s+/).filter(Boolean)
  return {
    ...('gender' in changes && { gender: member.gender }),
    ...(someOf(birthParts, changes) && { birth_year, birth_month, birth_day, birth_hour, birth_minute }),
    ...(someOf(['birth_place', 'birth_longitude'], changes) && {
      province,
      city,
      district: district.join(' ') || null,
      birth_longitude,
    }),
  }
}
