// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { decide, pressPay } from '../../tests/support/buying'

/**
 * Buyers who order, pay, cancel and give back at random, while answers get lost and notices come never, twice, or
 * after a cancel. Whatever happens, money, goods, balances and earnings match in the end.
 */

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

/** The same numbers for the same seed, so that a failure can be looked at again. */
function dice(seed: number) {
  let state = seed
  return (sides: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return Math.floor((state / 2 ** 32) * sides)
  }
}

const all = <Row>(query: string) => server.db.prepare(query).all() as Row[]
const one = (query: string) => server.db.prepare(query).pluck().get() as number
const insert = (query: string, ...values: unknown[]) =>
  String(server.db.prepare(query).run(...values).lastInsertRowid)

const stock = 12
const places = 2
const steps = 200
const kept = `status IN ('paid', 'shipped', 'completed')`

/** What a sale of this price brings its seller, in fen. */
const shares: Record<string, number> = {
  'post 990': 693,
  'book 333': 233,
  'course 9900': 6930,
  // With a ticket.
  'course 6900': 4830,
  'course_session 5000': 3500,
}

/** One of each kind of thing, sold by the same author. */
function openShop() {
  const tables = `earnings payments orders wallet_entries stand_in_payments products coupon_tickets courses
    course_sessions books posts`
  for (const table of tables.split(/\s+/)) server.db.exec(`DELETE FROM ${table}`)
  const seller = server.newUser().id
  insert('INSERT INTO lecturers (user_id, name, is_partner) VALUES (?, ?, 1)', seller, '甲')
  const post = insert('INSERT INTO posts (user_id) VALUES (?)', seller)
  insert(
    `INSERT INTO post_versions (post_id, title, content, price_cents, status) VALUES (?, '案例', '', 990, 'published')`,
    post,
  )
  return {
    product: insert(`INSERT INTO products (title, price_cents, stock) VALUES ('铜钱', 990, ?)`, stock),
    post,
    course: insert(
      `INSERT INTO courses (user_id, title, price_cents, status, chapters) VALUES (?, '入门', 9900, 1, ?)`,
      seller,
      JSON.stringify([{ title: '', lessons: [{ id: 1, title: '第一讲', content: '天干', videoUrl: '' }] }]),
    ),
    session: insert(
      `INSERT INTO course_sessions (user_id, title, start_time, capacity, price_cents) VALUES (?, '班', ?, ?, 5000)`,
      seller,
      Date.now() + 30 * 86_400_000,
      places,
    ),
    book: insert(
      `INSERT INTO books (user_id, title, price_cents, download_url) VALUES (?, '书', 333, 'x')`,
      seller,
    ),
  }
}

type Shop = ReturnType<typeof openShop>

async function newBuyer() {
  const { id, accessToken } = server.newUser()
  const calls = server.as(accessToken)
  const address = { name: '甲', phone: '1', province: '广东省', city: '佛山市', detail: '1号' }
  const ticket = Number(insert('INSERT INTO coupon_tickets (user_id, amount_cents) VALUES (?, 3000)', id))
  return { id, calls, ticket, addressId: (await calls.post('/order/address', address)).data.id }
}

