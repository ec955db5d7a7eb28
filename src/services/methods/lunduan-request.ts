import type { BaziChart } from '@contracts/bazi/chart'
import {
  readLunduanResult,
  readLunduanV3,
  type LunduanInput,
  type LunduanResult,
  type LunduanV3Result,
} from '@contracts/bazi/lunduan'
import { isRecord } from '@contracts/read'
import { http, type HttpAnswer } from '@/host/http'
import { computeBaseUrl } from '@/services/api/api-base'
import { ComputeError, computeApi } from '@/services/api/compute-api'
import { bearer, getToken } from '@/services/api/tokens'
import { isBug } from '@/utils/app/crash-reporter'
import { canonicalJson, copyJson } from '@/utils/json'
import { pause } from '@/utils/pause'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { genderNumber, type Gender } from '@/utils/people/genders'

/** Asks the server for the judgement of a chart (命理论断). */

interface LunduanCallContext {
  session: SessionToken
  token: string
  baseUrl: string
}

interface LunduanOptions {
  /** Asks again even while the same question is under way. */
  fresh?: boolean
}

/** What the judgement is made from: a chart as it was answered, or a page that holds its members. */
export type LunduanSource = Pick<
  BaziChart,
  'basic' | 'lunarInfoEnhanced' | 'specialPillars' | 'daYun' | 'liuNian' | 'birthYear' | 'currentYear'
> & {
  /** "12:00", where the chart stands on an hour that nobody told: it says nothing of a life. */
  assumedTime?: string
}

const timeoutMs = 10_000
const retryPauseMs = 500

/** Pages and the report often want the same judgement at the same time. */
const underWay = new Map<string, Promise<LunduanResult>>()

/** Rejects with a `ComputeError` written for the user. The result is the caller's own. */
export async function requestLunduanResult(
  source: LunduanSource,
  gender: Gender,
  { fresh = false }: LunduanOptions = {},
): Promise<LunduanResult> {
  const { basic, lunarInfoEnhanced, specialPillars, daYun, liuNian, birthYear, currentYear } = source
  const unknownHour = Boolean(basic.unknownHour || source.assumedTime)
  const body = copyJson({
    basic: { ...basic, birthYear: basic.birthYear || birthYear, unknownHour },
    lunarInfo: lunarInfoEnhanced,
    specialPillars,
    gender: genderNumber(gender),
    daYun,
    liuNian,
    nowYear: currentYear,
  })
  const context = { session: captureSession(), token: getToken(), baseUrl: computeBaseUrl() }
  const key = canonicalJson([context, body])
  let asked = fresh ? undefined : underWay.get(key)
  if (!asked) {
    asked = postWithRetry(body, context)
    if (!fresh) {
      underWay.set(key, asked)
      const forget = () => void underWay.delete(key)
      asked.then(forget, forget)
    }
  }
  const result = await asked
  assertCurrent(context)
  return copyJson(result)
}

function assertCurrent({ session, baseUrl }: LunduanCallContext): void {
  if (isSessionCurrent(session) && computeBaseUrl() === baseUrl) return
  throw new ComputeError('账号已切换，请重新加载', { business: true, code: 'ACCOUNT_SESSION_CHANGED' })
}

async function postWithRetry(body: object, context: LunduanCallContext): Promise<LunduanResult> {
  try {
    return await postLunduanCompute(body, context)
  } catch (error) {
    assertCurrent(context)
    if ((error as ComputeError).business) throw error
  }
  await pause(retryPauseMs)
  return postLunduanCompute(body, { ...context, token: getToken() })
}

async function postLunduanCompute(
  body: object,
  context: LunduanCallContext,
  retried = false,
): Promise<LunduanResult> {
  assertCurrent(context)
  let answer: HttpAnswer
  try {
    answer = await http.request({
      url: `${context.baseUrl}/v2/bazi/lunduan/compute`,
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...bearer(context.token) },
      body,
      timeoutMs,
    })
  } catch (error) {
    const detail = error instanceof Error ? error.message : String(error)
    throw new ComputeError(`网络请求失败: ${detail}`, { detail })
  }
  assertCurrent(context)
  // Another part of the app renewed the token meanwhile.
  if (answer.status === 401 && !retried && getToken() !== context.token)
    return postLunduanCompute(body, { ...context, token: getToken() }, true)
  return resultOf(answer)
}

function resultOf({ status, body }: HttpAnswer): LunduanResult {
  const answer = isRecord(body) ? body : {}
  if (status !== 200 || answer.code !== 0) {
    const message = String(answer.message || answer.msg || `API错误: ${status}`)
    throw new ComputeError(message, { business: true, statusCode: status })
  }
  try {
    return readLunduanResult(answer.data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('命理论断数据不完整，请重试', { business: true })
  }
}

/** The judgement that the frame shows (the compute type "bazi-lunduan-v3"). Rejects with words for the user. */
export async function requestLunduanV3(input: LunduanInput): Promise<LunduanV3Result> {
  const answer = await computeApi.baziLunduanV3(input)
  try {
    return readLunduanV3(answer)
  } catch (error) {
    if (isBug(error)) throw error
    throw new ComputeError('论断结果为空', { business: true })
  }
}
