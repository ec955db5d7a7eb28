import Database from 'better-sqlite3'
import { chmodSync, mkdirSync, readFileSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { withStorage } from './storage-trouble.ts'

const migrationsFolder = fileURLToPath(new URL('../migrations', import.meta.url))

/**
 * Opens the database and brings it up to date. A migration is a file server/migrations/<area>-<number>-<what>.sql;
 * each runs once, in the order of the names, and is never changed after it has landed.
 */
export const openStore = (dataDir: string): Database.Database =>
  withStorage(dataDir, () => {
    prepare(dataDir)
    const db = new Database(databaseIn(dataDir))
    // What was answered survives the end of the process; readers don't wait for writers.
    db.pragma('journal_mode = WAL')
    db.pragma('synchronous = NORMAL')
    db.pragma('foreign_keys = ON')
    db.pragma('busy_timeout = 5000')
    migrate(db)
    return db
  })

export const databaseIn = (dataDir: string) => join(dataDir, 'quelvan.sqlite')

/** Beside it no second server can start on the same folder. It is empty, and locked as long as the first one lives. */
export const lockName = 'server-lock'

/**
 * Keeps other servers off the folder: each remembers things, such as whose turn it is, that the others wouldn't know.
 * The system takes the lock back from a process that was killed. Commands that only open the store don't ask for it.
 */
export const lockStore = (dataDir: string): Database.Database =>
  withStorage(dataDir, () => {
    prepare(dataDir)
    const lock = new Database(join(dataDir, lockName), { timeout: 0 })
    try {
      // Without a file of its own for what it will never write.
      lock.pragma('journal_mode = MEMORY')
      return lock.exec('BEGIN EXCLUSIVE')
    } catch (error) {
      lock.close()
      if ((error as NodeJS.ErrnoException).code !== 'SQLITE_BUSY') throw error
      throw new Error(`Another server works with ${dataDir}: end it, or set DATA_DIR to another folder.`, {
        cause: error,
      })
    }
  })

function prepare(dataDir: string): void {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 })
  closeToOthers(dataDir)
}

/** The machine's other users have no business here. But a folder for all of them, such as /tmp, has a mark for it. */
function closeToOthers(folder: string): void {
  if (statSync(folder).mode & 0o1000) return
  try {
    chmodSync(folder, 0o700)
  } catch {
    // Somebody else's folder, or a disk without such rights: it is theirs to protect.
  }
}

function migrate(db: Database.Database) {
  db.exec('CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY, at INTEGER NOT NULL)')
  const done = new Set(db.prepare('SELECT name FROM migrations').pluck().all() as string[])
  const names = readdirSync(migrationsFolder).filter((name) => name.endsWith('.sql'))
  for (const name of names.sort()) {
    if (done.has(name)) continue
    db.transaction(() => {
      db.exec(readFileSync(join(migrationsFolder, name), 'utf8'))
      db.prepare('INSERT INTO migrations (name, at) VALUES (?, ?)').run(name, Date.now())
    })()
  }
}