async function actAtRandom(shop: Shop, roll: (sides: number) => number) {
  const buyers = await Promise.all([newBuyer(), newBuyer(), newBuyer()])
  for (let step = 0; step < steps; step++) {
    server.db.exec('DELETE FROM tries')
    const { id: userId, calls, ticket, addressId } = buyers[roll(buyers.length)]!
    // What is older than a quarter of an hour has no more to tell.
    const oneOf = (condition: string) => {
      const found = all<{ id: number }>(
        `SELECT id FROM orders WHERE user_id = ${userId} AND ${condition} ORDER BY id DESC LIMIT 4`,
      )
      return found[roll(found.length || 1)]?.id ?? 0
    }
    const id = oneOf('true')
    const paid = oneOf(`status IN ('paid', 'refunding')`)
    const payments = all<{ id: string }>('SELECT id FROM stand_in_payments ORDER BY rowid DESC LIMIT 4')
    const payment = payments[roll(payments.length || 1)]?.id ?? 'none'
    const wishes = [
      { type: 'product', itemId: shop.product, quantity: 1 + roll(3), addressId },
      { type: 'recharge', amount: (1 + roll(999)) / 100 },
      { type: 'post', itemId: shop.post },
      { type: 'course', itemId: shop.course, couponTicketId: roll(2) ? ticket : undefined },
      { type: 'course_session', itemId: shop.session },
    ]
    const wish = { ...wishes[roll(wishes.length)], confirmRepeat: true }
    const order = () => calls.post('/order', wish)
    const start = () => calls.post(`/order/${id}/pay`)
    const actions = [
      order,
      // The answer got lost, and the buyer taps again.
      () => Promise.all([order(), order()]),
      async () => {
        const { data } = await order()
        return data && calls.post(`/order/${data.orderId}/pay`)
      },
      start,
      () => Promise.all([start(), start()]),
      () => pressPay(server, payment, roll(3) > 0),
      () => pressPay(server, payment),
      () => Promise.all([pressPay(server, payment), calls.post(`/order/${id}/cancel`)]),
      () => Promise.all([pressPay(server, payment, false), order()]),
      () => calls.post(`/order/${id}/cancel`),
      () => calls.post(`/order/${paid}/refund`, { reason: '买错了' }),
      () => calls.post(`/order/${id}/confirm`),
      () => calls.post(`/book/${shop.book}/purchase`, { price: 3.33 }),
      () => decide(server, 'refunds', paid, roll(2) === 0),
      () => decide(server, 'shipments', paid, roll(3) > 0, '顺丰 SF1'),
      () => server.passTime(roll(8) * 60_000),
    ]
    await actions[roll(actions.length)]!()
  }
  // Everybody looks once more, which brings in what no notice told.
  for (const { id, calls } of buyers)
    for (const order of all<{ id: number }>(
      `SELECT id FROM orders WHERE user_id = ${id} AND status = 'pending'`,
    ))
      await calls.get(`/order/${order.id}`)
}

/** What really happened in all runs, or they would prove nothing. */
const seen = new Set<string>()

test.each([1, 2, 3, 4])('money, goods, balances and earnings match, seed %i', async (seed) => {
  const shop = openShop()
  await actAtRandom(shop, dice(seed))

  // Who asked for his money back still has the goods until somebody decides.
  const held = `(${kept} OR (status = 'refunding' AND close_reason = ''))`
  const orders = all<{
    type: string
    user_id: number
    quantity: number
    cents: number
    ticket: number | null
  }>(`SELECT type, user_id, quantity, final_cents AS cents, ticket_id AS ticket FROM orders WHERE ${held}`)
  const sum = (type: string, field: 'cents' | 'quantity') =>
    orders.filter((each) => each.type === type).reduce((total, each) => total + each[field], 0)

  const left = one('SELECT stock FROM products')
  expect(left).toBe(stock - sum('product', 'quantity'))
  expect(left).toBeGreaterThanOrEqual(0)
  expect(sum('course_session', 'quantity')).toBeLessThanOrEqual(places)

  const moneyIn = one(`SELECT coalesce(sum(cents), 0) FROM stand_in_payments WHERE state = 'paid'`)
  expect(moneyIn).toBe(orders.reduce((total, { type, cents }) => total + (type === 'book' ? 0 : cents), 0))
  expect(all(`SELECT 1 FROM orders WHERE status = 'refunding' AND close_reason != ''`)).toEqual([])

  const balances = all<{ cents: number }>('SELECT sum(cents) AS cents FROM wallet_entries GROUP BY user_id')
  expect(balances.reduce((total, { cents }) => total + cents, 0)).toBe(
    sum('recharge', 'cents') - sum('book', 'cents'),
  )
  expect(balances.filter(({ cents }) => cents < 0)).toEqual([])

  const sold = orders.filter(({ type }) => type !== 'product' && type !== 'recharge')
  expect(all('SELECT cents FROM earnings WHERE returned_at IS NULL ORDER BY cents')).toEqual(
    sold
      .map(({ type, cents }) => ({ cents: shares[`${type} ${cents}`] }))
      .sort((a, b) => a.cents! - b.cents!),
  )
  const owned = sold.map((each) => `${each.type} ${each.user_id}`)
  expect(owned).toEqual([...new Set(owned)])
  expect(all('SELECT id FROM coupon_tickets WHERE used_at IS NOT NULL ORDER BY id')).toEqual(
    orders.flatMap(({ ticket: id }) => (id ? { id } : [])).sort((a, b) => a.id - b.id),
  )

  for (const { type, ticket } of orders) seen.add(ticket ? `${type} with a ticket` : type)
  for (const { type } of all<{ type: string }>(`SELECT type FROM orders WHERE status = 'refunded'`))
    seen.add(`${type} sent back`)
})

test('the buyers above really got all kinds of things, and money back', () => {
  const kinds = ['product', 'recharge', 'post', 'course', 'course with a ticket', 'course_session', 'book']
  expect([...seen]).toEqual(
    expect.arrayContaining([...kinds, 'product sent back', 'course_session sent back']),
  )
})
