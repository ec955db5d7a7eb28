import { clipboard } from '@/host/clipboard'
import { feedback } from '@/host/feedback'
import { files, type Delivery } from '@/host/files'
import { runtime } from '@/host/runtime'
import { standIn } from '@/utils/app/crash-reporter'
import { downloadBlob, downloadFile } from './transfers'
import { formatDate } from '@/utils/util'

/**
 * Gets files out of the app: texts and pictures that a page made, and reports that the server built. The phone shell
 * keeps them and opens them in a viewer. A browser downloads them, but on an iPhone only its share sheet can save a
 * file, and it opens only from a tap: then the file waits in `PdfSaveBar`.
 */

/** A finished file that still needs a tap. */
export interface PendingExportFile {
  blob: Blob
  name: string
  /** Bytes. */
  size: number
  mime: string
}

export type ExportDelivery =
  | {
      ok: true
      delivered: 'opened' | 'saved-no-viewer' | 'downloaded' | 'shared' | 'needs-gesture' | 'cancelled'
      /** In the phone shell. */
      path?: string
      pending?: PendingExportFile
    }
  | { ok: false; statusCode: number; msg: string }

export type ShareOutcome = Exclude<Delivery, 'saved'>

export interface ExportRequest {
  /** Below "/api". */
  endpoint: string
  fileName: string
  /** Milliseconds. */
  timeout?: number
  mime?: string
}

const defaultTimeoutMs = 90_000
const pdfType = 'application/pdf'
const longToastMs = 2500

export const oldIosText = '当前系统不支持保存文件，请升级到 iOS 15 以上，或在 Safari 中打开本页后再导出'

// ---- What is possible here ----

export const canDownloadBlob = (): boolean => files.canDownloadBlob()
export const canShareFiles = (): boolean => files.canShareFile()
export const hasAppFileSystem = (): boolean => !runtime.isWebPage()

/** An iPad says that it is a Macintosh, but no Macintosh feels two fingers. */
export function isIosWeb(): boolean {
  if (!runtime.isWebPage()) return false
  const agent = runtime.userAgent()
  return /iPad|iPhone|iPod/.test(agent) || (/Macintosh/.test(agent) && navigator.maxTouchPoints > 1)
}

// ---- Names and words ----

/**
 * What somebody asked the AI about a client isn't meant for the client. Asked before anything is made: whether it goes
 * along. Null when he closed the question.
 */
export async function askWithTalk(hasTalk: boolean): Promise<{ talk: 0 | 1 } | null> {
  if (!hasTalk) return { talk: 0 }
  const choice = await feedback.actionSheet({
    title: '里面有你和AI的对话',
    items: ['一起导出', '只要正文'],
  })
  return choice < 0 ? null : { talk: choice === 0 ? 1 : 0 }
}

/** Such as "灵感备忘-20240305-0805.pdf". */
export const exportFileName = (prefix: string, extension = 'pdf'): string =>
  `${prefix}-${formatDate(Date.now(), 'YYYYMMDD-HHmm')}.${extension}`

const maxNameLength = 120

