import type { Database } from 'better-sqlite3'
import { existsSync } from 'node:fs'
import { settingsFrom } from '../server/frame/settings.ts'
import { databaseIn, openStore } from '../server/frame/store.ts'

/**
 * Where the server's data is. A command that was called without the server's DATA_DIR would otherwise make an empty database,
 * which the next backup would take for the real one.
 */
export function ownDataDir(): string | undefined {
  const { dataDir } = settingsFrom(process.env)
  if (existsSync(databaseIn(dataDir))) return dataDir
  console.error(`${dataDir} 里没有数据：请先启动一次应用（npm start）。数据在别处时，用 DATA_DIR 指明。`)
  process.exitCode = 1
  return undefined
}

export function openOwnData(): { db: Database; dataDir: string } | undefined {
  const dataDir = ownDataDir()
  return dataDir ? { db: openStore(dataDir), dataDir } : undefined
}
