import { caseEntryOfKey, caseRegistry, type CaseKey } from './case-registry'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import { recordTypesOf } from '@/utils/records/record-methods'

export interface RecordListKind {
  kind: 'history' | 'case'
  type: string
}

/** What a storage key holds, when it holds a list of records. */
export function recordListKind(key: string): RecordListKind | undefined {
  const history = historyEntryOfKey(key)
  if (history) return { kind: 'history', type: history.type }
  const cases = caseEntryOfKey(key)
  return cases && { kind: 'case', type: cases.type }
}

/** The lists whose cases may be of casts of this type. */
export const caseListsOfCasts = (type: string): CaseKey[] =>
  caseRegistry.filter((entry) => recordTypesOf(entry.type).includes(type)).map(({ key }) => key)
