import type { App } from 'vue'
import { onLostError } from '@/host/errors'
import { feedback } from '@/host/feedback'
import { isLostConnection, reportCrash } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'

let isShown = false

/**
 * The first error of a run is shown with its place in the code; the others are only logged. A part of a page whose code
 * didn't come is none: the next tap asks for it again.
 */
export function handleErrors(app: App): void {
  app.config.errorHandler = (error, component, place) => {
    // A released Vue names the hook by an address that ends in its code.
    const hook = place.replace(/^.*#/, '')
    logWithSource('error', 'launch/errors', `[${hook || 'unknown'}]`, error)
    showDiagnosticModal(`页面错误·诊断 ${hook}`, error)
    const name = component?.$options.name ?? 'Anonymous'
    const extra = { category: 'vue_error', context: `component=${name}, hook=${hook}` }
    reportCrash(error, extra)
  }
  onLostError(({ error, kind }) => {
    if (kind === 'error') return showDiagnosticModal('应用错误·诊断', error)
    logWithSource('error', 'launch/errors', '[unhandledRejection]', error)
    showDiagnosticModal('未处理Promise·诊断', error)
  })
}

function showDiagnosticModal(title: string, error: unknown): void {
  if (isLostConnection(error)) return feedback.toast('没有打开，请看看网络再试')
  if (isShown) return
  isShown = true
  const { message, errMsg, stack } = Object(error) as { message?: string; errMsg?: string; stack?: string }
  const lines = (stack ?? '').split('\n').slice(0, 8)
  const content = [message || errMsg || String(error), ...lines].join('\n').slice(0, 1000)
  void feedback.modal({ title, content, showCancel: false })
}
