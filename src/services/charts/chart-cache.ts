import { isRecord } from '@contracts/read'
import { canonicalJson } from '@/utils/json'
import { createLogger } from '@/utils/logger'
import { safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'
import { computeBaseUrl } from '@/services/api/api-base'

export { currentClock, type Clock } from '@/utils/dates/device-clock'
export { fetchChartView, fetchViewWithFallback } from './chart-views'

/**
 * Charts that a page computed before, kept on the device for a week and for one account. An index lists them, so that
 * nobody has to search the storage.
 */

interface IndexItem {
  key: string
  panType: string
  /** When it was last written or read, in milliseconds. */
  ts: number
}

interface StoredChart {
  version: 3
  /** What the chart was computed from. Two different inputs may share a key. */
  signature: string
  data: unknown
  ts: number
}

const indexKey = 'pp_cache_index'
const maxCharts = 50
const maxChartSize = 100 * 1024
const maxAgeMs = 7 * 24 * 60 * 60_000
const uncachedTypes = new Set(['jinkue', 'jinkue-page-view', 'jinkue-dunfa-view', 'yapai', 'geomancy'])
const typePattern = /^[a-z][\w-]*$/i

const log = createLogger('chart-cache')

const isCachedType = (type: string) => typePattern.test(type) && !uncachedTypes.has(type)

const signatureOf = (type: string, params: unknown) =>
  canonicalJson({ panType: type, apiBaseUrl: computeBaseUrl(), params: params ?? null })

const keyOf = (type: string, signature: string) => `pp_cache_v2_${type}_${hashText(signature)}`

/** Short, not unique: the signature decides. */
function hashText(text: string): string {
  let hash = 5381
  for (let place = 0; place < text.length; place += 1) hash = (hash * 33 + text.charCodeAt(place)) % 2 ** 31
  return hash.toString(36)
}

function readIndex(): IndexItem[] {
  const stored = safeGet<unknown>(indexKey)
  const items = (Array.isArray(stored) ? stored : []).filter(isIndexItem)
  const lastOf = new Map(items.map((item) => [item.key, item]))
  return items.filter((item) => lastOf.get(item.key) === item)
}

const isIndexItem = (item: unknown): item is IndexItem =>
  isRecord(item) &&
  typeof item.panType === 'string' &&
  typePattern.test(item.panType) &&
  typeof item.key === 'string' &&
  item.key.startsWith(`pp_cache_v2_${item.panType}_`) &&
  Number.isFinite(item.ts)

function readEntry(key: string, type: string): StoredChart | null {
  const entry = safeGet<unknown>(key)
  if (!isRecord(entry) || entry.version !== 3 || entry.data === undefined) return null
  const { signature, ts } = entry
  if (typeof signature !== 'string' || typeof ts !== 'number' || keyOf(type, signature) !== key) return null
  const age = Date.now() - ts
  return age >= 0 && age < maxAgeMs ? (entry as unknown as StoredChart) : null
}

const withoutKey = (index: IndexItem[], key: string) => index.filter((item) => item.key !== key)

/** The chart computed from this input, or undefined. */
function getCache(type: string, params: unknown): unknown {
  if (!isCachedType(type)) return undefined
  const signature = signatureOf(type, params)
  const key = keyOf(type, signature)
  const entry = readEntry(key, type)
  const index = readIndex()
  if (!entry) {
    if (safeGet(key) === undefined) return undefined
    safeRemove(key)
    safeSet(indexKey, withoutKey(index, key))
    return undefined
  }
  if (entry.signature !== signature) return undefined
  safeSet(indexKey, [...withoutKey(index, key), { key, panType: type, ts: Date.now() }])
  return entry.data
}

/** False when the chart wasn't kept: its type never is, it is too large, or the storage is full. */
function setCache(type: string, params: unknown, data: unknown): boolean {
  if (!isCachedType(type) || data === undefined || data === null) return false
  const signature = signatureOf(type, params)
  const key = keyOf(type, signature)
  const now = Date.now()
  const entry: StoredChart = { version: 3, signature, data, ts: now }
  if (!safeSet(key, entry, { maxSize: maxChartSize })) return false
  const index = [...withoutKey(readIndex(), key), { key, panType: type, ts: now }]
  const kept = index.slice(-maxCharts)
  if (!safeSet(indexKey, kept)) {
    safeRemove(key)
    return false
  }
  for (const dropped of index.slice(0, -maxCharts)) safeRemove(dropped.key)
  return true
}

/** Answers how many charts had to go. */
function cleanExpired(): number {
  const index = readIndex()
  const kept = index.filter(({ key, panType }) => isCachedType(panType) && readEntry(key, panType))
  const removed = index.filter((item) => !kept.includes(item))
  if (!removed.length) return 0
  for (const { key } of removed) safeRemove(key)
  safeSet(indexKey, kept)
  log.debug(`[PaipanCache] 清理 ${removed.length} 条过期缓存`)
  return removed.length
}

export const usePaipanCache = () => ({ getCache, setCache, cleanExpired })
