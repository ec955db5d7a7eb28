import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { runtime } from '@/host/runtime'
import { isWebPage } from '@/services/api/api-base'
import { standIn } from '@/utils/app/crash-reporter'

/**
 * A new version on the server takes the old one's files away, and a browser that still runs the old one can open no
 * further page. Only the user knows whether he can load the app anew now: pages may hold what he has typed.
 */
export function offerNewVersion(): void {
  if (!isWebPage()) return
  let isAsking = false
  window.addEventListener('vite:preloadError', async () => {
    if (isAsking) return
    isAsking = true
    if (await isReplaced().catch(standIn(false))) {
      const { confirm } = await feedback.modal({
        title: '应用已更新',
        content: '请重新打开后继续使用，没有保存的内容会丢失。',
        confirmText: '重新打开',
        cancelText: '稍后',
      })
      if (confirm) runtime.restart()
    }
    isAsking = false
  })
}

/** The start page names the files of the version that the server has. */
async function isReplaced(): Promise<boolean> {
  const { status, body } = await http.request({ url: location.pathname, answerAs: 'text' })
  const ownFile = import.meta.url.split('/').at(-1)!
  return status === 200 && !String(body).includes(ownFile)
}
