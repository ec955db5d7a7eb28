import { readAppConfig, readCustomerService, type AppConfig } from '@contracts/app/app-config'
import { asRecord } from '@contracts/read'
import { reactive } from 'vue'
import { http } from '@/host/http'
import { logWithSource } from '@/utils/logger'
import { pause } from '@/utils/pause'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { restBaseUrl } from '@/services/api/api-base'
import { reportBug } from '@/utils/app/crash-reporter'

const storageKey = 'customer_service_settings'
const pauseMs = 5 * 60_000
const timeoutMs = 10_000
/** Before each of the three tries. */
const waitsMs = [0, 1000, 2000]

/** How users reach the customer service. Without a word from the server there is none. */
export const customerServiceSettings = reactive(readCustomerService({}))

let lastBegin = -Infinity

/** What the server said in an earlier run counts until it answers again. */
export function restorePublicConfig(): void {
  Object.assign(customerServiceSettings, readCustomerService(safeGet(storageKey, {})))
}

/** Asks for the app's public settings, at most once in five minutes unless forced. */
export async function refreshPublicConfig({ force = false } = {}): Promise<void> {
  if (!force && Date.now() - lastBegin < pauseMs) return
  lastBegin = Date.now()
  for (const waitMs of waitsMs) {
    if (waitMs) await pause(waitMs)
    try {
      const { customerService } = await fetchAppConfig()
      if (!customerService) return
      Object.assign(customerServiceSettings, customerService)
      safeSet(storageKey, customerService)
      return
    } catch (error) {
      if (!reportBug(error)) logWithSource('warn', 'services/public-config', '[App] 公开配置拉取失败:', error)
    }
  }
}

async function fetchAppConfig(): Promise<AppConfig> {
  const { status, body } = await http.request({
    url: `${restBaseUrl()}/api/settings/app-config`,
    timeoutMs,
  })
  const answer = asRecord(body)
  if (status !== 200 || answer.code !== 0) throw new Error(`HTTP ${status}`)
  return readAppConfig(answer.data)
}
