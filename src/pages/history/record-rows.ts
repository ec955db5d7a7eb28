import { isRecord, rowsIn, type JsonRecord } from '@contracts/read'
import { findCaseForHistoryRecord, matchSavedCaseAndChat, originIdOf } from '@/utils/cases/case-matching'
import { listCases, readCases, type ListedCase } from '@/utils/cases/case-registry'
import { caseRemindersKey, type CaseReminder } from '@/utils/cases/case-reminders'
import { buildDateKey, isGiven } from '@/utils/cases/chart-identity'
import { caseListsOfCasts } from '@/utils/cases/record-lists'
import {
  historyRegistry,
  lineOf,
  recordInfo,
  recordMarks,
  recordTitle,
  type HistoryRegistryEntry,
} from '@/utils/records/history-registry'
import {
  getHistoryRecords,
  recordTimeMillis,
  removeHistoryRecord,
  storedText,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { clockBesideDay, formatNoteTime } from '@/utils/notes/note-text'
import { qimenChatsKey } from '@/services/records/history-remap'
import { hasWords, linePart, searchable, wordsOf } from '@/utils/search-words'
import { safeGet } from '@/utils/storage/safe-storage'
import { formatDate } from '@/utils/util'

/** What the records page lists: casts of all tools and saved cases, as rows that can be read at a glance. */

export interface RecordRow {
  /** Type and id: two tools may have given one id. */
  key: string
  entry: HistoryRegistryEntry
  /** As it is stored. */
  record: HistoryRecord
  title: string
  info: string
  // Worked out when asked for: of a thousand rows one sees ten.
  /** Where a search looks, see `searchable`. */
  readonly words: string
  readonly time: string
  readonly clock: string
  readonly marks: string[]
  readonly hasAi: boolean
  readonly hasCase: boolean
}

export interface RecordGroup {
  type: string
  typeName: string
  rows: RecordRow[]
}

export const recordKey = (type: string, id: unknown): string => `${type}-${id}`

const beforeAllTime = -8.64e15

/** Whether a tool is among "all", or among the one or several that stand in "taigong,feigong". */
export const isAmong = (types: string, type: string): boolean =>
  types === 'all' || types.split(',').includes(type)

interface DatedRow {
  ms: number
  row: RecordRow
}

/** The rows of each list, and all that they were made from. */
export type KnownRows = Map<string, { sources: unknown[]; rows: DatedRow[] }>

/**
 * The newest first, of one tool, of several or of all. What `known` has of a list that is as it was isn't read again: with
 * thousands of casts the page would stutter each time one comes back to it.
 */
export function readRecordRows(types = 'all', known: KnownRows = new Map()): RecordRow[] {
  return historyRegistry
    .filter((entry) => isAmong(types, entry.type))
    .flatMap((entry) => {
      const sources = sourcesOf(entry)
      const last = known.get(entry.key)
      if (last?.sources.every((source, at) => source === sources[at])) return last.rows
      const rows = readList(entry)
      known.set(entry.key, { sources, rows })
      return rows
    })
    .sort((a, b) => b.ms - a.ms)
    .map(({ row }) => row)
}

function sourcesOf({ key, type }: HistoryRegistryEntry): unknown[] {
  const keys = [key, ...caseListsOfCasts(type), ...(type === 'qimen' ? [qimenChatsKey] : [])]
  // Casts of today show their time alone.
  return [...keys.map(storedText), new Date().toDateString()]
}

function readList(entry: HistoryRegistryEntry): DatedRow[] {
  const records = getHistoryRecords(entry.key).filter(isRecord) as HistoryRecord[]
  let finder: CompanionFinder | undefined
  const companionsOf = (record: HistoryRecord) => (finder ??= companionFinder(entry.type, records))(record)
  return records.map((record) => {
    const ms = recordTimeMillis(record)
    return { ms: ms ?? beforeAllTime, row: rowOf(entry, record, ms, companionsOf) }
  })
}

function rowOf(
  entry: HistoryRegistryEntry,
  record: HistoryRecord,
  ms: number | undefined,
  companionsOf: CompanionFinder,
): RecordRow {
  const title = recordTitle(entry, record, '未命名')
  const info = infoOf(entry, record, ms)
  let words: string | undefined
  return {
    key: recordKey(entry.type, record.id),
    entry,
    record,
    title,
    info,
    get words() {
      words ??= searchable(title, info, entry.typeName, record.matter, dayOf(ms))
      return words
    },
    get time() {
      return formatNoteTime(ms) || String(record.createTime ?? '')
    },
    get clock() {
      return clockBesideDay(ms)
    },
    get marks() {
      return recordMarks(record)
    },
    get hasAi() {
      return Boolean(record.hasAiAnalysis) || companionsOf(record).hasReading
    },
    get hasCase() {
      return Boolean(record.hasCase) || companionsOf(record).hasCase
    },
  }
}

/** These are titled by what came out. */
const quickTypes = ['minggong', 'xiaoliuren', 'tiangang', 'xunwu', 'divination']

/** What the user asked. The oracles kept a question under "dizhi" first, where others have a single branch. */
const questionOf = ({ matter, dizhi }: HistoryRecord): string =>
  [matter, dizhi].map((words) => String(words ?? '')).find((words) => words.length > 1) ?? ''

function infoOf(entry: HistoryRegistryEntry, record: HistoryRecord, ms: number | undefined): string {
  if (quickTypes.includes(entry.type))
    return [questionOf(record), lineOf(recordInfo(entry, record), ms)].filter(Boolean).join(' · ')
  const info = recordInfo(entry, record)
  if (entry.type === 'bazi') return lineOf(info || formatBaziTime(record.timestamp), ms)
  // Some tools keep the moment of the save as a number.
  return lineOf(/^\d{13}$/.test(info) ? formatBaziTime(Number(info)) : info, ms)
}

export function formatBaziTime(ms: unknown): string {
  const moment = new Date(ms as number)
  return !isGiven(ms) || Number.isNaN(moment.getTime()) ? '' : formatDate(moment, 'YYYY-MM-DD HH:mm')
}

// ---- Cases and AI readings of a cast ----

/** Finds elements by any of their names. Comparing each cast with each case would take too long. */
function indexed<T>(list: readonly T[], namesOf: (element: T) => unknown[]): (...names: unknown[]) => T[] {
  const index = new Map<string, T[]>()
  for (const element of list)
    for (const name of new Set(namesOf(element).filter(isGiven).map(String)))
      if (!index.get(name)?.push(element)) index.set(name, [element])
  return (...names) => [...new Set(names.flatMap((name) => index.get(String(name)) ?? []))]
}

type CompanionFinder = (record: HistoryRecord) => { hasReading: boolean; hasCase: boolean }

function companionFinder(type: string, records: readonly HistoryRecord[]): CompanionFinder {
  const casesOf = indexed(caseListsOfCasts(type).flatMap(readCases), (each) => [
    each.historyRecordId,
    each.id,
    originIdOf(each),
    buildDateKey(each),
  ])
  const hasReading = type === 'qimen' ? readingFinder(records, casesOf) : () => false
  return (record) => ({
    hasReading: hasReading(record),
    hasCase: findCaseForHistoryRecord(record, casesOf(record.id, originIdOf(record))) !== null,
  })
}

/** The readings of this tool may stand in a place of their own, or with the case. */
function readingFinder(
  records: readonly HistoryRecord[],
  casesOf: (...names: unknown[]) => ReturnType<typeof readCases>,
): (record: HistoryRecord) => boolean {
  const chats = safeGet<Record<string, JsonRecord>>(qimenChatsKey, {})
  const ofMoment = indexed(records, (record) => [buildDateKey(record)])
  return (record) => {
    const moment = buildDateKey(record)
    const cases = casesOf(record.id, originIdOf(record), moment)
    const { savedCase, savedChat } = matchSavedCaseAndChat(record, ofMoment(moment), cases, chats)
    return Boolean(savedCase?.hasAiAnalysis || (savedChat?.history as unknown[] | undefined)?.length)
  }
}

// ---- Deleting ----

/** Answers what is gone, null when storage refused. */
export const removeRecordRow = ({ entry, record }: RecordRow): HistoryRecord[] | null =>
  removeHistoryRecord(entry.key, record)

// ---- Groups and search ----

/** The tool that was used last comes first. */
export function groupRecordRows(rows: readonly RecordRow[]): RecordGroup[] {
  const groups = new Map<string, RecordGroup>()
  for (const row of rows) {
    const { type, typeName } = row.entry
    if (!groups.has(type)) groups.set(type, { type, typeName, rows: [] })
    groups.get(type)!.rows.push(row)
  }
  return [...groups.values()]
}

const dayOf = (ms: number | undefined) => (ms ? formatDate(ms, 'YYYY年M月D日') : '')

/** Those that hold every word of the search. */
export function searchRows<T extends { words: string }>(rows: readonly T[], search: string): readonly T[] {
  const wanted = wordsOf(search)
  return wanted.length ? rows.filter(({ words }) => hasWords(words, wanted)) : rows
}

// ---- Cases ----

export interface CaseRow {
  saved: ListedCase
  title: string
  text: string
  time: string
  hasReminder: boolean
  words: string
}

const judgmentLength = 40

/** Those in which something is written. */
export function readCaseRows(types = 'all'): CaseRow[] {
  const reminders = rowsIn<CaseReminder>(safeGet(caseRemindersKey))
  // Reminders without a tool's type are older.
  const reminded = new Set(reminders.map(({ caseType, caseId }) => recordKey(caseType || 'case', caseId)))
  return listCases()
    .filter(({ caseType }) => isAmong(types, caseType))
    .filter(({ matter, judgment, feedback }) => matter || judgment || feedback)
    .map((saved) => {
      const { id, matter = '', judgment = '', feedback = '', caseType, caseTypeName } = saved
      const short = judgment.length > judgmentLength ? `${judgment.slice(0, judgmentLength)}...` : judgment
      return {
        saved,
        title: matter || '未命名',
        text: `${caseTypeName}${short && ` · 断：${short}`}`,
        time: formatNoteTime(recordTimeMillis(saved)) || saved.createTime || '',
        hasReminder: ['case', caseType].some((type) => reminded.has(recordKey(type, id))),
        words: searchable(
          ...[caseTypeName, matter, judgment, feedback, saved.benGuaName, saved.dateStr],
          dayOf(recordTimeMillis(saved)),
        ),
      }
    })
}

/** While somebody searches, the line shows why the case is there. */
export function caseLine({ saved, text }: CaseRow, search: string): string {
  const words = wordsOf(search)
  const { matter = '', judgment = '', feedback = '', caseTypeName } = saved
  if (!words.length || hasWords(searchable(matter, caseTypeName), words)) return text
  const [outcome, verdict] = [linePart(feedback, words), linePart(judgment, words)]
  if (verdict) return `断：${verdict}`
  return outcome ? `反馈：${outcome}` : text
}
