import Database from 'better-sqlite3'
import { copyFileSync, existsSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import { dirname, join, relative, resolve, sep } from 'node:path'
import { withStorage } from '../server/frame/storage-trouble.ts'
import { databaseIn, lockName } from '../server/frame/store.ts'
import { ownDataDir } from './own-data.ts'

/** `npm run backup -- /mnt/copies/2027-01-04`: a whole copy of the data, also while the server runs. */
export async function backup([folder = '']: string[]): Promise<void> {
  const dataDir = ownDataDir()
  if (!dataDir) return
  const target = resolve(folder)
  if (!folder) return fail('用法：npm run backup -- 新文件夹')
  if (`${target}${sep}`.startsWith(`${dataDir}${sep}`))
    return fail(`备份要放在 ${dataDir} 之外，最好在另一块硬盘上。`)
  if (existsSync(target) && readdirSync(target).length)
    return fail(`${target} 里已有文件，请换一个新文件夹。`)
  await copyData(dataDir, target)
  console.log(`已备份到 ${target}`)
}

function fail(message: string): void {
  console.error(message)
  process.exitCode = 1
}

async function copyData(dataDir: string, target: string): Promise<void> {
  const copyFilesThere = () => withStorage(target, () => copyFiles(dataDir, target))
  withStorage(target, () => mkdirSync(target, { recursive: true, mode: 0o700 }))
  // Before the database for those that are deleted meanwhile, and again for new ones.
  copyFilesThere()
  const db = new Database(databaseIn(dataDir), { readonly: true })
  // At one stretch: it would begin anew whenever the server writes.
  const pages = { progress: ({ totalPages }: { totalPages: number }) => totalPages }
  await db.backup(databaseIn(target), pages).catch((error) =>
    withStorage(target, () => {
      throw error
    }),
  )
  db.close()
  copyFilesThere()
}

function copyFiles(from: string, to: string): void {
  for (const entry of readdirSync(from, { withFileTypes: true, recursive: true })) {
    if (!entry.isFile() || entry.name === lockName || entry.name.startsWith('quelvan.sqlite')) continue
    const path = join(entry.parentPath, entry.name)
    const copy = join(to, relative(from, path))
    const bytes = statSync(path, { throwIfNoEntry: false })?.size
    // One that was still being written has grown since.
    if (bytes === undefined || statSync(copy, { throwIfNoEntry: false })?.size === bytes) continue
    mkdirSync(dirname(copy), { recursive: true })
    copyFileSync(path, copy)
  }
}
