// @vitest-environment node
import Database from 'better-sqlite3'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { backup } from '../../scripts/backup'
import { databaseIn, lockStore, openStore } from './store'

let folder: string
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'quelvan-trouble-'))))
afterEach(() => rmSync(folder, { recursive: true }))

test('a second server is kept off the folder of the first, commands aren’t', () => {
  const lock = lockStore(folder)
  openStore(folder).close()
  expect(() => lockStore(folder)).toThrow(`Another server works with ${folder}`)
  lock.close()
  lockStore(folder).close()
})

test('an operator hears which folder can’t be used, and what to do', () => {
  writeFileSync(databaseIn(folder), 'no database '.repeat(1000))
  expect(() => openStore(folder)).toThrow(`The database in ${folder} is damaged: `)
  const file = databaseIn(folder)
  expect(() => openStore(file)).toThrow(`Nothing can be written to ${file}: `)
})

test('a copy holds what the running server wrote last, and its files', async () => {
  const [data, copy] = [join(folder, 'data'), join(folder, 'copy')]
  const store = openStore(data)
  // Until somebody tidies up, this stands in a second file only.
  store.prepare("INSERT INTO users (nick_name, created_at) VALUES ('王小明', 0)").run()
  mkdirSync(join(data, 'uploads'))
  writeFileSync(join(data, 'uploads/a.png'), 'picture')
  writeFileSync(join(data, 'signing-key'), 'key')
  vi.stubEnv('DATA_DIR', data)
  await backup([copy])
  vi.unstubAllEnvs()

  const copied = new Database(databaseIn(copy))
  expect(copied.prepare('SELECT nick_name FROM users').pluck().all()).toEqual(['王小明'])
  copied.close()
  store.close()
  expect(readFileSync(join(copy, 'uploads/a.png'), 'utf8')).toBe('picture')
  expect(readFileSync(join(copy, 'signing-key'), 'utf8')).toBe('key')
})
