import type { HistorySyncItem } from '@contracts/records/history-sync'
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

/**
 * One tab of the browser deleted a cast while another worked on it, and so it still stands in the list. It lives, and goes
 * out with what was changed: deleted on the server and sent as a new one, it would stand there twice beside what other
 * devices have of it.
 */
function isOutlived(state: SyncState, type: string): (id: string) => boolean {
  const key = historyEntryOfType(type)?.key
  // What the state no longer names is deleted there, and this tab's list hasn't heard of it yet.
  const isChanged = (record: HistoryRecord) =>
    state.records[type]?.[String(record.id)] !== undefined && !isInStep(state, type, record)
  const open = new Set(listOpenDeletions()[type])
  const isOpen = ({ id }: HistoryRecord) => open.has(String(id))
  const living = key && open.size ? findHistoryRecords(key, (each) => isOpen(each) && isChanged(each)) : []
  const ids = new Set(living.map(({ id }) => String(id)))
  return (id) => ids.has(id)
}

function listDeletions(state = readSyncState()): Deletion[] {
  return Object.entries(listOpenDeletions()).flatMap(([type, ids]) => {
    const isLiving = isOutlived(state, type)
    return ids.filter((id) => !isLiving(id)).map((id) => ({ type, id }))
  })
}

/** Once they were sent: those that still stand in their list were not deleted again meanwhile. */
export function closeOutlived(sent: readonly HistorySyncItem[], session: SessionToken): void {
  const open = listOpenDeletions()
  for (const { type, id } of sent) {
    const key = open[type]?.includes(String(id)) && historyEntryOfType(type)?.key
    if (key && findHistoryRecords(key, (each) => String(each.id) === String(id)).length)
      closeDeletions(type, [String(id)], session)
  }
}

/** Answers whether all of it is done with. */
async function sendPortion(session: SessionToken): Promise<boolean> {
  const state = readSyncState()
  const open = listDeletions(state).slice(0, inPortion)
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
