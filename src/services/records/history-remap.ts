import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import type { HistorySyncItem, UploadMapping } from '@contracts/records/history-sync'
import { events } from '@/host/events'
import { decodeQuery, pages } from '@/host/pages'
import { recordMappingsKey } from '@/utils/cases/case-flow'
import { readCases, type CaseRecord } from '@/utils/cases/case-registry'
import { casesWithCasts } from '@/utils/cases/kept-casts'
import { caseListsOfCasts } from '@/utils/cases/record-lists'
import { historyEntryOfType } from '@/utils/records/history-registry'
import { historyMaxBytes, type HistoryRecord } from '@/utils/records/history-storage'
import { moveDeletion } from '@/utils/records/open-deletions'
import { hasEqualContent, type RecordIdMapping, type RecordRemap } from '@/utils/records/record-content'
import { isSessionCurrent, mergeStoredValues, safeGet, type SessionToken } from '@/utils/storage/safe-storage'
import { writeTogether } from '@/utils/storage/written-together'
import { aiTasksStorageKey, movedAiTasks, recordChartKey } from '@/services/readings/ai-tasks'
import { isInStep, readSyncState } from './history-sync-state'

/**
 * The server may keep a record under another id, or no longer have it. Everything on the device that names the record
 * then moves in one go: its list, its case, its AI chat, the ids kept of joined accounts, and the open pages.
 */

export const qimenChatsKey = 'qimenAiChatMap'

export interface RemapResult {
  success: boolean
  reason?: RemapFailure
  remapped: RecordRemap[]
}

type RemapFailure =
  | 'account_changed'
  | 'invalid_record_mapping'
  /** Another cast of the device has a new id: that record keeps its old one, all others have moved. */
  | 'record_mapping_conflict'
  | 'storage_failed'

/** Values that are going to be written, by key. Reading sees what was changed before. */
class Draft {
  readonly changed = new Map<string, unknown>()

  set = (key: string, value: unknown) => void this.changed.set(key, value)

  read = (key: string): unknown => (this.changed.has(key) ? this.changed.get(key) : safeGet(key))

  list = <Row extends HistoryRecord>(key: string): Row[] => rowsIn(this.read(key))

  object(key: string): JsonRecord {
    const stored = this.read(key)
    return isRecord(stored) ? stored : {}
  }
}

const isId = (id: unknown) => (record: { id?: unknown }) => String(record.id) === String(id)

/** `sent` holds the records as they went to the server. */
export function applyRecordMappings(
  mappings: readonly UploadMapping[],
  sent: readonly Pick<HistorySyncItem, 'type' | 'id' | 'data'>[],
  session: SessionToken,
): RemapResult {
  const failed = (reason: RemapFailure): RemapResult => ({ success: false, reason, remapped: [] })
  if (!isSessionCurrent(session)) return failed('account_changed')
  const draft = new Draft()
  const remapped: RecordRemap[] = []
  let hasConflict = false
  for (const mapping of mappings) {
    const { type, oldId, newId, deleted } = mapping
    const entry = historyEntryOfType(type)
    const item = sent.find((each) => each.type === type && isId(oldId)(each))
    if (!entry || !item) return failed('invalid_record_mapping')
    if (oldId === newId && !deleted) continue
    const list = draft.list(entry.key)
    const local = list.find(isId(oldId))
    const other = list.find(isId(newId))
    const record = local && !deleted ? renumbered(local, mapping, other) : undefined
    if (record === null) {
      hasConflict = true
      continue
    }
    moveJoinedIds(draft, mapping)
    if (!deleted) moveDeletion(type, oldId, newId, session)
    // Somebody has worked on it since it was sent: when it goes out again, it lives again.
    if (!local || (deleted && !hasEqualContent(local, item.data))) continue
    draft.set(
      entry.key,
      list.flatMap((each) => (each === local ? (record ?? []) : each === other ? [] : each)),
    )
    remapped.push({
      ...mapping,
      storageKey: entry.key,
      previousRecord: local,
      record,
      detached: !record || (record === other && !hasEqualContent(other, local)),
    })
    if (!record) {
      for (const [key, cases] of casesWithCasts(entry.type, [local], (name) => draft.list<CaseRecord>(name)))
        draft.set(key, cases)
      continue
    }
    moveCaseLinks(draft, mapping)
    moveReadings(draft, entry.key, mapping)
    if (type === 'qimen') moveChat(draft, mapping)
  }
  if (!writeTogether(draft.changed, { maxSize: historyMaxBytes, session }).written)
    return failed('storage_failed')
  if (remapped.length) {
    remapOpenPageRecordIds(remapped)
    events.emit('history-records-remapped', { session, records: remapped })
  }
  return hasConflict
    ? { success: false, reason: 'record_mapping_conflict', remapped }
    : { success: true, remapped }
}

