import type { Database } from 'better-sqlite3'
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { TokenPair } from '../../contracts/account/token-pair.ts'
import type { Viewer } from './call.ts'
import { withStorage } from './storage-trouble.ts'

const accessSeconds = 2 * 60 * 60
/** Some look into their charts once a year, and without a login they don't see their own. */
const refreshMs = 400 * 24 * 60 * 60 * 1000
/** Other tabs may be about to spend the token that this one has just replaced. */
const replacedGoodMs = 60_000

/** Of a login. Not only the last: tabs that refresh at once keep the first one's. */
const mostRefreshTokens = 20
/** Of an account. Each login is a device or a browser. */
const mostLogins = 200

/** Access tokens are signed and last two hours; refresh tokens are random, stored as hashes and change with each use. */
export interface Tokens {
  /** `isPhoneProved`: the user has just shown by a code that the account's phone is his. */
  issue(userId: number, isPhoneProved?: boolean): TokenPair
  /** Null when the refresh token isn't known or has expired. */
  refresh(refreshToken: string): TokenPair | null
  /** The login behind an access token, null when it is bad, expired or ended. */
  viewerOf(accessToken: string): Viewer | null
  /** Ends one login, or all logins of a user. */
  endLogin(accessToken: string): void
  endAllLogins(userId: number, exceptAccessToken?: string): void
  /** A keyed hash, for secrets so short that a plain one would be guessed. Begin the text with what it is for. */
  seal(text: string): string
}

export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('hex')

export function createTokens(db: Database, dataDir: string, now = () => Date.now()): Tokens {
  const key = withStorage(dataDir, () => signingKey(dataDir))
  const sign = (text: string) => createHmac('sha256', key).update(text).digest('base64url')
  const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')

  function accessToken(userId: number, loginId: string): string {
    const issuedAt = Math.floor(now() / 1000)
    const head = encode({ alg: 'HS256', typ: 'JWT' })
    const body = encode({ sub: String(userId), sid: loginId, iat: issuedAt, exp: issuedAt + accessSeconds })
    return `${head}.${body}.${sign(`${head}.${body}`)}`
  }

  function payloadOf(token: string): { sub: string; sid: string; exp: number } | null {
    const [head, body, signature, ...rest] = token.split('.')
    if (!head || !body || !signature || rest.length) return null
    const expected = Buffer.from(sign(`${head}.${body}`))
    const given = Buffer.from(signature)
    if (expected.length !== given.length || !timingSafeEqual(expected, given)) return null
    return JSON.parse(Buffer.from(body, 'base64url').toString())
  }

  const findLogin = db.prepare(`
    SELECT users.id AS id, is_agent AS isAgent, is_admin AS isAdmin, phone_proved_at AS phoneProvedAt
    FROM logins JOIN users ON users.id = logins.user_id WHERE logins.id = ? AND users.id = ?`)

  function newPair(userId: number, loginId: string): TokenPair {
    const refreshToken = randomBytes(32).toString('base64url')
    db.prepare('INSERT INTO refresh_tokens (hash, login_id, good_until) VALUES (?, ?, ?)').run(
      hashOf(refreshToken),
      loginId,
      now() + refreshMs,
    )
    return { accessToken: accessToken(userId, loginId), refreshToken }
  }

  return {
    issue: db.transaction((userId: number, isPhoneProved = false) => {
      const loginId = randomBytes(12).toString('base64url')
      db.prepare('INSERT INTO logins (id, user_id, created_at, phone_proved_at) VALUES (?, ?, ?, ?)').run(
        loginId,
        userId,
        now(),
        isPhoneProved ? now() : null,
      )
      db.prepare(
        `DELETE FROM logins WHERE id IN (
           SELECT id FROM logins WHERE user_id = ? ORDER BY created_at DESC, rowid DESC LIMIT -1 OFFSET ?)`,
      ).run(userId, mostLogins)
      return newPair(userId, loginId)
    }),
    refresh: db.transaction((refreshToken: string) => {
      const hash = hashOf(refreshToken)
      const login = db
        .prepare(
          `SELECT logins.id AS id, user_id AS userId FROM refresh_tokens
           JOIN logins ON logins.id = login_id WHERE hash = ? AND good_until > ?`,
        )
        .get(hash, now()) as { id: string; userId: number } | undefined
      if (!login) return null
      // The answer may get lost on its way, so the token stays good until the app shows up with a newer one.
      db.prepare(
        `UPDATE refresh_tokens SET good_until = min(good_until, ?)
         WHERE login_id = ? AND rowid < (SELECT rowid FROM refresh_tokens WHERE hash = ?)`,
      ).run(now() + replacedGoodMs, login.id, hash)
      db.prepare('DELETE FROM refresh_tokens WHERE login_id = ? AND good_until <= ?').run(login.id, now())
      // The one just used stays: a phone whose answers get lost comes with it again.
      db.prepare(
        `DELETE FROM refresh_tokens WHERE hash <> ? AND rowid IN (
           SELECT rowid FROM refresh_tokens WHERE login_id = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)`,
      ).run(hash, login.id, mostRefreshTokens - 1)
      return newPair(login.userId, login.id)
    }),
    viewerOf(token) {
      const payload = payloadOf(token)
      if (!payload || payload.exp * 1000 <= now()) return null
      const found = findLogin.get(payload.sid, Number(payload.sub)) as
        | { id: number; isAgent: number; isAdmin: number; phoneProvedAt: number | null }
        | undefined
      return found ? { ...found, isAgent: found.isAgent === 1, isAdmin: found.isAdmin === 1 } : null
    },
    endLogin(token) {
      const payload = payloadOf(token)
      if (payload) db.prepare('DELETE FROM logins WHERE id = ?').run(payload.sid)
    },
    endAllLogins(userId, exceptAccessToken = '') {
      const kept = payloadOf(exceptAccessToken)?.sid ?? ''
      db.prepare('DELETE FROM logins WHERE user_id = ? AND id <> ?').run(userId, kept)
    },
    seal: sign,
  }
}

/** Made at the first start and kept beside the data, readable by its owner only. */
function signingKey(dataDir: string): Buffer {
  const path = join(dataDir, 'signing-key')
  if (!existsSync(path)) writeFileSync(path, randomBytes(32), { mode: 0o600 })
  return readFileSync(path)
}
