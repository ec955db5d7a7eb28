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

/** The newest that somebody cast on purpose. */
export function recentRecordsAcrossTools(
  entries: readonly HistoryRegistryEntry[],
  readList: (key: string) => readonly unknown[],
  count = 3,
): RecentRecord[] {
  return entries
    .flatMap((entry) =>
      readList(entry.key)
        .filter(isRecord)
        .filter((record) => !isGlance(record))
        .map((record) => ({ entry, record, ms: savedAt(record) })),
    )
    .sort((a, b) => b.ms - a.ms)
    .slice(0, count)
    .map(({ entry, record, ms }) => ({
      ...asSavedRecord(entry, record),
      title: recordTitle(entry, record, entry.typeName),
      savedAt: ms,
    }))
}
