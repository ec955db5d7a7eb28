import { watch } from 'vue'
import { events } from '@/host/events'
import { pages, type OpenPage } from '@/host/pages'
import { runtime } from '@/host/runtime'
import {
  askForNewLogin,
  hasLoginToken,
  redirectToLogin,
  routeRequiresLogin,
} from '@/utils/account/login-gate'
import { routeEntry, tabs } from '@/utils/app/route-table'

const repeatMs = 600

/** They too have nothing to show without a login, as those of an account. */
const privatePages = new Set([
  'pages/history/history',
  'pages/group/group-list',
  'pages/ai-records/ai-record-detail',
])

const isAccountPage = (url: string) => routeEntry(url)?.login === 'account'

/**
 * Two quick taps open one page. Goes before the other guards, so that a refusal isn't said twice either. Whoever was
 * on another page in between means to open it again.
 */
export function dropRepeatedNavigation(): void {
  let last = { url: '', at: -Infinity }
  watch(
    () => [pages.stack().length, pages.top()] as const,
    ([count, top], [before]) => {
      if (count < before || !last.url.includes(top?.route ?? '')) last = { url: '', at: -Infinity }
    },
    { flush: 'sync' },
  )
  pages.addGuard((kind, url) => {
    if (!url || (kind !== 'open' && kind !== 'replace')) return true
    const at = performance.now()
    if (url === last.url && at - last.at < repeatMs) return false
    last = { url, at }
    return true
  })
}

/** Leads guests from the pages of an account to the login. */
export function guardPages(): void {
  pages.addGuard((_kind, url) => {
    if (hasLoginToken()) return true
    if (routeRequiresLogin(url)) redirectToLogin('登录后即可使用，请先登录/注册', url)
    else if (isAccountPage(url)) redirectToLogin('请先登录', url)
    else return true
    return false
  })

  // A page is also reached by its address, a reload or the browser's own keys, and a login can end below it.
  const check = () => {
    const route = pages.top()?.route ?? ''
    if ((routeRequiresLogin(route) || isAccountPage(route)) && !hasLoginToken()) redirectToLogin()
  }
  watch(() => pages.top(), check)
  runtime.onVisibility((visible) => visible && check())

  // The page would wait for ever, or blame the network. What somebody is typing stays; he hears of it when he sends it.
  events.on('auth:expired', () => {
    const page = pages.top()
    if (page && (isAccountPage(page.route) || privatePages.has(page.route)) && !holdsWords(page))
      askForNewLogin(page)
  })
}

const holdsWords = ({ root }: OpenPage): boolean =>
  [
    ...(root?.querySelectorAll<HTMLInputElement>('textarea, input:not([type=checkbox]):not([type=radio])') ??
      []),
  ].some(({ value }) => value)

/** Who leaves his account in one tab of the browser leaves no page of it open in another. */
export function closeLeftPages(): void {
  events.on('auth:left-elsewhere', () => {
    const bottom = pages.stack()[0]?.route
    pages.relaunch(`/${tabs.some(({ path }) => path === bottom) ? bottom : tabs[0].path}`)
  })
}

/** A chart's share page offers to show it in the app instead, by a link such as quelvan://share?id=7. */
export function openSharedCharts(): void {
  runtime.onOpenedWith((link) => {
    const query = /^quelvan:\/\/share\/?\?(.+)/.exec(link)?.[1]
    if (query) pages.open(`/pages/share-view/share-view?${query}`)
  })
}
