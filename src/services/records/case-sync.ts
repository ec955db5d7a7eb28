import { readCaseSyncMapping, type CaseSyncMapping, type CaseSyncRequest } from '@contracts/records/case-sync'
import { isPositiveIntegerId, typeOfCases } from '@contracts/records/history-sync'
import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { recordMappingsKey, recordOwnerId, type CaseSaved } from '@/utils/cases/case-flow'
import { caseNoteLinkKey, caseNoteLinksKey } from '@/utils/cases/case-note-links'
import { caseEntryOfKey, readCases, type CaseRecord } from '@/utils/cases/case-registry'
import { caseRemindersKey } from '@/utils/cases/case-reminders'
import { historyMaxBytes } from '@/utils/records/history-storage'
import { copyJson } from '@/utils/json'
import { closeDeletions } from '@/utils/records/open-deletions'
import { logWithSource } from '@/utils/logger'
import {
  canonicalEquals,
  failureResult,
  hasEqualContent,
  type AccountMergeOrigin,
  type RecordIdMapping,
} from '@/utils/records/record-content'
import { isSessionCurrent, safeGet, safeSet, type SessionToken } from '@/utils/storage/safe-storage'
import { writeTogether } from '@/utils/storage/written-together'
import { apiClient } from '@/services/api/cloud-adapter'
import { inTurn } from './history-turns'

/**
 * Sends a saved case to the account. The server may keep it under another id; then everything on the device that names
 * the case follows at once, or nothing does.
 */

export const caseSyncFailureReasons = [
  'account_changed',
  'invalid_case_mapping',
  'invalid_case_archive',
  'case_mapping_concurrent_edit',
  'case_mapping_conflict',
  'invalid_case_links',
  'case_note_mapping_conflict',
  'storage_failed',
] as const

export type CaseSyncFailure = (typeof caseSyncFailureReasons)[number]

export type CaseSyncResult =
  | { success: true; record: CaseRecord }
  | { success: true; deleted: true }
  | { success: false; reason: CaseSyncFailure }

export interface SavedCase {
  record: CaseRecord
  /** The case list's key and type. */
  storageKey: string
  tool: string
  baseData: JsonRecord
  session: SessionToken
}

const ownModule = 'services/case-sync'

/** The server has read the case and won't take it, however often it is sent: too long, or the account is full. */
const isRefused = (code: number) => [400, 413].includes(code)

/** Names of cases that the server may lack as they are now. */
const unsentKey = 'unsent_cases'

const listUnsent = (): string[] => safeGet<string[]>(unsentKey, [])

function noteUnsent({ storageKey, record, session }: SavedCase, isUnsent: boolean): void {
  const name = `${storageKey}:${record.id}`
  const names = listUnsent()
  if (names.includes(name) === isUnsent) return
  safeSet(unsentKey, isUnsent ? [...names, name] : names.filter((each) => each !== name), { session })
}

/** Those that found no network when they were saved. */
export async function sendUnsentCases(session: SessionToken): Promise<void> {
  for (const name of listUnsent()) {
    const [storageKey, id] = name.split(':') as [string, string]
    const record = readCases(storageKey).find(hasId(id)) ?? { id }
    const tool = caseEntryOfKey(storageKey)!.type
    await syncCaseToCloud({ record, storageKey, tool, baseData: baseDataOf(record), session })
  }
}

/** The chart's parameters stand beside the user's words. */
const baseDataOf = ({
  matter: _,
  judgment: _1,
  feedback: _2,
  cast: _3,
  ...baseData
}: CaseRecord): JsonRecord => baseData

