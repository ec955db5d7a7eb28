// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readInvitees, readInviteSummary } from '../../contracts/shop/invite'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { decide } from '../../tests/support/buying'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const hours = (count: number) => count * 3_600_000

test('nobody gets more than he earned, and nothing twice', async () => {
  const author = server.newUser()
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
  expect(await sums()).toEqual({ totalEarned: 30.79, pendingAmount: 69.3, withdrawnAmount: 0 })
  expect((await post('/commission/withdraw', { amount: 9.99 })).code).not.toBe(0)
  expect((await post('/commission/withdraw', { amount: 30.8 })).msg).toBe('可提现金额不足')
  const { id } = (await post('/commission/withdraw', { amount: 20.79 })).data
  expect((await post('/commission/withdraw', { amount: 20.79 })).data).toEqual({ id })
  expect((await post('/commission/withdraw', { amount: 10.01 })).msg).toBe('可提现金额不足')
  expect(await decide(server, 'withdrawals', id, true)).toEqual({ ok: true })
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79 })
  const statuses = (await get('/commission/my')).data.list.map(({ status }: { status: string }) => status)
  expect(statuses).toEqual(['settled', 'pending', 'withdrawn'])
  const second = (await post('/commission/withdraw', { amount: 10 })).data.id
  await decide(server, 'withdrawals', second, false, '请先绑定微信')
  expect((await get('/commission/withdraw/records')).data.list[0].reason).toBe('请先绑定微信')
  expect(await sums()).toMatchObject({ withdrawnAmount: 20.79 })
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
