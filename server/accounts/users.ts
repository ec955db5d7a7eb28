import type { Database } from 'better-sqlite3'
import { randomInt } from 'node:crypto'
import type { AccountInfo, LoginResult, RecordIdMapping, UserInfo } from '../../contracts/account/account.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { pushTo } from './push-devices.ts'

/** A row of the table "users". Null stands for what nobody has filled in yet. */
export interface UserRow {
  id: number
  phone: string | null
  wechat_openid: string | null
  wechat_unionid: string | null
  password_hash: string | null
  nick_name: string | null
  sign: string | null
  avatar: string | null
  gender: 1 | 2 | null
  birth_year: number | null
  birth_month: number | null
  birth_day: number | null
  birth_hour: number | null
  birth_minute: number | null
  province: string | null
  city: string | null
  district: string | null
  birth_longitude: number | null
  mbti_type: string | null
  mbti_updated_at: number | null
  invite_code: string | null
  is_agent: 0 | 1
  is_admin: 0 | 1
}

type NamedRow = Pick<UserRow, 'id' | 'nick_name' | 'sign'>

export const userRow = (db: Database, id: number) =>
  db.prepare('SELECT * FROM users WHERE id = ?').get(id) as UserRow

export const userIdOfPhone = (db: Database, phone: string) =>
  db.prepare('SELECT id FROM users WHERE phone = ?').pluck().get(phone) as number | undefined

/** So 微信 calls everybody who doesn't give his name away. */
const weixinNobody = '微信用户'

/**
 * Phones file what they keep under this number. After the server was put back from a copy that lacks somebody, he gets the
 * one that he had, and nobody else does: his casts are there again, and go up. Whoever deleted his account gets another.
 */
export function newUserId(
  { db, tokens }: Pick<Call, 'db' | 'tokens'>,
  { phone, openid }: { phone?: string; openid?: string },
): number {
  const who = phone ? `phone ${phone}` : `openid ${openid}`
  const isTaken = db
    .prepare(
      'SELECT EXISTS (SELECT 1 FROM users WHERE id = @id UNION SELECT 1 FROM former_users WHERE id = @id)',
    )
    .pluck()
  for (let round = 0; ; round += 1) {
    const seal = Buffer.from(tokens.seal(`number of ${who} ${round}`), 'base64url')
    // Ten digits, above all that were counted from 1.
    const id = 1e9 + (seal.readUIntBE(0, 6) % 9e9)
    if (!isTaken.get({ id })) return id
  }
}

