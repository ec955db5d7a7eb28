import { runtime } from '@/host/runtime'
import { logWithSource } from '@/utils/logger'
import { safeGet } from '@/utils/storage/safe-storage'

/**
 * Where the server is. The stored setting "apiBaseUrl" may be written with or without "/api" at its end; here it is
 * always without, and whoever needs "/api" adds it.
 */

/** True in a browser, false in the phone shell, although its pages have an https address too. */
export const isWebPage = (): boolean => runtime.isWebPage()

/** A page talks to the server that it came from. The shell brings its pages along, so it must be told. */
const defaultBaseUrl = (): string =>
  isWebPage() ? location.origin : withoutApi(import.meta.env.VITE_API_BASE_URL ?? 'http://10.0.2.2:5180')

const withoutApi = (base: string) => base.replace(/\/+$/, '').replace(/\/api$/, '')

/** The stored text that was looked at last, and what it means; "" when it means nothing. */
let known = { stored: '', base: '' }

/** Such as "https://example.org". Calls go to this and "/api" and their path. */
export function restBaseUrl(): string {
  const stored = String(safeGet('apiBaseUrl', '')).trim()
  if (known.stored !== stored) known = { stored, base: accepted(stored) }
  return known.base || defaultBaseUrl()
}

/** Charts are asked for at this and "/compute/" and their type. */
export const computeBaseUrl = (): string => `${restBaseUrl()}/api`

function accepted(stored: string): string {
  if (!stored) return ''
  try {
    if (/^https?:$/.test(new URL(stored, 'http://localhost').protocol)) return withoutApi(stored)
  } catch {
    // Falls through to the warning.
  }
  logWithSource('warn', 'services/api-base', '[api-base] apiBaseUrl 校验失败，已忽略:', stored)
  return ''
}

/**
 * A value inside a path, such as an id. Ids also come from links and push messages: written in as they are, one like
 * "../../auth/logoff" would lead the call, and the user's token, to another endpoint. Empty when there is no value.
 */
export function pathSegment(value: unknown): string {
  const text = value ? String(value) : ''
  // Encoding doesn't help against dots: an address with "%2e%2e" leads upwards too.
  if (text === '.' || text === '..') return ''
  try {
    return encodeURIComponent(text)
  } catch {
    return ''
  }
}

const uploadPath = /(^|["'(=])(\/api\/uploads\/)/g

/**
 * Uploaded pictures are stored by their path, so that they survive a move of the server. Where the page doesn't come
 * from the server, the paths in an answer get its address.
 */
export function withUploadAddresses<T>(value: T): T {
  if (isWebPage() && restBaseUrl() === location.origin) return value
  return completed(value) as T
}

function completed(value: unknown): unknown {
  if (typeof value === 'string') return value.replace(uploadPath, `$1${restBaseUrl()}$2`)
  if (Array.isArray(value)) return value.map(completed)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, completed(member)]))
}
