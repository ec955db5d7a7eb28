// @vitest-environment node
import { dirname } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import {
  readBindPhoneAnswer,
  readLoginResult,
  readUserInfo,
  supportNeeded,
  type RecordIdMapping,
} from '../../contracts/account/account'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import type { AccountHooks } from '../frame/call'
import { loadAreas } from '../frame/registry'
import { createTokens } from '../frame/tokens'
import { countsOf, eraseAccount, mergeAccounts, takeOffWechats, wechatsOf } from './merge'
import { joinedRecords, userInfo } from './users'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

async function codeFor(phone: string, type: string, token?: string) {
  expect((await server.as(token).post('/auth/sms/send', { phone, type })).msg).toBe('')
  return server.codeFor(phone)
}

async function logInByPhone(phone: string) {
  server.passTime(60_000)
  const code = await codeFor(phone, 'login')
  return readLoginResult((await server.as().post('/auth/login/phone', { phone, code })).data)
}

let identities = 0

/** A new account that knows nothing but its 微信, with a way to log in again. */
async function newWechatUser() {
  const nickname = `微信${++identities}`
  const origin = 'http://127.0.0.1:5180'
  const logIn = async () => {
    const known = server.db
      .prepare('SELECT openid FROM stand_in_wechat WHERE nickname = ?')
      .pluck()
      .get(nickname)
    const form = {
      nonce: 'nonce-of-the-app-1',
      origin,
      nickname,
      answer: 'allow',
      openid: String(known ?? ''),
    }
    const page = await server.standIns('/weixin', {
      method: 'POST',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded', Origin: 'http://127.0.0.1:5181' },
      body: new URLSearchParams(form),
    })
    const code = /"code":"([^"]+)"/.exec(await page.text())?.[1]
    return readLoginResult((await server.as().post('/auth/login/wechat', { code })).data)
  }
  return { ...(await logIn()), logIn }
}

test('a phone of another account brings that account along, after a question', async () => {
  const phone = '13800138100'
  const old = await logInByPhone(phone)
  const oldUser = server.as(old.accessToken)
  await oldUser.post('/auth/password/set', { password: 'correct horse 9' })
  await oldUser.put('/user/profile', { nick_name: '王小明', birth_date: '1990-06-15', sync_to_group: true })
  await oldUser.post('/support/messages', { type: 'text', content: '旧账号的问题' })

  const wechat = await newWechatUser()
  const user = server.as(wechat.accessToken)
  await user.put('/user/profile', { nick_name: '小明', province: '广东省', sync_to_group: true })
  const body = { phone, code: await codeFor(phone, 'bindPhone', wechat.accessToken) }
  // Whoever was asked for a code by a stranger must see what it does.
  const [message] = await (await server.standIns(`/messages.json?to=${phone}`)).json()
  expect(message.text).toContain('并入另一个账号')
  expect(readBindPhoneAnswer((await user.post('/auth/bind/phone', body)).data)).toMatchObject({
    needConfirm: true,
  })
  expect((await user.get('/user/profile')).data.tel).toBe('')

  const { data } = await user.post('/auth/bind/phone', { ...body, confirmMerge: true })
  expect(readUserInfo(data.userInfo)).toMatchObject({
    id: wechat.userInfo.id,
    phone,
    nickName: '小明',
    hasPassword: true,
    recordSourceIds: [String(old.userInfo.id)],
  })
  expect((await user.get('/user/profile')).data).toMatchObject({
    birth_date: '1990-06-15',
    province: '广东省',
  })
  const { members } = (await user.get('/group/picker-data')).data
  expect(members).toMatchObject([
    { name: '小明', role: 'self', birth_year: 1990 },
    { name: '王小明', role: '' },
  ])
  expect((await user.get('/support/messages')).data.list).toMatchObject([{ content: '旧账号的问题' }])

  // One account is left, whichever way one logs in; a friend's invite code still finds it.
  expect((await oldUser.get('/user/profile')).status).toBe(401)
  expect((await logInByPhone(phone)).userInfo.id).toBe(wechat.userInfo.id)
  expect((await wechat.logIn()).userInfo.id).toBe(wechat.userInfo.id)
  const friend = { phone: '13800138101', inviteCode: old.userInfo.inviteCode }
  await server.as().post('/auth/login/phone', { ...friend, code: await codeFor(friend.phone, 'login') })
  const inviter = server.db.prepare('SELECT invited_by FROM users WHERE phone = ?').pluck().get(friend.phone)
  expect(inviter).toBe(wechat.userInfo.id)
})

test('a 微信 that somebody was talked into joining reads along no longer once it is taken off', async () => {
  const phone = '13800138106'
  const victim = await logInByPhone(phone)
  const stranger = await newWechatUser()
  const body = { phone, code: await codeFor(phone, 'bindPhone', stranger.accessToken), confirmMerge: true }
  await server.as(stranger.accessToken).post('/auth/bind/phone', body)
  expect((await stranger.logIn()).userInfo.recordSourceIds).toEqual([String(victim.userInfo.id)])

  const { id } = (await logInByPhone(phone)).userInfo
  expect(wechatsOf(server.db, id)).toBe(1)
  takeOffWechats(server.db, createTokens(server.db, dirname(server.db.name)), id)
  expect((await server.as(stranger.accessToken).get('/user/profile')).status).toBe(401)
  expect((await stranger.logIn()).userInfo).not.toMatchObject({ id })
  expect((await logInByPhone(phone)).userInfo).toMatchObject({
    id,
    recordSourceIds: [String(victim.userInfo.id)],
  })
})

