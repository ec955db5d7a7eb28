import { isPositiveIntegerId } from '@contracts/records/history-sync'
import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import { caseNoteLinksKey } from '@/utils/cases/case-note-links'
import { caseRemindersKey } from '@/utils/cases/case-reminders'
import {
  freeId,
  markAiAnalysis,
  sortRecordsNewestFirst,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { hasEqualContent, isSameCast, type AccountMergeOrigin } from '@/utils/records/record-content'
import { recordTypesOf } from '@/utils/records/record-methods'
import { recordListKind, type RecordListKind } from '@/utils/cases/record-lists'
import { mergeStoredValues } from '@/utils/storage/safe-storage'
import { qimenChatsKey } from './history-remap'
import { isInStep, type SyncState } from './history-sync-state'
import type { JoinedIds } from './joined-ids'

/**
 * Puts what the device has of a joined account into the lists of the one that is left. Every reference follows its
 * record; one that leads nowhere is dropped, since waiting for a deleted record would hold up everything for ever.
 */

export interface JoinedAccount {
  id: string
  ids: JoinedIds
  /** What that account had agreed on with the server, and what the one that is left has. */
  state: SyncState
  ownState: SyncState
  /** No new record may get one of these ids. */
  taken: { id?: unknown }[]
  /** Casts that were worked on and not sent: `joinedValue` adds them. They go on from a copy older than the server's. */
  edited: { type: string; id: number | string }[]
}

/** What the account's value of the key is from now on. */
export function joinedValue(key: string, own: unknown, theirs: unknown, account: JoinedAccount): unknown {
  const kind = recordListKind(key)
  if (kind) return joinLists(kind, rowsIn<HistoryRecord>(own), rowsIn<HistoryRecord>(theirs), account)
  if (key === qimenChatsKey) return { ...joinedChats(theirs, account), ...objectIn(own) }
  if (key === caseNoteLinksKey) return { ...joinedNoteLinks(theirs, account), ...objectIn(own) }
  if (key === caseRemindersKey)
    return [
      ...rowsIn<HistoryRecord>(own),
      ...rowsIn<HistoryRecord>(theirs).map((reminder) => ({
        ...reminder,
        caseId: account.ids.find('case', String(reminder.caseType), reminder.caseId) ?? null,
      })),
    ]
  // Settings and drafts: whoever is signed in has the last word.
  return mergeStoredValues(own, theirs)
}

const objectIn = (value: unknown): JsonRecord => (isRecord(value) ? value : {})

function joinLists(
  { kind, type }: RecordListKind,
  own: HistoryRecord[],
  theirs: HistoryRecord[],
  { id: sourceUserId, ids, state, ownState, taken, edited }: JoinedAccount,
): HistoryRecord[] {
  const joined = [...own]
  const isFromThere = (each: HistoryRecord, oldId: unknown) => {
    const origin = each._accountMergeOrigin as AccountMergeOrigin | undefined
    return origin?.sourceUserId === sourceUserId && origin.kind === kind && origin.oldId === String(oldId)
  }
  for (const record of theirs) {
    const oldId = record.id ?? freeId(taken)
    const known = ids.find(kind, type, oldId)
    const copy = kind === 'case' ? withJoinedCast(record, type, ids) : record
    const twin =
      joined.find((each) => isFromThere(each, oldId) && hasEqualContent(each, copy)) ??
      joined.find((each) => String(each.id) === String(known ?? oldId))
    markAiAnalysis(record)
    // The server had this very copy. What has become of it since came with the restore.
    const isSettled = known !== undefined && kind === 'history' && isInStep(state, type, record)
    if (isSettled || (twin && hasEqualContent(twin, copy))) {
      if (twin) ids.add({ kind, type, oldId, newId: twin.id! })
      continue
    }
    const isAgreed = state.records[type]?.[String(oldId)] !== undefined
    const isKnownThere = known !== undefined && twin && (isAgreed || isSameCast(twin, record))
    // The server joins the two versions field by field, as those of two phones.
    if (twin && kind === 'history' && isKnownThere && isInStep(ownState, type, twin)) {
      const { id, _accountMergeOrigin } = twin
      joined[joined.indexOf(twin)] = { ...copy, id, ...(_accountMergeOrigin ? { _accountMergeOrigin } : {}) }
      edited.push({ type, id: id! })
      continue
    }
    const variant = twin !== undefined || (kind === 'history' && !isPositiveIntegerId(known ?? oldId))
    const id = variant ? freeId(taken) : (known ?? oldId)
    const _accountMergeOrigin: AccountMergeOrigin = {
      sourceUserId,
      kind,
      type,
      oldId: String(oldId),
      variant,
    }
    joined.push({ ...copy, id, _accountMergeOrigin })
    taken.push({ id })
    ids.add({ kind, type, oldId, newId: id })
  }
  return sortRecordsNewestFirst(joined)
}

function withJoinedCast(record: HistoryRecord, type: string, ids: JoinedIds): HistoryRecord {
  const { historyRecordId, ...rest } = record
  const found = recordTypesOf(type).map((each) => ids.find('history', each, historyRecordId))
  const [castId, ...others] = new Set(found.filter((id) => id !== undefined))
  // Lists number their casts apart. Of two that had the same id nobody knows which was meant.
  return castId === undefined || others.length ? rest : { ...rest, historyRecordId: castId }
}

function joinedChats(theirs: unknown, { id: sourceUserId, ids }: JoinedAccount): JsonRecord {
  const chats = Object.entries(objectIn(theirs)).map(([key, chat]) => {
    const recordId = /^record:(.+)$/.exec(key)?.[1]
    const newId = recordId && (ids.find('history', 'qimen', recordId) ?? recordId)
    const { savedCaseId, ...rest } = objectIn(chat)
    return [
      newId ? `record:${newId}` : key,
      {
        ...rest,
        savedCaseId: ids.find('case', 'qimen', savedCaseId) ?? null,
        _accountMergeOrigin: { sourceUserId },
      },
    ]
  })
  return Object.fromEntries(chats)
}

function joinedNoteLinks(theirs: unknown, { ids }: JoinedAccount): JsonRecord {
  const links = Object.entries(objectIn(theirs)).flatMap(([key, link]) => {
    const at = key.lastIndexOf(':')
    const list = recordListKind(key.slice(0, at))
    const caseId = list && ids.find('case', list.type, key.slice(at + 1))
    const noteId = isRecord(link) ? ids.find('note', '', link.noteId) : undefined
    return caseId === undefined || noteId === undefined
      ? []
      : [[`${key.slice(0, at)}:${caseId}`, { ...objectIn(link), noteId }]]
  })
  return Object.fromEntries(links)
}
