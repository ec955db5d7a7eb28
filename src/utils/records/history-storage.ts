import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { storage } from '@/host/storage'
import { reportBug } from '@/utils/app/crash-reporter'
import { casesWithCasts, changeKeptCast } from '@/utils/cases/kept-casts'
import { historyEntryOfKey, type HistoryKey } from './history-registry'
import { deleteAndTell, handOverRecord } from './history-sync-hook'
import { logWithSource } from '@/utils/logger'
import { historyMaxBytes } from './list-size'
import { closeDeletions } from './open-deletions'
import { hasEqualContent } from './record-content'
import { recordTimeMillis, sortRecordsNewestFirst } from './record-time'
import {
  captureSession,
  claimedSourceKeys,
  fullPhoneText,
  isSessionCurrent,
  physicalStorageKey,
  safeGet,
  safeSet,
} from '@/utils/storage/safe-storage'
import { writeTogether } from '@/utils/storage/written-together'

/**
 * The lists of what the user cast, one for each tool. Pages change them only through these operations, which also keep
 * the account's copy on the server in step. A full store or an overlong list refuses a change and keeps what it had.
 */

export { historyMaxBytes }
export { parseTimeValue, recordTimeMillis, sortRecordsNewestFirst } from './record-time'

/** One cast. Its tool's page builds it; these are the fields that others read. */
export interface HistoryRecord {
  /** Mostly the time of the save in ms; the server may give another. Compare ids as text. */
  id?: number | string
  createTime?: unknown
  aiChatHistory?: unknown
  hasAiAnalysis?: unknown
  hasCase?: unknown
  [field: string]: unknown
}

type Predicate = (record: HistoryRecord) => boolean

const ownModule = 'utils/history-storage'

/**
 * The list that was last worked on. Reading one with years of casts takes a phone most of a second, and each cast asks
 * for it several times. Nobody outside gets these records: what others hold is theirs to change.
 */
let atHand = { place: '', text: '', list: [] as HistoryRecord[] }

const placeOf = (key: string) => physicalStorageKey(key) ?? ''

/** `own` is what a caller gave, and may go on changing. */
function writeList(key: string, list: HistoryRecord[], own?: HistoryRecord): boolean {
  if (!safeSet(key, list, { maxSize: historyMaxBytes })) return false
  const text = storage.get(placeOf(key)) ?? ''
  atHand = { place: placeOf(key), text, list: list.map((each) => (each === own ? copyOf(each) : each)) }
  return true
}

const copyOf = (record: HistoryRecord): HistoryRecord => JSON.parse(JSON.stringify(record))

/** What people cast or wrote is not there next time: they have to hear it. */
function writeOrTell(key: string, list: HistoryRecord[], own: HistoryRecord): boolean {
  const isWritten = writeList(key, list, own)
  if (!isWritten) feedback.toast({ title: fullPhoneText, durationMs: 3000 })
  return isWritten
}

const isBlank = (value: unknown): boolean => !String(value ?? '').trim()

const hasChat = ({ aiChatHistory }: HistoryRecord): boolean =>
  Array.isArray(aiChatHistory) && aiChatHistory.length > 0

const idsOf = (records: readonly HistoryRecord[]): string[] =>
  records.flatMap(({ id }) => (isBlank(id) ? [] : [String(id)]))

/** None of the operations throws: a page that can't keep a cast still shows it. */
function guarded<T>(failure: string, fallback: T, step: () => T): T {
  try {
    return step()
  } catch (error) {
    if (!reportBug(error)) logWithSource('error', ownModule, failure, error)
    return fallback
  }
}

// ---- Reading ----

/** The records as they are stored, in the stored order. To be read only: see `atHand`. */
function readList(key: string): HistoryRecord[] {
  const place = placeOf(key)
  const text = storage.get(place)
  if (text && place === atHand.place && text === atHand.text) return atHand.list
  const list = rowsIn<HistoryRecord>(safeGet(key))
  if (text) atHand = { place, text, list }
  return list
}

/** Those that the predicate accepts, for whoever wants one of them and not years of casts. */
export function findHistoryRecords(key: string, predicate: Predicate): HistoryRecord[] {
  return guarded('读取历史记录失败:', [], () => {
    const found = readList(key).filter(predicate).map(copyOf)
    found.forEach(markAiAnalysis)
    return sortRecordsNewestFirst(found)
  })
}

/** A list as it is kept, by which one sees at once whether it has changed. A claimed one is kept elsewhere: see `safeGet`. */
export const storedText = (key: string): string | null =>
  storage.get(physicalStorageKey(key) ?? '') ||
  claimedSourceKeys(key)
    .map((source) => storage.get(source) ?? '')
    .join('\n') ||
  null