/** Never rejects. Whatever fails, the case stays as it was saved, and goes out with the next synchronisation. */
export async function syncCaseToCloud(saved: SavedCase): Promise<void> {
  const { record, storageKey, tool, baseData, session } = saved
  if (!isSessionCurrent(session) || !apiClient.getToken()) return
  noteUnsent(saved, true)
  const snapshot = copyJson(record)
  // Behind it, a deletion can't be overtaken by a slow upload.
  const result = await inTurn(session, async () => {
    if (!isSessionCurrent(session)) return undefined
    const isThere = readCases(storageKey).some(hasId(String(record.id)))
    if (!isThere) noteUnsent(saved, false)
    // Deleted, and saved again from a page that still had it: it shall live.
    if (!isThere || !closeDeletions(typeOfCases(tool), [String(record.id)], session)) return undefined
    const { result } = await apiClient.callServerAPI(
      '/paipan/case-sync',
      requestOf(snapshot, tool, baseData),
      'POST',
      { expectedUserId: session.account, isCurrentSession: () => isSessionCurrent(session) },
    )
    // Saved once more meanwhile, it waits for its own turn.
    const isLatest = readCases(storageKey).some((each) => hasEqualContent(each, snapshot))
    if (isLatest && (result.success || isRefused(result.code))) noteUnsent(saved, false)
    return result
  })
  if (result && isRefused(result.code))
    feedback.toast({ title: `案例只留在这台设备上：${result.msg}`, durationMs: 3000 })
  if (!result?.success || !isRecord(result.data) || !result.data.localId) return
  const applied = applyCaseSyncResult(result.data, snapshot, storageKey, tool, session)
  if (!applied.success) logWithSource('warn', ownModule, '[case-save] 案例编号同步待重试:', applied.reason)
}

function requestOf(record: CaseRecord, tool: string, baseData: JsonRecord): CaseSyncRequest {
  const origin = record._accountMergeOrigin as AccountMergeOrigin | undefined
  return {
    localId: record.id,
    tool,
    typeName: record.typeName ?? '',
    matter: record.matter ?? '',
    judgment: record.judgment ?? '',
    feedback: record.feedback ?? '',
    dateStr: record.dateStr ?? '',
    baseData,
    ...(origin ? { mergeOrigin: { sourceUserId: origin.sourceUserId, oldId: origin.oldId } } : {}),
  }
}

// ---- Following the server's id ----

/** A reason to change nothing at all. */
class Refused extends Error {
  constructor(readonly reason: CaseSyncFailure) {
    super(reason)
  }
}

/** One case moving from its old id to the server's. */
interface Move {
  key: string
  type: string
  oldId: string
  newId: string
  mapping: CaseSyncMapping
  matched: CaseRecord
  session: SessionToken
}

const hasId = (id: string) => (each: { id?: unknown }) => String(each.id) === id

/** `snapshot` is the case as it was sent: one that was edited meanwhile keeps its id until it is sent again. */
export function applyCaseSyncResult(
  answer: unknown,
  snapshot: CaseRecord,
  key: string,
  type: string,
  session: SessionToken,
): CaseSyncResult {
  if (!isSessionCurrent(session)) return failureResult('account_changed')
  try {
    const mapping = readValidMapping(answer, snapshot, key, type)
    if (mapping.deleted) return { success: true, deleted: true }
    const cases = readRecords<CaseRecord>(key, 'invalid_case_archive')
    const oldId = String(snapshot.id)
    const [matched, ...others] = cases.filter(hasId(oldId))
    if (!matched) return { success: true, deleted: true }
    if (others.length || !hasEqualContent(matched, snapshot))
      throw new Refused('case_mapping_concurrent_edit')
    const isMoved = mapping.localId !== oldId
    const move: Move = { key, type, oldId, newId: mapping.localId, mapping, matched, session }
    const { list, record } = withMovedCase(cases, move)
    // Mostly the id stays, and long lists needn't be compared.
    const planned: [string, unknown][] =
      isMoved || mapping.mergeOrigin
        ? [[key, list], ...(isMoved ? movedReferences(move) : []), [recordMappingsKey, movedMappings(move)]]
        : []
    const changed = planned.filter(
      ([name, value]) => !canonicalEquals(value, safeGet(name) ?? emptyLike(value)),
    )
    if (!writeTogether(changed, { session, maxSize: historyMaxBytes }).written)
      throw new Refused('storage_failed')
    events.emit('case-flow:saved', {
      storageKey: key,
      id: record.id,
      previousId: snapshot.id,
    } satisfies CaseSaved)
    return { success: true, record }
  } catch (error) {
    if (error instanceof Refused) return failureResult(error.reason)
    throw error
  }
}

const emptyLike = (value: unknown) => (Array.isArray(value) ? [] : {})

function readValidMapping(answer: unknown, snapshot: CaseRecord, key: string, type: string): CaseSyncMapping {
  try {
    const mapping = readCaseSyncMapping(answer)
    const { localId, previousLocalId = String(snapshot.id), mergeOrigin } = mapping
    const ids = [localId, ...(mergeOrigin ? [mergeOrigin.oldId, mergeOrigin.sourceUserId] : [])]
    if (
      caseEntryOfKey(key)?.type === type &&
      previousLocalId === String(snapshot.id) &&
      ids.every(isPositiveIntegerId)
    )
      return mapping
  } catch {
    // Not readable at all.
  }
  throw new Refused('invalid_case_mapping')
}

