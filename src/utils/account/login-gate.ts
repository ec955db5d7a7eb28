import { feedback } from '@/host/feedback'
import { pages, type OpenPage } from '@/host/pages'
import { routeEntry } from '@/utils/app/route-table'
import { safeGet } from '@/utils/storage/safe-storage'

/** People log in on the profile tab alone. Whatever needs a login asks here and leads there. */

const guestFeatures = new Set(['wanianli', 'books', 'notes'])

const switchDelayMs = 300

/** Takes a route or a url, with or without its leading slash. */
export const routeRequiresLogin = (route: unknown): boolean =>
  typeof route === 'string' && routeEntry(route)?.login === 'charts'

/** Older versions of the app stored the token under other names. */
export const hasLoginToken = (): boolean =>
  ['access_token', 'token', 'authToken'].some((key) => Boolean(safeGet(key)))

/** His login ended by itself, and he may wonder where all his casts are. */
export const hasLoginEnded = (): boolean => safeGet('login_ended', false) && !hasLoginToken()

let isLoginWanted = false
/** The page that a guest was refused. */
let refusedUrl = ''
let leaving: ReturnType<typeof setTimeout> | undefined

/** As it was opened, so that it can be opened anew. The profile tab is where people log in: nothing leads back there. */
function urlOf(page: OpenPage | undefined): string {
  if (!page || page.route.startsWith('pages/profile/')) return ''
  const query = Object.entries(page.options).map(([name, value]) => `${name}=${value}`)
  return `/${page.route}${query.length ? `?${query.join('&')}` : ''}`
}

/**
 * Says why, when there is something to say, and goes to the profile tab, which then opens its login, and after it the
 * page that was refused: the present one, when the guest wanted something on it.
 */
export function redirectToLogin(reason = '', refused = urlOf(pages.top())): void {
  if (reason) feedback.toast(reason)
  isLoginWanted = true
  refusedUrl = refused
  // Two prompts at once are one: each visit of the tab opens the login anew.
  leaving ??= setTimeout(() => {
    leaving = undefined
    pages.switchTab('/pages/profile/profile')
  }, switchDelayMs)
}

/** For whoever waits for an answer when his login ends. After the next one `page` opens again. */
export function askForNewLogin(page: OpenPage | undefined): void {
  if (hasLoginToken()) return
  redirectToLogin('登录已失效，请重新登录', urlOf(page))
}

/** Whether a prompt led to the profile tab. Answers true once for each prompt. */
export function takeAutoOpenLogin(): boolean {
  const wanted = isLoginWanted
  isLoginWanted = false
  return wanted
}

/** Where a login leads on to: "" when nothing was refused. Answers once for each prompt. */
export function takeRefusedUrl(): string {
  const url = refusedUrl
  refusedUrl = ''
  return url
}

/** True when the feature may open. Takes a tool's id or the label of something that always needs a login. */
export function requireLoginForFeature(feature: string, url?: string): boolean {
  if (guestFeatures.has(feature) || hasLoginToken()) return true
  redirectToLogin('登录后即可使用，请先登录/注册', url)
  return false
}