/** As every phone's file system takes it; the extension survives, or no viewer would know the file. */
function storableName(name: string): string {
  const clean = name.replace(/[\\/:*?"<>|\r\n]/g, '-')
  const extension = /\.\w{1,10}$/.exec(clean)?.[0] ?? ''
  return (
    clean.slice(0, clean.length - extension.length).slice(0, maxNameLength - extension.length) + extension
  )
}

const failureTexts: Record<number, string> = {
  401: '登录已过期，请重新登录后再导出',
  404: '没有可导出的记录',
  413: '导出内容过大，请减少导出范围',
  // The address names each record, and proxies take a few hundred.
  414: '导出内容过大，请减少导出范围',
  429: '操作太频繁，请稍后再试',
  503: '导出功能暂不可用，请稍后再试',
}

export const exportErrorMessage = (failure: { statusCode?: number; msg?: string }, fallback = ''): string =>
  failure.msg || failureTexts[failure.statusCode ?? 0] || fallback || '导出失败，请稍后重试'

// ---- Ways out ----

export async function copyTextFallback(
  text: string,
  toast = '当前环境不支持下载，已复制到剪贴板',
): Promise<void> {
  if (await clipboard.write(text)) feedback.toast({ title: toast, durationMs: longToastMs })
  else feedback.toast('导出失败')
}

/** Call it straight from a tap. */
export async function shareFileViaSheet(blob: Blob, name: string, mime = ''): Promise<ShareOutcome> {
  if (!canShareFiles()) return 'unsupported'
  const type = mime || blob.type || 'application/octet-stream'
  return (await files.shareFile(new Blob([blob], { type }), name)) as ShareOutcome
}

/** False when no download was started. */
export function triggerBlobDownload(blob: Blob, name = 'download'): boolean {
  try {
    return canDownloadBlob() && files.download(blob, name) === 'saved'
  } catch {
    return false
  }
}

const toastExported = () => feedback.toast({ title: '已导出', icon: 'success' })

/** For an iPhone's browser. The text is what is left when the file can't be shared. */
async function shareExportBlob(blob: Blob, name: string, text = ''): Promise<void> {
  const outcome = await shareFileViaSheet(blob, name)
  if (outcome === 'shared') toastExported()
  else if (outcome === 'cancelled') return
  else if (text) await copyTextFallback(text, '分享失败，已复制文本到剪贴板')
  else feedback.toast({ title: '分享失败，请使用系统截屏', durationMs: longToastMs })
}

/** True when a file was handed over, false when the text went to the clipboard. Call it straight from a tap. */
export function exportTextFile(text: string, name = 'export.txt'): boolean {
  // Without the mark some editors on Windows take the text for another encoding.
  const content = `\ufeff${text}`
  if (isIosWeb()) {
    if (canShareFiles()) void shareExportBlob(new Blob([content], { type: 'text/plain' }), name, text)
    else void copyTextFallback(text, '已复制文本，可粘贴到备忘录保存')
    return true
  }
  if (triggerBlobDownload(new Blob([content], { type: 'text/plain;charset=utf-8' }), storableName(name))) {
    toastExported()
    return true
  }
  void copyTextFallback(text)
  return false
}

/** The same, but in the phone shell the file goes to another app or into a viewer, and to the clipboard only without both. */
export async function deliverTextFile(text: string, name: string): Promise<void> {
  if (!hasAppFileSystem()) return void exportTextFile(text, name)
  const stored = storableName(name)
  const outcome = await files.shareFile(new Blob([text], { type: 'text/plain' }), stored)
  if (outcome === 'shared' || outcome === 'cancelled') return
  const path = await files.write(`_downloads/${stored}`, text).catch(standIn(''))
  if (path && (await files.open(path, 'text/plain').catch(standIn(false)))) return
  await copyTextFallback(text, '已复制文本，可直接粘贴发送')
}

/** True when a file was handed over. Call it straight from a tap. Nothing calls it yet. */
export function saveImageDataUrl(dataUrl: string, name = `snapshot-${Date.now()}.png`): boolean {
  if (!dataUrl) return false
  try {
    const picture = blobOfDataUrl(dataUrl)
    if (isIosWeb() && canShareFiles()) {
      void shareExportBlob(picture, name)
      return true
    }
    if (!isIosWeb() && triggerBlobDownload(picture, name)) return true
  } catch {
    // Not a picture: the same words help.
  }
  feedback.toast({ title: '请长按图片保存，或使用系统截屏', durationMs: longToastMs })
  return false
}

function blobOfDataUrl(dataUrl: string): Blob {
  const comma = dataUrl.indexOf(',')
  const type = /^data:([^;,]+)/.exec(dataUrl)?.[1] ?? 'image/png'
  const bytes = Uint8Array.from(atob(dataUrl.slice(comma + 1)), (letter) => letter.charCodeAt(0))
  return new Blob([bytes], { type })
}

// ---- Reports of the server ----

/** Never rejects. */
export const downloadExportFile = (request: ExportRequest): Promise<ExportDelivery> =>
  hasAppFileSystem() ? downloadInApp(request) : downloadInBrowser(request)

async function downloadInApp({
  endpoint,
  fileName,
  timeout = defaultTimeoutMs,
  mime = pdfType,
}: ExportRequest): Promise<ExportDelivery> {
  const answer = await downloadFile(endpoint, { timeout })
  if (!answer.ok) return answer
  const name = storableName(fileName || `export-${Date.now()}.pdf`)
  // A temporary file is as good as any to look at.
  const path = await files.move(answer.tempFilePath, `_downloads/${name}`).catch(() => answer.tempFilePath)
  const isOpened = await files.open(path, mime).catch(standIn(false))
  return { ok: true, delivered: isOpened ? 'opened' : 'saved-no-viewer', path }
}

async function downloadInBrowser({
  endpoint,
  fileName: name,
  timeout = defaultTimeoutMs,
  mime = pdfType,
}: ExportRequest): Promise<ExportDelivery> {
  const answer = await downloadBlob(endpoint, { timeout })
  if (!answer.ok) return answer
  const { blob } = answer
  const pending: PendingExportFile = { blob, name, size: blob.size, mime }
  if (!isIosWeb())
    return triggerBlobDownload(blob, name)
      ? { ok: true, delivered: 'downloaded' }
      : { ok: true, delivered: 'needs-gesture', pending }
  const outcome = await shareFileViaSheet(blob, name, mime)
  if (outcome === 'shared') return { ok: true, delivered: 'shared' }
  if (outcome === 'cancelled') return { ok: true, delivered: 'cancelled', pending }
  if (outcome === 'unsupported') return { ok: false, statusCode: 0, msg: oldIosText }
  return { ok: true, delivered: 'needs-gesture', pending }
}

/** Says where the file is. Answers what the page has to keep for `PdfSaveBar`. */
export function showExportDelivery(result: ExportDelivery, label = 'PDF '): PendingExportFile | null {
  if (!result.ok) return null
  const { delivered, path = '', pending = null } = result
  const toast = (title: string) => feedback.toast({ title, durationMs: 3000 })
  if (delivered === 'opened') toast(`${label}已生成，可在阅读器中保存或转发`)
  else if (delivered === 'needs-gesture') toast(`${label}已生成，请点下方「保存到手机」`)
  else if (delivered === 'downloaded') feedback.toast({ title: `${label}已保存到下载目录`, icon: 'success' })
  else if (delivered === 'shared') feedback.toast({ title: `${label}已保存`, icon: 'success' })
  else if (delivered === 'saved-no-viewer')
    void feedback.modal({
      title: `${label}已保存`,
      content: `手机上没有能打开它的应用。文件已保存在 App 目录：${path}`,
      showCancel: false,
    })
  return pending
}
