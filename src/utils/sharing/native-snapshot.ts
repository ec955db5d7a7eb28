import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { pictures } from '@/host/pictures'
import { runtime } from '@/host/runtime'
import { logWithSource } from '@/utils/logger'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import type { CaptureRequest } from './snapshot-capture'

/** Pictures of pages as files. Each belongs to the account that was signed in when it was begun. */

/** What a page has in its `SnapshotRenderer`. */
export interface PageRenderer {
  capture(request: CaptureRequest): Promise<Blob[]>
}

export interface SnapshotRequest {
  renderer: PageRenderer | undefined
  /** Selector of what is drawn, ".page-container" when absent. */
  target?: string
  /** For the picture's title; the page's own name when absent. */
  typeName?: string
  /** A PNG keeps thin strokes cleaner and is a third larger. A JPEG when absent. */
  type?: 'image/jpeg' | 'image/png'
  /** Whether the caller still wants the picture. */
  isCurrent?: () => boolean
}

let lastPicture = 0

/** Answers the path of one picture of all, "" when there is none. Whoever asks for it removes it. Never rejects. */
export const captureFullPageSnapshot = async (request: SnapshotRequest): Promise<string> =>
  (await capturePictures(request, false))[0] ?? ''

/** None, or all. */
async function capturePictures(request: SnapshotRequest, inParts: boolean): Promise<string[]> {
  const { renderer, target, typeName, type, isCurrent = () => true } = request
  const paths: string[] = []
  const session = captureSession()
  const isWanted = () => isSessionCurrent(session) && isCurrent()
  try {
    const pictures = (await renderer?.capture({ selector: target, typeName, type, inParts })) ?? []
    for (const picture of isWanted() ? pictures : []) {
      const name = `snapshot/${Date.now()}-${++lastPicture}.${type === 'image/png' ? 'png' : 'jpg'}`
      paths.push(await files.write(name, picture))
    }
    if (isWanted()) return paths
  } catch (error) {
    logWithSource('warn', 'utils/native-snapshot', '[native-snapshot] 快照无法写入:', error)
  }
  paths.forEach(removeLocalFile)
  return []
}

export const removeLocalFile = (path: string): void => void files.remove(path)

/** Says nothing, whatever comes of it. */
export const saveImageFileToAlbum = (path: string): Promise<boolean> =>
  pictures.saveToAlbum(path).catch(() => false)

/**
 * The user's own wish for a picture, or for several of a long page: into the album of a phone, as files from a browser.
 * Never rejects.
 */
export async function saveSnapshotToAlbum({
  fileName = '快照',
  ...request
}: SnapshotRequest & { fileName?: string }): Promise<boolean> {
  const session = captureSession()
  const inBrowser = files.canDownloadBlob()
  const loading = showOwnedLoading('生成整页快照...')
  const paths = await capturePictures({ ...request, type: inBrowser ? 'image/png' : 'image/jpeg' }, true)
  hideOwnedLoading(loading)
  if (paths.length) return inBrowser ? saveFromBrowser(paths, fileName) : saveOnPhone(paths)
  if (isSessionCurrent(session)) feedback.toast({ title: '快照生成失败', durationMs: 2000 })
  return false
}

async function saveOnPhone(paths: readonly string[]): Promise<boolean> {
  let failure = ''
  for (const path of paths) {
    failure ||= await pictures.saveToAlbum(path).then(
      (isSaved) => (isSaved ? '' : '保存到相册失败'),
      (error) =>
        /deny|auth/i.test(String(error)) ? '保存失败：请在系统设置中允许访问相册' : '保存到相册失败',
    )
    removeLocalFile(path)
  }
  const icon = failure ? 'none' : 'success'
  feedback.toast({ title: failure || '快照已保存到相册', icon, durationMs: 2000 })
  return !failure
}

/** These browsers put no file into the album; a long press on a picture does it. */
const savesByLongPress = /iPhone|iPad|iPod|MicroMessenger/i

async function saveFromBrowser(paths: readonly string[], name: string): Promise<boolean> {
  // The first one keeps the plain name.
  const numbered = (stem: string, at: number) => `${stem}${at ? `-${at + 1}` : ''}.png`
  if (savesByLongPress.test(runtime.userAgent())) {
    // Under the same names, so that the next pictures take the place of these.
    const urls = await Promise.all(paths.map((path, at) => files.move(path, numbered('snapshot/shown', at))))
    feedback.previewImages({ urls })
    const title = urls.length > 1 ? `共${urls.length}张，逐张长按保存` : '长按图片即可保存'
    feedback.toast({ title, durationMs: 2500 })
    return true
  }
  for (const [at, path] of paths.entries()) {
    files.download(await files.read(path), numbered(name.replace(/[\\/:*?"<>|\s]+/g, '-'), at))
    removeLocalFile(path)
  }
  feedback.toast({ title: '已保存', icon: 'success' })
  return true
}

let newestLoading: symbol | null = null

/** A loading indicator that only its newest owner can end. */
export function showOwnedLoading(title: string): symbol {
  newestLoading = Symbol(title)
  feedback.showLoading({ title, mask: true })
  return newestLoading
}

export function hideOwnedLoading(owner: symbol): void {
  if (owner !== newestLoading) return
  newestLoading = null
  feedback.hideLoading()
}
