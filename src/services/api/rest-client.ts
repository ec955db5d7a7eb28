import { isRecord } from '@contracts/read'
import { http, type HttpAnswer } from '@/host/http'
import { bugText, reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { randomText } from '@/utils/random-text'
import {
  captureSession,
  isSessionCurrent,
  safeGet,
  safeSet,
  storedUserId,
} from '@/utils/storage/safe-storage'
import { restBaseUrl, withUploadAddresses } from './api-base'
import { gatewayWords } from './gateway-words'
import {
  bearer,
  expireSession,
  getToken,
  refreshIfStale,
  refreshTokensOnce,
  type RefreshResult,
} from './tokens'

/**
 * Calls of the server's REST API. Each belongs to the account that is signed in when it starts: when that changes
 * meanwhile, the answer is dropped. An access token that the server refuses is renewed once, and the call repeated.
 */

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'DELETE'

/** Success is code 0 with `success`. The data are never absent: {} when the server sent none. */
export interface ApiResult {
  result: { code: number; success: boolean; msg: string; data: unknown }
}

export interface RestCallOptions {
  /** Milliseconds, 10,000 when absent or 0. */
  timeout?: number
  /** The user that the call belongs to; the signed-in one when absent. */
  expectedUserId?: string
  /** Answers whether the caller still wants the answer. */
  isCurrentSession?: () => boolean
}

export const defaultTimeoutMs = 10_000

export const answerOf = (code: number, msg: string, data: unknown = {}): ApiResult => ({
  result: { code, success: code === 0, msg, data },
})

/** Proxies answer themselves when they have lost the server's answer: it may have done what it was asked. */
export const isUnanswered = (code: number): boolean => [-1, 502, 504].includes(code)

/** Something that the server answered, or that was thrown on the way, belongs to another account now. */
export class AccountSwitched extends Error {
  constructor() {
    super('账号已切换')
    this.name = 'AccountSwitched'
  }
}

let deviceId = ''

/** Stays the same for as long as the app is installed. */
export function getDeviceId(): string {
  deviceId ||= safeGet('device_id', '')
  if (!deviceId) {
    deviceId = `d-${Date.now().toString(36)}-${randomText(8)}`
    safeSet('device_id', deviceId)
  }
  return deviceId
}

const newRequestId = () => `${Date.now().toString(36)}-${randomText(6)}`

/**
 * Sends with the stored token, and once more when the server refuses it and there is a new one. Rejects with
 * `AccountSwitched`, or with what `send` rejects with.
 */
export async function sendWithToken<Answer extends { status: number }>(
  send: (token: string) => Promise<Answer>,
  isCurrent: () => boolean,
): Promise<{ answer: Answer; refresh?: RefreshResult }> {
  const guarded = async <T>(step: Promise<T>): Promise<T> => {
    const value = await step
    if (!isCurrent()) throw new AccountSwitched()
    return value
  }
  const token = getToken()
  const answer = await guarded(send(token))
  if (answer.status !== 401 || !token) return { answer }
  // Another call, or another tab of the browser, may have renewed it in the meantime.
  const replacement = () => (getToken() === token ? '' : getToken())
  if (replacement()) return { answer: await guarded(send(replacement())) }
  const refresh = await refreshTokensOnce()
  // Of several calls that wait here the first one ends the login. The others have no data to hide from anybody.
  if (refresh.unauthorized) return { answer, refresh }
  if (!isCurrent()) throw new AccountSwitched()
  const newToken = refresh.token || replacement()
  return newToken ? { answer: await guarded(send(newToken)) } : { answer, refresh }
}

/** Never rejects. The path stands below "/api"; put ids into it with `pathSegment`. */
export async function callServerAPI(
  path: string,
  data: object = {},
  method: HttpMethod = 'POST',
  options: RestCallOptions = {},
): Promise<ApiResult> {
  try {
    const isCurrent = callGuard(options)
    void refreshIfStale()
    if (!isCurrent()) throw new AccountSwitched()
    const { answer, refresh } = await sendWithToken(
      (token) =>
        http.request({
          url: `${restBaseUrl()}/api${path}`,
          method,
          headers: {
            'Content-Type': 'application/json',
            ...bearer(token),
            'X-Device-Id': getDeviceId(),
            ...(method === 'GET' ? {} : { 'X-Request-Id': newRequestId() }),
          },
          body: data,
          timeoutMs: options.timeout || defaultTimeoutMs,
        }),
      isCurrent,
    )
    if (refresh && !refresh.unauthorized) return answerOf(-1, '暂时无法刷新登录，请稍后重试')
    if (refresh && isCurrent()) expireSession()
    return resultOf(answer)
  } catch (error) {
    if (error instanceof AccountSwitched) return answerOf(409, error.message)
    if (reportBug(error)) return answerOf(-1, bugText)
    logWithSource('error', 'services/cloud-adapter', '[API]', path, '请求失败:', error)
    return answerOf(-1, '网络请求失败')
  }
}

function callGuard(options: RestCallOptions): () => boolean {
  const session = captureSession()
  const expected = options.expectedUserId ?? (session.account === 'guest' ? undefined : session.account)
  return () =>
    isSessionCurrent(session) &&
    (options.isCurrentSession?.() ?? true) &&
    (expected === undefined || String(expected) === storedUserId())
}

function resultOf({ status, body: answer }: HttpAnswer): ApiResult {
  const body = isRecord(answer) ? answer : {}
  const data = withUploadAddresses(body.data || {})
  if (status >= 200 && status < 300) {
    const code = typeof body.code === 'number' ? body.code : body.success === true ? 0 : -1
    return {
      result: { code, success: code === 0 && body.success !== false, msg: String(body.msg ?? ''), data },
    }
  }
  const code = typeof body.code === 'number' ? body.code : body.code ? -1 : 0
  const words = body.msg || body.message || gatewayWords(status) || `HTTP ${status || 0}`
  return answerOf(code || status || -1, String(words), data)
}
