import type { HistoryType } from '@contracts/records/history-sync'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { findCaseForHistoryRecord, originIdOf } from './case-matching'
import { readCases, writeCases, type CaseKey, type CaseRecord } from './case-registry'
import { caseListsOfCasts } from './record-lists'

/**
 * A case outlives its cast: a cast that leaves its list goes into its case first, so that the case's chart still opens.
 * It doesn't come back into the list by that: somebody wanted it away.
 */

/** The lists of cases to which some of these casts belong, with the casts in them. */
export function casesWithCasts(
  type: HistoryType,
  casts: readonly HistoryRecord[],
  readList: (key: CaseKey) => readonly CaseRecord[] = readCases,
): [key: CaseKey, cases: CaseRecord[]][] {
  const byId = new Map(
    casts.flatMap((cast) => [originIdOf(cast), cast.id].map((id) => [String(id), cast] as const)),
  )
  const castOf = (saved: CaseRecord) =>
    [saved.historyRecordId, originIdOf(saved), saved.id]
      .map((id) => byId.get(String(id)))
      .find((cast) => cast && findCaseForHistoryRecord(cast, [saved]))
  return caseListsOfCasts(type).flatMap((key) => {
    const cases = readList(key)
    const filled = cases.map((each) => withCast(each, type, castOf(each)))
    return filled.some((each, at) => each !== cases[at]) ? [[key, filled]] : []
  })
}

function withCast(saved: CaseRecord, type: HistoryType, cast: HistoryRecord | undefined): CaseRecord {
  if (!cast) return saved
  const record = { ...cast }
  delete record.aiChatHistory
  return { ...saved, cast: { type, record } }
}

/** What people write to such a cast, or ask the AI about it, goes into its case too. False when there is none. */
export function changeKeptCast(
  type: HistoryType,
  predicate: (cast: HistoryRecord) => boolean,
  change: (cast: HistoryRecord) => HistoryRecord,
): boolean {
  const isOf = ({ cast }: CaseRecord) => cast?.type === type && predicate(cast.record)
  const key = caseListsOfCasts(type).find((each) => readCases(each).some(isOf))
  if (!key) return false
  const changed = readCases(key).map((each) =>
    isOf(each) ? { ...each, cast: { type, record: change(each.cast!.record) } } : each,
  )
  return writeCases(key, changed)
}
