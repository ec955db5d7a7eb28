import {
  readHistoryUploadAnswer,
  type HistoryDeletion,
  type HistorySyncItem,
  type HistoryUploadAnswer,
  type HistoryUploadItem,
} from '@contracts/records/history-sync'
import { fingerprintOf } from '@contracts/records/fingerprint'
import { storage } from '@/host/storage'
import { historyRegistry, recordInfo, type HistoryRegistryEntry } from '@/utils/records/history-registry'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { logWithSource } from '@/utils/logger'
import type { RecordRemap } from '@/utils/records/record-content'
import { isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { apiClient } from '@/services/api/cloud-adapter'
import { isUnanswered } from '@/services/api/rest-client'
import { reportBug } from '@/utils/app/crash-reporter'
import { HISTORY_SYNC_MAX_BYTES, takeBatch, type HistorySyncBatch } from './history-batches'
import { closeSent, deleteAnew, listDeletions } from './history-deletions'
import { applyRecordMappings } from './history-remap'
import { historySender } from './history-sender'
import {
  differencesOf,
  fingerprintIn,
  isSentAgain,
  knowledgeOf,
  newestHeard,
  readLists,
  readSyncState,
  rememberDeletion,
  withLostAgain,
  writeSyncState,
  type SyncState,
} from './history-sync-state'
import { inTurn } from './history-turns'

/** Sends the records that somebody has worked on, and tells what he has deleted. What goes out is read at that moment, never kept ready. */

const timeoutMs = 20_000

/** All records unless given. */
export interface UploadScope {
  types?: ReadonlySet<string>
  ids?: ReadonlySet<string>
}

export interface UploadResult {
  success: boolean
  reason?: string
  /** Why the server won't take some, however often they are sent, in words for the user. */
  refusal?: string
  /** Records that the server has taken, and those that it still lacks. */
  synced: number
  pending: number
}

/**
 * Accounts of which an upload went unanswered, or a full device couldn't keep the new ids of the answer: the server may
 * have more than this device knows. A cast that got its new id there would come back as a second one, so nothing is
 * fetched before all has been sent once more.
 */
const unanswered = new Set<string>()

export const isUploadUnanswered = ({ account }: SessionToken): boolean => unanswered.has(account)

/**
 * On a weak network a full batch would never be through in time, however often it is sent. After a failure smaller ones
 * go out until the app starts anew.
 */
const leastBytes = 256 * 1024
let batchBytes = HISTORY_SYNC_MAX_BYTES

/** Changes when the server turns out to have been put back from a copy, and later on with each of its starts. */
const putBackIn = ({ keptUntil, starts }: SyncState) => keptUntil && `${keptUntil} ${starts}`

/** One walk through the lists, batch by batch. Between two batches the lists may change. */
class Walk {
  /** Whatever was sent or refused isn't tried again. */
  readonly #handled = new Set<string>()
  #listsDone = 0
  #putBack = putBackIn(readSyncState())

  constructor(private scope: UploadScope) {}

  #nameOf = (type: string, id: number | string) => `${type}:${id}`

  nextBatch(): HistorySyncBatch {
    const batch = takeBatch(this.changedItems(), batchBytes)
    for (const { type, id } of [...batch.items, ...batch.oversized]) this.#handled.add(this.#nameOf(type, id))
    return batch
  }

  /** What was deleted here, and the records that the server lacks. */
  *changedItems(): Generator<HistoryUploadItem> {
    const state = readSyncState()
    if (putBackIn(state) !== this.#putBack) {
      // Nobody may come back to the app for hours, so the next cast brings along all that the server has lost.
      this.#putBack = putBackIn(state)
      this.#listsDone = 0
      this.scope = {}
    }
    const { types, ids } = this.scope
    const deletions = listDeletions(state)
    const isOpen = ({ type, id }: HistoryDeletion) =>
      (!types || types.has(type)) &&
      (!ids || ids.has(String(id))) &&
      !this.#handled.has(this.#nameOf(type, id))
    yield* deletions.filter(isOpen)
    const deleted = new Set(deletions.map(({ type, id }) => this.#nameOf(type, id)))
    for (const [index, entry] of historyRegistry.entries()) {
      if (index < this.#listsDone || (types && !types.has(entry.type))) continue
      const isAsked = ({ id }: HistoryRecord) =>
        id !== undefined &&
        (!ids || ids.has(String(id))) &&
        !this.#handled.has(this.#nameOf(entry.type, id)) &&
        !deleted.has(this.#nameOf(entry.type, id))
      for (const record of differencesOf(state, entry, isAsked).changed) {
        const id = record.id!
        const isAgain = isSentAgain(state, entry.type, record)
        yield {
          ...itemOf(entry, record, id),
          ...knowledgeOf(state, entry.type, id),
          ...(isAgain ? { isAgain } : { of: fingerprintIn(state, entry.type, id) }),
        }
      }
      this.#listsDone = index + 1
    }
  }
}

/** By the sender's name the server knows a record again that it has renumbered while the answer got lost. */
export const isAllSent = (): boolean => new Walk({}).changedItems().next().done === true

const itemOf = (
  entry: HistoryRegistryEntry,
  record: HistoryRecord,
  id: number | string,
): HistorySyncItem => ({
  id,
  type: entry.type,
  typeName: entry.storedName,
  title: uploadTitle(entry, record),
  summary: recordInfo(entry, record),
  data: record,
})

function uploadTitle({ titleField = '' }: HistoryRegistryEntry, record: HistoryRecord): string {
  const { name, matter, occupy, subject, question } = record
  const texts = [record[titleField], name, matter, occupy, subject, question]
  return texts.map((text) => String(text ?? '').trim()).find(Boolean) ?? ''
}

export async function uploadRecords(session: SessionToken, scope: UploadScope = {}): Promise<UploadResult> {
  if (!scope.ids) await readLists(scope.types)
  const walk = new Walk(scope)
  const result: UploadResult = { success: false, synced: 0, pending: 0 }
  if (!scope.types && !scope.ids) unanswered.delete(session.account)

  /** Answers whether there may be more to send. */
  async function sendNext(): Promise<boolean> {
    const { items, oversized } = walk.nextBatch()
    if (oversized.length) {
      warn('记录保留在本机，未能上传:', 'record_too_large', oversized.length)
      result.reason ??= 'record_too_large'
      result.pending += oversized.length
    }
    if (!items.length) return false
    const failure = await sendBatch(items, session)
    if (!failure) {
      result.synced += items.filter(({ data }) => data).length
      return true
    }
    warn('批次同步失败:', failure.reason)
    result.reason = failure.reason
    result.refusal ??= failure.refusal
    result.pending += items.length
    if (failure.isUnanswered || failure.isTooLarge) batchBytes = Math.max(batchBytes / 8, leastBytes)
    if (!failure.isUnanswered) return true
    // The other batches would only wait for nothing.
    unanswered.add(session.account)
    result.pending += [...walk.changedItems()].length
    return false
  }

  while (await inTurn(session, async () => isSessionCurrent(session) && sendNext()));
  if (!isSessionCurrent(session)) result.reason = 'account_changed'
  return { ...result, success: !result.reason }
}

const warn = (message: string, ...values: unknown[]) =>
  logWithSource('warn', 'services/history-upload', `[history-sync] ${message}`, ...values)

interface BatchFailure {
  reason: string
  refusal?: string
  isUnanswered?: boolean
  /** Many proxies let through 1 MB at most. */
  isTooLarge?: boolean
}

/** Nothing when the server has the batch, and the device has followed it. */
async function sendBatch(
  items: HistoryUploadItem[],
  session: SessionToken,
): Promise<BatchFailure | undefined> {
  const state = readSyncState()
  const { result } = await apiClient.callServerAPI(
    '/paipan/history-sync',
    { records: items, sender: historySender(), heard: newestHeard(state), starts: state.starts },
    'POST',
    {
      timeout: timeoutMs,
      expectedUserId: session.account,
      isCurrentSession: () => isSessionCurrent(session),
    },
  )
  if (!result.success)
    return {
      reason: 'upload_failed',
      refusal: result.code === 400 ? result.msg : undefined,
      isUnanswered: isUnanswered(result.code),
      isTooLarge: result.code === 413,
    }
  const answer = readAnswer(result.data)
  if (!answer || answer.failed || (answer.total ?? items.length) !== items.length)
    return { reason: 'upload_failed' }
  // Another tab may have deleted something meanwhile: with its list of before, that would pass for a new cast.
  await storage.settled()
  const changed = items.filter((item): item is HistorySyncItem => item.data !== null)
  const { reason, remapped } = applyRecordMappings(answer.recordMappings, changed, session)
  if (reason === 'storage_failed') unanswered.add(session.account)
  const isNoted = rememberSent(items, answer, remapped, session)
  // Only the note tells of these deletions, should the server be put back once more.
  const isForgotten = !isNoted && items.some(({ data }) => !data)
  if (isForgotten || !closeSent(items, session)) return { reason: 'storage_failed' }
  return reason && { reason }
}

function readAnswer(data: unknown): HistoryUploadAnswer | undefined {
  try {
    return readHistoryUploadAnswer(data)
  } catch (error) {
    reportBug(error)
    return undefined
  }
}

function rememberSent(
  items: HistoryUploadItem[],
  { recordMappings: mappings, revision, newest = revision, starts }: HistoryUploadAnswer,
  remapped: readonly RecordRemap[],
  session: SessionToken,
): boolean {
  let state = readSyncState()
  if (revision && revision < newestHeard(state)) {
    // At once: what it takes from now on has revisions that nothing tells from those it has lost.
    deleteAnew(revision)
    state = withLostAgain(state, { keptUntil: revision, starts })
  }
  state.heard = Math.max(newestHeard(state), newest)
  state.starts = starts
  const isOf = (item: HistoryUploadItem) => (each: Pick<RecordRemap, 'type' | 'oldId'>) =>
    each.type === item.type && String(each.oldId) === String(item.id)
  for (const item of items) {
    const remap = remapped.find(isOf(item))
    // Somebody worked on the record while it was on its way: it goes out again.
    if (!remap && mappings.some(isOf(item))) continue
    const ofType = (state.records[item.type] ??= {})
    delete ofType[item.id]
    if (item.data === null) rememberDeletion(state, { ...item, revision: newest })
    if (item.data === null || (remap && !remap.record)) continue
    const id = remap ? Number(remap.newId) : item.id
    // The server's copy was here before, and took the place of the one that was sent.
    if (remap && ofType[id]) continue
    ofType[id] = [fingerprintOf({ ...item.data, id }), item.revision ?? null, newest]
  }
  return writeSyncState(state, session)
}
