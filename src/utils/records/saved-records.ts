import { isRecord } from '@contracts/read'
import type { HistoryType } from '@contracts/records/history-sync'
import { recordTitle, type HistoryKey, type HistoryRegistryEntry } from './history-registry'
import type { HistoryRecord } from './history-storage'
import { recordTimeMillis } from './record-time'

export interface SavedRecord extends HistoryRecord {
  /** Those of its list. */
  type: HistoryType
  typeName: string
  storageKey: HistoryKey
  /** What the record itself had under these two names. */
  recordType?: unknown
  recordTypeName?: unknown
}

/** A record as lists of several types show and reopen it. */
export const asSavedRecord = (entry: HistoryRegistryEntry, record: HistoryRecord): SavedRecord => ({
  ...record,
  ...(record.type === undefined ? {} : { recordType: record.type }),
  ...(record.typeName === undefined ? {} : { recordTypeName: record.typeName }),
  type: entry.type,
  typeName: entry.typeName,
  storageKey: entry.key,
})

export interface RecentRecord extends SavedRecord {
  title: string
  /** Milliseconds, 0 when unknown. */
  savedAt: number
}

/**
 * A record's createTime has no seconds, but its id mostly is the moment of the save. A chart that was cast again keeps
 * its first id, and one taken over from another account has a new one: there the id says nothing.
 */
function savedAt(record: HistoryRecord): number {
  const created = recordTimeMillis(record) ?? 0
  const id = Number(record.id)
  return id > 1e12 && Number.isSafeInteger(id) && !record._accountMergeOrigin
    ? Math.max(created, id)
    : created
}

/** A look at the home page's moment is recorded too, and yet nobody cast anything. */
const isGlance = ({ openedAt, isWanted, matter, hasCase, hasAiAnalysis }: HistoryRecord): boolean =>
  Boolean(openedAt) && !isWanted && !matter && !hasCase && !hasAiAnalysis

interface DatedRecord {
  record: HistoryRecord
  ms: number
}

const newestFirst = (a: DatedRecord, b: DatedRecord) => b.ms - a.ms

/** The newest of each list, by its key, and the text in which they stood. */
const newestByKey = new Map<string, { text: string; newest: DatedRecord[] }>()

/**
 * The newest that somebody cast on purpose. A list whose text is the same isn't read again: with thousands of casts the
 * home page would stutter each time one comes back to it.
 */
export function recentRecordsAcrossTools(
  entries: readonly HistoryRegistryEntry[],
  readList: (key: string) => readonly unknown[],
  count = 3,
  textOf: (key: string) => string | null | undefined = () => null,
): RecentRecord[] {
  const newestOf = (key: string): DatedRecord[] => {
    const text = textOf(key)
    const known = newestByKey.get(key)
    if (text && known?.text === text) return known.newest
    const newest = readList(key)
      .filter(isRecord)
      .filter((record) => !isGlance(record))
      .map((record) => ({ record, ms: savedAt(record) }))
      .sort(newestFirst)
      .slice(0, count)
    if (text) newestByKey.set(key, { text, newest })
    return newest
  }
  return entries
    .flatMap((entry) => newestOf(entry.key).map((dated) => ({ entry, ...dated })))
    .sort(newestFirst)
    .slice(0, count)
    .map(({ entry, record, ms }) => ({
      ...asSavedRecord(entry, record),
      title: recordTitle(entry, record, entry.typeName),
      savedAt: ms,
    }))
}