export function createUser(
  call: Call,
  user: { phone?: string; openid?: string; unionid?: string; nickName?: string; invitedBy?: number },
): number {
  const { phone, openid, unionid, nickName, invitedBy } = user
  const id = newUserId(call, user)
  call.db
    .prepare(
      `INSERT INTO users (id, phone, wechat_openid, wechat_unionid, nick_name, invited_by, first_device, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    )
    .run(
      id,
      phone ?? null,
      openid ?? null,
      unionid ?? null,
      nickName === weixinNobody ? null : nickName || null,
      invitedBy ?? null,
      call.header('x-device-id') || null,
      call.now(),
    )
  return id
}

/** Whoever gave the invite code. Refuses an unknown one: it can't be handed in later. */
export function inviterOf(db: Database, code: string): number | undefined {
  if (!code) return undefined
  const id = db.prepare('SELECT coalesce(merged_into, id) FROM users WHERE invite_code = ?').pluck().get(code)
  if (!id) throw new Refusal('邀请码不存在，请核对或留空')
  return id as number
}

/** What everybody calls somebody, himself included: without a name of his own, by his sign. */
export const nameOf = (db: Database, { id, nick_name: name, sign }: NamedRow): string =>
  name ?? `易友 ${sign ?? signOf(db, id)}`

const defaultAvatarUrl = '/static/images/default-avatar.png'

const avatarUrlOf = ({ avatar }: Pick<UserRow, 'avatar'>): string =>
  !avatar ? defaultAvatarUrl : avatar.startsWith('avatar-') ? `/static/images/avatars/${avatar}.png` : avatar

/** Somebody as others see him, also when his account is gone. */
export function personOf(db: Database, id: number | null) {
  // Lists ask for hundreds: no more columns than needed.
  const user = db.prepare('SELECT id, nick_name, sign, avatar FROM users WHERE id = ?').get(id) as
    | (NamedRow & Pick<UserRow, 'avatar'>)
    | undefined
  return {
    id: user?.id ?? 0,
    nickName: user ? nameOf(db, user) : '已注销用户',
    avatarUrl: user ? avatarUrlOf(user) : defaultAvatarUrl,
  }
}

/** For whoever has to send somebody money. */
export function payeeText(db: Database, id: number): string {
  const user = db.prepare('SELECT * FROM users WHERE id = ?').get(id) as UserRow | undefined
  return user ? `用户 ${id} · ${nameOf(db, user)} · ${user.phone ?? '未绑定手机号'}` : `用户 ${id} · 已注销`
}

/** What somebody is still owed can be sent to him after his account is gone. Whoever decides it takes him out again. */
export function keepPayee(db: Database, table: 'withdrawals' | 'balance_refunds', userId: number): void {
  const payee = `${payeeText(db, userId)}（账号已注销）`
  db.prepare(`UPDATE ${table} SET payee = ? WHERE user_id = ? AND status = 'pending'`).run(payee, userId)
}

export function accountInfo(db: Database, id: number): AccountInfo {
  const user = userRow(db, id)
  return {
    id,
    nickName: nameOf(db, user),
    avatarUrl: avatarUrlOf(user),
    phone: user.phone ?? '',
    hasPassword: user.password_hash !== null,
    mbtiType: user.mbti_type ?? '',
    inviteCode: user.invite_code ?? newInviteCode(db, id),
    recordSourceIds: joinedTo(db, id).map(String),
  }
}

export const userInfo = (db: Database, id: number): UserInfo => ({
  ...accountInfo(db, id),
  recordRecoveryPending: false,
})

/** Without 0, O, 1 and I, which people mix up when they copy a code by hand. */
const codeLetters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

const randomCode = (length: number) =>
  Array.from({ length }, () => codeLetters[randomInt(codeLetters.length)]).join('')

function newInviteCode(db: Database, id: number): string {
  for (;;) {
    const code = randomCode(8)
    const isNew = db.prepare('UPDATE OR IGNORE users SET invite_code = ? WHERE id = ?').run(code, id).changes
    if (isNew) return code
  }
}

/** Drawn by lot, once: neither the phone nor the number of the account can be read from it. */
function signOf(db: Database, id: number): string {
  const known = db.prepare('SELECT sign FROM users WHERE id = ?').pluck()
  for (let tries = 0; ; tries++) {
    // Longer once most of the short ones are taken.
    const sign = randomCode(4 + Math.floor(tries / 8))
    db.prepare('UPDATE OR IGNORE users SET sign = ? WHERE id = ? AND sign IS NULL').run(sign, id)
    const kept = known.get(id) as string | null
    if (kept) return kept
  }
}

const joinedTo = (db: Database, id: number) =>
  db.prepare('SELECT id FROM users WHERE merged_into = ? ORDER BY id').pluck().all(id) as number[]

/** Where the records of a joined account are now. Undefined for an account that wasn't joined to this one. */
export function joinedRecords(db: Database, id: number, sourceId: number): RecordIdMapping[] | undefined {
  if (!joinedTo(db, id).includes(sourceId)) return undefined
  const mappings = db.prepare(
    'SELECT kind, type, old_id AS oldId, new_id AS newId FROM merged_records WHERE source_user_id = ?',
  )
  return mappings.all(sourceId) as RecordIdMapping[]
}

/** Signs somebody in and answers what the app keeps of him. */
export const loginResult = (
  call: Call,
  id: number,
  how: { isNew?: boolean; byCode?: boolean },
): LoginResult => {
  pushTo(call, id)
  return {
    ...call.tokens.issue(id, how.byCode),
    userInfo: userInfo(call.db, id),
    isNew: how.isNew ?? false,
  }
}
