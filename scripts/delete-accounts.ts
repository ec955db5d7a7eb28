import { eraseAccount } from '../server/accounts/merge.ts'
import { loadAreas } from '../server/frame/registry.ts'
import { openOwnData } from './own-data.ts'

/** `npm run delete-accounts -- 12 15`: once more, after an older copy of the data has brought them back. */
export async function deleteAccounts(words: string[]): Promise<void> {
  const ids = words.map(Number)
  if (!ids.length || !ids.every((id) => Number.isInteger(id) && id > 0)) {
    console.error('用法：npm run delete-accounts -- 账号编号…')
    process.exitCode = 1
    return
  }
  const { db } = openOwnData() ?? {}
  if (!db) return
  const areas = await loadAreas()
  const deleted = ids.flatMap((id) => eraseAccount(db, areas, id))
  // Pictures go a moment later.
  await new Promise((done) => setImmediate(done))
  db.close()
  const others = ids.filter((id) => !deleted.includes(id))
  console.log(
    `已删除${deleted.length}个账号。${others.length ? `没有编号为${others.join('、')}的账号。` : ''}`,
  )
}
