import type { JsonRecord } from '@contracts/read'
import { readCases, writeCases, type CaseRecord } from '@/utils/cases/case-registry'
import { freeId } from '@/utils/records/history-storage'
import type { SessionToken } from '@/utils/storage/safe-storage'

export interface CaseWords {
  matter: string
  judgment: string
  feedback: string
}

export interface CaseToStore {
  storageKey: string
  /** Null for a new case. */
  savedCaseId: number | string | null
  typeName: string
  /** The chart's parameters. */
  baseData: JsonRecord
  words: CaseWords
  session: SessionToken
}

/** Puts the case into its list. Null when storage refused: the list is as it was. */
export function storeCase(given: CaseToStore): CaseRecord | null {
  const { storageKey, savedCaseId, typeName, baseData, words, session } = given
  const cases = readCases(storageKey)
  const isEdited = (each: CaseRecord) => savedCaseId !== null && String(each.id) === String(savedCaseId)
  const [previous, twin] = cases.filter(isEdited)
  // Of two cases under one id neither may be overwritten: this one becomes a third.
  const edited = twin ? undefined : previous
  const record: CaseRecord = {
    ...edited,
    ...baseData,
    id: twin || savedCaseId === null ? freeId(cases) : savedCaseId,
    typeName: typeName || String(baseData.typeName ?? ''),
    ...words,
    // An outcome that is added years later doesn't make it a new case.
    createTime: edited?.createTime || shortTime(new Date()),
    ...(edited?._accountMergeOrigin ? { _accountMergeOrigin: edited._accountMergeOrigin } : {}),
  }
  const list = edited ? cases.map((each) => (each === edited ? record : each)) : [record, ...cases]
  return writeCases(storageKey, list, session) ? record : null
}

/** "2024/3/5 9:7" */
const shortTime = (moment: Date): string =>
  `${[moment.getFullYear(), moment.getMonth() + 1, moment.getDate()].join('/')} ${moment.getHours()}:${moment.getMinutes()}`
