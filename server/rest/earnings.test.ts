// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readInvitees, readInviteSummary } from '../../contracts/shop/invite'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { decide } from '../../tests/support/buying'
import { maskPhone } from '../../contracts/account/account'
import { phoneNeeded } from '../../contracts/shop/wallet'
import { eraseAccount } from '../accounts/merge'
import { loadAreas } from '../frame/registry'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const hours = (count: number) => count * 3_600_000

/** Whoever wants money sent to him has a phone. */
function newAuthor() {
  const author = server.newUser()
  const phone = `186${String(author.id).padStart(8, '0')}`
  server.db.prepare('UPDATE users SET phone = ?, nick_name = ? WHERE id = ?').run(phone, '王小明', author.id)
  return { ...author, phone }
}

test('nobody gets more than he earned, and nothing twice', async () => {
  const author = newAuthor()
  const { get, post } = server.as(author.accessToken)
  const earn = server.db.prepare(
    `INSERT INTO earnings (order_id, user_id, cents, description, settles_at, created_at) VALUES (?, ?, ?, '', ?, ?)`,
  )
  server.db.pragma('foreign_keys = OFF')
  const now = Date.now()
  earn.run(1, author.id, 2079, 0, now)
  earn.run(2, author.id, 6930, now + hours(72), now)
  earn.run(3, author.id, 1000, 0, now)
  server.db.pragma('foreign_keys = ON')

  const sums = async () => (await get('/commission/stats')).data
  expect(await sums()).toEqual({
    totalEarned: 30.79,
    pendingAmount: 69.3,
    withdrawnAmount: 0,
    processingAmount: 0,
  })
  expect((await post('/commission/withdraw', { amount: 9.99 })).code).not.toBe(0)
  expect((await post('/commission/withdraw', { amount: 30.8 })).msg).toBe('可提现金额不足')
  const { id } = (await post('/commission/withdraw', { amount: 20.79 })).data
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79, processingAmount: 20.79 })
  expect((await post('/commission/withdraw', { amount: 20.79 })).data).toEqual({ id })
  expect((await post('/commission/withdraw', { amount: 10.01 })).msg).toBe('可提现金额不足')
  expect(await decide(server, 'withdrawals', id, true)).toEqual({ ok: true })
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79, processingAmount: 0 })
  // Where it went stays true when he has another number later.
  server.db.prepare('UPDATE users SET phone = ? WHERE id = ?').run('13912345621', author.id)
  const [sent] = (await get('/commission/withdraw/records')).data.list
  expect(sent.withdraw_to).toBe(maskPhone(author.phone))
  const statuses = (await get('/commission/my')).data.list.map(({ status }: { status: string }) => status)
  expect(statuses).toEqual(['settled', 'pending', 'withdrawn'])
  const second = (await post('/commission/withdraw', { amount: 10 })).data.id
  await decide(server, 'withdrawals', second, false, '请先绑定微信')
  expect((await get('/commission/withdraw/records')).data.list[0]).toMatchObject({
    reason: '请先绑定微信',
    withdraw_to: '139****5621',
  })
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79 })

  // Money that didn't arrive is his again.
  const third = (await post('/commission/withdraw', { amount: 10 })).data.id
  server.db.prepare(`UPDATE withdrawals SET status = 'failed', reason = '账号有误' WHERE id = ?`).run(third)
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79 })
  expect((await get('/commission/withdraw/records')).data.list[0].reason).toBe('账号有误')
  expect((await post('/commission/withdraw', { amount: 10 })).code).toBe(0)
})

