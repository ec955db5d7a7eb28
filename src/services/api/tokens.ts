import { readTokenPair } from '@contracts/account/token-pair'
import { asRecord, isRecord } from '@contracts/read'
import { events } from '@/host/events'
import { http } from '@/host/http'
import {
  bumpAccountEpoch,
  captureSession,
  isSessionCurrent,
  safeGet,
  safeRemove,
  safeSet,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { restBaseUrl } from './api-base'

/**
 * The login's two tokens. The server gives an access token for two hours and a refresh token that buys the next pair.
 * At most one refresh runs at a time, and whoever meets an expired token meanwhile waits for it.
 */

const tokenKeys = ['access_token', 'refresh_token', 'authToken', 'token', '_token_set_time']

/** The access token lasts two hours; it is renewed five minutes before its end. */
const staleAfterMs = (2 * 60 - 5) * 60_000
const refreshTimeoutMs = 10_000
const expiredNoticeGapMs = 1000

/** Older versions stored the access token under the two other names. */
export const getToken = (): string =>
  safeGet('access_token', '') || safeGet('authToken', '') || safeGet('token', '')

/** The header that shows it to the server. */
export const bearer = (token: string): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {}

export const getRefreshToken = (): string => safeGet('refresh_token', '')

/** Without `refresh` the stored refresh token stays; an empty one removes it. False when a write was refused. */
export function setToken(access: string, refresh?: string, options: { replace?: boolean } = {}): boolean {
  if (options.replace) tokenKeys.forEach((key) => safeRemove(key))
  if (access && !(safeSet('access_token', access) && safeSet('_token_set_time', Date.now()))) return false
  if (refresh && !safeSet('refresh_token', refresh)) return false
  if (refresh === '') safeRemove('refresh_token')
  if (access) safeRemove('login_ended')
  events.emit('auth:tokens')
  return true
}

/** Listeners of "auth:cleared" still find the tokens in storage. The user's own data stay. */
export function clearToken(): void {
  events.emit('auth:cleared')
  bumpAccountEpoch()
  tokenKeys.forEach((key) => safeRemove(key))
}

let expiredNoticeAt = -Infinity

/** Ends a login that the server no longer accepts, and says so once for all the calls that found out together. */
export function expireSession(): void {
  clearToken()
  safeRemove('userInfo')
  // He didn't leave: see `hasLoginEnded`.
  safeSet('login_ended', true)
  if (Date.now() - expiredNoticeAt < expiredNoticeGapMs) return
  expiredNoticeAt = Date.now()
  events.emit('auth:expired')
}

export interface RefreshResult {
  /** The new access token, "" when there is none. */
  token: string
  /** The server refused the refresh token, or there was none: only a new login helps. */
  unauthorized: boolean
  session: SessionToken
}

let running: { session: SessionToken; refreshToken: string; result: Promise<RefreshResult> } | null = null

/** Never rejects. */
export function refreshTokensOnce(): Promise<RefreshResult> {
  const session = captureSession()
  const refreshToken = getRefreshToken()
  if (!refreshToken) return Promise.resolve({ token: '', unauthorized: true, session })
  if (running?.refreshToken === refreshToken && isSessionCurrent(running.session)) return running.result
  const own = { session, refreshToken, result: refresh(session, refreshToken) }
  running = own
  void own.result.then(() => {
    if (running === own) running = null
  })
  return own.result
}

async function refresh(session: SessionToken, refreshToken: string): Promise<RefreshResult> {
  const without = (unauthorized: boolean) => ({ token: '', unauthorized, session })
  try {
    const { status, body } = await http.request({
      url: `${restBaseUrl()}/api/auth/refresh`,
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: { refreshToken },
      timeoutMs: refreshTimeoutMs,
    })
    if (!isSessionCurrent(session) || getRefreshToken() !== refreshToken) return without(false)
    const code = isRecord(body) ? body.code : undefined
    if (status !== 200 || code !== 0) return without(status === 401 || code === 401)
    const pair = readTokenPair(asRecord(body).data)
    if (setToken(pair.accessToken, pair.refreshToken))
      return { token: pair.accessToken, unauthorized: false, session }
    // A full store: the old pair is spent and the new one is lost.
    expireSession()
    return without(false)
  } catch {
    return without(false)
  }
}

export const refreshAccessToken = async (): Promise<string> => (await refreshTokensOnce()).token

/** Renews a token that is about to expire, beside the call that noticed it. */
export async function refreshIfStale(): Promise<void> {
  const setAt = safeGet('_token_set_time', 0)
  if (!setAt || Date.now() - setAt <= staleAfterMs || !getRefreshToken()) return
  const { unauthorized, session } = await refreshTokensOnce()
  if (unauthorized && isSessionCurrent(session)) expireSession()
}
