import { feedback } from '@/host/feedback'
import { network } from '@/host/network'
import { runtime } from '@/host/runtime'
import { usePaipanCache } from '@/services/charts/chart-cache'
import { warmUpComputeApi } from '@/services/charts/chart-compute'
import { apiClient } from '@/services/api/cloud-adapter'
import '@/services/records/history-auto-sync'
import { initNetworkGuard } from '@/services/api/network-guard'
import '@/services/notes/notes-sync'
import { reportSavedCasts } from '@/services/app/product-events'
import { refreshPublicConfig, restorePublicConfig } from '@/services/app/public-config'
import { initPush } from '@/services/app/push-registration'
import { checkAppVersion, startUpdatePolling } from '@/services/app/version-checker'
import { useAppStore } from '@/stores/app'
import { mirrorWaitingCases } from '@/utils/cases/case-note-links'
import { initCrashReporter } from '@/utils/app/crash-reporter'
import { sessionHooks } from '@/utils/account/session-hooks'
import '@/services/app/support-unread'
import { step } from './steps'

/**
 * What works in the background. A module that registers with the session hooks is imported here, or nobody would call
 * it before its first page opens.
 */

let isStarted = false

/** Starts everything, once in a run. The more a service may wait, the later it begins. */
export function startServices(): void {
  if (isStarted) return
  isStarted = true
  void step('设备信息读取失败', () => runtime.readDevice())
  void step('崩溃日志初始化失败', initCrashReporter)
  void step('Store 初始化失败', () => useAppStore().setAppReady())
  void step('网络监测启动失败', () => initNetworkGuard({ cloudAdapter: apiClient }))
  void step('公开配置恢复失败', restorePublicConfig)
  void step('使用统计启动失败', reportSavedCasts)
  void step('备忘同步触发器安装失败', () => sessionHooks.installNotesSyncTriggers())
  resumeServices()
  runtime.onVisibility((visible) => {
    if (!visible) return pauseServices()
    resumeServices()
    void syncNotes()
  })
  void step('推送初始化失败', initPush)

  setTimeout(tellLostConnection, 1000)
  setTimeout(async () => {
    await syncNotes()
    void step('缓存清理失败，不影响使用', usePaipanCache().cleanExpired)
  }, 3000)
  setTimeout(() => {
    void checkAppVersion()
    startUpdatePolling()
  }, 5000)
}

function resumeServices(): void {
  void step('公开配置拉取失败', refreshPublicConfig)
  void step('历史同步恢复失败', () => sessionHooks.resumeHistoryAutoSync())
  void step('案例备忘补存失败', mirrorWaitingCases)
  void step('客服消息轮询启动失败', () => sessionHooks.startSupportUnreadPoller())
  void step('计算服务预热失败', warmUpComputeApi)
}

const syncNotes = () => step('备忘同步失败', () => sessionHooks.syncNotes())

function pauseServices(): void {
  sessionHooks.pauseHistoryAutoSync()
  sessionHooks.stopSupportUnreadPoller()
}

function tellLostConnection(): void {
  network.onChange(({ isConnected }) => {
    if (!isConnected) feedback.toast({ title: '网络已断开', durationMs: 3000 })
  })
}
