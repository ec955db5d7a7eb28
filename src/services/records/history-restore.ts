import type { JsonRecord } from '@contracts/read'
import { fingerprintOf } from '@contracts/records/fingerprint'
import { events } from '@/host/events'
import { pauses } from '@/host/frames'
import { storage } from '@/host/storage'
import { reportBug } from '@/utils/app/crash-reporter'
import { historyEntryOfType, historyRegistry } from '@/utils/records/history-registry'
import {
  findHistoryRecords,
  getHistoryRecords,
  historyMaxBytes,
  markAiAnalysis,
  sortRecordsNewestFirst,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { logWithSource } from '@/utils/logger'
import { listOpenDeletions } from '@/utils/records/open-deletions'
import { hasEqualContent, isSameCast } from '@/utils/records/record-content'
import { isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { writeTogether } from '@/utils/storage/written-together'
import {
  FetchFailure,
  fetchHistoryChanges,
  putBackReason,
  type HistoryChanges,
  type RecordVersion,
  type RecordVersions,
} from './history-changes'
import { deleteAnew } from './history-deletions'
import { applyRecordMappings } from './history-remap'
import { renewHistorySender } from './history-sender'
import {
  announced,
  differencesOf,
  fingerprintIn,
  isInStep,
  newestHeard,
  readLists,
  readSyncState,
  rememberDeletion,
  syncStateKey,
  withLostAgain,
  writeSyncState,
  type SyncState,
  type SyncedRecord,
} from './history-sync-state'
import { inTurn } from './history-turns'
import { isAllSent, isUploadUnanswered } from './history-upload'

/** Brings what other devices did with the account's records. What somebody is working on here is never replaced. */

export interface RestoreResult {
  success: boolean
  reason?: string
  /** Records that are new on this device. */
  restored: number
  /** Records that were here, and that other devices have changed or deleted. */
  backfilled: number
  /** What the server had to tell, and what it sent. */
  total: number
  fetched: number
  failedTypes: string[]
  unsupportedTypes: string[]
}

export const restoreRecords = (session: SessionToken): Promise<RestoreResult> =>
  inTurn(session, async () => {
    const result: RestoreResult = {
      success: false,
      restored: 0,
      backfilled: 0,
      total: 0,
      fetched: 0,
      failedTypes: [],
      unsupportedTypes: [],
    }
    // On a new phone thousands may be on their way.
    const isFirst = !readSyncState().revision
    let hasFailed = true
    if (isFirst) events.emit('first-records', { isFetching: true })
    try {
      if (!isSessionCurrent(session)) throw new FetchFailure('account_changed')
      if (isUploadUnanswered(session)) throw new FetchFailure('upload_failed')
      await restore(session, result)
      hasFailed = false
      const { failedTypes, unsupportedTypes } = result
      const reason = failedTypes.length
        ? 'storage_failed'
        : unsupportedTypes.length
          ? 'unsupported_types'
          : ''
      return { ...result, success: !reason, ...(reason && { reason }) }
    } catch (error) {
      if (error instanceof FetchFailure) {
        if (error.reason === putBackReason) {
          deleteAnew(error.keptUntil)
          writeSyncState(withLostAgain(readSyncState(), error), session)
        }
        return { ...result, reason: error.reason }
      }
      if (!reportBug(error))
        logWithSource('warn', 'services/history-restore', '[history-sync] 恢复失败:', error)
      return { ...result, reason: 'error' }
    } finally {
      if (isFirst)
        events.emit('first-records', { isFetching: false, hasFailed: hasFailed && isSessionCurrent(session) })
    }
  })

async function restore(session: SessionToken, result: RestoreResult): Promise<void> {
  const known = readSyncState()
  const hasLost = historyRegistry.some((entry) => differencesOf(known, entry).hasLost)
  // From 1 on and not from 0, or the server wouldn't tell what others have deleted. Only a new device needn't know.
  const all = Object.keys(known.records).length ? 1 : 0
  const since = hasLost ? all : known.revision || all
  const changes = await fetchHistoryChanges(
    { since, heard: newestHeard(known), starts: known.starts },
    session,
  )
  result.total = changes.total
  result.fetched = changes.fetched
  const pause = pauses()
  await announceNew(changes.versions, session)
  let isComplete = true
  for (const [type, versions] of changes.versions) {
    const key = historyEntryOfType(type)?.key
    if (!key) {
      result.unsupportedTypes.push(type)
      continue
    }
    // What somebody does meanwhile, here or in another tab, stands in the lists and the state that are read then.
    await pause()
    await storage.settled()
    if (!isSessionCurrent(session)) throw new FetchFailure('account_changed')
    isComplete = takeChanges(type, key, versions, readStateAfter(changes), session, result) && isComplete
  }
  await pause()
  const state = readStateAfter(changes)
  // What was left alone is fetched once more next time, when it has been sent or is as it was; and everything is, when
  // records came from elsewhere meanwhile.
  const isTrusted = state.revision === known.revision
  const isAll = isComplete && isTrusted && !result.failedTypes.length && !result.unsupportedTypes.length
  if (isAll) state.revision = changes.revision
  const isKept = JSON.stringify(state) === JSON.stringify(known) || writeSyncState(state, session)
  if (result.restored + result.backfilled) events.emit('account-records-imported', { session })
  // Another tab may not hear of the new name without the state: on a full disk only the name would get through.
  await storage.settled()
  await readLists()
  if (isAll && isKept && isAllSent()) renewHistorySender(session)
}

/** Also when only a part can be kept. */
function readStateAfter({ heard, starts }: HistoryChanges): SyncState {
  const state = readSyncState()
  return { ...state, heard: Math.max(newestHeard(state), heard), starts }
}

/** Brings what the server told into one list. False when a part of it has to come once more. */
function takeChanges(
  type: string,
  key: string,
  versions: ReadonlyMap<string, RecordVersion>,
  state: SyncState,
  session: SessionToken,
  result: RestoreResult,
): boolean {
  const { list, synced, restored, renewed, gone, isComplete } = mergeList(
    type,
    getHistoryRecords(key),
    versions,
    state,
  )
  const before = withoutAnnounced(state.records[type])
  state.records[type] = synced
  // Together, or an old version would later pass for something that was written here.
  const writes = [[key, list] as const, [syncStateKey, state] as const]
  const hasNews = restored + renewed > 0
  if (hasNews && !writeTogether(writes, { maxSize: historyMaxBytes, session }).written) {
    state.records[type] = before
    writeSyncState(state, session)
    result.failedTypes.push(type)
    return false
  }
  result.restored += restored
  result.backfilled += renewed + gone.length
  const isDropped = dropRecords(type, gone, versions, state, session)
  // A full phone keeps nothing of this list, and may still have room for what was fetched up to where.
  const isNoted = (hasNews && !gone.length) || writeSyncState(state, session)
  return isComplete && isDropped && isNoted
}

/**
 * New records are noted before they come: an app that ends in between fetches them again, and doesn't take them for casts
 * of its own. A full disk refuses a write only after it was answered, so this one has to be through first.
 */
async function announceNew(versions: RecordVersions, session: SessionToken): Promise<void> {
  const state = readSyncState()
  let hasNew = false
  for (const [type, ofType] of versions) {
    const key = historyEntryOfType(type)?.key
    const known = state.records[type] ?? {}
    const unknown = [...ofType].filter(([id, { record }]) => record && !known[id])
    if (!key || !unknown.length) continue
    const ids = new Set(unknown.map(([id]) => id))
    const present = new Set(
      findHistoryRecords(key, ({ id }) => ids.has(String(id))).map(({ id }) => String(id)),
    )
    const added = unknown.filter(([id]) => !present.has(id))
    state.records[type] = { ...known, ...announcements(added) }
    hasNew ||= added.length > 0
  }
  if (hasNew) writeSyncState(state, session)
  await storage.settled()
  if (!isSessionCurrent(session)) throw new FetchFailure('account_changed')
}

const announcements = (added: [id: string, version: RecordVersion][]) =>
  Object.fromEntries(
    added.map(([id, { revision, changedAt }]) => [
      id,
      [announced, revision || null, changedAt] as SyncedRecord,
    ]),
  )

const withoutAnnounced = (records: Record<string, SyncedRecord> = {}) =>
  Object.fromEntries(Object.entries(records).filter(([, [fingerprint]]) => fingerprint !== announced))

interface MergedList {
  list: HistoryRecord[]
  synced: Record<string, SyncedRecord>
  restored: number
  renewed: number
  /** Deleted elsewhere, and still here. */
  gone: HistoryRecord[]
  /** False when a record was left out, since somebody is working on it or has deleted it. */
  isComplete: boolean
}

function mergeList(
  type: string,
  present: HistoryRecord[],
  versions: ReadonlyMap<string, RecordVersion>,
  state: SyncState,
): MergedList {
  const deletedHere = new Set(listOpenDeletions()[type])
  const records = new Map(present.map((record) => [String(record.id), record]))
  const unnumbered = present.filter(({ id }) => isNaN(Number(id)))
  // Another tab has sent it, and this one learns its number when it sends it again. The server keeps the time of a text id.
  const isToSend = (id: string, record: JsonRecord) =>
    unnumbered.some((each) => parseInt(String(each.id), 10) === Number(id) && isSameCast(each, record))
  const synced = withoutAnnounced(state.records[type])
  const added: HistoryRecord[] = []
  const renewed = new Map<HistoryRecord, HistoryRecord>()
  const gone: HistoryRecord[] = []
  let isComplete = true
  for (const [id, { record, revision, changedAt }] of versions) {
    if (record && !records.has(id) && isToSend(id, record)) {
      isComplete = false
      continue
    }
    if (deletedHere.has(id)) {
      // Perhaps another device's cast of the same moment: it may come once the deletion is through.
      isComplete &&= !record
      continue
    }
    const local = records.get(id)
    const isFree = !local || isInStep(state, type, local)
    const own = record && (local ? agreedRecord(local, record, isFree) : record)
    if (own) {
      markAiAnalysis(own)
      synced[id] = [fingerprintOf(own), revision || null, changedAt]
      if (!local) added.push(own)
      else if (own !== local) renewed.set(local, own)
    } else if (!isFree) isComplete = false
    else if (local) gone.push(local)
    else delete synced[id]
  }
  const list = [...present.map((record) => renewed.get(record) ?? record), ...added]
  return {
    list: sortRecordsNewestFirst(list),
    synced,
    restored: added.length,
    renewed: renewed.size,
    gone,
    isComplete,
  }
}

/** Null when the two differ, and the local one isn't free to be replaced. */
function agreedRecord(local: HistoryRecord, record: JsonRecord, isFree: boolean): HistoryRecord | null {
  if (hasEqualContent(local, record)) return local
  if (isFree) return record
  const { aiChatHistory } = record
  const withChat = { ...local, aiChatHistory, hasAiAnalysis: true }
  const hasChat = Array.isArray(local.aiChatHistory) && local.aiChatHistory.length > 0
  return !hasChat && hasEqualContent(withChat, record) ? withChat : null
}

/** Open pages hear that their record is gone. */
function dropRecords(
  type: string,
  gone: readonly HistoryRecord[],
  versions: ReadonlyMap<string, RecordVersion>,
  state: SyncState,
  session: SessionToken,
): boolean {
  const items = gone.map((data) => ({ type, id: data.id!, data }))
  const mappings = items.map(({ id }) => {
    return { kind: 'history' as const, type, oldId: String(id), newId: String(id), deleted: true }
  })
  const { success } = applyRecordMappings(mappings, items, session)
  if (!success) return false
  for (const { id } of items) {
    const of = fingerprintIn(state, type, id)
    delete state.records[type]?.[id]
    rememberDeletion(state, { type, id, revision: versions.get(String(id))!.revision, of })
  }
  return true
}
