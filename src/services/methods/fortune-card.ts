import {
  fortuneViewVersion,
  readFortuneCard,
  type FortuneCardAnswer,
  type FortuneCardRequest,
  type FortuneProfile,
} from '@contracts/fortune'
import { isRecord } from '@contracts/read'
import { http, type HttpAnswer } from '@/host/http'
import { currentClock } from '@/utils/dates/device-clock'
import { loadWuyunFortune } from '@/utils/methods/fortune-profile'
import { pause } from '@/utils/pause'
import {
  captureSession,
  currentAccountId,
  isSessionCurrent,
  safeGet,
  safeSet,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { computeBaseUrl } from '@/services/api/api-base'
import { bearer, getToken } from '@/services/api/tokens'
import { isBug } from '@/utils/app/crash-reporter'

/**
 * Asks for the day's card. All who ask for the same birth in the same hour share one call, and its answer stands in when
 * the server can't be reached later in that hour.
 */

const cacheKey = 'fortune_result_cache_v2'
const cacheSize = 1024 * 1024
const cacheMs = 24 * 60 * 60_000
const timeoutMs = 30_000
const retryPauseMs = 500

/** An answer that was kept from before counts as offline. */
export type ShownFortune = FortuneCardAnswer & { offline: boolean }

/** The message is written for the user. */
class FortuneError extends Error {
  constructor(
    message: string,
    /** The server said no, or the account did: neither a repetition nor an old answer helps. */
    readonly isFinal: boolean,
  ) {
    super(message)
    this.name = 'FortuneError'
  }
}

const switched = () => new FortuneError('账号已切换，请重新加载', true)

/** Everything that the card of this moment follows from. */
export function fortuneRequest(profile: FortuneProfile): FortuneCardRequest {
  const clock = currentClock()
  return {
    ...profile,
    birthTime: profile.birthTime || '12:00',
    unknownHour: !profile.birthTime,
    wuyunData: loadWuyunFortune(),
    viewVersion: fortuneViewVersion,
    clock: { ...clock, hour: new Date(clock.now).getHours() },
  }
}

/** Two requests with the same key have the same answer, also after a restart. */
export function fortuneRequestKey({ clock, ...asked }: FortuneCardRequest): string {
  const { timeZone, date, hour } = clock
  return JSON.stringify([computeBaseUrl(), currentAccountId(), asked, timeZone, date, hour])
}

let inFlight: { key: string; session: SessionToken; answer: Promise<ShownFortune> } | null = null

/** Rejects with an error whose message is meant for the user. */
export function fetchFortuneCard(request: FortuneCardRequest): Promise<ShownFortune> {
  const key = fortuneRequestKey(request)
  if (inFlight?.key === key && isSessionCurrent(inFlight.session)) return inFlight.answer
  const session = captureSession()
  const own = { key, session, answer: requestCard(request, key, session) }
  inFlight = own
  const forget = () => {
    if (inFlight === own) inFlight = null
  }
  own.answer.then(forget, forget)
  return own.answer
}

async function requestCard(
  request: FortuneCardRequest,
  key: string,
  session: SessionToken,
): Promise<ShownFortune> {
  const assertCurrent = () => {
    if (!isSessionCurrent(session)) throw switched()
  }
  try {
    const data = await postTwice(request, assertCurrent)
    assertCurrent()
    const answer = readCard(data)
    safeSet(cacheKey, { key, result: data, timestamp: Date.now() }, { session, maxSize: cacheSize })
    return { ...answer, offline: false }
  } catch (error) {
    assertCurrent()
    const kept = (error instanceof FortuneError && error.isFinal) || isBug(error) ? null : keptAnswer(key)
    if (!kept) throw error
    return { ...kept, offline: true }
  }
}

async function postTwice(request: FortuneCardRequest, assertCurrent: () => void): Promise<unknown> {
  try {
    return await postFortuneCard(request)
  } catch (error) {
    if ((error as FortuneError).isFinal) throw error
  }
  await pause(retryPauseMs)
  assertCurrent()
  return postFortuneCard(request)
}

/** Guests are answered too. */
async function postFortuneCard(body: FortuneCardRequest): Promise<unknown> {
  let answer: HttpAnswer
  try {
    answer = await http.request({
      url: `${computeBaseUrl()}/v2/fortune/card`,
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...bearer(getToken()) },
      body,
      timeoutMs,
    })
  } catch {
    throw new FortuneError('网络连接不畅，运势暂时取不到', false)
  }
  const { status } = answer
  const said = isRecord(answer.body) ? answer.body : {}
  if (status === 200 && said.code === 0) return said.data
  const message = String(said.message || said.msg || `API错误: ${status}`)
  throw new FortuneError(message, status !== 429 && status < 500)
}

function readCard(data: unknown): FortuneCardAnswer {
  try {
    return readFortuneCard(data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new FortuneError('运势资料不完整，请稍后重试', false)
  }
}

function keptAnswer(key: string): FortuneCardAnswer | null {
  const kept = safeGet<unknown>(cacheKey)
  if (!isRecord(kept) || kept.key !== key) return null
  const age = Date.now() - Number(kept.timestamp)
  return age >= 0 && age < cacheMs ? readCard(kept.result) : null
}
