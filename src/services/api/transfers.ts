import { isRecord } from '@contracts/read'
import { http } from '@/host/http'
import { bugText, reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { restBaseUrl, withUploadAddresses } from './api-base'
import { gatewayWords } from './gateway-words'
import { AccountSwitched, defaultTimeoutMs, getDeviceId, sendWithToken } from './rest-client'
import { bearer, getToken } from './tokens'

/** Calls whose answer isn't the usual envelope: files, pictures and raw requests. None of them rejects. */

const uploadTimeoutMs = 30_000
const downloadTimeoutMs = 60_000

const ownModule = 'services/cloud-adapter'

export interface RawRequest {
  /** Begins with "/api". */
  url: string
  method?: string
  data?: object
  timeout?: number
}

/** Answers the server's body as it came, or {success: false, error}. */
export async function request({
  url,
  method = 'POST',
  data = {},
  timeout = defaultTimeoutMs,
}: RawRequest): Promise<Record<string, unknown>> {
  const session = captureSession()
  const answer = await http
    .request({
      url: restBaseUrl() + url,
      method,
      headers: { 'Content-Type': 'application/json', ...bearer(getToken()) },
      body: data,
      timeoutMs: timeout,
    })
    .then(({ status, body }) => {
      const answered = isRecord(body) ? body : {}
      if (status >= 200 && status < 300) return withUploadAddresses(answered)
      return {
        success: false,
        code: status,
        error: answered.error || gatewayWords(status) || `HTTP ${status}`,
      }
    })
    .catch((error: unknown) => {
      if (reportBug(error)) return { success: false, error: bugText }
      logWithSource('error', ownModule, '[request]', url, '失败:', error)
      return { success: false, error: '网络请求失败' }
    })
  return isSessionCurrent(session) ? answer : { success: false, code: 409, error: '账号已切换' }
}

export type Uploaded = { url: string } | { msg: string }

export const uploadPicture = (filePath: string): Promise<Uploaded> => uploadMedia('/upload/image', filePath)

/** The same for whoever has nothing to say about a failure: then it answers "". */
export async function uploadImage(filePath: string): Promise<string> {
  const sent = filePath ? await uploadPicture(filePath) : { msg: '' }
  return 'url' in sent ? sent.url : ''
}

export const uploadVideo = (filePath: string, tell?: (percent: number) => void): Promise<Uploaded> =>
  uploadMedia('/upload/video', filePath, tell)

/** Answers the file's address, or the sentence that says why there is none. `tell` gets whole percent. */
export async function uploadMedia(
  path: string,
  filePath: string,
  tell: (percent: number) => void = () => {},
): Promise<Uploaded> {
  const session = captureSession()
  try {
    const { answer } = await sendWithToken(
      (token) =>
        http.upload({
          url: `${restBaseUrl()}/api${path}`,
          filePath,
          fieldName: 'file',
          headers: bearer(token),
          timeoutMs: uploadTimeoutMs,
          onProgress: tell,
        }),
      () => isSessionCurrent(session),
    )
    const body = isRecord(answer.body) ? answer.body : {}
    const isTaken = body.code === 0 || body.success === true
    const url = isTaken && isRecord(body.data) ? String(body.data.url || '') : ''
    if (url) return { url: withUploadAddresses(url) }
    return { msg: String(body.msg || gatewayWords(answer.status) || '上传失败，请重试') }
  } catch (error) {
    if (error instanceof AccountSwitched) return { msg: error.message }
    if (reportBug(error)) return { msg: bugText }
    logWithSource('warn', ownModule, '[uploadMedia] 上传失败:', error)
    return { msg: '上传中断，请检查网络后重试' }
  }
}

interface RefusedDownload {
  ok: false
  /** 0 when no answer came, 409 when the account changed meanwhile. */
  statusCode: number
  msg: string
}

export type FileDownload = { ok: true; statusCode: number; tempFilePath: string } | RefusedDownload
export type BlobDownload = { ok: true; statusCode: number; blob: Blob } | RefusedDownload

/** Downloads into a temporary file. */
export const downloadFile = (path: string, { timeout = downloadTimeoutMs } = {}): Promise<FileDownload> =>
  download('downloadFile', path, async (url, headers) => {
    const { status, tempFilePath, body } = await http.download({ url, headers, timeoutMs: timeout })
    return { status, body, got: status === 200 && tempFilePath ? { tempFilePath } : undefined }
  })

/** Downloads into memory. */
export const downloadBlob = (path: string, { timeout = downloadTimeoutMs } = {}): Promise<BlobDownload> =>
  download('downloadBlob', path, async (url, headers) => {
    const answer = await http.request({ url, headers, timeoutMs: timeout, answerAs: 'bytes' })
    const bytes = answer.body as ArrayBuffer
    if (answer.status !== 200) return { status: answer.status, body: jsonIn(bytes) }
    const type = answer.headers['content-type']?.split(';')[0] || 'application/octet-stream'
    return { status: 200, got: { blob: new Blob([bytes], { type }) } }
  })

async function download<Got extends object>(
  operation: string,
  path: string,
  fetchFile: (
    url: string,
    headers: Record<string, string>,
  ) => Promise<{ status: number; got?: Got; body?: unknown }>,
): Promise<({ ok: true; statusCode: number } & Got) | RefusedDownload> {
  const session = captureSession()
  const isCurrent = () => isSessionCurrent(session)
  try {
    const { answer } = await sendWithToken(
      (token) => fetchFile(`${restBaseUrl()}/api${path}`, { 'X-Device-Id': getDeviceId(), ...bearer(token) }),
      isCurrent,
    )
    if (answer.got) return { ok: true, statusCode: answer.status, ...answer.got }
    const msg = isRecord(answer.body) ? String(answer.body.msg ?? '') : ''
    return { ok: false, statusCode: answer.status, msg }
  } catch (error) {
    if (error instanceof AccountSwitched || !isCurrent())
      return { ok: false, statusCode: 409, msg: '账号已切换' }
    if (reportBug(error)) return { ok: false, statusCode: 0, msg: bugText }
    logWithSource('error', ownModule, `[${operation}]`, path, '失败:', error)
    return { ok: false, statusCode: 0, msg: '网络请求失败' }
  }
}

function jsonIn(bytes: ArrayBuffer): unknown {
  try {
    return JSON.parse(new TextDecoder().decode(bytes))
  } catch {
    return undefined
  }
}
