import type { HistoryRecord } from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent, safeSet, type SessionToken } from '@/utils/storage/safe-storage'
import { uploadRecords } from './history-upload'

/**
 * Records that were just saved, by name: they go out together once nothing has been saved for a moment. What still
 * waits when the app ends goes out with the next synchronisation, since the device knows what the server has.
 */

const pauseMs = 3000

export const lastSyncKey = '_history_last_sync_ts'

/** False when storage refused. */
export const markSynced = (session: SessionToken): boolean => safeSet(lastSyncKey, Date.now(), { session })

interface Queued {
  type: string
  id: string
}

let queue: Queued[] = []
let onSent: (isSent: boolean) => void = () => {}

/** What couldn't be sent waits for the next synchronisation of everything; whoever plans those listens here. */
export const onQueueSent = (listener: typeof onSent): void => void (onSent = listener)

let timer: ReturnType<typeof setTimeout> | undefined

export function queueSyncRecord(
  type: string,
  _typeName: string,
  { id }: HistoryRecord,
): { success: true; queued: true } | undefined {
  if (captureSession().account === 'guest' || id === undefined) return undefined
  queueNames(type, [String(id)])
  return { success: true, queued: true }
}

/** Also those of records that were deleted. */
export function queueNames(type: string, ids: readonly string[]): void {
  for (const id of ids) queue.push({ type, id })
  clearTimeout(timer)
  timer = setTimeout(() => void flushQueue(), pauseMs)
}

/** At once, when the app is about to leave the screen. */
export async function flushQueue(): Promise<void> {
  clearTimeout(timer)
  if (!queue.length) return
  const session = captureSession()
  const sent = queue
  queue = []
  const { success, reason } = await uploadRecords(session, {
    types: new Set(sent.map(({ type }) => type)),
    ids: new Set(sent.map(({ id }) => id)),
  })
  if (!isSessionCurrent(session)) return
  if (success && !queue.length) markSynced(session)
  // A record that is too large will be so next time as well.
  onSent(success || reason === 'record_too_large')
}

export function clearQueue(): void {
  clearTimeout(timer)
  queue = []
}
