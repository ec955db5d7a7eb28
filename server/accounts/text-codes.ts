import { randomInt, timingSafeEqual } from 'node:crypto'
import type { CodePurpose } from '../../contracts/account/account.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { userIdOfPhone } from './users.ts'
import { countProof, countTry } from '../frame/tries.ts'

/** Codes sent by text message. Each is good for one phone, one purpose and one user. */

const goodMs = 5 * 60_000
const pauseMs = 60_000
/** For how long the device that used a code may come again with it. */
const againMs = 60_000
const keptMs = 24 * 60 * 60_000
/** From one address: a stranger's guesses elsewhere don't use up the owner's. */
const mostTries = 5
const mostWrongTries = 10

export interface CodeTarget {
  phone: string
  purpose: CodePurpose
  /** 0 where nobody needs to be signed in. */
  userId: number
}

const deeds: Record<CodePurpose, string> = { login: '登录', bindPhone: '绑定手机号', logoff: '注销账号' }

/** Whoever is tricked into reading out a code must see that his account would become somebody else's. */
function deedOf({ db }: Call, { phone, purpose, userId }: CodeTarget): string {
  const owner = purpose === 'bindPhone' ? (userIdOfPhone(db, phone) ?? userId) : userId
  return owner === userId ? deeds[purpose] : '把本手机号的账号并入另一个账号，其中的记录将归对方所有'
}

const sealOf = (call: Call, { phone, purpose, userId }: CodeTarget, code: string) =>
  call.tokens.seal(`text code ${purpose} ${phone} ${userId} ${code}`)

export async function sendCode(call: Call, target: CodeTarget): Promise<void> {
  const { db, outside } = call
  const { phone, purpose, userId } = target
  if (!outside.sendText) throw new Refusal('短信服务未开通', 503)
  const last = db
    .prepare('SELECT max(sent_at) FROM text_codes WHERE phone = ? AND purpose = ? AND sent_at <= ?')
    .pluck()
    .get(phone, purpose, call.now()) as number | null
  if (last !== null && call.now() < last + pauseMs)
    throw new Refusal('验证码发送过于频繁，请1分钟后再试', 429)
  countTry(
    call,
    [
      { subject: `messages to ${phone} for ${call.address}`, most: 10, withinMinutes: 60 },
      // Strangers elsewhere must not use up what the owner needs to get in.
      { subject: `messages to ${phone}`, most: 20, withinMinutes: 60 },
      { subject: `messages for ${call.address}`, most: 500, withinMinutes: 60 },
    ],
    '验证码发送次数过多，请1小时后再试',
  )
  db.prepare('DELETE FROM text_codes WHERE sent_at < ?').run(call.now() - keptMs)
  const code = String(randomInt(1_000_000)).padStart(6, '0')
  // Before the message is on its way: a second tap must find the pause running.
  db.prepare(
    'INSERT OR REPLACE INTO text_codes (phone, purpose, user_id, hash, sent_at) VALUES (?, ?, ?, ?, ?)',
  ).run(phone, purpose, userId, sealOf(call, target, code), call.now())
  const text = `【Quelvan排盘】您正在${deedOf(call, target)}，验证码${code}，5分钟内有效。请勿告诉他人。`
  try {
    await outside.sendText(phone, text)
  } catch {
    db.prepare('DELETE FROM text_codes WHERE phone = ? AND purpose = ? AND user_id = ?').run(
      phone,
      purpose,
      userId,
    )
    throw new Refusal('短信发送失败，请稍后重试', 502)
  }
}

/** Refuses a wrong code. A right one stays good until `useUpCode`: an answer may ask the user something first. */
export function checkCode(call: Call, target: CodeTarget, code: string): void {
  const { phone, purpose, userId } = target
  const accept = countProof(call)
  const sent = call.db
    .prepare(
      `SELECT hash, sent_at AS sentAt FROM text_codes WHERE phone = ? AND purpose = ? AND user_id = ?
       AND sent_at > ? AND wrong_tries < ? AND hash IS NOT NULL AND (used_at IS NULL OR used_at > ? AND used_by = ?)`,
    )
    .get(
      phone,
      purpose,
      userId,
      call.now() - goodMs,
      mostWrongTries,
      call.now() - againMs,
      deviceOf(call),
    ) as { hash: string; sentAt: number } | undefined
  const spent = '验证码已过期，请重新获取'
  if (!sent) throw new Refusal(spent)
  const subject = `code to ${phone} at ${sent.sentAt} from ${call.address}`
  countTry(call, [{ subject, most: mostTries, withinMinutes: 5 }], spent)
  if (timingSafeEqual(Buffer.from(sent.hash), Buffer.from(sealOf(call, target, code)))) return accept()
  call.db
    .prepare(
      'UPDATE text_codes SET wrong_tries = wrong_tries + 1 WHERE phone = ? AND purpose = ? AND user_id = ?',
    )
    .run(phone, purpose, userId)
  throw new Refusal('验证码错误，请核对后重试')
}

/** The answer may get lost, and the user taps again: so his device may use the code twice. */
export function useUpCode(call: Call, { phone, purpose, userId }: CodeTarget): void {
  const device = deviceOf(call)
  call.db
    .prepare(
      `UPDATE text_codes SET hash = CASE WHEN used_at IS NULL AND @device <> '' THEN hash END,
         used_at = @now, used_by = @device
       WHERE phone = @phone AND purpose = @purpose AND user_id = @userId`,
    )
    .run({ device, now: call.now(), phone, purpose, userId })
}

const deviceOf = ({ header }: Call) => header('x-device-id')
