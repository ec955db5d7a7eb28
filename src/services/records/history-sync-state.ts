import { fingerprintOf } from '@contracts/records/fingerprint'
import { pauses } from '@/host/frames'
import { storage } from '@/host/storage'
import { historyRegistry, type HistoryRegistryEntry } from '@/utils/records/history-registry'
import { getRecordsWithIds, type HistoryRecord } from '@/utils/records/history-storage'
import { listOpenDeletions } from '@/utils/records/open-deletions'
import { physicalStorageKey, safeGet, safeSet, type SessionToken } from '@/utils/storage/safe-storage'

/**
 * What this device and the account's copy on the server last agreed on. It tells which records somebody has worked on
 * since: only those are sent, and only the others may be replaced by what comes from the server. When it is lost,
 * everything is sent and fetched again, and the server sorts out what is old.
 */

export const syncStateKey = 'record_sync_state'

/** Ten thousand records take 400,000 characters. */
const maxSize = 5 * 1024 * 1024

/**
 * The record as it was then, up to which revision its other versions are known, null when nobody can tell, and the
 * account's revision by then, which older versions didn't note. Of one that has to be sent again also the last start that was
 * known before the server was put back.
 */
export type SyncedRecord = [fingerprint: string, revision: number | null, agreed?: number, start?: number]

export interface SyncState {
  /** Everything up to here has been fetched. 0 before the first complete restore. */
  revision: number
  /** The newest revision that the server ever told, when something was sent. Absent from older versions. */
  heard?: number
  /** The server's last starts by then, as it told them. */
  starts?: string
  /** After the server was put back from a copy: up to where it had everything. */
  keptUntil?: number
  /** By type and id. */
  records: Record<string, Record<string, SyncedRecord>>
  /** By type and id, what is deleted on the server. Absent from older versions. */
  deleted?: Record<string, Record<string, number | DeletedRecord>>
}

/** The account's revision by then, which is all that older versions noted, and the cast's fingerprint before. */
type DeletedRecord = [revision: number, of?: string]

export const deletionIn = (
  { deleted }: SyncState,
  type: string,
  id: number | string,
): DeletedRecord | undefined => {
  const known = deleted?.[type]?.[id]
  return typeof known === 'number' ? [known] : known
}

export const readSyncState = (): SyncState => safeGet<SyncState>(syncStateKey, { revision: 0, records: {} })

/** Nobody puts back a copy that is older. Revisions are times in ms. */
const longestMemoryMs = 90 * 86_400_000

/**
 * Write it after the records that it speaks of: should the app end in between, a record is sent once more, and not
 * taken for unchanged. A refusal costs no more than that.
 */
export function writeSyncState(state: SyncState, session: SessionToken): boolean {
  const oldest = newestHeard(state) - longestMemoryMs
  for (const [type, ofType] of Object.entries(state.deleted ?? {}))
    for (const id of Object.keys(ofType)) if (deletionIn(state, type, id)![0] < oldest) delete ofType[id]
  return safeSet(syncStateKey, state, { maxSize, session })
}

/** In place of the fingerprint of a record that the server has told of, and that may not have come into its list. */
export const announced = ''

/** Before the fingerprint of a record that has to be sent although nobody has worked on it. */
const againMark = '!'

/**
 * The server was put back from a copy, and has everything only up to that revision. What was agreed on later is sent again,
 * also what a server has taken since: it may be another one by now.
 */
export function withLostAgain(
  state: SyncState,
  { keptUntil, starts }: { keptUntil: number; starts: string },
): SyncState {
  const heard = newestHeard(state)
  const lastStart = Number(state.starts?.split('.').at(-1) ?? 0)
  const marked = ([fingerprint, revision, agreed, start = lastStart]: SyncedRecord): SyncedRecord => {
    if (agreed !== undefined && agreed <= keptUntil && !fingerprint.startsWith(againMark))
      return [fingerprint, revision && Math.min(revision, keptUntil), agreed]
    // Older versions noted no revision of a cast that was only sent.
    return [againMark + fingerprint.replace(againMark, ''), revision, agreed ?? (revision || heard), start]
  }
  const records = Object.entries(state.records).map(([type, ofType]) => {
    const fetched = Object.entries(ofType).filter(([, [fingerprint]]) => fingerprint !== announced)
    return [type, Object.fromEntries(fetched.map(([id, synced]) => [id, marked(synced)]))]
  })
  const revision = Math.min(state.revision, keptUntil)
  return { ...state, revision, heard: revision, starts, keptUntil, records: Object.fromEntries(records) }
}

/** Should the server be put back from a copy, it is told of this deletion again. */
export function rememberDeletion(
  state: SyncState,
  { type, id, revision, of }: { type: string; id: number | string; revision: number; of?: string },
): void {
  // In place: somebody clears thousands of records at once.
  const deleted = (state.deleted ??= {})
  const ofType = (deleted[type] ??= {})
  ofType[id] = of ? [revision, of] : revision
}

/**
 * An older version took over the lower revision of a server that was put back, and only the records still tell what it had
 * heard of.
 */
export const newestHeard = ({ revision, heard, records }: SyncState): number =>
  Math.max(
    revision,
    heard ??
      Object.values(records)
        .flatMap((ofType) => Object.values(ofType))
        .reduce((newest, [, known]) => Math.max(newest, known ?? 0), 0),
  )