test('the desk knows whom to send money to, also when his account is gone, and forgets him afterwards', async () => {
  const author = newAuthor()
  const { post } = server.as(author.accessToken)
  server.db.pragma('foreign_keys = OFF')
  server.db
    .prepare(
      `INSERT INTO earnings (order_id, user_id, cents, description, settles_at, created_at) VALUES (99, ?, 1200, '', 0, 0)`,
    )
    .run(author.id)
  server.db.pragma('foreign_keys = ON')
  server.db.prepare('INSERT INTO balance_refunds (user_id, cents) VALUES (?, 500)').run(author.id)
  const bindPhone = (phone: string | null) =>
    server.db.prepare('UPDATE users SET phone = ? WHERE id = ?').run(phone, author.id)
  bindPhone(null)
  expect(await post('/commission/withdraw', { amount: 12 })).toMatchObject({
    code: phoneNeeded,
    msg: '请先绑定手机号，再申请提现',
  })
  bindPhone(author.phone)
  const { id } = (await post('/commission/withdraw', { amount: 12 })).data

  const desk = async () => (await server.standIns('/review')).text()
  for (const isErased of [false, true]) {
    if (isErased) eraseAccount(server.db, await loadAreas(), author.id)
    expect((await desk()).split(`用户 ${author.id} · 王小明 · ${author.phone}`)).toHaveLength(3)
  }
  await decide(server, 'withdrawals', id, true)
  const kept = server.db.prepare('SELECT payee FROM withdrawals WHERE id = ?').pluck()
  expect(kept.get(id)).toBe('')
})

test('money back from a balance leaves it once', async () => {
  const user = server.newUser()
  const { get } = server.as(user.accessToken)
  server.db
    .prepare(`INSERT INTO wallet_entries (user_id, cents, remark) VALUES (?, 5000, '充值')`)
    .run(user.id)
  const ask = server.db.prepare('INSERT INTO balance_refunds (user_id, cents) VALUES (?, ?)')
  const [fits, tooMuch] = [1250, 4000].map((cents) => Number(ask.run(user.id, cents).lastInsertRowid))
  expect(await decide(server, 'balance-refunds', fits!, true)).toEqual({ ok: true })
  expect(await decide(server, 'balance-refunds', fits!, true)).toMatchObject({ ok: false })
  expect(await decide(server, 'balance-refunds', tooMuch!, true)).toMatchObject({ msg: '余额不足，不能退回' })
  await decide(server, 'balance-refunds', tooMuch!, false, '已用去一部分')
  expect((await get('/wallet/withdraws')).data.list).toMatchObject([
    { amount: 40, status: 'rejected', reason: '已用去一部分' },
    { amount: 12.5, status: 'paid', reason: '' },
  ])
  expect((await get('/member/info')).data.balance).toBe(37.5)
  expect((await get('/wallet/records')).data).toMatchObject({
    total: 2,
    list: [{ amount: -12.5 }, { amount: 50 }],
  })
})

test('friends count once they have used the app for three days, each device and each person once', async () => {
  const host = server.newUser()
  const calls = server.as(host.accessToken)
  const invited = server.db.prepare(
    'INSERT INTO users (phone, first_device, invited_by, merged_into, created_at) VALUES (?, ?, ?, ?, ?)',
  )
  const began = Date.now()
  const friend = (phone: string | null, device: string, uses: boolean, mergedInto: number | null = null) => {
    const id = Number(invited.run(phone, device, host.id, mergedInto, began).lastInsertRowid)
    if (uses)
      server.db
        .prepare(`INSERT INTO product_events VALUES (?, 'e', 'bazi', 'open', ?)`)
        .run(id, began + hours(5))
    return id
  }
  const counted = friend('13800000001', 'a', true)
  friend('13800000002', 'a', true)
  friend('17000000003', 'b', true)
  friend('13800000004', 'c', false)
  // His second account was joined to the first one.
  friend(null, 'd', false, counted)
  expect(readInviteSummary((await calls.get('/invite/summary')).data)).toMatchObject({
    confirmed: 0,
    pending: 4,
    total: 4,
    nextCount: 1,
  })
  // Three days later.
  for (const table of ['users', 'product_events'])
    server.db.prepare(`UPDATE ${table} SET created_at = created_at - ?`).run(hours(73))
  expect(readInviteSummary((await calls.get('/invite/summary')).data)).toMatchObject({
    confirmed: 1,
    pending: 0,
    total: 4,
    currentTier: 1,
    nextCount: 5,
    remaining: 4,
  })
  const { list } = readInvitees((await calls.get('/invite/list')).data)
  expect(list.map(({ status }) => status)).toEqual(['uncounted', 'uncounted', 'uncounted', 'valid'])
  expect(JSON.stringify(list)).not.toContain('1380000')
})
