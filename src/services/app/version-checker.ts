import { readReleaseOffer, type ReleaseOffer } from '@contracts/app/app-release'
import { asRecord } from '@contracts/read'
import { version as builtInVersion } from '../../../package.json'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { runtime } from '@/host/runtime'
import { createLogger } from '@/utils/logger'
import { isWebPage, restBaseUrl } from '@/services/api/api-base'
import { pageFailureText } from '@/services/charts/failure-text'

/**
 * Asks the server for a newer version and installs it when the user says so. A browser only has to load the app anew.
 * The phone gets an installer, whose signature the system checks; nothing else that was downloaded is ever run.
 */

const log = createLogger('version-checker')
const checkTimeoutMs = 8000
const downloadTimeoutMs = 10 * 60_000
const pollMs = 10 * 60_000

export interface AppUpdateInfo {
  currentVersion: string
  latestVersion: string
  updateUrl: string
  changelog: string
}

export type UpdateCheck =
  | { needUpdate: false; currentVersion?: string; latestVersion?: string; error?: string }
  | ({ needUpdate: true; isForced: boolean } & AppUpdateInfo)

export interface CheckOptions {
  /** True when absent: only an update is worth a word. */
  silent?: boolean
  /** In place of the dialogs. */
  onForceUpdate?: (info: AppUpdateInfo) => void
  onOptionalUpdate?: (info: AppUpdateInfo) => void
}

let pendingUpdate: AppUpdateInfo | null = null
let pollTimer: ReturnType<typeof setInterval> | undefined
let isInstalling = false

export const getAppVersion = (): string => runtime.systemInfo().shellVersion || builtInVersion

/** The update that a check of this run found. Each find is also told as "app-update-available". */
export const getPendingUpdate = (): AppUpdateInfo | null => pendingUpdate

/** By the first three numbers: above 0 when `a` is the newer one. */
export function compareVersions(a: string, b: string): number {
  const numberAt = (version: string, place: number) => Number(version.split('.')[place]) || 0
  for (const place of [0, 1, 2]) {
    const difference = numberAt(a, place) - numberAt(b, place)
    if (difference) return Math.sign(difference)
  }
  return 0
}

/** Never rejects. */
export async function checkAppVersion(options: CheckOptions = {}): Promise<UpdateCheck> {
  const { silent = true } = options
  try {
    const currentVersion = getAppVersion()
    const offer = await fetchOffer()
    const { latestVersion } = offer
    if (!offer.hasUpdate || compareVersions(latestVersion, currentVersion) <= 0) {
      if (!silent) feedback.toast('已是最新版本')
      return { needUpdate: false, currentVersion, latestVersion }
    }
    const info = {
      currentVersion,
      latestVersion,
      updateUrl: offer.downloadUrl,
      changelog: offer.updateLog,
    }
    log.info(`VersionChecker: 发现新版本 ${currentVersion} → ${latestVersion} (force=${offer.forceUpdate})`)
    pendingUpdate = info
    events.emit('app-update-available', info)
    if (offer.forceUpdate) (options.onForceUpdate ?? showForcedUpdateDialog)(info)
    else (options.onOptionalUpdate ?? showOptionalUpdateDialog)(info)
    return { needUpdate: true, isForced: offer.forceUpdate, ...info }
  } catch (error) {
    log.warn('VersionChecker: 检查失败 -', error)
    const message = pageFailureText(error, '检查更新失败，请稍后重试')
    if (!silent) feedback.toast(message)
    return { needUpdate: false, error: message }
  }
}

async function fetchOffer(): Promise<ReleaseOffer> {
  const { platform } = runtime.systemInfo()
  const { status, body } = await http.request({
    url: `${restBaseUrl()}/api/app/version/check?platform=${platform}&versionCode=${await runtime.versionCode()}`,
    timeoutMs: checkTimeoutMs,
  })
  const answer = asRecord(body)
  if (status !== 200 || answer.code !== 0) throw new Error(`版本检查失败: ${status}`)
  return readReleaseOffer(answer.data ?? {})
}

/** Checks every ten minutes without a dialog; whoever shows a notice listens to the event. */
export function startUpdatePolling(intervalMs = pollMs): void {
  const quietly = { onForceUpdate() {}, onOptionalUpdate() {} }
  pollTimer ??= setInterval(() => void checkAppVersion(quietly), intervalMs)
}

function showForcedUpdateDialog(info: AppUpdateInfo): void {
  void offerUpdate(info, {
    content: `${info.changelog || '有重要更新，请升级到最新版本'}\n\n此版本为强制更新，请立即升级。`,
    showCancel: false,
  })
}

function showOptionalUpdateDialog(info: AppUpdateInfo): void {
  void offerUpdate(info, {
    content: info.changelog || '有新版本可用，建议更新以获得最佳体验。',
    cancelText: '稍后再说',
  })
}

async function offerUpdate(
  info: AppUpdateInfo,
  words: { content: string; showCancel?: boolean; cancelText?: string },
): Promise<void> {
  const title = `发现新版本 v${info.latestVersion}`
  const { confirm } = await feedback.modal({ title, confirmText: '立即更新', ...words })
  if (confirm) startAppUpdate(info)
}

export function startAppUpdate(info?: AppUpdateInfo | null): void {
  if (isWebPage()) runtime.restart()
  else void openUpdateUrl(info?.updateUrl ?? '')
}

async function openUpdateUrl(url: string): Promise<void> {
  if (!isSafeSource(url)) feedback.toast('请到应用商店更新')
  else if (/\.apk$/i.test(new URL(url).pathname) && runtime.installPackage) await installApkUpdate(url)
  else await runtime.openExternal(url)
}

/** Anybody on the way could change what comes over plain http; only a server on this very machine may use it. */
function isSafeSource(url: string): boolean {
  try {
    const { protocol, hostname } = new URL(url)
    return protocol === 'https:' || (protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname))
  } catch {
    return false
  }
}

async function installApkUpdate(url: string): Promise<void> {
  if (isInstalling) return feedback.toast('正在更新，请稍候…')
  isInstalling = true
  const openInBrowser = async (reason: string) => {
    feedback.toast({ title: reason, durationMs: 2000 })
    await runtime.openExternal(url)
  }
  const showProgress = (percent: number) =>
    feedback.showLoading({ title: `正在下载安装包 ${Math.round(percent)}%`, mask: true })
  showProgress(0)
  try {
    const { status, tempFilePath } = await http.download({
      url,
      timeoutMs: downloadTimeoutMs,
      onProgress: showProgress,
    })
    feedback.hideLoading()
    if (status !== 200 || !tempFilePath) await openInBrowser('安装包下载失败')
    else if (!(await runtime.installPackage?.(tempFilePath))) await openInBrowser('安装失败，已转浏览器下载')
  } catch (error) {
    feedback.hideLoading()
    log.warn('VersionChecker: APK 下载失败', error)
    await openInBrowser('下载失败，已转浏览器下载')
  } finally {
    isInstalling = false
  }
}
