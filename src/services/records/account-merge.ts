import { flag, isRecord, rowsIn } from '@contracts/read'
import { toolOfCases } from '@contracts/records/history-sync'
import { events } from '@/host/events'
import { storage } from '@/host/storage'
import { recordMappingsKey } from '@/utils/cases/case-flow'
import { historyEntryOfType } from '@/utils/records/history-registry'
import { getHistoryRecords, historyMaxBytes, type HistoryRecord } from '@/utils/records/history-storage'
import { listOpenDeletions, openDeletionsIn, openDeletionsKey } from '@/utils/records/open-deletions'
import type { AccountMergeOrigin, RecordIdMapping } from '@/utils/records/record-content'
import { recordListKind } from '@/utils/cases/record-lists'
import {
  captureSession,
  listAccountScopedKeys,
  physicalStorageKey,
  safeGet,
} from '@/utils/storage/safe-storage'
import { writeTogether } from '@/utils/storage/written-together'
import {
  doubtSyncState,
  isAsAgreed,
  readSyncState,
  syncStateKey,
  withUnknownRevisions,
  type SyncState,
} from './history-sync-state'
import { joinedAccounts, type JoinedAccountRecords } from './joined-accounts'
import { JoinedIds } from './joined-ids'
import { joinedValue, type JoinedAccount } from './joined-records'
import { takeOverClaims } from './local-data-claim'
import { listOwnedEntries, valueOf, type OwnedEntry } from './owned-data'

export { claimLocalData, localClaimStatus } from './local-data-claim'

/**
 * When two accounts were joined, the server's copies of the old one's casts come with the next restore. This device may
 * hold more of it: casts that were never sent, cases, reminders and chats. They are taken over, each list once.
 */

const importsKey = 'record_source_imports_v1'

export interface ImportResult {
  success: boolean
  reason?: string
  importedKeys: number
}

interface Source extends JoinedAccountRecords {
  /** What the device still has to hand over. */
  entries: OwnedEntry[]
}

/** A list that was taken over before the server told the new ids is looked at once more. */
const markOf = ({ mappings }: JoinedAccountRecords, { physicalKey }: OwnedEntry): string =>
  mappings.length ? `merge-v2:${physicalKey}` : physicalKey

const readMarks = (): string[] => safeGet<string[]>(importsKey, [])

/** Casts first: the cases name them, and the rest names the cases. */
const orderOf = ({ key }: OwnedEntry): number =>
  ['history', 'case', undefined].indexOf(recordListKind(key)?.kind)

function openDeletionsOf(account: string): OwnedEntry[] {
  const physicalKey = physicalStorageKey(openDeletionsKey, account)!
  const text = storage.get(physicalKey)
  return text ? [{ key: openDeletionsKey, physicalKey, text }] : []
}

function openSources(): Source[] {
  const marks = new Set(readMarks())
  return joinedAccounts()
    .map((source) => ({
      ...source,
      entries: [...listOwnedEntries(source.sourceUserId), ...openDeletionsOf(source.sourceUserId)]
        .filter((entry) => !marks.has(markOf(source, entry)))
        .sort((a, b) => orderOf(a) - orderOf(b)),
    }))
    .filter(({ entries }) => entries.length > 0)
}

/** The server may still be moving the records of a joined account. */
function isRecoveryPending(): boolean {
  const user = safeGet('userInfo')
  return isRecord(user) && flag(user, 'recordRecoveryPending', false)
}

export const hasRecordsToImport = (): boolean => openSources().length > 0

