import { HttpFailure, type Http, type HttpAnswer } from '../http-types'

const defaultTimeoutMs = 30_000
const uploadTimeoutMs = 60_000
const bodiless = new Set(['GET', 'HEAD', 'DELETE'])

type Interceptor = Parameters<Http['intercept']>[0]

interface Sent {
  url: string
  method: string
  headers: Record<string, string>
  body?: BodyInit
}

export function browserHttp(): Http {
  const interceptors = new Set<Interceptor>()

  /** The time covers the reading of the body too, whose connection may end half way. */
  async function send<T>(
    { body, ...request }: Sent,
    timeoutMs: number,
    read: (response: Response) => Promise<T>,
    signal?: AbortSignal,
  ): Promise<T> {
    for (const change of interceptors) change(request)
    const { url, ...init } = request
    // By hand: phones keep old web views that know neither AbortSignal.timeout nor AbortSignal.any.
    const controller = new AbortController()
    const abort = () => controller.abort()
    let isLate = false
    const timer = setTimeout(() => {
      isLate = true
      abort()
    }, timeoutMs)
    if (signal?.aborted) abort()
    signal?.addEventListener('abort', abort)
    try {
      const keepalive = outlivesPage(url, body)
      return await read(await fetch(url, { ...init, body, keepalive, signal: controller.signal }))
    } catch (error) {
      if (isLate) throw new HttpFailure('request timeout', 'timeout')
      if (signal?.aborted) throw new HttpFailure('request aborted', 'aborted')
      throw new HttpFailure(String(error), 'network')
    } finally {
      clearTimeout(timer)
      signal?.removeEventListener('abort', abort)
    }
  }

  return {
    request({ url, method = 'GET', headers = {}, body, timeoutMs = defaultTimeoutMs, answerAs, signal }) {
      const sent: Sent = { url, method: method.toUpperCase(), headers: { ...headers } }
      if (body !== undefined && !bodiless.has(sent.method)) {
        sent.body = JSON.stringify(body)
        if (!hasHeader(headers, 'content-type')) sent.headers['Content-Type'] = 'application/json'
      }
      return send(sent, timeoutMs, (response) => answerOf(response, answerAs), signal)
    },
    async upload({ url, filePath, fieldName, headers = {}, timeoutMs = uploadTimeoutMs, onProgress }) {
      const body = new FormData()
      const content = await (await ownFiles()).read(filePath)
      body.append(fieldName, content, content instanceof File ? content.name : filePath.split('/').pop())
      const request = { url, method: 'POST', headers: { ...headers }, body }
      if (!onProgress) return send(request, timeoutMs, (response) => answerOf(response))
      for (const change of interceptors) change(request)
      return sendWithProgress(request, timeoutMs, onProgress)
    },
    download: ({ url, headers = {}, timeoutMs = uploadTimeoutMs, onProgress }) =>
      send({ url, method: 'GET', headers: { ...headers } }, timeoutMs, async (response) => {
        if (!response.ok) return { ...(await answerOf(response)), tempFilePath: '' }
        const blob = await (onProgress ? withProgress(response, onProgress) : response).blob()
        const name = `temp/download-${Date.now()}-${Math.random().toString(36).slice(2, 8)}`
        return {
          status: response.status,
          headers: Object.fromEntries(response.headers),
          tempFilePath: await (await ownFiles()).write(name, blob),
        }
      }),
    intercept(change) {
      interceptors.add(change)
      return () => interceptors.delete(change)
    },
  }
}

/**
 * Browsers drop what a page sends while it closes, such as that somebody has left, unless it asks for this. Only small
 * texts may, and in older browsers none for another server.
 */
const outlivesPage = (url: string, body?: BodyInit): boolean =>
  typeof document !== 'undefined' &&
  document.hidden &&
  typeof body === 'string' &&
  body.length < 2000 &&
  new URL(url, location.href).origin === location.origin

/** No start needs them. */
const ownFiles = async () => (await import('../files')).files

/** `fetch` doesn't tell how much has gone out. */
function sendWithProgress(
  { url, method, headers, body }: Sent & { body: FormData },
  timeoutMs: number,
  tell: (percent: number) => void,
): Promise<HttpAnswer> {
  return new Promise((done, fail) => {
    const request = new XMLHttpRequest()
    let timer = 0
    const waitOn = () => {
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        fail(new HttpFailure('request timeout', 'timeout'))
        request.abort()
      }, timeoutMs)
    }
    request.open(method, url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total }) => {
      waitOn()
      if (total) tell(Math.min(100, Math.round((loaded / total) * 100)))
    }
    request.onload = () =>
      done({ status: request.status, headers: headersIn(request), body: parsed(request.responseText) })
    request.onerror = () => fail(new HttpFailure('request failed', 'network'))
    request.onloadend = () => clearTimeout(timer)
    waitOn()
    request.send(body)
  })
}

const headersIn = (request: XMLHttpRequest): Record<string, string> =>
  Object.fromEntries(
    request
      .getAllResponseHeaders()
      .split('\r\n')
      .filter(Boolean)
      .map((line) => [
        line.slice(0, line.indexOf(':')).toLowerCase(),
        line.slice(line.indexOf(':') + 1).trim(),
      ]),
  )

const hasHeader = (headers: Record<string, string>, name: string) =>
  Object.keys(headers).some((each) => each.toLowerCase() === name)

async function answerOf(response: Response, answerAs = 'json'): Promise<HttpAnswer> {
  const { status } = response
  const headers = Object.fromEntries(response.headers)
  if (answerAs === 'bytes') return { status, headers, body: await response.arrayBuffer() }
  const text = await response.text()
  return { status, headers, body: answerAs === 'json' ? parsed(text) : text }
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function withProgress(response: Response, tell: (percent: number) => void): Response {
  const total = Number(response.headers.get('content-length'))
  if (!total || !response.body) return response
  let received = 0
  const counted = response.body.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, controller) {
        received += chunk.length
        tell(Math.min(100, Math.round((received / total) * 100)))
        controller.enqueue(chunk)
      },
    }),
  )
  return new Response(counted, { headers: response.headers })
}
