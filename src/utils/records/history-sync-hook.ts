import type { HistoryRecord } from './history-storage'
import { createLogger } from '@/utils/logger'
import { closeDeletions, noteDeletions } from './open-deletions'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'

/**
 * The way from the history lists to the cloud synchronisation, which stands above them and registers itself. What is
 * saved before that waits here.
 */
export interface HistorySync {
  /** Each hand-over carries the whole record: the newest takes the place of one that still waits. */
  queueSyncRecord(type: string, typeName: string, record: HistoryRecord): unknown
  /** The records have left their list and stand among the open deletions. */
  onRecordsDeleted(type: string, ids: readonly string[]): unknown
}

interface HandOver {
  type: string
  typeName: string
  record: HistoryRecord
  session: SessionToken
}

let service: HistorySync | undefined
let waiting: HandOver[] = []

const logger = createLogger('history-sync-hook')

/** A failure of the synchronisation is no failure of the list. */
function attempt(step: () => unknown): void {
  try {
    void Promise.resolve(step()).catch(() => {})
  } catch {
    // The next full upload brings the record.
  }
}

export function registerHistorySync(own: HistorySync): void {
  service = own
  const queued = waiting
  waiting = []
  for (const { type, typeName, record, session } of queued)
    if (isSessionCurrent(session)) attempt(() => own.queueSyncRecord(type, typeName, record))
  if (queued.length) logger.debug('sync buffered queue flushed:', queued.length)
}

export function handOverRecord(type: string, typeName: string, record: HistoryRecord): void {
  if (service) attempt(() => service!.queueSyncRecord(type, typeName, record))
  else waiting.push({ type, typeName, record, session: captureSession() })
}

/**
 * Takes records out of their list, and off the server now or as soon as it can be reached. False when storage refused: then
 * all stays as it was, and the user should hear so.
 */
export function deleteAndTell(type: string, ids: readonly string[], write: () => boolean): boolean {
  // The list comes last: where there is no room to note the deletion, there is none to put the records back either.
  if (!noteDeletions(type, ids)) return false
  if (!write()) {
    closeDeletions(type, ids)
    return false
  }
  waiting = waiting.filter((each) => each.type !== type || !ids.includes(String(each.record.id)))
  attempt(() => service?.onRecordsDeleted(type, ids))
  return true
}
