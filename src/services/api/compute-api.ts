import type { HehunRequest } from '@contracts/bazi/match'
import { isRecord } from '@contracts/read'
import { http, type HttpAnswer } from '@/host/http'
import { pause } from '@/utils/pause'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { computeBaseUrl } from './api-base'
import { gatewayWords } from './gateway-words'
import { attachCsrfHeader, hasNewCsrfCookie, readCsrfCookie } from './csrf'
import { networkState } from './network-guard'
import { bearer, getToken } from './tokens'

/**
 * Single requests to the server's chart and calendar computation. Pages ask through `computeChart` and
 * `requestCalendar`, which stand on this.
 */

const computeTimeoutMs = 30_000

/** A repetition with less time than this left would only end in the next time-out. */
const leastTimeMs = 2000
const retryPauseMs = 1000

interface ErrorDetails {
  /** The server or the session said no: the same request would fail again. */
  business?: boolean
  statusCode?: number
  code?: 'NETWORK_OFFLINE' | 'NETWORK_TIMEOUT' | 'NETWORK_ERROR' | 'ACCOUNT_SESSION_CHANGED'
  /** What the platform said about a failed connection. */
  detail?: string
}

/** Every failure of a computation. The message is written for the user. */
export class ComputeError extends Error implements ErrorDetails {
  readonly business: boolean
  readonly statusCode?: number
  readonly code?: ErrorDetails['code']
  readonly detail?: string
  /** The user has seen it in a dialog and gave up: say nothing more. */
  handled = false

  constructor(message: string, { business = false, statusCode, code, detail }: ErrorDetails = {}) {
    super(message)
    this.name = 'ComputeError'
    this.business = business
    this.statusCode = statusCode
    this.code = code
    this.detail = detail
  }
}

/** For whom and where a call was begun. Its answer counts only while neither has changed. */
interface ComputeContext {
  session: SessionToken
  baseUrl: string
  token: string
}

interface ComputeOptions {
  /** Milliseconds for the call and its repetitions together. */
  timeout?: number
}

interface OnceOptions extends ComputeOptions {
  tokenRetried?: boolean
  csrfRetried?: boolean
}

const computeContext = (): ComputeContext => ({
  session: captureSession(),
  baseUrl: computeBaseUrl(),
  token: getToken(),
})

function assertCurrent({ session, baseUrl }: ComputeContext): void {
  if (!isSessionCurrent(session) || computeBaseUrl() !== baseUrl)
    throw new ComputeError('账号或连接已切换，请重新计算', { business: true })
}

function transportError(error: unknown): ComputeError {
  const detail = error instanceof Error ? error.message : String(error)
  return /timeout|timed out/i.test(detail)
    ? new ComputeError('排盘请求超时，请稍后重试', { code: 'NETWORK_TIMEOUT', detail })
    : new ComputeError('网络连接失败，请检查网络后重试', { code: 'NETWORK_ERROR', detail })
}

function resultOf({ status, body }: HttpAnswer): unknown {
  const answer = isRecord(body) ? body : {}
  // A result may be null.
  if (status === 200 && answer.success === true && answer.data !== undefined) return answer.data
  const message = String(answer.msg || answer.message || gatewayWords(status) || `计算失败 (${status})`)
  throw new ComputeError(message, { business: true, statusCode: status })
}

/** One call. It is repeated only where the first one can't have counted: with a newer token or a missing cookie. */
async function computeRequestOnce(
  type: string,
  body: object = {},
  options: OnceOptions = {},
  context = computeContext(),
): Promise<unknown> {
  assertCurrent(context)
  if (!networkState.online)
    throw new ComputeError('当前网络不可用，请连接网络后重试', { code: 'NETWORK_OFFLINE' })
  const timeout = options.timeout ?? computeTimeoutMs
  const deadline = Date.now() + timeout
  const again = (mark: OnceOptions, token = context.token) =>
    computeRequestOnce(
      type,
      body,
      { ...options, ...mark, timeout: deadline - Date.now() },
      { ...context, token },
    )
  const hasTime = () => deadline - Date.now() >= leastTimeMs

  const url = `${context.baseUrl}/compute/${type}`
  const headers = { 'Content-Type': 'application/json', ...bearer(context.token) }
  const cookie = readCsrfCookie()
  attachCsrfHeader(url, 'POST', headers)
  let answer: HttpAnswer
  try {
    answer = await http.request({ url, method: 'POST', headers, body, timeoutMs: timeout })
  } catch (error) {
    assertCurrent(context)
    throw transportError(error)
  }
  assertCurrent(context)
  // Another part of the app renewed the token while this call was under way.
  if (answer.status === 401 && !options.tokenRetried && getToken() !== context.token && hasTime())
    return again({ tokenRetried: true }, getToken())
  if (!options.csrfRetried) {
    const isWorthAnother = await hasNewCsrfCookie(answer, cookie)
    assertCurrent(context)
    if (isWorthAnother && hasTime()) return again({ csrfRetried: true })
  }
  return resultOf(answer)
}

/** One call, and a second one if the connection failed and enough time is left. */
async function computeRequest(
  type: string,
  body: object = {},
  options: ComputeOptions = {},
): Promise<unknown> {
  const context = computeContext()
  const deadline = Date.now() + (options.timeout ?? computeTimeoutMs)
  try {
    return await computeRequestOnce(type, body, options, context)
  } catch (error) {
    const { business, code } = error as ComputeError
    const timeLeft = deadline - Date.now() - retryPauseMs
    if (business || code === 'NETWORK_OFFLINE' || timeLeft < leastTimeMs) throw error
  }
  await pause(retryPauseMs)
  const timeout = deadline - Date.now()
  return computeRequestOnce(type, body, { timeout }, { ...context, token: getToken() })
}

/** Both give the answer's data, still to be read, or reject with a `ComputeError`. Nothing is shown to the user. */
export const computeApi = {
  request: computeRequest,
  requestOnce: computeRequestOnce,
  hehun: (body: HehunRequest) => computeRequest('hehun', body),
  ziweiHepan: (body: object) => computeRequest('ziwei-hepan', body),
  baziLunduanV3: (body: object) => computeRequest('bazi-lunduan-v3', body),
}