test('an account with a phone keeps it and points to the customer service', async () => {
  const { accessToken } = await logInByPhone('13800138102')
  const phone = '13800138103'
  const code = await codeFor(phone, 'bindPhone', accessToken)
  expect(await server.as(accessToken).post('/auth/bind/phone', { phone, code })).toMatchObject({
    status: 400,
    code: supportNeeded,
  })
})

test('records are found after a second merge too', () => {
  const [first, second, third] = [server.newUser().id, server.newUser().id, server.newUser().id]
  const moving = (mappings: RecordIdMapping[]): AccountHooks[] => [{ onAccountMerge: () => mappings }]
  const history = (oldId: string, newId: string) => ({ kind: 'history' as const, type: 'bazi', oldId, newId })
  mergeAccounts(server.db, moving([history('1', '11'), history('2', '2')]), first, second)
  mergeAccounts(server.db, moving([history('11', '111'), history('5', '5')]), second, third)
  expect(userInfo(server.db, third).recordSourceIds).toEqual([first, second].map(String))
  expect(joinedRecords(server.db, third, first)).toEqual([history('1', '111'), history('2', '2')])
  expect(joinedRecords(server.db, third, second)).toEqual([history('11', '111'), history('5', '5')])
  expect(joinedRecords(server.db, first, second)).toBeUndefined()
})

test('nothing is left with the old account, not even of what both had', async () => {
  const { db, newUser, close } = await startApiServer()
  onTestFinished(close)
  const [from, to] = [987_654_321, newUser().id]
  db.prepare('INSERT INTO users (id, created_at) VALUES (?, 1)').run(from)
  const tables = db
    .prepare("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%'")
    .pluck()
    .all() as string[]
  db.pragma('foreign_keys = OFF')
  for (const table of tables) {
    const columns = db.pragma(`table_info(${table})`) as { name: string; type: string; pk: number }[]
    if (!columns.some(({ name }) => name === 'user_id')) continue
    const hasLoneKey = columns.filter(({ pk }) => pk).length === 1
    const uniqueNames = db
      .prepare(
        `SELECT part.name FROM pragma_index_list(?) AS list, pragma_index_info(list.name) AS part
         WHERE list."unique" GROUP BY list.name HAVING count(*) = 1`,
      )
      .pluck()
      .all(table)
    for (const owner of [to, from]) {
      const values = columns.map(({ name, type, pk }) => {
        if (['user_id', 'seller_id'].includes(name)) return owner
        if (uniqueNames.includes(name)) return type === 'TEXT' ? `of ${owner}` : owner === from ? 2 : 1
        // The same thing may be written in two ways.
        if (type === 'TEXT') return owner === from && !pk && !name.endsWith('_id') ? '[ ]' : '[]'
        return pk && hasLoneKey ? null : 1
      })
      db.prepare(`INSERT INTO ${table} VALUES (${values.map(() => '?').join()})`).run(values)
    }
  }
  db.pragma('foreign_keys = ON')

  mergeAccounts(db, await loadAreas(), from, to)
  const rows = tables.flatMap((table) =>
    (db.prepare(`SELECT * FROM ${table}`).all() as object[]).map((row) => ({ table, row })),
  )
  const places = rows.flatMap(({ table, row }) =>
    Object.entries(row).flatMap(([name, value]) => (value === from ? [`${table}.${name}`] : [])),
  )
  // Where the account was, its logins, and what is forgotten by itself.
  const expected = ['users.id', 'merged_records.source_user_id', 'logins.user_id', 'text_codes.user_id']
  expect(new Set(places)).toEqual(new Set([...expected, 'answered_forms.user_id', 'product_events.user_id']))
  expect(rows.filter(({ table }) => table === 'lecturers')).toHaveLength(1)
})

test('what a merge would bring is summed over all areas', () => {
  const areas: AccountHooks[] = [
    { countForAccount: () => ({ history: 12, notes: 3 }) },
    {},
    { countForAccount: () => ({ notes: 1, orders: 1 }) },
  ]
  expect(countsOf(server.db, areas, 1)).toMatchObject({ history: 12, ai: 0, notes: 4, orders: 1 })
})

test('an account is deleted only with its own phone or password, and then leaves nothing', async () => {
  const phone = '13800138104'
  const { accessToken, userInfo: account } = await logInByPhone(phone)
  const user = server.as(accessToken)
  await user.put('/user/profile', { nick_name: '欧阳无痕', birth_date: '1990-06-15', sync_to_group: true })
  // The phone of whoever holds a stolen login.
  expect((await user.post('/auth/sms/send', { phone: '13800138105', type: 'logoff' })).code).not.toBe(0)
  expect((await user.post('/auth/logoff', { password: '' })).code).not.toBe(0)

  expect((await user.post('/auth/logoff', { code: await codeFor(phone, 'logoff', accessToken) })).code).toBe(
    0,
  )
  expect((await user.get('/user/profile')).status).toBe(401)
  const tables = server.db.prepare("SELECT name FROM sqlite_master WHERE type = 'table'").pluck().all()
  const store = tables.map((table) => server.db.prepare(`SELECT * FROM ${table}`).all())
  expect(JSON.stringify(store)).not.toContain('欧阳无痕')
  const again = await logInByPhone(phone)
  expect(again.isNew).toBe(true)
  expect(again.userInfo.id).not.toBe(account.id)
})

test('a deleted account names those that were joined to it: an older copy of the data has them apart', () => {
  const [old, next] = [server.newUser(), server.newUser()]
  mergeAccounts(server.db, [], old.id, next.id)
  expect(eraseAccount(server.db, [], next.id)).toEqual([old.id, next.id])
})
