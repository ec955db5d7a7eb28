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

/**
 * As it is stored. An id stands in a list of its own when its cast was deleted again before the server had confirmed the
 * first time, and bare after a third. Another tab that closes the former deletion at that moment leaves this one open.
 */
type Entry = string | [id: string]

function entriesIn(stored: unknown): Record<string, Entry[]> {
  if (!isRecord(stored)) return {}
  const entryOf = (entry: unknown): Entry => (Array.isArray(entry) ? [String(entry)] : String(entry))
  return Object.fromEntries(
    Object.entries(stored).map(([type, entries]) => [
      type,
      Array.isArray(entries) ? entries.map(entryOf) : [],
    ]),
  )
}

/** Also from what is stored for another account. */
export const openDeletionsIn = (stored: unknown): OpenDeletions =>
  Object.fromEntries(
    Object.entries(entriesIn(stored)).map(([type, entries]) => [type, [...new Set(entries.map(String))]]),
  )

export const listOpenDeletions = (): OpenDeletions => openDeletionsIn(safeGet(openDeletionsKey))

/** False when storage refused it. Guests have nothing on the server, so there is nothing to note. */
function changeOpenDeletions(
  type: string,
  change: (entries: Entry[]) => Entry[],
  session?: SessionToken,
): boolean {
  if (currentAccountId() === 'guest') return true
  const open = entriesIn(safeGet(openDeletionsKey))
  const before = open[type] ?? []
  const entries = change(before)
  if (JSON.stringify(entries) === JSON.stringify(before)) return true
  return safeSet(openDeletionsKey, { ...open, [type]: entries }, { maxSize, session })
}

export const noteDeletions = (type: string, ids: readonly string[]): boolean =>
  changeOpenDeletions(type, (open) => {
    const noted = new Set(ids)
    const again = (entry: Entry): Entry => (Array.isArray(entry) ? entry[0] : [entry])
    const present = new Set(open.map(String))
    const former = open.map((entry) => (noted.has(String(entry)) ? again(entry) : entry))
    return [...former, ...[...noted].filter((id) => !present.has(id))]
  })

export const closeDeletions = (type: string, ids: readonly string[], session?: SessionToken): boolean =>
  changeOpenDeletions(type, (open) => open.filter((entry) => !ids.includes(String(entry))), session)

/** The server keeps a record under another id than the one that was deleted here. */
export const moveDeletion = (type: string, oldId: string, newId: string, session?: SessionToken): boolean =>
  changeOpenDeletions(type, (open) => open.map((entry) => (String(entry) === oldId ? newId : entry)), session)
