import { openByAppLink } from '@/host/app-link'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { runtime } from '@/host/runtime'
import { devicePlatform, downloadAddress } from '@/services/app/download-address'

/** Leads visitors of a shared chart to the app. */

/** This browser neither downloads nor opens apps. */
export const isWechatBrowser = (): boolean => /MicroMessenger/i.test(runtime.userAgent())

/**
 * Opens the chart in the app, or gets the app where there is none. That shows only after two seconds, when Safari lets a
 * page open no window any more; so the address takes the place of the page.
 */
export async function openAppOrDownload(appLink: string): Promise<void> {
  const asked = downloadAddress()
  if (devicePlatform() !== 'web') {
    feedback.showLoading({ title: '正在打开…' })
    const isOpened = await openByAppLink(appLink)
    feedback.hideLoading()
    if (isOpened) return
  }
  if (runtime.leaveFor(await asked)) return
  feedback.toast('无需下载，在浏览器中即可使用')
  pages.relaunch('/pages/index/index')
}
