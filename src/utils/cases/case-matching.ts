import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import { decodeQuery, type OpenPage } from '@/host/pages'
import { caseEntryOfKey, findKeptCast, readCases, type CaseRecord } from './case-registry'
import { buildDateKey, isGiven, isOtherChart, isSameChart } from './chart-identity'
import { historyEntryOfType, type HistoryRegistryEntry } from '@/utils/records/history-registry'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { recordTypesOf } from '@/utils/records/record-methods'
import { currentAccountId, safeGet } from '@/utils/storage/safe-storage'

/**
 * Which case, cast and AI chat belong together. Every answer is the only possible one or none: a guess would show
 * somebody's judgement under another chart, or overwrite it.
 */

export function findUniqueMatch<T>(
  list: readonly T[] | null | undefined,
  accepts: (element: T) => boolean,
): T | null {
  const found = Array.isArray(list) ? (list as readonly T[]).filter(accepts) : []
  return found.length === 1 ? found[0]! : null
}

export const isSameId = (one: unknown, other: unknown): boolean =>
  isGiven(one) && String(one) === String(other)

const originOf = ({ _accountMergeOrigin }: JsonRecord): JsonRecord =>
  isRecord(_accountMergeOrigin) ? _accountMergeOrigin : {}

/** The account in which a record was made: it may have been joined to the present one. */
export const recordOwnerId = (record: JsonRecord): string =>
  String(originOf(record).sourceUserId || currentAccountId())

/** The id that it had there. */
export const originIdOf = (record: JsonRecord): unknown => originOf(record).oldId

const firstId = (record: JsonRecord): unknown => originIdOf(record) ?? record.id

/** The history lists that belong to a case list. */
export const historyListsOfCases = (caseKey: string): HistoryRegistryEntry[] =>
  recordTypesOf(caseEntryOfKey(caseKey)?.type ?? '').flatMap((type) => historyEntryOfType(type) ?? [])

/** A page whose record is gone from the server holds "detached:" and its old id. */
const isRecordId = (id: string): boolean => id !== '' && !id.startsWith('detached:')

/** The record that a result page was opened from, when it stands in the given list. */
export function historyRefFromPageOptions(
  page: Pick<OpenPage, 'options'> | null | undefined,
  pageData: JsonRecord | null | undefined,
  historyKey: string,
): { id: string } | null {
  const query = page?.options ?? {}
  const places = [
    { key: decodeQuery(query.historyStorageKey), id: decodeQuery(query.historyRecordId) },
    { key: pageData?.historyStorageKey, id: String(pageData?.historyRecordId ?? '') },
  ]
  const found = places.find(({ key, id }) => key === historyKey && isRecordId(id))
  return found ? { id: found.id } : null
}

/** Nothing calls it yet. */
export function findPageHistoryRecord(
  history: readonly HistoryRecord[],
  pageData: JsonRecord,
  id: unknown = pageData.historyRecordId,
): HistoryRecord | null {
  if (isGiven(id)) return findUniqueMatch(history, (record) => isSameId(id, record.id))
  const key = buildDateKey(pageData)
  return key ? findUniqueMatch(history, (record) => buildDateKey(record) === key) : null
}

export function findCaseForHistoryRecord(
  record: HistoryRecord | null | undefined,
  cases: readonly CaseRecord[],
): CaseRecord | null {
  if (!record) return null
  return (
    findUniqueMatch(cases, ({ historyRecordId }) => isSameId(historyRecordId, record.id)) ??
    findUniqueMatch(
      cases,
      (each) => recordOwnerId(each) === recordOwnerId(record) && isSameId(firstId(each), firstId(record)),
    )
  )
}

/** A record's case and its stored AI chat. Chats are kept by record id, and older ones by the moment of the chart. */
export function matchSavedCaseAndChat(
  record: HistoryRecord | null | undefined,
  history: readonly HistoryRecord[],
  cases: readonly CaseRecord[],
  chats: Readonly<Record<string, JsonRecord>> = {},
): { savedCase: CaseRecord | null; savedChat: JsonRecord | null } {
  if (!record) return { savedCase: null, savedChat: null }
  const owner = recordOwnerId(record)
  const isOwn = (each: JsonRecord) => recordOwnerId(each) === owner
  const key = buildDateKey(record)
  const ofMoment = key ? history.filter((each) => buildDateKey(each) === key) : []
  const byMoment = () =>
    ofMoment.filter(isOwn).length === 1
      ? findUniqueMatch(cases, (each) => buildDateKey(each) === key && isOwn(each))
      : null
  const candidates = [chats[`record:${record.id}`], ofMoment.length === 1 ? chats[String(key)] : undefined]
  return {
    savedCase: findCaseForHistoryRecord(record, cases) ?? byMoment(),
    savedChat: candidates.find((chat) => isRecord(chat) && isOwn(chat)) ?? null,
  }
}

// ---- The case of a chart on screen ----

/** The record of a chart's own tool that the chart names. It may have left its list. */
function findNamedRecord(caseKey: string, { historyRecordId: id }: JsonRecord): HistoryRecord | null {
  if (!isGiven(id)) return null
  const lists = historyListsOfCases(caseKey)
  const isNamed = (record: HistoryRecord) => isSameId(id, record.id)
  const listed = lists.flatMap(({ key }) => rowsIn<HistoryRecord>(safeGet(key)))
  const named = findUniqueMatch(listed, isNamed)
  const kept = () => lists.map(({ type }) => findKeptCast(type, id)).find((cast) => cast !== undefined)
  return named ?? kept() ?? null
}

/** Takes the record's name from a chart that is no longer the one of the record. */
export function withOwnRecord(caseKey: string, base: JsonRecord): JsonRecord {
  const record = findNamedRecord(caseKey, base)
  return record && isOtherChart(caseKey, record, base) ? { ...base, historyRecordId: undefined } : base
}

/** Whether both charts are of one person, by the name that was entered. */
const isSamePerson = (one: JsonRecord, other: JsonRecord): boolean =>
  ['name', 'clientName', 'subject'].some((field) => isGiven(one[field]) && one[field] === other[field])

/** Reads years of casts: to be asked last. */
const hasCast = (caseKey: string, id: unknown): boolean =>
  historyListsOfCases(caseKey).some(({ key }) => rowsIn(safeGet(key)).some((cast) => isSameId(cast.id, id)))

/** The case that was already saved for a chart, so that saving again edits it. `base` holds the chart's parameters. */
export function findSavedCase(caseKey: string, base: JsonRecord): CaseRecord | null {
  if (!base) return null
  const cases = readCases(caseKey)
  const record = findNamedRecord(caseKey, base)
  const linked = findCaseForHistoryRecord(record, cases)
  if (linked && !isOtherChart(caseKey, linked, base)) return linked
  const owner = recordOwnerId(record ?? base)
  // A client's case outlives his cast. When he is cast again, it is still his.
  const isLeft = (each: CaseRecord) => isSamePerson(each, base) && !hasCast(caseKey, each.historyRecordId)
  return findUniqueMatch(
    cases,
    (each) =>
      recordOwnerId(each) === owner &&
      isSameChart(each, base) &&
      (!isGiven(each.historyRecordId) ||
        !isGiven(base.historyRecordId) ||
        isSameId(each.historyRecordId, base.historyRecordId) ||
        isLeft(each)),
  )
}