/** Newest first. */
export function getHistoryRecords<T extends object = HistoryRecord>(key: string): T[] {
  const stored = safeGet(key, [] as unknown)
  if (!Array.isArray(stored)) {
    const kind = typeof stored
    logWithSource(
      'warn',
      ownModule,
      '[history-storage] getHistoryRecords: non-array value for key',
      key,
      kind,
    )
    return []
  }
  const records = rowsIn<T>(stored)
  records.forEach(markAiAnalysis)
  return sortRecordsNewestFirst(records)
}

/**
 * The same for the synchronisation, which tells casts apart by their ids alone. Lists of older versions hold some without
 * one, and several with the same: on other devices those would become one. Here each of them gets its own.
 */
export function getRecordsWithIds(key: string): HistoryRecord[] {
  const records = getHistoryRecords(key)
  const taken = new Set(idsOf(records))
  if (taken.size === records.length) return records
  const seen = new Set<string>()
  const named = records.map((record) => {
    if (!isBlank(record.id) && !seen.has(String(record.id))) {
      seen.add(String(record.id))
      return record
    }
    let id = recordTimeMillis(record) ?? Date.now()
    while (taken.has(String(id))) id += 1
    taken.add(String(id))
    return { ...record, id }
  })
  if (!writeList(key, named)) return records
  events.emit('account-records-imported', { session: captureSession() })
  return named
}

/** Whether the record carries an AI reading; marks it so. */
export function markAiAnalysis(record: unknown): boolean {
  if (!isRecord(record)) return false
  if (!record.hasAiAnalysis && hasChat(record)) record.hasAiAnalysis = true
  return Boolean(record.hasAiAnalysis)
}

// ---- Saving ----

/** What people type themselves. A new cast of the same chart without them doesn't erase them. */
const titleLikeFields = [
  'name',
  'matter',
  'subject',
  'occupy',
  'question',
  'surname',
  'gongwei',
  'object',
  'result',
  'inputText',
  'phoneNo',
  'clientName',
  'customerName',
]

export interface SaveOptions {
  /** A stored cast that is equal in these fields is the same chart: it is renewed in place of a second one. */
  dedupeBy?: readonly string[]
}

/**
 * Puts a cast at the front of its list. One that brings the id of a stored record replaces it. The count is what older
 * pages pass; it limits nothing.
 */
export const saveHistoryRecord = (
  key: HistoryKey,
  record: object,
  _count?: number,
  { dedupeBy = [] }: SaveOptions = {},
): boolean => keepHistoryRecord(key, record, dedupeBy) !== null

/** The same. Answers the cast as it stands in the list, with its lasting id, or null when storage refused. */
export function keepHistoryRecord(
  key: HistoryKey,
  record: object,
  equalFields: readonly string[] = [],
): HistoryRecord | null {
  return guarded<HistoryRecord | null>('保存历史记录失败:', null, () => {
    const list = readList(key)
    const added = { ...record } as HistoryRecord
    const entry = historyEntryOfKey(key)
    const earlier = equalFields.length
      ? findSameCast(list, added, equalFields, entry?.titleField)
      : findById(list, added.id)
    const saved = earlier ? renewed(earlier, added) : equalFields.length ? withFreeId(added, list) : added
    markAiAnalysis(saved)
    const others = list.filter((each) => each !== earlier)
    if (!writeOrTell(key, sortRecordsNewestFirst([saved, ...others]), saved)) return null
    if (!entry) return saved
    // Deleted, and now cast or saved again: it shall live.
    closeDeletions(entry.type, idsOf([saved]))
    events.emit('history-saved', { type: entry.type })
    handOverRecord(entry.type, entry.typeName, saved)
    return saved
  })
}

/** Lists of questions are titled by one of these, lists of births by somebody's name. */
const questionFields = ['matter', 'question', 'occupy']

/**
 * The newest equal cast. Twins, and strangers born in one minute, have equal charts too: what people called a cast keeps
 * them apart. A birth without a name belongs to the only name that there is. A question that isn't typed yet may be the
 * next client's: it joins no typed one, while a typed one fills the cast that still waits for its question.
 */
function findSameCast(
  list: readonly HistoryRecord[],
  record: HistoryRecord,
  fields: readonly string[],
  titleField = '',
): HistoryRecord | undefined {
  const nameOf = (each: HistoryRecord) => String(each[titleField] ?? '').trim()
  const equal = sortRecordsNewestFirst(
    list.filter((each) => fields.every((name) => String(each[name] ?? '') === String(record[name] ?? ''))),
  )
  const called = equal.find((each) => nameOf(each) === nameOf(record))
  if (called) return called
  if (questionFields.includes(titleField)) return equal.find((each) => !nameOf(each))
  const names = new Set([record, ...equal].map(nameOf).filter(Boolean))
  return names.size < 2 ? equal[0] : undefined
}