export function importMergedAccountRecords(): ImportResult {
  const session = captureSession()
  const sources = openSources()
  let importedKeys = 0
  // Half of the new ids would tear cases from their casts.
  if (sources.length && isRecoveryPending())
    return { success: false, reason: 'server_recovery_pending', importedKeys }
  const taken = [
    ...ownRecords(),
    ...sources.flatMap(({ mappings }) => mappings.map(({ newId }) => ({ id: newId }))),
  ]
  for (const source of sources) {
    const account = joinedAccount(source, taken)
    for (const entry of source.entries) {
      const { written } = writeTogether(
        [
          ...(entry.key === openDeletionsKey ? deletedAgain(entry, account) : joined(entry, account)),
          [recordMappingsKey, { ...readMappings(), [source.sourceUserId]: account.ids.list() }],
          [importsKey, [...readMarks(), markOf(source, entry)]],
        ],
        { session, maxSize: historyMaxBytes },
      )
      if (!written) return { success: false, reason: 'storage_failed', importedKeys }
      importedKeys += 1
    }
    takeOverClaims(source.sourceUserId, session)
  }
  if (importedKeys) {
    doubtSyncState(session)
    events.emit('account-records-imported', { session })
  }
  return { success: true, importedKeys }
}

type Writes = (readonly [key: string, value: unknown])[]

function joined(entry: OwnedEntry, account: JoinedAccount): Writes {
  const value = joinedValue(entry.key, safeGet(entry.key), valueOf(entry), account)
  const state = withUnknownRevisions(readSyncState(), account.edited.splice(0))
  // The state first: an app that ends in between would else pass for knowing what others wrote in the edited casts.
  return [
    [syncStateKey, state],
    [entry.key, value],
  ]
}

/**
 * What was deleted there and not yet told to the server came with its records. It goes once more, under its new id,
 * unless somebody has worked on it since.
 */
function deletedAgain(entry: OwnedEntry, { ids, state }: JoinedAccount): Writes {
  const open = listOpenDeletions()
  const lists = Object.entries(openDeletionsIn(valueOf(entry))).flatMap(([type, oldIds]): Writes => {
    const tool = toolOfCases(type)
    if (tool) {
      const moved = oldIds.flatMap((oldId) => ids.find('case', tool, oldId) ?? [])
      open[type] = [...(open[type] ?? []), ...moved.map(String)]
      return []
    }
    const key = historyEntryOfType(type)?.key
    if (!key) return []
    const records = getHistoryRecords(key)
    const gone = records.filter((record) =>
      oldIds.some((oldId) => {
        const isMoved = String(record.id) === String(ids.find('history', type, oldId))
        return isMoved && record._accountMergeOrigin && isAsAgreed(state, type, oldId, record)
      }),
    )
    open[type] = [...(open[type] ?? []), ...gone.map(({ id }) => String(id))]
    return gone.length ? [[key, records.filter((record) => !gone.includes(record))]] : []
  })
  return [[openDeletionsKey, open], ...lists]
}

function readMappings(): Record<string, RecordIdMapping[]> {
  const stored = safeGet(recordMappingsKey)
  return isRecord(stored) ? (stored as Record<string, RecordIdMapping[]>) : {}
}

const ownRecords = (): HistoryRecord[] =>
  listAccountScopedKeys()
    .filter((key) => recordListKind(key))
    .flatMap((key) => rowsIn<HistoryRecord>(safeGet(key)))

function joinedAccount(
  { sourceUserId, mappings, entries }: Source,
  taken: { id?: unknown }[],
): JoinedAccount {
  // Another device may have taken over the same records already; they say where they came from.
  const learned = ownRecords().flatMap(({ id, _accountMergeOrigin }): RecordIdMapping[] => {
    const origin = _accountMergeOrigin as AccountMergeOrigin | undefined
    return origin?.sourceUserId === sourceUserId && id !== undefined
      ? [{ kind: origin.kind, type: origin.type, oldId: origin.oldId, newId: id }]
      : []
  })
  const state = storage.get(physicalStorageKey(syncStateKey, sourceUserId)!)
  const theirs = entries
    .filter(({ key }) => recordListKind(key))
    .flatMap((entry) => rowsIn<HistoryRecord>(valueOf(entry)))
  taken.push(...theirs)
  return {
    id: sourceUserId,
    ids: new JoinedIds([...learned, ...mappings, ...(readMappings()[sourceUserId] ?? [])]),
    state: state ? (JSON.parse(state) as SyncState) : { revision: 0, records: {} },
    ownState: readSyncState(),
    taken,
    edited: [],
  }
}
