import { events } from '@/host/events'
import { historyEntryOfType } from '@/utils/records/history-registry'
import {
  findHistoryRecords,
  getHistoryRecords,
  historyMaxBytes,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { closeDeletions, listOpenDeletions } from '@/utils/records/open-deletions'
import { isSessionCurrent, safeSet, type SessionToken } from '@/utils/storage/safe-storage'
import { pathSegment } from '@/services/api/api-base'
import { apiClient } from '@/services/api/cloud-adapter'
import { historySender } from './history-sender'
import { isInStep, knownRevision, readSyncState, writeSyncState, type SyncState } from './history-sync-state'
import { inTurn } from './history-turns'

/** Tells the server what the user has deleted, now or as soon as it can be reached. */

const timeoutMs = 10_000
/** Clearing a list of a thousand records should neither take minutes nor block all else. */
const atOnce = 8

interface Deletion {
  type: string
  id: string
}

/**
 * Who clears years of casts closes the app before they are all through. What was confirmed until then is done with, and
 * new casts go up in between.
 */
const inPortion = 200

/** Answers whether none is left open. */
export async function sendOpenDeletions(session: SessionToken): Promise<boolean> {
  while (await inTurn(session, async () => isSessionCurrent(session) && sendPortion(session)))
    if (!listDeletions().length) return true
  return false
}

const listDeletions = (): Deletion[] =>
  Object.entries(listOpenDeletions()).flatMap(([type, ids]) => ids.map((id) => ({ type, id })))

/**
 * One tab of the browser deleted a cast while another worked on it, and so it still stands in the list. It lives: deleted
 * on the server and sent once more, it would meet there what other devices have of it, and stand there twice.
 */
function closeOutdated(state: SyncState, session: SessionToken): void {
  for (const [type, ids] of Object.entries(listOpenDeletions())) {
    const key = historyEntryOfType(type)?.key
    if (!key || !ids.length) continue
    // Of what the state no longer names the deletion is through, and this tab's list hasn't heard of it yet.
    const open = new Set(ids.filter((id) => state.records[type]?.[id]))
    const living = findHistoryRecords(
      key,
      (record) => open.has(String(record.id)) && !isInStep(state, type, record),
    )
    closeDeletions(
      type,
      living.map(({ id }) => String(id)),
      session,
    )
  }
}

/** Answers whether all of it is done with. */
async function sendPortion(session: SessionToken): Promise<boolean> {
  const state = readSyncState()
  closeOutdated(state, session)
  const open = listDeletions().slice(0, inPortion)
  const confirmed: Deletion[] = []
  for (let from = 0; from < open.length && confirmed.length === from; from += atOnce) {
    const next = open.slice(from, from + atOnce)
    const answers = await Promise.all(next.map((each) => requestDeletion(each, state, session)))
    confirmed.push(...next.filter((_, index) => answers[index]))
  }
  const isClosed = !confirmed.length || close(confirmed, session)
  return isClosed && confirmed.length === open.length
}

async function requestDeletion(
  { type, id }: Deletion,
  state: SyncState,
  session: SessionToken,
): Promise<boolean> {
  // Others may have a record with the same id, or have worked on this one since: neither is meant.
  const revision = knownRevision(state, type, id)
  const query = new URLSearchParams({
    type,
    sender: historySender(),
    ...(revision !== null && { revision: String(revision) }),
  })
  const { result } = await apiClient.callServerAPI(
    `/paipan/history-sync/${pathSegment(id)}?${query}`,
    {},
    'DELETE',
    {
      timeout: timeoutMs,
      expectedUserId: session.account,
      isCurrentSession: () => isSessionCurrent(session),
    },
  )
  return result.success
}

/**
 * On a full phone the tab that deleted them can't hand on its list. This one would take what still stands in its own for
 * new casts. What was saved once more meanwhile is no longer among the open deletions.
 */
function dropLeftovers(type: string, ids: readonly string[], session: SessionToken): boolean {
  const key = historyEntryOfType(type)?.key
  const deleted = new Set(listOpenDeletions()[type]?.filter((id) => ids.includes(id)))
  const isLeft = ({ id }: HistoryRecord) => deleted.has(String(id))
  if (!key || !findHistoryRecords(key, isLeft).length) return true
  const rest = getHistoryRecords(key).filter((record) => !isLeft(record))
  const isDropped = safeSet(key, rest, { maxSize: historyMaxBytes, session })
  if (isDropped) events.emit('account-records-imported', { session })
  return isDropped
}

/** Nothing that was fetched before is still on its way into the lists: fetching waits for its turn, too. */
function close(confirmed: Deletion[], session: SessionToken): boolean {
  // Not the one from before: a claim of the guest's casts may have doubted it meanwhile.
  const state = readSyncState()
  let isClosed = true
  for (const type of new Set(confirmed.map((each) => each.type))) {
    const ids = confirmed.filter((each) => each.type === type).map(({ id }) => id)
    for (const id of ids) delete state.records[type]?.[id]
    isClosed = dropLeftovers(type, ids, session) && closeDeletions(type, ids, session) && isClosed
  }
  writeSyncState(state, session)
  return isClosed
}
