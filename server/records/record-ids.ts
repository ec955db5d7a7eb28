import type { Database } from 'better-sqlite3'
import { createHash } from 'node:crypto'

/**
 * Records keep the ids that devices gave them. Only where an id is no positive integer, or already stands for another
 * record, the server gives a new one, and remembers it: a device that never heard of it sends the old id again.
 */

export interface IdScope {
  userId: number
  kind: 'history' | 'case'
  type: string
}

/** `device` is "" for ids that mean the same record wherever they come from. */
export const replacedId = (
  db: Database,
  { userId, kind, type }: IdScope,
  oldId: string | number,
  device = '',
): number | undefined =>
  db
    .prepare(
      'SELECT id FROM replaced_record_ids WHERE user_id = ? AND kind = ? AND type = ? AND old_id = ? AND device = ?',
    )
    .pluck()
    .get(userId, kind, type, String(oldId), device) as number | undefined

export function replaceId(
  db: Database,
  { userId, kind, type }: IdScope,
  oldId: string | number,
  id: number,
  device = '',
): void {
  db.prepare('INSERT OR REPLACE INTO replaced_record_ids VALUES (?, ?, ?, ?, ?, ?)').run(
    userId,
    kind,
    type,
    String(oldId),
    device,
    id,
  )
}

/** Odd enough that no device cast something then, as it may well have in the next millisecond. */
const asideMs = 61_007

/**
 * A new id near the old one: ids are times in ms, by which some lists are sorted. Text ids begin with theirs. Where many
 * share a beginning, the search soon leaves the crowd.
 */
export function freeId(oldId: string | number, isTaken: (id: number) => boolean): number {
  const ms = Number(/^\d{13}/.exec(String(oldId))?.[0]) || Date.now()
  const first = /^\d+$/.test(String(oldId)) ? ms - asideMs : ms
  let id = first
  for (let width = 4; isTaken(id); width *= 4) id = first + (numberFrom(`${oldId} ${width}`) % width)
  return id
}

/** The same for the same text, so that a series of events can be repeated. */
const numberFrom = (text: string): number => createHash('sha1').update(text).digest().readUIntBE(0, 6)
