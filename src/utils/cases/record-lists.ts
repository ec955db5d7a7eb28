import { caseEntryOfKey, caseRegistry, type CaseKey } from './case-registry'
import { historyEntryOfKey } from '@/utils/records/history-registry'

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

/** Some schools and quick methods share a list of cases, which has a type of its own. */
const sharedCaseTypes: Record<string, string[]> = {
  qimen: ['mingpan'],
  'qimen-chuantong': ['qimenChuantong', 'mingfa', 'maoshan'],
  'taigong-qimen': ['taigong'],
  'feigong-xiaoqimen': ['feigong'],
  qiazhi: ['minggong', 'xiaoliuren', 'tiangang', 'xunwu'],
}

/** The types of the casts to which the cases of a list may belong. */
export const castTypesOfCases = (caseType: string): string[] => [
  caseType,
  ...(sharedCaseTypes[caseType] ?? []),
]

/** The lists whose cases may be of casts of this type. */
export const caseListsOfCasts = (type: string): CaseKey[] =>
  caseRegistry.filter((entry) => castTypesOfCases(entry.type).includes(type)).map(({ key }) => key)
