import { historyEntryOfKey, historyEntryOfType } from '@/utils/records/history-registry'
import { findHistoryRecords, type HistoryRecord } from '@/utils/records/history-storage'
import { asSavedRecord, type SavedRecord } from '@/utils/records/saved-records'
import { findCaseForHistoryRecord, historyListsOfCases } from './case-matching'
import { findKeptCast, type CaseRecord } from './case-registry'

/** The cast that a case is of, as `openSavedRecord` takes it. Null for a method without lists of casts. */
export function findCastOfCase(caseKey: string, saved: CaseRecord): SavedRecord | null {
  const isOf = (id: unknown) => String(id) === String(saved.historyRecordId)
  for (const entry of historyListsOfCases(caseKey)) {
    const casts = findHistoryRecords(entry.key, (each) => findCaseForHistoryRecord(each, [saved]) !== null)
    const cast = casts.find(({ id }) => isOf(id)) ?? casts[0]
    if (cast) return asSavedRecord(entry, cast)
  }
  const entry = saved.cast && historyEntryOfType(saved.cast.type)
  return entry ? asSavedRecord(entry, saved.cast!.record) : null
}

/** A cast by its id, whether it stands in its list or has left it and lives on in a case. */
export function findKnownCast(historyKey: string, id: unknown): HistoryRecord | undefined {
  const [listed] = findHistoryRecords(historyKey, (each) => String(each.id) === String(id))
  return listed ?? findKeptCast(historyEntryOfKey(historyKey)?.type ?? '', id)
}
