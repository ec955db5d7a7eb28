import { historyEntryOfType } from '@/utils/records/history-registry'
import { findHistoryRecords } from '@/utils/records/history-storage'
import { asSavedRecord, type SavedRecord } from '@/utils/records/saved-records'
import { findCaseForHistoryRecord } from './case-matching'
import { caseEntryOfKey, type CaseRecord } from './case-registry'
import { castTypesOfCases } from './record-lists'

/** The cast that a case is of, as `openSavedRecord` takes it. Null when it has none any more. */
export function findCastOfCase(caseKey: string, saved: CaseRecord): SavedRecord | null {
  const isOf = (id: unknown) => String(id) === String(saved.historyRecordId)
  for (const type of castTypesOfCases(caseEntryOfKey(caseKey)?.type ?? '')) {
    const entry = historyEntryOfType(type)
    if (!entry) continue
    const casts = findHistoryRecords(entry.key, (each) => findCaseForHistoryRecord(each, [saved]) !== null)
    const cast = casts.find(({ id }) => isOf(id)) ?? casts[0]
    if (cast) return asSavedRecord(entry, cast)
  }
  return null
}
