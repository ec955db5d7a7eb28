import { readHistoryPage, type HistoryPage } from '@contracts/records/history-sync'
import type { JsonRecord } from '@contracts/read'
import { isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { apiClient } from '@/services/api/cloud-adapter'
import { isUnanswered } from '@/services/api/rest-client'
import { reportBug } from '@/utils/app/crash-reporter'

/** Fetches what has changed among the account's records. */

const pageSize = 500
const timeoutMs = 20_000
/** Before a page is asked for again: those before it would come anew, and on a slow network they took a minute. */
const retryDelaysMs = [1000, 4000, 10_000]

/** A record as the server has it, null when it was deleted, and the revision up to which that holds. */
export interface RecordVersion {
  record: JsonRecord | null
  revision: number
  /** The record's own. */
  changedAt: number
}

/** By type and id. */
export type RecordVersions = Map<string, Map<string, RecordVersion>>

export interface HistoryChanges {
  versions: RecordVersions
  /** From where the next fetch goes on. */
  revision: number
  /** The newest revision of which a page told, and the server's last starts. */
  heard: number
  starts: string
  /** How many records the server has to tell of, and how many it sent. */
  total: number
  fetched: number
}

export class FetchFailure extends Error {
  constructor(
    readonly reason: string,
    /** Up to which revision the server that was put back still has everything, and its starts. */
    readonly keptUntil = 0,
    readonly starts = '',
  ) {
    super(reason)
  }
}

/** The server was put back from a copy, and lacks something of which this device has heard. */
export const putBackReason = 'server_put_back'

/** Everything when `since` is 0. Throws a `FetchFailure` rather than answer a part. */
export async function fetchHistoryChanges(
  { since, heard, starts }: { since: number; heard: number; starts?: string },
  session: SessionToken,
): Promise<HistoryChanges> {
  const versions: RecordVersions = new Map()
  const keep = (type: string, id: string, version: RecordVersion) =>
    versions.set(type, (versions.get(type) ?? new Map<string, RecordVersion>()).set(id, version))
  const cursors = new Set<string>()
  let [fetched, revision, cursor] = [0, 0, '']
  for (;;) {
    const page = await fetchPage({ since, heard, starts, cursor }, session)
    if (page.revision && page.revision < heard)
      throw new FetchFailure(putBackReason, page.revision, page.starts)
    // What changes while the pages come may stand on none of them.
    if (!cursors.size) revision = page.revision
    for (const [type, records] of Object.entries(page.records)) {
      fetched += records.length
      const { revision } = page
      for (const [at, record] of records.entries())
        keep(type, String(record.id), { record, revision, changedAt: page.revisions[type]?.[at] ?? revision })
    }
    for (const [type, ids] of Object.entries(page.deleted))
      for (const id of ids)
        keep(type, id, { record: null, revision: page.revision, changedAt: page.revision })
    if (isLast(page)) {
      const present = [...versions.values()].flatMap((ofType) => [...ofType.values()])
      const { total = fetched } = page
      if (present.filter(({ record }) => record).length < total) throw new FetchFailure('pagination_failed')
      return { versions, revision, heard: page.revision, starts: page.starts, total, fetched }
    }
    cursor = page.nextCursor
    if (!cursor || cursors.has(cursor) || isEmpty(page)) throw new FetchFailure('pagination_failed')
    cursors.add(cursor)
  }
}

const countIn = (lists: Record<string, unknown[]>): number =>
  Object.values(lists).reduce((count, list) => count + list.length, 0)

const isEmpty = ({ records, deleted }: HistoryPage): boolean => !countIn(records) && !countIn(deleted)

function isLast({ records, hasMore }: HistoryPage): boolean {
  if (hasMore === undefined && countIn(records) >= pageSize) throw new FetchFailure('pagination_unavailable')
  return !hasMore
}

async function fetchPage(
  { since, heard, starts, cursor }: { since: number; heard: number; starts?: string; cursor: string },
  session: SessionToken,
): Promise<HistoryPage> {
  const query = new URLSearchParams({ limit: String(pageSize), heard: String(heard) })
  if (starts) query.set('starts', starts)
  if (since) query.set('since', String(since))
  if (cursor) query.set('cursor', cursor)
  const ask = () =>
    apiClient.callServerAPI(`/paipan/history-sync?${query}`, {}, 'GET', {
      timeout: timeoutMs,
      expectedUserId: session.account,
      isCurrentSession: () => isSessionCurrent(session),
    })
  let { result } = await ask()
  for (const delayMs of cursor ? retryDelaysMs : []) {
    if (!isUnanswered(result.code) || !isSessionCurrent(session)) break
    await new Promise((done) => setTimeout(done, delayMs))
    ;({ result } = await ask())
  }
  if (!isSessionCurrent(session)) throw new FetchFailure('account_changed')
  if (!result.success) throw new FetchFailure('api_failed')
  try {
    return readHistoryPage(result.data)
  } catch (error) {
    reportBug(error)
    throw new FetchFailure('api_failed')
  }
}
