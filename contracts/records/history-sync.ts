import type { RecordIdMapping } from '../account/account.ts'
import { UnreadableField, asRecord, flag, integer, listOf, record, text, texts } from '../read.ts'
import type { JsonRecord } from '../read.ts'

/** How devices and the account keep their lists of casts in step. */

/**
 * All record types that the server keeps; it passes over others. A new one begins here, and the compiler then asks for the
 * rest: its list, how a record opens again.
 */
export const historyTypes = [
  'qimen',
  'qimenChuantong',
  'taigong',
  'feigong',
  'bazi',
  'jinkue',
  'meihua',
  'divination',
  'liuyao',
  'ziwei',
  'liuren',
  'wuxing',
  'yapai',
  'quming',
  'personality',
  'sukuyo',
  'sukuyo-match',
  'mbti',
  'mbti-match',
  'tieban',
  'dadingshu',
  'yicuojin',
  'tarot',
  'minggong',
  'xiaoliuren',
  'tiangang',
  'xunwu',
  'shenshu',
  'mingfa',
  'maoshan',
  'geomancy',
  'tuting',
  'haoma',
  'lenormand',
  'lingqijing',
  'yuzhishu',
  'mingpan',
  'shenmiao',
] as const

export type HistoryType = (typeof historyTypes)[number]

/** An id as the server makes them: 1 to 16 digits without a leading zero, as number or text. */
export const isPositiveIntegerId = (value: unknown): boolean =>
  /^[1-9]\d{0,15}$/.test(String(value)) && Number.isSafeInteger(Number(value))

/** One record on its way to the server. */
export interface HistorySyncItem {
  id: number | string
  type: string
  typeName: string
  title: string
  summary: string
  /** The whole record. */
  data: JsonRecord
  /**
   * Up to which revision the device knew what the server has of the record, 0 for one that it never had from there.
   * Absent when the device can't tell.
   */
  revision?: number
  /** The record's own revision when device and server last had the same copy, 0 if never. Absent from older versions. */
  agreed?: number
  /**
   * The server was put back from a copy, and has everything only up to this revision. What the device tells comes from
   * before that.
   */
  keptUntil?: number
  /** The server's last start that the device knew before that, 0 for none. */
  start?: number
  /** Nobody has changed it here since, and it only comes again: what others wrote later stands. */
  isAgain?: boolean
  /** The fingerprint of the cast as device and server last had it: by that a server that has lost it knows it again. */
  of?: string
  /**
   * The device can't tell whether this is the server's cast with that id or one that was made here in the same moment: all
   * it has noted is that the server's was about to come.
   */
  isUnsure?: boolean
}

/** Something that the user has deleted: a cast, or a case, whose type is that of `typeOfCases`. */
export interface HistoryDeletion {
  id: number | string
  type: string
  /** As above. What others have made of the cast since stays, and comes with the next restore. */
  revision?: number
  agreed?: number
  keptUntil?: number
  /** It was deleted there by then. */
  isAgain?: boolean
  of?: string
  data: null
}

export type HistoryUploadItem = HistorySyncItem | HistoryDeletion

const casePrefix = 'case:'

/** Cases have types of their own, some of them the same as those of casts. */
export const typeOfCases = (tool: string): string => casePrefix + tool

export const toolOfCases = (type: string): string | undefined =>
  type.startsWith(casePrefix) ? type.slice(casePrefix.length) : undefined

/** The server keeps a record under another id, or no longer has it. */
export interface UploadMapping extends RecordIdMapping {
  kind: 'history'
  deleted?: boolean
  /** The server keeps what it has under the new id, whatever was sent. */
  unchanged?: boolean
}

export interface HistoryUploadAnswer {
  synced: number
  failed: number
  /** As many as were sent. */
  total?: number
  recordMappings: UploadMapping[]
  /** See `HistoryPage`. */
  revision: number
  /** The account's newest revision also where the other one tells of a loss. Absent from older servers. */
  newest?: number
  /** See `HistoryPage`. */
  starts: string
}

export function readHistoryUploadAnswer(answer: unknown): HistoryUploadAnswer {
  const raw = asRecord(answer)
  return {
    synced: integer(raw, 'synced', 0),
    failed: integer(raw, 'failed', 0),
    total: integer(raw, 'total', undefined),
    recordMappings: listOf(raw, 'recordMappings', readUploadMapping),
    revision: integer(raw, 'revision', 0),
    newest: integer(raw, 'newest', undefined),
    starts: text(raw, 'starts', ''),
  }
}

function readUploadMapping(value: unknown): UploadMapping {
  const raw = asRecord(value, 'recordMappings')
  const newId = text(raw, 'newId')
  if (raw.kind !== 'history') throw new UnreadableField('kind')
  if (!isPositiveIntegerId(newId)) throw new UnreadableField('newId')
  return {
    kind: 'history',
    type: text(raw, 'type'),
    oldId: text(raw, 'oldId'),
    newId,
    deleted: flag(raw, 'deleted', false),
    unchanged: flag(raw, 'unchanged', false),
  }
}

/** A part of the account's records, in the order in which they were last changed. */
export interface HistoryPage {
  /** Lists of records, each with an id, by type. */
  records: Record<string, JsonRecord[]>
  /** When each of them was last changed, in the same order. Absent from older servers. */
  revisions: Record<string, number[]>
  /** Ids of deleted records by type. Told only to devices that ask for what is new since a revision. */
  deleted: Record<string, string[]>
  /** How many records all pages hold together. */
  total?: number
  hasMore?: boolean
  nextCursor: string
  /**
   * The account's newest revision; 0 from a server that counts none. Lower than what the device has heard of before, when
   * the server was put back from a copy.
   */
  revision: number
  /** The server's last starts. A device hands them back: so a server that was put back knows what it has lost. */
  starts: string
}

export function readHistoryPage(answer: unknown): HistoryPage {
  const raw = asRecord(answer)
  const records = record(raw, 'records')
  const deleted = record(raw, 'deleted', {})
  return {
    records: Object.fromEntries(
      Object.keys(records).map((type) => [type, listOf(records, type, readRecord)]),
    ),
    revisions: Object.fromEntries(
      Object.entries(record(raw, 'revisions', {})).map(([type, list]) => [
        type,
        Array.isArray(list) ? list.map(Number) : [],
      ]),
    ),
    deleted: Object.fromEntries(Object.keys(deleted).map((type) => [type, texts(deleted, type)])),
    total: readTotal(raw),
    hasMore: flag(raw, 'hasMore', undefined),
    nextCursor: text(raw, 'nextCursor', ''),
    revision: integer(raw, 'revision', 0),
    starts: text(raw, 'starts', ''),
  }
}

function readRecord(value: unknown): JsonRecord {
  const raw = asRecord(value, 'records')
  text(raw, 'id')
  return raw
}

function readTotal(raw: JsonRecord): number | undefined {
  const total = 'total' in raw ? integer(raw, 'total') : undefined
  if (total !== undefined && total < 0) throw new UnreadableField('total')
  return total
}

/** By these names records are found again, on older phones too. People know the same by others. */
const knownNames: Record<string, string> = { vu: '快占', 巧连神数: '诸葛神推' }

/** "巧连神数-问话" is read "诸葛神推-问话". */
export const readStoredName = (stored: string): string =>
  stored.replace(/^(vu$|巧连神数)/, (name) => knownNames[name]!)
