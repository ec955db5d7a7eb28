import { storage } from '@/host/storage'
import { physicalStorageKey, safeGet, safeRemove, safeSet, type WriteOptions } from './safe-storage'

export interface TogetherResult {
  written: boolean
  /** Storage refused to put an old value back as well. */
  rollbackFailed?: boolean
}

/** Writes several values in their order, or none: when one is refused, those already written get their old values back. */
export function writeTogether(
  values: Iterable<readonly [key: string, value: unknown]>,
  options?: WriteOptions,
): TogetherResult {
  const before: [key: string, readOld: () => unknown][] = []
  for (const [key, value] of values) {
    const readOld = valueKept(key)
    if (safeSet(key, value, options)) {
      before.push([key, readOld])
      continue
    }
    const putBack = before.reverse().map(([key, readOld]) => {
      const old = readOld()
      return old === undefined ? safeRemove(key, options) : safeSet(key, old, options)
    })
    return { written: false, ...(putBack.includes(false) ? { rollbackFailed: true } : {}) }
  }
  return { written: true }
}

/** To read thousands of records takes a while, and mostly nobody asks for the old ones. */
function valueKept(key: string): () => unknown {
  const place = physicalStorageKey(key)
  const text = place && storage.get(place)
  if (text) return () => JSON.parse(text)
  const old = safeGet(key)
  return () => old
}