const findById = (list: HistoryRecord[], id: unknown) =>
  isBlank(id) ? undefined : list.find((each) => String(each.id) === String(id))

function renewed(earlier: HistoryRecord, record: HistoryRecord): HistoryRecord {
  const merged: HistoryRecord = { ...earlier, ...record, id: earlier.id }
  for (const name of titleLikeFields)
    if (isBlank(merged[name]) && !isBlank(earlier[name])) merged[name] = earlier[name]
  if (earlier.hasAiAnalysis) merged.hasAiAnalysis = true
  if (!hasChat(record) && earlier.aiChatHistory) merged.aiChatHistory = earlier.aiChatHistory
  if (earlier.hasCase) merged.hasCase = true
  return merged
}

function withFreeId(record: HistoryRecord, list: HistoryRecord[]): HistoryRecord {
  return findById(list, record.id) ? { ...record, id: freeId(list) } : record
}

/** The present time in ms, or the next number that no record has, nor gets from the server: of a text id that's its time. */
export function freeId(list: readonly { id?: unknown }[]): number {
  const taken = new Set(list.map(({ id }) => parseInt(String(id), 10)))
  let id = Date.now()
  while (taken.has(id)) id += 1
  return id
}

// ---- Changing ----

type Patch = JsonRecord | ((record: HistoryRecord) => HistoryRecord)

const patched = (record: HistoryRecord, patch: Patch): HistoryRecord =>
  typeof patch === 'function' ? patch(record) : { ...record, ...patch }

/** The first record that the predicate accepts, also of those that live on in a case alone. Fields are assigned onto it; a function answers its replacement. */
export function updateHistoryRecord(
  key: string,
  predicate: (record: HistoryRecord, index: number) => boolean,
  patch: Patch,
  { requireUnique = false }: { requireUnique?: boolean } = {},
): boolean {
  return guarded('更新历史记录失败:', false, () => {
    const list = readList(key)
    const found = list.flatMap((record, index) => (predicate(record, index) ? [index] : []))
    const record = list[found[0] ?? -1]
    const entry = historyEntryOfKey(key)
    if (!record && entry)
      return changeKeptCast(
        entry.type,
        (each) => predicate(each, -1),
        (each) => patched(each, patch),
      )
    if (!record || (requireUnique && found.length > 1)) return false
    const updated = patched(record, patch)
    // At once: a mark set later would pass for work on a cast that another tab deletes meanwhile.
    markAiAnalysis(updated)
    const changed = list.map((each) => (each === record ? updated : each))
    if (!writeOrTell(key, changed, updated)) return false
    if (entry) handOverRecord(entry.type, entry.typeName, updated)
    return true
  })
}

const typingPauseMs = 500

const typed = new Map<
  string,
  { predicate: Predicate; write: () => void; timer: ReturnType<typeof setTimeout> }
>()

/** For the fields of a result page that are typed into: the text goes into the chart's record once typing pauses. */
export function createMatterUpdater(
  key: string,
  predicate: Predicate,
  fieldName = 'matter',
): (value: string, more?: JsonRecord) => void {
  return (value, more) => {
    const session = captureSession()
    const pending = typed.get(key)
    clearTimeout(pending?.timer)
    // Another chart's text is not outdated by this one's.
    if (pending && pending.predicate !== predicate) pending.write()
    const write = () => {
      typed.delete(key)
      if (isSessionCurrent(session)) updateHistoryRecord(key, predicate, { [fieldName]: value, ...more })
    }
    typed.set(key, { predicate, write, timer: setTimeout(write, typingPauseMs) })
  }
}

type CastKeyOf = (record: HistoryRecord) => unknown

const castKeyIn: CastKeyOf = ({ castKey }) => castKey

/** An hour that was tried for a cast has its key too, once a case was kept of it. */
const isCast = (record: HistoryRecord, castKey: string, castKeyOf: CastKeyOf): boolean =>
  castKey !== '' && !record.isStep && castKeyOf(record) === castKey

/** The record of the cast itself, whichever hour is shown. */
export const findCastRecord = (
  key: string,
  castKey: string,
  castKeyOf = castKeyIn,
): HistoryRecord | undefined => findHistoryRecords(key, (record) => isCast(record, castKey, castKeyOf))[0]

/**
 * The same for a question that stays with its cast, whichever hour is tried for it. The cast goes by a key of its own:
 * the page has no record while it shows another hour, and the server may have given this one another id.
 */
