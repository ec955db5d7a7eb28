import { isPhone } from '../contracts/account/account.ts'
import { takeOffWechats, wechatsOf } from '../server/accounts/merge.ts'
import { newUserId, userIdOfPhone } from '../server/accounts/users.ts'
import { createTokens } from '../server/frame/tokens.ts'
import { openOwnData } from './own-data.ts'

/** Gives whoever logs in with this phone a right, or takes it with "off" behind the phone. */
function setRole(
  column: 'is_agent' | 'is_admin',
  command: string,
  name: string,
  [phone = '', wanted]: string[],
) {
  if (!isPhone(phone)) {
    console.error(`用法：npm run ${command} -- 手机号 [off]`)
    process.exitCode = 1
    return
  }
  const data = openOwnData()
  if (!data) return
  const { db, dataDir } = data
  const isOn = wanted === 'off' ? 0 : 1
  if (!userIdOfPhone(db, phone)) {
    const id = newUserId({ db, tokens: createTokens(db, dataDir) }, { phone })
    db.prepare('INSERT INTO users (id, phone, created_at) VALUES (?, ?, ?)').run(id, phone, Date.now())
  }
  db.prepare(`UPDATE users SET ${column} = ? WHERE phone = ?`).run(isOn, phone)
  db.close()
  console.log(isOn ? `${phone} 现在是${name}。` : `${phone} 不再是${name}。`)
}

/** `npm run agent -- 13800138000`: answers in the customer service. */
export const agent = (words: string[]): void => setRole('is_agent', 'agent', '客服', words)

/** `npm run admin -- 13800138000`: writes announcements and sees what is hidden from others. */
export const admin = (words: string[]): void => setRole('is_admin', 'admin', '管理员', words)

/** `npm run wechat -- 13800138000 off`: takes every 微信 off the account with this phone, and ends its logins. */
export function wechat([phone = '', wanted]: string[]): void {
  const data = openOwnData()
  if (!data) return
  const { db, dataDir } = data
  const id = userIdOfPhone(db, phone)
  const count = id ? wechatsOf(db, id) : 0
  if (!id) {
    console.error(`没有手机号为“${phone}”的账号。用法：npm run wechat -- 手机号 [off]`)
    process.exitCode = 1
  } else if (wanted === 'off') {
    takeOffWechats(db, createTokens(db, dataDir), id)
    console.log(`${phone} 的账号已取下${count}个微信，并退出了所有登录。`)
  } else console.log(`${phone} 的账号连着${count}个微信。在手机号后加 off，就全部取下并退出所有登录。`)
  db.close()
}
