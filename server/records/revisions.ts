import type { Database } from 'better-sqlite3'

/**
 * Each change of a cast or a note gets the account's next revision, and devices ask for what came after the last one that
 * they have heard of. Revisions are times in ms that never fall back: not when the clock is set right that was ahead, and
 * not when the server is put back from a copy. What a device heard of between that copy and the next start is lost here,
 * and the device is told so.
 */

interface Run {
  /** What the store held when this run began. */
  kept: number
  /** No lower revision is given any more, to whatever account. */
  newest: number
}

const runs = new WeakMap<Database, Run>()
const clocks = new WeakMap<Database, () => number>()

/** For tests, whose server has a clock of its own. */
export const setClock = (db: Database, now: () => number): void => void clocks.set(db, now)

const timeIn = (db: Database): number => (clocks.get(db) ?? Date.now)()

/** Noted before anything is changed, and not when the store is opened: other programs do that, too. */
function runOf(db: Database): Run {
  const known = runs.get(db)
  if (known) return known
  const { kept, last } = db
    .prepare(
      `SELECT max((SELECT coalesce(max(revision), 1) FROM history_records),
         (SELECT coalesce(max(revision), 0) FROM notes)) AS kept, (SELECT coalesce(max(at), 0) FROM server_starts) AS last`,
    )
    .get() as { kept: number; last: number }
  // After each earlier start: what devices hear of from now on would otherwise pass for lost before that one.
  const run = { kept, newest: Math.max(timeIn(db), kept + 1, last + 1) }
  db.prepare('INSERT INTO server_starts VALUES (?, ?)').run(run.newest, kept)
  runs.set(db, run)
  return run
}

export function revisionAfter(db: Database, last: number): number {
  const run = runOf(db)
  run.newest = Math.max(last + 1, timeIn(db), run.newest)
  return run.newest
}

/**
 * For a device that has heard of this revision, of an account whose newest one is `last`: up to where the server still has
 * everything. Undefined when nothing is lost.
 */
export function keptUntil(db: Database, heard: number, last: number): number | undefined {
  const { kept, newest } = runOf(db)
  const oldest = db
    .prepare('SELECT min(newest_revision) FROM server_starts WHERE newest_revision < @heard AND at > @heard')
    .pluck()
    .get({ heard }) as number | null
  // It comes from a time when the clock was ahead.
  const isUnknown = heard > Math.max(newest, last)
  return oldest ?? (isUnknown ? kept : undefined)
}
