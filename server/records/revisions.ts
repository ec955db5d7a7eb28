import type { Database } from 'better-sqlite3'

/**
 * Each change of a cast or a note gets the account's next revision, and devices ask for what came after the last one that
 * they have heard of. Revisions are times in ms: they never fall back, not even when the server is put back from a copy.
 * What a device heard of between that copy and the next start is lost here, and the device is told so.
 */

const starts = new WeakMap<Database, number>()

/** Noted before anything is changed, and not when the store is opened: other programs do that, too. */
function startOf(db: Database): number {
  const known = starts.get(db)
  if (known !== undefined) return known
  const at = Date.now()
  db.prepare(
    `INSERT OR IGNORE INTO server_starts SELECT ?, max(
       (SELECT coalesce(max(revision), 1) FROM history_records), (SELECT coalesce(max(revision), 0) FROM notes))`,
  ).run(at)
  starts.set(db, at)
  return at
}

/** A clock that is set back changes nothing. */
export const revisionAfter = (db: Database, last: number): number =>
  Math.max(last + 1, Date.now(), startOf(db))

/** For a device that has heard of this revision: up to where the server still has everything. Undefined when nothing is lost. */
export function keptUntil(db: Database, heard: number): number | undefined {
  startOf(db)
  const oldest = db
    .prepare('SELECT min(newest_revision) FROM server_starts WHERE newest_revision < @heard AND at > @heard')
    .pluck()
    .get({ heard }) as number | null
  return oldest ?? undefined
}
