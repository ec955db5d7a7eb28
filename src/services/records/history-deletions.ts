import { toolOfCases, type HistoryDeletion, type HistoryUploadItem } from '@contracts/records/history-sync'
import { events } from '@/host/events'
import { listCases } from '@/utils/cases/case-registry'
import { historyEntryOfType } from '@/utils/records/history-registry'
import {
  findHistoryRecords,
  getHistoryRecords,
  historyMaxBytes,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { closeDeletions, listOpenDeletions, noteDeletions } from '@/utils/records/open-deletions'
import { safeSet, type SessionToken } from '@/utils/storage/safe-storage'
import {
  deletionIn,
  fingerprintIn,
  isInStep,
  isSentAgain,
  knowledgeOf,
  readSyncState,
  type SyncState,
} from './history-sync-state'

/** What the user has deleted, on its way to the server among the uploads. */

/**
 * One tab of the browser deleted a cast while another worked on it, and so it still stands in the list. It lives, and goes
 * out with what was changed: deleted on the server and sent as a new one, it would stand there twice beside what other
 * devices have of it.
 */
function idsOfLiving(state: SyncState, type: string, open: readonly string[]): Set<string> {
  const key = historyEntryOfType(type)?.key
  const ids = new Set(open)
  // What the state no longer names is deleted there, and this tab's list hasn't heard of it yet.
  const isLiving = (record: HistoryRecord) =>
    ids.has(String(record.id)) &&
    state.records[type]?.[String(record.id)] !== undefined &&
    !isInStep(state, type, record) &&
    !isSentAgain(state, type, record)
  const living = key && ids.size ? findHistoryRecords(key, isLiving) : []
  return new Set(living.map(({ id }) => String(id)))
}

/** All that the server may still have. */
export function listDeletions(state: SyncState): HistoryDeletion[] {
  return Object.entries(listOpenDeletions()).flatMap(([type, ids]) => {
    const living = idsOfLiving(state, type, ids)
    return ids
      .filter((id) => !living.has(id))
      .map((id) => {
        // Others may have a record with the same id, or have worked on this one since: neither is meant.
        const [former, of] = (!state.records[type]?.[id] && deletionIn(state, type, id)) || []
        const known = former
          ? { revision: former, agreed: former, isAgain: true, keptUntil: state.keptUntil, of }
          : { ...knowledgeOf(state, type, id), of: fingerprintIn(state, type, id) }
        return { id, type, data: null, ...known }
      })
  })
}

/**
 * After the server was put back from a copy: what was deleted since is there again. What stands here was saved once more
 * after its deletion, and lives.
 */
export function deleteAnew(keptUntil: number): void {
  const state = readSyncState()
  for (const [type, deleted] of Object.entries(state.deleted ?? {})) {
    const [key, tool] = [historyEntryOfType(type)?.key, toolOfCases(type)]
    const present = key ? getHistoryRecords(key) : tool ? listCases(tool) : []
    const living = new Set(present.map(({ id }) => String(id)))
    const lost = Object.keys(deleted).filter(
      (id) => deletionIn(state, type, id)![0] > keptUntil && !living.has(id),
    )
    if (lost.length) noteDeletions(type, lost)
  }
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

/**
 * After the server has taken them. Nothing that was fetched before is still on its way into the lists, since fetching waits
 * for its turn, too. False when storage refused: then the deletions go out once more.
 */
export function closeSent(sent: readonly HistoryUploadItem[], session: SessionToken): boolean {
  let isClosed = true
  for (const type of new Set(sent.map((each) => each.type))) {
    const open = new Set(listOpenDeletions()[type])
    const own = sent.filter((each) => each.type === type && open.has(String(each.id)))
    const idsOf = (items: readonly HistoryUploadItem[]) => items.map(({ id }) => String(id))
    const deleted = idsOf(own.filter(({ data }) => data === null))
    // Of what was changed: that which still stands in its list was not deleted again meanwhile.
    const changed = new Set(idsOf(own.filter(({ data }) => data !== null)))
    const key = changed.size ? historyEntryOfType(type)?.key : undefined
    const living = key ? findHistoryRecords(key, ({ id }) => changed.has(String(id))) : []
    isClosed =
      dropLeftovers(type, deleted, session) &&
      closeDeletions(type, [...deleted, ...living.map(({ id }) => String(id))], session) &&
      isClosed
  }
  return isClosed
}