/** After records came from elsewhere: nobody knows how old they are, or whether they were deleted meanwhile. */
export function doubtSyncState(session: SessionToken): void {
  writeSyncState({ ...readSyncState(), revision: 0 }, session)
}

/** The same for these records: the device's copies go on from older ones than it has fetched. */
export function withUnknownRevisions(
  state: SyncState,
  records: readonly { type: string; id: number | string }[],
): SyncState {
  const changed = { ...state, records: { ...state.records } }
  for (const { type, id } of records) {
    const synced = changed.records[type]?.[id]
    if (synced) changed.records[type] = { ...changed.records[type], [id]: [synced[0], null] as SyncedRecord }
  }
  return changed
}

export const isInStep = ({ records }: SyncState, type: string, record: { id?: unknown }): boolean =>
  records[type]?.[String(record.id)]?.[0] === fingerprintOf(record)

/** The record as it was then, for whoever deletes it. */
export const fingerprintIn = (
  { records }: SyncState,
  type: string,
  id: number | string,
): string | undefined => records[type]?.[id]?.[0].replace(againMark, '') || undefined

/** Nobody has worked on it, but the server may lack it. */
export const isSentAgain = ({ records }: SyncState, type: string, record: { id?: unknown }): boolean =>
  records[type]?.[String(record.id)]?.[0] === againMark + fingerprintOf(record)

/**
 * Whether a cast is still what a joined account had last agreed on with the server. It has another id since, and says
 * where it comes from. The server puts the id first; on the device it can stand anywhere.
 */
export function isAsAgreed(state: SyncState, type: string, oldId: string, record: object): boolean {
  const agreed = fingerprintIn(state, type, oldId)
  const fields = Object.entries(record).filter(([name]) => name !== 'id' && name !== '_accountMergeOrigin')
  const id = ['id', Number(oldId)] as const
  return [...fields, id].some((_, at) => {
    const former = Object.fromEntries([...fields.slice(0, at), id, ...fields.slice(at)])
    return fingerprintOf(former) === agreed
  })
}

/**
 * Up to which revision this device knows the server's copy: 0 for a record that was made here and never came from
 * there, absent when nobody can tell. And when the two last had the same.
 */
export function knowledgeOf(
  state: SyncState,
  type: string,
  id: number | string,
): { revision?: number; agreed?: number; keptUntil?: number; start?: number; isUnsure?: boolean } {
  const { revision, records, keptUntil } = state
  const synced = records[type]?.[id]
  if (synced) {
    const [fingerprint, known, agreed, start] = synced
    return {
      ...(known !== null && { revision: known }),
      ...(agreed !== undefined && { agreed }),
      ...(fingerprint.startsWith(againMark) && { keptUntil, start }),
      ...(fingerprint === announced && { isUnsure: true }),
    }
  }
  // It was deleted there, and another tab still worked on it. The device may have a new name by now, and isn't known again.
  const wasThere = (deletionIn(state, type, id)?.[0] ?? Infinity) <= revision
  return revision && !wasThere ? { revision: 0, agreed: 0 } : {}
}

/**
 * Lists that agreed with the state in everything when they were last read, by their stored text. The same text may come
 * back: somebody changes a line, it is sent, and he changes it back.
 */
const settled = new Map<string, { text: string; agreed: string }>()

interface Differences {
  /** Records that somebody has worked on; all of them while nothing is known of the server. */
  changed: HistoryRecord[]
  /** Some were once here, and nobody deleted them: a write got lost, or some page cut its list. */
  hasLost: boolean
}

/**
 * What a list and the state disagree on. Most lists rest for weeks: reading thousands of records each time somebody
 * opens a page would make it stutter, so a list whose text is the same isn't read again. After a cast only that one is
 * asked about.
 */
export function differencesOf(
  state: SyncState,
  { key, type }: HistoryRegistryEntry,
  isAsked: (record: HistoryRecord) => boolean = () => true,
): Differences {
  const place = physicalStorageKey(key)!
  const text = storage.get(place) ?? ''
  const known = settled.get(place)
  const agreed = () => JSON.stringify(state.records[type])
  if (state.revision && known?.text === text && known.agreed === agreed())
    return { changed: [], hasLost: false }
  const records = getRecordsWithIds(key)
  const asked = records.filter(isAsked)
  const changed = state.revision ? asked.filter((record) => !isInStep(state, type, record)) : asked
  const expected = new Set([...records.map(({ id }) => String(id)), ...(listOpenDeletions()[type] ?? [])])
  const hasLost = Object.keys(state.records[type] ?? {}).some((id) => !expected.has(id))
  if (!changed.length && !hasLost && text && asked.length === records.length)
    settled.set(place, { text, agreed: agreed() })
  return { changed, hasLost }
}

/**
 * What has come or changed since the start is read list by list, so that the page can draw in between: on a slow phone it
 * would stand still for all of them together. Whoever then looks for differences finds most lists settled.
 */
export async function readLists(types?: ReadonlySet<string>): Promise<void> {
  const pause = pauses()
  const state = readSyncState()
  for (const entry of historyRegistry.filter(({ type }) => !types || types.has(type))) {
    await pause()
    differencesOf(state, entry)
  }
}
