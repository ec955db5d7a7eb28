// @vitest-environment node
import { chmodSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { openStore } from './store'

test.each([
  ['of its own, also an older one, is closed to others', 0o755, 0o700],
  ['that is there for everybody stays so', 0o1777, 0o1777],
])('a data folder %s', (_, before, after) => {
  const folder = mkdtempSync(join(tmpdir(), 'quelvan-store-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  chmodSync(folder, before)
  openStore(folder).close()
  expect(statSync(folder).mode & 0o7777).toBe(after)
})

test('a name that an older version made of somebody’s phone is no name; one that was chosen stays', () => {
  const folder = mkdtempSync(join(tmpdir(), 'quelvan-store-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const older = openStore(folder)
  const addUser = older.prepare('INSERT INTO users (phone, nick_name, created_at) VALUES (?, ?, 0)')
  addUser.run('13800138000', '用户8000')
  addUser.run('13900139000', '用户8000')
  addUser.run(null, '王小明')
  older.prepare("DELETE FROM migrations WHERE name = 'accounts-08-names-of-phones.sql'").run()
  older.close()
  const store = openStore(folder)
  expect(store.prepare('SELECT nick_name FROM users ORDER BY id').pluck().all()).toEqual([
    null,
    '用户8000',
    '王小明',
  ])
  store.close()
})
