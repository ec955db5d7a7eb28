import type { Database } from 'better-sqlite3'
import type { AccountCounts, AccountHooks } from '../frame/call.ts'
import type { Tokens } from '../frame/tokens.ts'
import { syncSelfMember } from './groups.ts'
import { stopPushes } from './push-devices.ts'
import { userRow, type UserRow } from './users.ts'

/** What belongs together in a profile: half of one birth date and half of another would be nobody's. */
const profileParts: (keyof UserRow)[][] = [
  ['nick_name'],
  ['avatar'],
  ['gender'],
  ['birth_year', 'birth_month', 'birth_day', 'birth_hour', 'birth_minute'],
  ['province', 'city', 'district', 'birth_longitude'],
  ['mbti_type', 'mbti_updated_at'],
  ['password_hash'],
  ['wechat_openid', 'wechat_unionid'],
]

/**
 * Moves everything from one account to another, which has no phone yet. The old account stays as an empty row: a
 * second 微信 and an invite code that friends still hold lead on from there.
 */
export function mergeAccounts(db: Database, areas: AccountHooks[], fromId: number, toId: number): void {
  db.transaction(() => {
    const keep = db.prepare('INSERT OR REPLACE INTO merged_records VALUES (?, ?, ?, ?, ?)')
    for (const { onAccountMerge } of areas)
      for (const { kind, type, oldId, newId } of onAccountMerge?.(db, fromId, toId) || [])
        keep.run(fromId, kind, type, oldId, newId)
    moveEarlierMerges(db, fromId, toId)
    movePerson(db, fromId, toId)
    db.prepare('UPDATE users SET invited_by = nullif(?, id) WHERE invited_by = ?').run(toId, fromId)
  })()
}

/** Accounts that were once joined to the old one follow, with their records' ids as they are from now on. */
function moveEarlierMerges(db: Database, fromId: number, toId: number) {
  db.prepare(
    `UPDATE merged_records SET new_id = coalesce(
       (SELECT next.new_id FROM merged_records AS next WHERE next.source_user_id = @fromId
        AND next.kind = merged_records.kind AND next.type = merged_records.type AND next.old_id = merged_records.new_id),
       new_id)
     WHERE source_user_id IN (SELECT id FROM users WHERE merged_into = @fromId)`,
  ).run({ fromId })
  db.prepare('UPDATE users SET merged_into = ? WHERE merged_into = ? OR id = ?').run(toId, fromId, fromId)
}

function movePerson(db: Database, fromId: number, toId: number) {
  const [from, to] = [userRow(db, fromId), userRow(db, toId)]
  const missing = profileParts.filter((part) => part.every((name) => to[name] === null)).flat()
  const moved: Partial<UserRow> = Object.fromEntries(missing.map((name) => [name, from[name]]))
  // First away from the old row: phone and 微信 may stand only once.
  const left = profileParts.flat().filter((name) => name in moved || !name.startsWith('wechat_'))
  db.prepare(
    `UPDATE users SET phone = NULL, is_agent = 0, is_admin = 0, ${left.map((name) => `${name} = NULL`).join()}
     WHERE id = ?`,
  ).run(fromId)
  db.prepare(
    `UPDATE users SET phone = @phone, is_agent = max(is_agent, @is_agent), is_admin = max(is_admin, @is_admin)
     ${missing.map((name) => `, ${name} = @${name}`).join('')} WHERE id = @id`,
  ).run({ ...from, ...moved, id: toId })
  const { gender, birth_year, province } = userRow(db, toId)
  syncSelfMember(db, toId, {
    ...(gender && { gender }),
    ...(birth_year && { birth_year }),
    ...(province && { province }),
  })
}

/** Every 微信 that leads to the account, its own and those of accounts that were joined to it. */
const leadingWechats = 'wechat_openid IS NOT NULL AND (id = @id OR merged_into = @id)'

export const wechatsOf = (db: Database, id: number): number =>
  db.prepare(`SELECT count(*) FROM users WHERE ${leadingWechats}`).pluck().get({ id }) as number

/**
 * For somebody who was talked into joining a stranger's 微信: it reads along whatever his password is. Nobody can tell
 * which one is whose, so all are taken off, and all logins end. His own comes back when he binds his phone to it.
 */
export function takeOffWechats(db: Database, tokens: Tokens, id: number): void {
  db.transaction(() => {
    db.prepare(`UPDATE users SET wechat_openid = NULL, wechat_unionid = NULL WHERE ${leadingWechats}`).run({
      id,
    })
    tokens.endAllLogins(id)
    stopPushes(db, id)
  })()
}

/** What all areas together keep for somebody. */
export function countsOf(db: Database, areas: AccountHooks[], userId: number): AccountCounts {
  const all: AccountCounts = {
    history: 0,
    ai: 0,
    notes: 0,
    orders: 0,
    favorites: 0,
    purchased: 0,
    posts: 0,
    likes: 0,
  }
  for (const { countForAccount } of areas)
    for (const [name, count] of Object.entries(countForAccount?.(db, userId) ?? {}))
      all[name as keyof AccountCounts] += count
  return all
}

/**
 * Phone and 微信 are free for a new account afterwards. Answers the numbers of all that is gone: accounts that were joined to
 * this one stand by themselves in older copies of the data.
 */
export function eraseAccount(db: Database, areas: AccountHooks[], userId: number): number[] {
  return db.transaction(() => {
    const ids = db
      .prepare('SELECT id FROM users WHERE id = @userId OR merged_into = @userId ORDER BY id')
      .pluck()
      .all({ userId }) as number[]
    for (const { onAccountErase } of areas) onAccountErase?.(db, userId)
    db.prepare(
      'DELETE FROM text_codes WHERE user_id = @userId OR phone = (SELECT phone FROM users WHERE id = @userId)',
    ).run({ userId })
    db.prepare('DELETE FROM users WHERE id = ?').run(userId)
    // Also of one that a copy of the data doesn't have: phones may.
    const former = db.prepare('INSERT OR IGNORE INTO former_users VALUES (?)')
    for (const id of [userId, ...ids]) former.run(id)
    return ids
  })()
}
