import { events } from '@/host/events'
import { historyRegistry } from '@/utils/records/history-registry'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { registerHistorySync } from '@/utils/records/history-sync-hook'
import { logWithSource } from '@/utils/logger'
import { noteDeletions } from '@/utils/records/open-deletions'
import {
  captureSession,
  currentAccountId,
  isSessionCurrent,
  safeGet,
  type SessionToken,
} from '@/utils/storage/safe-storage'
import { registerSessionHooks, type HistorySyncResult } from '@/utils/account/session-hooks'
import { reportBug } from '@/utils/app/crash-reporter'
import { hasRecordsToImport, importMergedAccountRecords, type ImportResult } from './account-merge'
import { sendUnsentCases } from './case-sync'
import { putBackReason } from './history-changes'
import { clearQueue, lastSyncKey, markSynced, queueNames, queueSyncRecord } from './history-queue'
import { learnJoinedAccounts } from './joined-accounts'
import { restoreRecords, type RestoreResult } from './history-restore'
import { readSyncState } from './history-sync-state'
import { uploadRecords, type UploadResult } from './history-upload'

/**
 * Keeps the casts of the signed-in user in step with his other devices. First goes what was
 * deleted and changed here, so that nothing fetched afterwards brings it back; then comes what others did.
 */

export { HISTORY_SYNC_MAX_BYTES } from './history-batches'
export { queueSyncRecord } from './history-queue'

export interface SmartSyncResult extends HistorySyncResult, Partial<Omit<RestoreResult, 'success'>> {
  synced?: number
  sourceResult?: ImportResult
  uploadResult?: UploadResult
  restoreResult?: RestoreResult
}

const notLoggedIn = { success: false, reason: 'not_logged_in' }
const accountChanged = { success: false, reason: 'account_changed' }

const isGuest = () => currentAccountId() === 'guest'

/** Nothing calls it yet. */
export const getLastSyncTime = (): number => safeGet(lastSyncKey, 0)

/** Sends what the server lacks, of all records or of those with the given ids. */
export async function syncAllToServer(
  session: SessionToken = captureSession(),
  { ids, updateLastSync = true }: { ids?: ReadonlySet<string>; updateLastSync?: boolean } = {},
): Promise<HistorySyncResult & Partial<UploadResult>> {
  if (isGuest()) return notLoggedIn
  const result = await uploadRecords(session, { ids })
  if (!result.success || ids || !updateLastSync || markSynced(session)) return result
  return { ...result, success: false, reason: 'storage_failed' }
}

/** Nothing calls it yet. */
export const restoreFromServer = async (
  session: SessionToken = captureSession(),
): Promise<HistorySyncResult & Partial<RestoreResult>> => (isGuest() ? notLoggedIn : restoreRecords(session))

// ---- Everything together ----

interface Run {
  session: SessionToken
  result: Promise<SmartSyncResult>
  /** Somebody changed the account meanwhile and wants to see the outcome. */
  followUp?: Promise<SmartSyncResult>
}

let running: Run | undefined

/** Who comes while a run is going gets its result; with `afterCurrent` that of one more, which all then share. */
export function smartSync({ afterCurrent = false } = {}): Promise<SmartSyncResult> {
  if (isGuest()) return Promise.resolve(notLoggedIn)
  if (!running || !isSessionCurrent(running.session)) return start(captureSession())
  const { session, result } = running
  if (afterCurrent)
    running.followUp ??= result.then(() => (isSessionCurrent(session) ? start(session) : accountChanged))
  return running.followUp ?? result
}

function start(session: SessionToken): Promise<SmartSyncResult> {
  const run: Run = {
    session,
    result: synchronise(session).finally(() => {
      if (running === run) running = undefined
    }),
  }
  running = run
  return run.result
}

async function synchronise(session: SessionToken): Promise<SmartSyncResult> {
  let uploadResult = await uploadRecords(session)
  async function restore(): Promise<RestoreResult> {
    let result = await restoreRecords(session)
    // Twice where the server was put back once more before this device heard of the first time.
    for (let rounds = 0; rounds < 2 && result.reason === putBackReason; rounds += 1) {
      uploadResult = await uploadRecords(session)
      result = await restoreRecords(session)
    }
    return result
  }
  let sourceResult: ImportResult | undefined
  if (!(await learnJoinedAccounts(session)))
    sourceResult = { success: false, reason: 'joined_accounts_unknown', importedKeys: 0 }
  else if (hasRecordsToImport()) {
    // The joined account's records come with their ids; what the device still has of them is compared with those.
    const restoreResult = await restore()
    if (!restoreResult.success) return { ...restoreResult, uploadResult, restoreResult }
    sourceResult = importSources()
    uploadResult = await uploadRecords(session)
  }
  const restoreResult = await restore()
  if (restoreResult.success) await sendUnsentCases(session)
  if (!isSessionCurrent(session)) return accountChanged
  const failure = [restoreResult, sourceResult, uploadResult].find((result) => result?.success === false)
  const isStamped = !failure && markSynced(session)
  if (isStamped) events.emit('records-in-step')
  return {
    ...restoreResult,
    success: isStamped,
    reason: isStamped ? undefined : (failure?.reason ?? 'storage_failed'),
    synced: uploadResult.synced,
    sourceResult,
    uploadResult,
    restoreResult,
  }
}

function importSources(): ImportResult {
  try {
    return importMergedAccountRecords()
  } catch (error) {
    if (!reportBug(error))
      logWithSource(
        'warn',
        'services/history-sync-service',
        '[history-sync] 合并账号本机资料导入失败:',
        error,
      )
    return { success: false, reason: 'source_import_failed', importedKeys: 0 }
  }
}

// ---- Deleting ----

/**
 * For records that are gone from their list. `removeHistoryRecords` does both, and is the one to use.
 * Nothing calls it yet.
 */
export async function deleteRecordFromServer(
  id: number | string | undefined,
  { type }: { type: string },
): Promise<void> {
  if (id === undefined || isGuest()) return
  noteDeletions(type, [String(id)])
  await uploadRecords(captureSession(), { types: new Set([type]), ids: new Set([String(id)]) })
}

/** The same for a list that was emptied, or for all. What other devices have cast since stays. Nothing calls it yet. */
export async function clearServerHistory(type?: string): Promise<void> {
  if (isGuest()) return
  const { records } = readSyncState()
  for (const entry of historyRegistry.filter((each) => !type || each.type === type)) {
    const present = new Set(getHistoryRecords(entry.key).map(({ id }) => String(id)))
    noteDeletions(
      entry.type,
      Object.keys(records[entry.type] ?? {}).filter((id) => !present.has(id)),
    )
  }
  await uploadRecords(captureSession(), { types: type ? new Set([type]) : undefined })
}

/** On every login and logout. */
export function clearPendingSync(): void {
  clearQueue()
  running = undefined
}

registerSessionHooks({ clearPendingSync })
registerHistorySync({ queueSyncRecord, onRecordsDeleted: queueNames })
