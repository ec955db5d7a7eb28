import { isRecord } from '@contracts/read'
import { pages } from '@/host/pages'
import { push, type PushMessage } from '@/host/push'
import { runtime } from '@/host/runtime'
import { createLogger } from '@/utils/logger'
import { routeEntry } from '@/utils/app/route-table'
import { apiClient } from '@/services/api/cloud-adapter'
import { compareVersions } from './version-checker'

const log = createLogger('push-registration')
/** Older shells have no push of their own. */
const pushBaseVersion = '1.4.0'

let isStarted = false

/** Tells the server how to reach this phone, and opens what a tapped message is about. Without push nothing happens. */
export async function initPush(): Promise<void> {
  if (isStarted) return
  isStarted = true
  const { shellVersion } = runtime.systemInfo()
  if (compareVersions(shellVersion, pushBaseVersion) < 0)
    return log.info(`推送模块基座不支持(appVersion=${shellVersion})，跳过初始化`)
  push.onMessage(handlePushMessage)
  const clientId = await push.clientId()
  if (clientId) await registerPushClient(clientId)
}

export async function registerPushClient(cid: string): Promise<void> {
  const { platform } = runtime.systemInfo()
  const { result } = await apiClient.callServerAPI('/app/push/register', { cid, platform })
  if (result.success) log.info('推送 cid 上报成功')
  else log.warn('推送 cid 上报失败:', result.msg)
}

/** The target stands in the message's data as "url" or "page"; only pages of the app are opened. */
export function handlePushMessage({ type, data }: PushMessage): void {
  log.info('收到推送消息:', data)
  const target = isRecord(data) ? data.url || data.page : undefined
  if (type !== 'click' || typeof target !== 'string') return
  const entry = routeEntry(target)
  if (!entry) return
  if (entry.tab === undefined) pages.open(target)
  else pages.switchTab(target)
}
