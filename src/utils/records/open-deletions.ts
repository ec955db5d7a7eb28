import { isRecord } from '@contracts/read'
import { currentAccountId, safeGet, safeSet, type SessionToken } from '@/utils/storage/safe-storage'

/**
 * Records that the user deleted and that the server may still have. As long as a deletion stands here, no restore may
 * bring the record back. The list belongs to the account and is never handed to another one.
 *
 * The synchronisation sends what stands here before anything else, and closes an entry once the server has confirmed
 * it. Cases stand here under types of their own, see `typeOfCases`.
 */
export const openDeletionsKey = 'open_record_deletions'

/** Two thousand ids take 30,000 characters. */
const maxSize = 1024 * 1024

/** Ids as text, by record type. */
export type OpenDeletions = Record<string, string[]>

export function listOpenDeletions(): OpenDeletions {
  const stored = safeGet(openDeletionsKey)
  if (!isRecord(stored)) return {}
  return Object.fromEntries(
    Object.entries(stored).map(([type, ids]) => [type, Array.isArray(ids) ? ids.map(String) : []]),
  )
}

/** False when storage refused it. Guests have nothing on the server, so there is nothing to note. */
function changeOpenDeletions(
  type: string,
  change: (ids: string[]) => string[],
  session?: SessionToken,
): boolean {
  if (currentAccountId() === 'guest') return true
  const open = listOpenDeletions()
  const before = open[type] ?? []
  const ids = [...new Set(change(before))]
  if (ids.join() === before.join()) return true
  return safeSet(openDeletionsKey, { ...open, [type]: ids }, { maxSize, session })
}

export const noteDeletions = (type: string, ids: readonly string[]): boolean =>
  changeOpenDeletions(type, (open) => [...open, ...ids])

export const closeDeletions = (type: string, ids: readonly string[], session?: SessionToken): boolean =>
  changeOpenDeletions(type, (open) => open.filter((id) => !ids.includes(id)), session)

/** The server keeps a record under another id than the one that was deleted here. */
export const moveDeletion = (type: string, oldId: string, newId: string, session?: SessionToken): boolean =>
  changeOpenDeletions(type, (open) => open.map((id) => (id === oldId ? newId : id)), session)