export function createQuestionUpdater(
  key: string,
  castKeyOf = castKeyIn,
  fieldName = 'matter',
): (castKey: string, value: string, more?: JsonRecord) => void {
  let shown = ''
  const write = createMatterUpdater(key, (record) => isCast(record, shown, castKeyOf), fieldName)
  return (castKey, value, more) => {
    shown = castKey
    write(value, more)
  }
}

/** Writes what was typed now: another chart takes the page, or the page closes. */
export function finishTyping(key: string): void {
  const pending = typed.get(key)
  clearTimeout(pending?.timer)
  pending?.write()
}

// ---- Deleting ----

/**
 * The one way to delete casts, or to clear a list: on the device, among the uploads that still wait and on the server,
 * now or as soon as it can be reached. Answers the records that are gone, or null when storage refused: then nothing
 * is, and the user should hear so.
 */
export function removeHistoryRecords(key: string, predicate: Predicate): HistoryRecord[] | null {
  return guarded<HistoryRecord[] | null>('删除历史记录失败:', null, () => {
    const list = readList(key)
    const removed = list.filter((record) => predicate(record))
    return !removed.length || dropRecords(key, list, removed) ? removed : null
  })
}

/** Deletes this one. Old lists may hold several casts with one id, or without any. */
export function removeHistoryRecord(key: string, record: HistoryRecord): HistoryRecord[] | null {
  const isNamesake = ({ id }: HistoryRecord) => String(id) === String(record.id)
  const isAlone = !isBlank(record.id) && readList(key).filter(isNamesake).length < 2
  return removeHistoryRecords(key, (each) => isNamesake(each) && (isAlone || hasEqualContent(each, record)))
}

function dropRecords(key: string, list: HistoryRecord[], removed: readonly HistoryRecord[]): boolean {
  const gone = new Set(removed)
  const rest = list.filter((record) => !gone.has(record))
  const entry = historyEntryOfKey(key)
  // A twin with the same id stays, and so does its copy on the server.
  const ids = idsOf(removed).filter((id) => !findById(rest, id))
  if (!entry || !ids.length) return writeList(key, rest)
  const cases = casesWithCasts(entry.type, removed)
  // The list makes room for what its cases take over.
  const write = () =>
    writeList(key, rest) &&
    (writeTogether(cases, { maxSize: historyMaxBytes }).written || (writeList(key, list), false))
  return deleteAndTell(entry.type, ids, write)
}

/** The same for pages that go on with what is left. Nothing calls it yet. */
export function deleteHistoryRecords(key: string, predicate: Predicate): HistoryRecord[] {
  removeHistoryRecords(key, predicate)
  return findHistoryRecords(key, () => true)
}

/**
 * Of several casts of one moment keeps those that say something, else the newest. Answers the ids of the others, which
 * are deleted. `keep` accepts further records that say something.
 */
export function dedupeHistoryByTime(
  key: string,
  fields: readonly string[] = ['year', 'month', 'day', 'hour', 'minute'],
  keep: Predicate = () => false,
): (number | string)[] {
  try {
    const list = readList(key)
    const moments = new Map<string, HistoryRecord[]>()
    for (const record of list) {
      const moment = momentOf(record, fields)
      moments.set(moment, [...(moments.get(moment) ?? []), record])
    }
    const removed = [...moments.values()].flatMap((group) => {
      if (group.length < 2) return []
      const filled = group.filter((record) => hasRecordContent(key, record) || accepts(keep, record))
      const kept = filled.length ? filled : [newestById(group)]
      return group.filter((record) => !kept.includes(record))
    })
    if (!removed.length || !dropRecords(key, list, removed)) return []
    return removed.flatMap(({ id }) => (id === undefined ? [] : [id]))
  } catch (error) {
    if (!reportBug(error))
      logWithSource('warn', ownModule, '[history-storage] dedupeHistoryByTime error:', key, error)
    return []
  }
}

const momentOf = (record: HistoryRecord, fields: readonly string[]): string =>
  fields.map((name) => String(record[name] ?? (name === 'minute' ? 0 : ''))).join('|')

function hasRecordContent(key: string, record: HistoryRecord): boolean {
  const titleField = historyEntryOfKey(key)?.titleField
  const names = ['matter', 'occupy', 'name', 'question', 'subject', ...(titleField ? [titleField] : [])]
  const isTitled = names.some((name) => !isBlank(record[name]))
  return isTitled || markAiAnalysis(record) || Boolean(record._accountMergeOrigin || record.hasCase)
}

function accepts(keep: Predicate, record: HistoryRecord): boolean {
  try {
    return keep(record)
  } catch {
    return false
  }
}

const newestById = (group: HistoryRecord[]): HistoryRecord =>
  group.reduce((best, record) => (Number(record.id ?? 0) > Number(best.id ?? 0) ? record : best))
