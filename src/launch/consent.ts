import { watch } from 'vue'
import { runtime } from '@/host/runtime'
import { usePrivacyStore } from '@/stores/privacy'
import { step } from './steps'

/** Nobody waits for what starts in the background: its code comes after what the first page asks for. */
const startDelayMs = 500

/** Nothing works in the background before the user has agreed to the legal texts, or after he took that back. */
export function startWithConsent(): void {
  const privacy = usePrivacyStore()
  void step('privacy store 初始化失败，按未同意处理', () => privacy.restoreFromStorage())
  if (privacy.needConsent && runtime.platformPrivacyAgreed()) privacy.acceptConsent()
  watch(
    () => privacy.needConsent,
    (isMissing, wasMissing) => {
      if (!isMissing) setTimeout(() => void step('后台服务启动失败', startServices), startDelayMs)
      else if (wasMissing === false) runtime.restart()
    },
    { immediate: true },
  )
}

async function startServices(): Promise<void> {
  try {
    const services = await import('./services')
    if (!usePrivacyStore().needConsent) services.startServices()
  } catch (error) {
    // The network went before their code had come. They start when it is back.
    window.addEventListener('online', () => void step('后台服务启动失败', startServices), { once: true })
    throw error
  }
}
