import type { HistoryUploadItem } from '@contracts/records/history-sync'

/** How much goes to the server at once. */

/** Bytes of one request's body. */
export const HISTORY_SYNC_MAX_BYTES = 8 * 1024 * 1024

const maxRecords = 200

/** What stands around the records: {"records":[]}. */
const envelopeBytes = 14

export interface HistorySyncBatch {
  items: HistoryUploadItem[]
  /** Met on the way: alone over the limit. They stay on the device. */
  oversized: HistoryUploadItem[]
}

const encoder = new TextEncoder()

/**
 * Takes from the items until the batch is full. The one that no longer fits is left for the next. With a lower limit a
 * batch still holds one item.
 */
export function takeBatch(
  items: Iterable<HistoryUploadItem>,
  maxBytes = HISTORY_SYNC_MAX_BYTES,
): HistorySyncBatch {
  const batch: HistorySyncBatch = { items: [], oversized: [] }
  let bytes = envelopeBytes
  for (const item of items) {
    const size = encoder.encode(JSON.stringify(item)).length
    const separator = batch.items.length ? 1 : 0
    if (envelopeBytes + size > HISTORY_SYNC_MAX_BYTES) batch.oversized.push(item)
    else if (separator && bytes + separator + size > maxBytes) break
    else {
      batch.items.push(item)
      bytes += separator + size
      if (batch.items.length === maxRecords) break
    }
  }
  return batch
}
