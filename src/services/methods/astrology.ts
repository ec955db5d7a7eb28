import { astrologyReaders, type AstrologyEndpoints } from '@contracts/astrology'
import { isRecord } from '@contracts/read'
import { http, HttpFailure, type HttpAnswer } from '@/host/http'
import { computeBaseUrl } from '@/services/api/api-base'
import { attachCsrfHeader, hasNewCsrfCookie, readCsrfCookie } from '@/services/api/csrf'
import { isBug } from '@/utils/app/crash-reporter'

const timeoutMs = 20_000

/** The message is written for the user. `isAborted`: the caller gave up by its signal, so there is nothing to tell. */
export class AstrologyError extends Error {
  constructor(
    message: string,
    readonly isAborted = false,
  ) {
    super(message)
    this.name = 'AstrologyError'
  }
}

const unavailable = '星盘服务暂不可用，请稍后重试。'

/** Charts are the same for everybody, so no login goes along. Rejects with an `AstrologyError`. */
export async function requestAstrology<Endpoint extends keyof AstrologyEndpoints>(
  endpoint: Endpoint,
  input: AstrologyEndpoints[Endpoint]['input'],
  signal?: AbortSignal,
): Promise<AstrologyEndpoints[Endpoint]['answer']> {
  const cookie = readCsrfCookie()
  let answer = await post(endpoint, input, signal)
  if (await hasNewCsrfCookie(answer, cookie)) answer = await post(endpoint, input, signal)
  const { status, body } = answer
  const said = isRecord(body) ? body : {}
  if (status < 200 || status > 299 || said.code !== 0)
    throw new AstrologyError((typeof said.msg === 'string' && said.msg) || unavailable)
  try {
    return astrologyReaders[endpoint](said.data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new AstrologyError(unavailable)
  }
}

async function post(endpoint: string, body: object, signal?: AbortSignal): Promise<HttpAnswer> {
  const url = `${computeBaseUrl()}/astrology/${endpoint}`
  const headers = { 'Content-Type': 'application/json' }
  attachCsrfHeader(url, 'POST', headers)
  try {
    return await http.request({ url, method: 'POST', headers, body, timeoutMs, signal })
  } catch (error) {
    const isAborted = error instanceof HttpFailure && error.kind === 'aborted'
    throw new AstrologyError('网络连接失败，请重试。', isAborted)
  }
}