/** Null when the record that has the new id already is another cast. */
function renumbered(
  local: HistoryRecord,
  { type, newId, unchanged }: UploadMapping,
  other: HistoryRecord | undefined,
): HistoryRecord | null {
  const record = { ...local, id: Number(newId) }
  if (!other) return record
  if (unchanged || hasEqualContent(other, local)) return other
  // An earlier answer got lost, or a guest's list was claimed once more: the server's copy is here already, and others
  // may have worked on it. What only the own one says has just been sent, and comes with the next restore.
  const state = readSyncState()
  if (state.records[type]?.[newId] === undefined) return null
  return isInStep(state, type, other) ? { ...other } : (mergeStoredValues(other, record) as HistoryRecord)
}

/** What is known of a joined account's records leads to where they are now. */
function moveJoinedIds(draft: Draft, { type, oldId, newId }: UploadMapping): void {
  const sources = Object.entries(draft.object(recordMappingsKey)) as [string, RecordIdMapping[]][]
  const isMoved = (each: RecordIdMapping) =>
    each.kind === 'history' && each.type === type && String(each.newId) === oldId
  if (!sources.some(([, mappings]) => mappings.some(isMoved))) return
  const moved = sources.map(([source, mappings]) => [
    source,
    mappings.map((each) => (isMoved(each) ? { ...each, newId } : each)),
  ])
  draft.set(recordMappingsKey, Object.fromEntries(moved))
}

function moveCaseLinks(draft: Draft, { type, oldId, newId }: UploadMapping): void {
  const isLinked = ({ historyRecordId }: HistoryRecord) => String(historyRecordId) === oldId
  for (const key of caseListsOfCasts(type)) {
    if (!readCases(key).some(isLinked)) continue
    const cases = draft.list(key)
    draft.set(
      key,
      cases.map((each) => (isLinked(each) ? { ...each, historyRecordId: Number(newId) } : each)),
    )
  }
}

/** Of which the AI still writes the answer. */
function moveReadings(draft: Draft, listKey: string, { oldId, newId }: UploadMapping): void {
  const [from, to] = [oldId, newId].map((id) => recordChartKey(listKey, id))
  const tasks = movedAiTasks(draft.read(aiTasksStorageKey), from!, to!)
  if (tasks) draft.set(aiTasksStorageKey, tasks)
}

function moveChat(draft: Draft, { oldId, newId }: UploadMapping): void {
  const { [`record:${oldId}`]: chat, ...others } = draft.object(qimenChatsKey)
  if (chat !== undefined && !(`record:${newId}` in others))
    draft.set(qimenChatsKey, { ...others, [`record:${newId}`]: chat })
}

/** Pages that show a record hold its id, in their address or among their data. */
export function remapOpenPageRecordIds(remaps: readonly RecordRemap[]): void {
  for (const { options, vm } of pages.stack())
    for (const holder of [options, vm?.$data as JsonRecord | undefined]) {
      if (!holder?.historyRecordId) continue
      const [key, id] = [holder.historyStorageKey, holder.historyRecordId].map((value) =>
        decodeQuery(String(value ?? '')),
      )
      const remap = remaps.find(({ storageKey, oldId }) => storageKey === key && String(oldId) === id)
      if (remap) holder.historyRecordId = remap.detached ? `detached:${remap.oldId}` : String(remap.newId)
    }
}
