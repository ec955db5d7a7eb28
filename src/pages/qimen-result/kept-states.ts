import { isRecord, type JsonRecord } from '@contracts/read'
import { findHistoryRecords } from '@/utils/records/history-storage'
import { safeGet, safeRemove, safeSet } from '@/utils/storage/safe-storage'

/** Which layers and plates were open on a chart, kept on this device under a key that the chart's record names. */

const indexKey = 'qimenSnapshot_index'
const maxStates = 100
const maxSize = 500 * 1024

interface IndexItem {
  key: string
  /** The history list whose record names the key; it goes with that record. Empty for a chart without one. */
  list: string
}

function readIndex(): IndexItem[] {
  const stored = safeGet<unknown>(indexKey)
  return (Array.isArray(stored) ? stored : []).filter(
    (item): item is IndexItem =>
      isRecord(item) && typeof item.key === 'string' && typeof item.list === 'string',
  )
}

export function readKeptState(key: string): JsonRecord | null {
  const state = safeGet<unknown>(key)
  return isRecord(state) ? state : null
}

/** False when storage refused. Drops the oldest of too many, and those whose records are gone. */
export function keepState(key: string, state: JsonRecord, list = ''): boolean {
  if (!safeSet(key, state, { maxSize })) return false
  const others = readIndex().filter((item) => item.key !== key)
  // Each list once: it may hold years of casts.
  const lists = [...new Set(others.map((item) => item.list))].filter(Boolean)
  const named = new Set(
    lists.flatMap((each) =>
      findHistoryRecords(each, ({ snapshotKey }) => Boolean(snapshotKey)).map(
        ({ snapshotKey }) => snapshotKey,
      ),
    ),
  )
  const isNamed = (item: IndexItem) => !item.list || named.has(item.key)
  const kept = [...others.filter(isNamed), { key, list }].slice(-maxStates)
  for (const item of others) if (!kept.includes(item)) safeRemove(item.key)
  safeSet(indexKey, kept, { silent: true })
  return true
}

export function forgetState(key: string): void {
  if (!readKeptState(key)) return
  safeRemove(key)
  safeSet(
    indexKey,
    readIndex().filter((item) => item.key !== key),
    { silent: true },
  )
}
