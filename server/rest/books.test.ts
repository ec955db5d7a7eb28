// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { balanceTooSmall } from '../../contracts/shop/wallet'
import { eraseAccount } from '../accounts/merge'
import { loadAreas } from '../frame/registry'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('a book’s link goes to whoever paid the price that he saw, and stays with him', async () => {
  const [seller, buyer] = [server.newUser(), server.newUser()]
  const [bySeller, byBuyer, guest] = [
    server.as(seller.accessToken),
    server.as(buyer.accessToken),
    server.as(),
  ]
  const add = server.db.prepare(
    `INSERT INTO books (user_id, title, price_cents, category, download_url) VALUES (?, ?, ?, ?, ?)`,
  )
  const link = 'https://files.example/secret'
  const id = Number(add.run(seller.id, '滴天髓讲义', 990, 'fate', link).lastInsertRowid)
  add.run(seller.id, '梅花初步', 500, 'meihua', link)
  const entry = `INSERT INTO wallet_entries (user_id, cents, remark, cause, created_at) VALUES (?, 1500, '', 'x', 1)`
  server.db.prepare(entry).run(buyer.id)

  const page = `/book/${id}`
  const open = await Promise.all(['/book/new', '/book/list', page].map((path) => byBuyer.get(path)))
  expect(JSON.stringify(open)).not.toContain(link)
  expect((await guest.get('/book/list?category=fate&keyword=&page=1&pageSize=12')).data.list).toEqual([
    { id, title: '滴天髓讲义', price: 9.9 },
  ])
  expect((await guest.get('/book/list?keyword=初步')).data.list).toMatchObject([{ title: '梅花初步' }])

  expect((await guest.post(`${page}/purchase`, { price: 9.9 })).status).toBe(401)
  expect((await byBuyer.post(`${page}/purchase`, { price: 8 })).msg).toBe('价格已变动，请刷新后重试')
  expect((await bySeller.post(`${page}/purchase`, { price: 9.9 })).msg).toBe('这是你自己的秘籍，无需购买')
  for (const price of [9.9, 9.9])
    expect((await byBuyer.post(`${page}/purchase`, { price })).data.downloadUrl).toBe(link)
  expect((await bySeller.get('/book/my')).data.list[1]).toMatchObject({ id, sales_count: 1, earnings: 6.93 })

  eraseAccount(server.db, await loadAreas(), seller.id)
  expect((await guest.get('/book/list')).data.list).toEqual([])
  expect((await byBuyer.get('/book/list')).data.list).toMatchObject([{ id }])
  expect((await byBuyer.get(page)).data).toMatchObject({ downloadUrl: link, isPurchased: true, sales: 1 })
  expect((await byBuyer.get('/book/my/purchased')).data.list).toMatchObject([{ id, price: 9.9 }])
  expect((await byBuyer.get('/member/stats')).data.purchased).toBe(1)
})

test('the balance pays to its last cent, but not with money that was asked back', async () => {
  const [seller, buyer] = [server.newUser(), server.newUser()]
  const link = 'https://files.example/last-cent'
  const book = `INSERT INTO books (user_id, title, price_cents, category, download_url) VALUES (?, '', 990, '', ?)`
  const { lastInsertRowid: id } = server.db.prepare(book).run(seller.id, link)
  const entry = `INSERT INTO wallet_entries (user_id, cents, remark) VALUES (?, 1500, '充值')`
  server.db.prepare(entry).run(buyer.id)
  server.db.prepare('INSERT INTO balance_refunds (user_id, cents) VALUES (?, 511)').run(buyer.id)

  const buy = () => server.as(buyer.accessToken).post(`/book/${id}/purchase`, { price: 9.9 })
  expect(await buy()).toMatchObject({
    code: balanceTooSmall,
    msg: '余额不足，可用 ¥9.89，另有 ¥5.11 正在退回',
  })
  expect((await server.as(buyer.accessToken).get('/member/info')).data).toMatchObject({
    balance: 15,
    refunding: 5.11,
  })
  server.db.prepare('UPDATE balance_refunds SET cents = 510 WHERE user_id = ?').run(buyer.id)
  expect((await buy()).data.downloadUrl).toBe(link)
})
