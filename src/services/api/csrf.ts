import type { HttpAnswer } from '@/host/http'
import { pause } from '@/utils/pause'
import { isWebPage } from './api-base'

/**
 * A web server may protect itself against requests that other sites make in the user's name: it sets a cookie that
 * only its own pages can read, and wants to see the value again in a header. In the phone shell none of this applies.
 */

const headerName = 'X-CSRF-Token'

export function readCsrfCookie(): string {
  if (!isWebPage()) return ''
  return /(?:^|;\s*)_csrf_token=([0-9a-f]{64})(?:;|$)/i.exec(document.cookie)?.[1] ?? ''
}

function isOwnApi(url: string): boolean {
  if (!isWebPage() || !URL.canParse(url, location.href)) return false
  const { origin, pathname } = new URL(url, location.href)
  return origin === location.origin && pathname.includes('/api/')
}

/** Answers whether the header was added: only to changing requests to the page's own server. */
export function attachCsrfHeader(url: string, method = 'GET', headers?: Record<string, string>): boolean {
  if (!headers || ['GET', 'HEAD', 'OPTIONS'].includes(method.toUpperCase())) return false
  if (Object.keys(headers).some((name) => name.toLowerCase() === headerName.toLowerCase())) return false
  const cookie = isOwnApi(url) && readCsrfCookie()
  if (!cookie) return false
  headers[headerName] = cookie
  return true
}

/**
 * Whether a request was refused for want of a cookie that has come since: the refusal itself may have brought it.
 * `before` is the one that the request had.
 */
export async function hasNewCsrfCookie({ status }: HttpAnswer, before: string): Promise<boolean> {
  if (status !== 403 || !isWebPage()) return false
  const end = Date.now() + 1500
  const isNew = () => !['', before].includes(readCsrfCookie())
  while (!isNew() && Date.now() < end) await pause(100)
  return isNew()
}