function readRecords<T>(key: string, failure: CaseSyncFailure): T[] {
  const list = safeGet(key, [] as unknown)
  if (!Array.isArray(list)) throw new Refused(failure)
  return rowsIn(list)
}

function readMembers(key: string, failure: CaseSyncFailure): JsonRecord {
  const members = safeGet(key, {} as unknown)
  if (!isRecord(members)) throw new Refused(failure)
  return members
}

/** Two equal cases become one. Two different ones under one id would lose a judgement. */
function withMovedCase(cases: CaseRecord[], move: Move): { list: CaseRecord[]; record: CaseRecord } {
  const { newId, type, mapping, matched } = move
  const other = cases.find((each) => each !== matched && hasId(newId)(each))
  if (other && !hasEqualContent(other, matched)) throw new Refused('case_mapping_conflict')
  const origin: AccountMergeOrigin | undefined = mapping.mergeOrigin && {
    ...mapping.mergeOrigin,
    kind: 'case',
    type,
    variant: true,
  }
  const record: CaseRecord = {
    ...(other ?? matched),
    id: Number(newId),
    ...(origin ? { _accountMergeOrigin: origin } : {}),
  }
  const replaced = other ?? matched
  const list = cases.filter((each) => each === replaced || each !== matched)
  return { list: list.map((each) => (each === replaced ? record : each)), record }
}

function movedReferences({ key, type, oldId, newId, matched, session }: Move): [string, unknown][] {
  const id = Number(newId)
  const { [caseNoteLinkKey(key, oldId)]: link, ...links } = readMembers(
    caseNoteLinksKey,
    'invalid_case_links',
  )
  const newKey = caseNoteLinkKey(key, newId)
  if (link && links[newKey] && !canonicalEquals(link, links[newKey]))
    throw new Refused('case_note_mapping_conflict')
  const reminders = readRecords<JsonRecord>(caseRemindersKey, 'invalid_case_links').map((each) =>
    String(each.caseId) === oldId && ['', 'case', type].includes(String(each.caseType ?? ''))
      ? { ...each, caseId: id }
      : each,
  )
  const references: [string, unknown][] = [
    [caseNoteLinksKey, link ? { ...links, [newKey]: link } : links],
    [caseRemindersKey, reminders],
  ]
  if (type !== 'qimen') return references
  const ownerOf = (each: JsonRecord) =>
    isRecord(each._accountMergeOrigin) ? recordOwnerId(each) : session.account
  const chats = Object.entries(readMembers('qimenAiChatMap', 'invalid_case_links')).map(([name, chat]) => [
    name,
    isRecord(chat) && String(chat.savedCaseId) === oldId && ownerOf(chat) === ownerOf(matched)
      ? { ...chat, savedCaseId: id }
      : chat,
  ])
  return [...references, ['qimenAiChatMap', Object.fromEntries(chats)]]
}

/**
 * Where cases of joined accounts went, by source account. Under the account's own id stand the ids that the server
 * changed, so that pages which still hold an old one find their case.
 */
function movedMappings({ type, oldId, newId, mapping, session }: Move): Record<string, RecordIdMapping[]> {
  const stored = Object.entries(readMembers(recordMappingsKey, 'invalid_case_mapping'))
  if (!stored.every(([, list]) => Array.isArray(list) && list.every(isRecord)))
    throw new Refused('invalid_case_mapping')
  const sources = Object.fromEntries(
    (stored as unknown as [string, RecordIdMapping[]][]).map(([source, list]) => [
      source,
      list.map((each) =>
        each.kind === 'case' && each.type === type && String(each.newId) === oldId
          ? { ...each, newId }
          : each,
      ),
    ]),
  )
  const learn = (source: string, from: string) => {
    const isSame = (each: RecordIdMapping) =>
      each.kind === 'case' && each.type === type && String(each.oldId) === from
    const others = (sources[source] ?? []).filter((each) => !isSame(each))
    sources[source] = [...others, { kind: 'case', type, oldId: from, newId }]
  }
  if (mapping.mergeOrigin) learn(mapping.mergeOrigin.sourceUserId, mapping.mergeOrigin.oldId)
  if (newId !== oldId) learn(session.account, oldId)
  return sources
}
