import type { Database } from 'better-sqlite3'
import { randomInt } from 'node:crypto'

/**
 * Each change of a cast or a note gets the account's next revision, and devices ask for what came after the last one that
 * they have heard of. Revisions are times in ms that never fall back, also when the clock does.
 *
 * A server that is put back from a copy has lost what devices heard of since, and tells them so. By the clock alone it
 * couldn't know that, since somebody may have set it meanwhile. So devices remember the server's last starts, too: a copy
 * lacks those that came after it.
 */

interface Run {
  /** The newest revision that was given, to whatever account. */
  newest: number
  /** This start and the ones before, as devices remember them. */
  starts: string
}

/** What a device has heard of: the newest revision, and the starts that it was told with it. Older apps keep none. */
export interface Heard {
  revision: number
  starts?: string
}

/** A device that heard of none of these has been away for as many updates. */
const toldStarts = 12

/** No device may push everybody's revisions further into the future. */
const mostBehindMs = 86_400_000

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
  // After each earlier start: what older apps hear of from now on would otherwise pass for lost before that one.
  const newest = Math.max(timeIn(db), kept + 1, last + 1)
  db.prepare('INSERT INTO server_starts VALUES (?, ?, ?)').run(newest, kept, randomInt(1, 2 ** 40))
  const starts = db
    .prepare('SELECT run FROM server_starts ORDER BY at DESC LIMIT ?')
    .pluck()
    .all(toldStarts)
    .reverse()
    .join('.')
  const run = { newest, starts }
  runs.set(db, run)
  return run
}

/** For devices to remember together with the revision that they are told. */
export const startsOf = (db: Database): string => runOf(db).starts

/** The first of as many revisions as are wanted, after the account's last one. */
export function revisionAfter(db: Database, last: number, count = 1): number {
  const run = runOf(db)
  const first = Math.max(last + 1, timeIn(db), run.newest + 1)
  run.newest = first + count - 1
  return first
}

/** When the server started so. A start that it has lost came after all that it knows. */
export const startedAt = (db: Database, run?: number): number | undefined =>
  run
    ? (db
        .prepare('SELECT coalesce(max(CASE run WHEN ? THEN at END), max(at)) FROM server_starts')
        .pluck()
        .get(run) as number)
    : undefined

/** Up to where the server still has everything of which a device has heard. Undefined when nothing is lost. */
export function keptUntil(db: Database, { revision, starts }: Heard): number | undefined {
  const run = runOf(db)
  const known = db
    .prepare('SELECT max(at) FROM server_starts WHERE run IN (SELECT value FROM json_each(?))')
    .pluck()
    .get(`[${starts?.match(/\d+/g) ?? ''}]`) as number | null
  const lost = known
    ? db
        .prepare('SELECT newest_revision FROM server_starts WHERE at > ? ORDER BY at LIMIT 1')
        .pluck()
        .get(known)
    : db
        .prepare(
          'SELECT min(newest_revision) FROM server_starts WHERE newest_revision < @revision AND at > @revision',
        )
        .pluck()
        .get({ revision })
  if (typeof lost !== 'number' || lost >= revision) return undefined
  // What comes from now on is newer than what was lost, also while the clock is behind.
  run.newest = Math.max(run.newest, Math.min(revision, timeIn(db) + mostBehindMs))
  return lost
}

/**
 * What a device is told as the newest revision, when nothing is lost. It may have heard of a later one than its own account
 * has: after a restored copy it knows up to where the server had everything, of all accounts.
 */
export function newestFor(db: Database, { revision }: Heard, own: number): number {
  const { newest } = runOf(db)
  return revision > newest ? own : Math.max(own, revision)
}
