// @vitest-environment node
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'
import { decide, pressPay, waitingReviews } from '../../tests/support/buying'
import { eraseAccount } from '../accounts/merge'
import { loadAreas } from '../frame/registry'
import type { OutsideServices } from '../frame/outside'
import { closeOrder, refundOrder, sendOwedMoney, startPayment } from '../orders/payments'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())
// Nobody runs into the limit for new orders because of the tests before.
beforeEach(() => void server.db.exec('DELETE FROM tries'))

const minutes = (count: number) => server.passTime(count * 60_000)

const newProduct = (stock: number, cents = 1990): number =>
  Number(
    server.db
      .prepare('INSERT INTO products (title, price_cents, stock) VALUES (?, ?, ?)')
      .run('铜钱', cents, stock).lastInsertRowid,
  )

const stockOf = (id: number) => server.db.prepare('SELECT stock FROM products WHERE id = ?').pluck().get(id)

async function newBuyer(): Promise<{ calls: ApiCaller; addressId: number }> {
  const calls = server.as(server.newUser().accessToken)
  const address = {
    name: '王小明',
    phone: '13800138000',
    province: '广东省',
    city: '佛山市',
    district: '',
    detail: '祖庙路1号',
  }
  return { calls, addressId: (await calls.post('/order/address', address)).data.id }
}

type Buyer = Awaited<ReturnType<typeof newBuyer>>

const order = ({ calls, addressId }: Buyer, itemId: number, quantity = 1, more = {}) =>
  calls.post('/order', { type: 'product', itemId: String(itemId), quantity, addressId, ...more })

const press = (paymentId: string, notice?: boolean) => pressPay(server, paymentId, notice)

const start = async ({ calls }: Buyer, orderId: number): Promise<string> =>
  (await calls.post(`/order/${orderId}/pay`)).data.payment.prepayid

const toldTo = async ({ calls }: Buyer): Promise<string[]> =>
  (await calls.get('/support/messages')).data.list.map(({ content }: { content: string }) => content)

const statusOf = async ({ calls }: Buyer, orderId: number) =>
  (await calls.get(`/order/${orderId}`)).data.status

test('three pieces and four buyers: whoever waits too long gets his money back, nobody gets what isn’t there', async () => {
  const coins = newProduct(3)
  const [b, c, d] = [await newBuyer(), await newBuyer(), await newBuyer()]
  const byB = (await order(b, coins, 2)).data.orderId
  const paymentOfB = await start(b, byB)
  minutes(4)
  expect((await order(c, coins, 2)).msg).toBe('库存不足，仅剩1件')
  const byC = (await order(c, coins, 1)).data.orderId
  minutes(11.5)
  const byD = (await order(d, coins, 2)).data.orderId
  expect(await statusOf(b, byB)).toBe('expired')

  await press(paymentOfB)
  expect((await b.calls.get(`/order/${byB}`)).data).toMatchObject({
    status: 'refunded',
    close_reason: '该商品已售罄，已原路退款',
  })
  await press(await start(c, byC))
  await press(await start(d, byD))
  expect([await statusOf(c, byC), await statusOf(d, byD), stockOf(coins)]).toEqual(['paid', 'paid', 0])
  // He may have closed the page long ago.
  expect(await toldTo(b)).toEqual(['“铜钱”的付款 ¥39.80 将原路退回。原因：该商品已售罄'])
  const payments = await (await server.standIns('/pay.json')).json()
  expect(payments.find(({ id }: { id: string }) => id === paymentOfB).state).toBe('refunded')
})

test('a lost answer makes no second order and no second payment', async () => {
  const coins = newProduct(5)
  const buyer = await newBuyer()
  const first = (await order(buyer, coins, 2)).data
  expect(first).toMatchObject({ finalPrice: 39.8 })
  expect((await order(buyer, coins, 2, { remark: '请包好' })).data).toEqual(first)
  expect((await buyer.calls.get(`/order/${first.orderId}`)).data.remark).toBe('请包好')
  const payment = await start(buyer, first.orderId)
  expect(await start(buyer, first.orderId)).toBe(payment)

  // The notice gets lost: whoever looks at the order learns it all the same.
  await press(payment, false)
  expect(await statusOf(buyer, first.orderId)).toBe('paid')
  await press(payment)
  expect(stockOf(coins)).toBe(3)
  expect((await buyer.calls.post(`/order/${first.orderId}/pay`)).data).toEqual({ status: 'paid' })

  const again = await order(buyer, coins, 1)
  expect(again).toMatchObject({ code: 4091, msg: '你刚刚已购买过该商品，确定要再买一份吗？' })
  expect((await order(buyer, coins, 1, { confirmRepeat: true })).code).toBe(0)
})

test('a wrong number of pieces or a wrong ticket is refused, none means one piece without a ticket', async () => {
  const buyer = await newBuyer()
  const coins = newProduct(9)
  const { lastInsertRowid: courseId } = server.db
    .prepare(
      `INSERT INTO courses (title, price_cents, status, chapters) VALUES ('课', 9900, 1, '[{"lessons":[{"id":1,"content":"天干"}]}]')`,
    )
    .run()
  for (const quantity of [1.5, 0, 100, 'x', true])
    expect((await order(buyer, coins, quantity as number)).msg).toBe('数量须为1至99的整数')
  const orderCourse = (more: object) =>
    buyer.calls.post('/order', { type: 'course', itemId: String(courseId), ...more })
  for (const couponTicketId of ['x', 1.5, -1, [1]])
    expect((await orderCourse({ couponTicketId })).msg).toBe('抵用券编号不正确')
  expect(await orderCourse({})).toMatchObject({ data: { finalPrice: 99 } })
  expect((await order(buyer, coins, undefined)).data.finalPrice).toBe(19.9)
})

test('a cancelled order can’t be paid; one that was paid meanwhile can’t be cancelled', async () => {
  const coins = newProduct(5)
  const buyer = await newBuyer()
  const cancelled = (await order(buyer, coins)).data.orderId
  const payment = await start(buyer, cancelled)
  expect((await buyer.calls.post(`/order/${cancelled}/cancel`)).code).toBe(0)
  expect((await buyer.calls.post(`/order/${cancelled}/cancel`)).code).toBe(0)
  expect(await press(payment)).toEqual({ state: 'closed', isPaid: false })
  expect((await buyer.calls.post(`/order/${cancelled}/pay`)).code).not.toBe(0)

  const paid = (await order(buyer, coins)).data.orderId
  await press(await start(buyer, paid), false)
  expect((await buyer.calls.post(`/order/${paid}/cancel`)).msg).toBe('订单已支付，不能取消')
  expect(await statusOf(buyer, paid)).toBe('paid')
})

test('goods are shipped or given back once, by whoever reviews it', async () => {
  const coins = newProduct(4)
  const buyer = await newBuyer()
  const bought = async () => {
    const id = (await order(buyer, coins, 1, { confirmRepeat: true })).data.orderId
    await press(await start(buyer, id))
    return id
  }
  const [kept, returned] = [await bought(), await bought()]
  expect(await decide(server, 'shipments', kept, true, '顺丰')).toMatchObject({ ok: false })
  expect(await decide(server, 'shipments', kept, true, '顺丰 SF123')).toEqual({ ok: true })
  expect((await buyer.calls.get(`/order/${kept}/tracking`)).data).toMatchObject({ message: '顺丰：SF123' })
  expect((await buyer.calls.post(`/order/${kept}/refund`)).msg).toBe('该订单不支持退款')
  expect((await buyer.calls.post(`/order/${kept}/confirm`)).code).toBe(0)

  await buyer.calls.post(`/order/${returned}/refund`, { reason: '不喜欢' })
  await decide(server, 'refunds', returned, false, '定制商品不退')
  expect(await statusOf(buyer, returned)).toBe('paid')
  const { list: told } = (await buyer.calls.get('/support/messages')).data
  expect(told).toMatchObject([{ content: expect.stringContaining('未通过：定制商品不退') }])
  await buyer.calls.post(`/order/${returned}/refund`, { reason: '买错了' })
  expect(await statusOf(buyer, returned)).toBe('refunding')
  expect(await decide(server, 'refunds', returned, true, '这次例外')).toEqual({ ok: true })
  const reasonShown = async () => (await buyer.calls.get(`/order/${returned}`)).data.close_reason
  expect(await reasonShown()).toBe('这次例外，已原路退款')
  server.db.prepare('UPDATE orders SET close_reason = ? WHERE id = ?').run('停产了，款已原路退款。', returned)
  expect(await reasonShown()).toBe('停产了，款已原路退款。')
  expect(await decide(server, 'refunds', returned, true)).toMatchObject({ ok: false })
  expect([await statusOf(buyer, kept), await statusOf(buyer, returned), stockOf(coins)]).toEqual([
    'completed',
    'refunded',
    3,
  ])
})

test('goods whose buyer left can still be sent when his refund is refused', async () => {
  const buyer = await newBuyer()
  const id = (await order(buyer, newProduct(1))).data.orderId
  await press(await start(buyer, id))
  await buyer.calls.post(`/order/${id}/refund`, { reason: '买错了' })
  const found = () => server.db.prepare('SELECT * FROM orders WHERE id = ?').get(id) as { user_id: number }
  eraseAccount(server.db, await loadAreas(), found().user_id)
  expect(await decide(server, 'refunds', id, false)).toEqual({ ok: true })
  expect(found()).toMatchObject({ status: 'paid', address: expect.stringContaining('祖庙路1号') })
  await decide(server, 'shipments', id, true, '顺丰 SF124')
  expect(found()).toMatchObject({ status: 'shipped', address: null, remark: '' })
})

test('the address of goods that are on their way goes with their buyer', async () => {
  const buyer = await newBuyer()
  const id = (await order(buyer, newProduct(1), 1, { remark: '放门卫王大爷处' })).data.orderId
  await press(await start(buyer, id))
  await decide(server, 'shipments', id, true, '顺丰 SF125')
  const found = () => server.db.prepare('SELECT * FROM orders WHERE id = ?').get(id) as { user_id: number }
  expect(found()).toMatchObject({ address: expect.stringContaining('祖庙路1号') })
  eraseAccount(server.db, await loadAreas(), found().user_id)
  expect(found()).toMatchObject({ status: 'shipped', address: null, remark: '' })
})

/** The same orders, at a payment service that answers as the test wants. */
const deskWith = (outside: OutsideServices) => ({ db: server.db, now: Date.now, outside })

test('a payment that opens while its order is cancelled is handed to nobody', async () => {
  const buyer = await newBuyer()
  const id = (await order(buyer, newProduct(1))).data.orderId
  const desk = deskWith({
    async startPayment() {
      await closeOrder(desk, id, '您已取消订单')
      return { paymentProvider: 'wechat', payment: {} }
    },
    // It hasn't heard of the payment yet, and opens it afterwards.
    closePayment: async () => ({ state: 'closed', cents: 0 }),
  })
  await expect(startPayment(desk, id)).rejects.toThrow('订单状态已变化')
})

test('money that couldn’t go back goes back with the next round, and once', async () => {
  const buyer = await newBuyer()
  const id = (await order(buyer, newProduct(1))).data.orderId
  await press(await start(buyer, id))
  await refundOrder(deskWith({}), id, '商品无法发货')
  expect(await statusOf(buyer, id)).toBe('refunding')
  const sent: number[] = []
  const desk = deskWith({ refundPayment: async ({ cents }) => void sent.push(cents) })
  await sendOwedMoney(desk)
  await sendOwedMoney(desk)
  expect([await statusOf(buyer, id), sent]).toEqual(['refunded', [1990]])
})

test('a top-up is worth what was paid, to the fen, and is there when its notice got lost', async () => {
  const buyer = await newBuyer()
  const { calls } = buyer
  const topUp = (amount: unknown) => calls.post('/order', { type: 'recharge', amount })
  for (const amount of [0, -1, 1000.01, 12.345, 'many'])
    expect((await topUp(amount)).msg).toBe('充值金额须为0.01至1000元，最多两位小数')
  const { orderId } = (await topUp(19.99)).data
  const payment = (await calls.post(`/order/${orderId}/pay`)).data
  expect(payment).toMatchObject({ amount: 19.99, paymentProvider: 'wechat' })
  await press(payment.payment.prepayid)
  await press(payment.payment.prepayid)
  expect((await calls.get('/member/info')).data.balance).toBe(19.99)
  expect((await topUp(19.99)).code).toBe(4091)
  await press(await start(buyer, (await topUp(5)).data.orderId), false)
  expect((await calls.get('/wallet/records')).data.list).toMatchObject([{ amount: 5 }, { amount: 19.99 }])
  await press(await start(buyer, (await topUp(6)).data.orderId), false)
  expect((await calls.get('/member/info')).data.balance).toBe(30.99)
})

test('nobody pays twice because a notice got lost or a price changed', async () => {
  const buyer = await newBuyer()
  const topUp = () => buyer.calls.post('/order', { type: 'recharge', amount: 20 })
  const late = await start(buyer, (await topUp()).data.orderId)
  minutes(16)
  await press(late, false)
  expect((await topUp()).code).toBe(4091)

  // The first order keeps the last piece, and must let go of it.
  const coins = newProduct(1)
  const cheap = await start(buyer, (await order(buyer, coins)).data.orderId)
  server.db.prepare('UPDATE products SET price_cents = 2990 WHERE id = ?').run(coins)
  const dear = (await order(buyer, coins)).data
  expect(dear.finalPrice).toBe(29.9)
  expect(await press(cheap)).toEqual({ state: 'closed', isPaid: false })
  await press(await start(buyer, dear.orderId))
  expect([await statusOf(buyer, dear.orderId), stockOf(coins)]).toEqual(['paid', 0])
})

/** Another company's service, whose notices are text of its own with a seal. */
const realService = `
const states = new Map()
export const startPayment = async ({ id, cents }) => {
  states.set(id, { state: 'open', cents })
  return { paymentProvider: 'wechat', payScene: 'wap', payment: { wapUrl: 'https://pay.example/' + id } }
}
export const findPayment = async (id) => states.get(id)
export const closePayment = findPayment
let refusals = 1
export const refundPayment = async () => {
  if (refusals-- > 0 || globalThis.refusesMoneyBack) throw new Error('busy')
}
export const readPaymentNotice = (body, header) => {
  if (header('x-seal') !== 'right') return null
  const [paymentId, cents] = body.split(' ')
  return { paymentId, cents: Number(cents), reply: new Response('SUCCESS') }
}`

test('a real payment service takes the stand-in’s place: only its sealed notices count, and money back isn’t forgotten', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quelvan-pay-'))
  const module = join(folder, 'pay.mjs')
  writeFileSync(module, realService)
  const real = await startApiServer({ OUTSIDE_SERVICES: module })
  onTestFinished(async () => {
    await real.close()
    rmSync(folder, { recursive: true })
  })
  const calls = real.as(real.newUser().accessToken)
  const startOf = async (wish: object) => {
    const { orderId } = (await calls.post('/order', wish)).data
    const { payment } = (await calls.post(`/order/${orderId}/pay`)).data
    return { orderId, paymentId: payment.wapUrl.split('/').pop() }
  }
  const notify = (body: string, seal = 'right') =>
    fetch(`${real.url}/api/payment/notice`, { method: 'POST', headers: { 'x-seal': seal }, body })

  const topUp = `${(await startOf({ type: 'recharge', amount: 50 })).paymentId} 5000`
  expect((await notify(topUp, 'wrong')).status).toBe(400)
  expect((await calls.get('/member/info')).data.balance).toBe(0)
  const answers = [await notify(topUp), await notify(topUp)]
  expect(await Promise.all(answers.map((answer) => answer.text()))).toEqual(['SUCCESS', 'SUCCESS'])
  expect((await calls.get('/member/info')).data.balance).toBe(50)

  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Made since the copy from which a server was put back.
  await notify('forgotten 700')
  expect(logged.mock.calls.join()).toMatch(/forgotten.* 700/)
  // Money back that fails waits at the review desk. The goods are back in stock already, and not once more.
  const itemId = String(
    real.db.prepare(`INSERT INTO products (title, price_cents, stock) VALUES ('铜钱', 1990, 1)`).run()
      .lastInsertRowid,
  )
  const address = { name: '甲', phone: '1', province: '广东省', city: '佛山市', detail: '1号' }
  const addressId = (await calls.post('/order/address', address)).data.id
  const { orderId, paymentId } = await startOf({ type: 'product', itemId, addressId })
  await notify(`${paymentId} 1990`)
  const stock = () => real.db.prepare('SELECT stock FROM products').pluck().get()
  expect(stock()).toBe(0)
  for (const [kind, isApproved, order] of [
    ['shipments', false, { status: 'refunding', close_reason: '商品无法发货，正在原路退款' }],
    ['money-back', true, { status: 'refunded', close_reason: '商品无法发货，已原路退款' }],
  ] as const) {
    expect(await decide(real, kind, orderId, isApproved)).toEqual({ ok: true })
    expect((await calls.get(`/order/${orderId}`)).data).toMatchObject(order)
    expect(stock()).toBe(1)
  }

  // What came in goes back, whatever the order costs.
  real.db.exec('UPDATE products SET stock = 1')
  const wrong = await startOf({ type: 'product', itemId, addressId })
  vi.stubGlobal('refusesMoneyBack', true)
  onTestFinished(() => void vi.unstubAllGlobals())
  await notify(`${wrong.paymentId} 5`)
  expect((await waitingReviews(real, 'money-back'))[0]!.title).toBe('铜钱 × 1，¥0.05')
  const { list: told } = (await calls.get('/support/messages')).data
  expect(told.map(({ content }: { content: string }) => content)).toEqual([
    '“铜钱”的付款 ¥19.90 将原路退回。原因：商品无法发货',
    '“铜钱”的付款 ¥0.05 将原路退回。原因：支付金额不符',
  ])
})

test('an order is its buyer’s alone, and he can’t call it paid himself', async () => {
  const buyer = await newBuyer()
  const stranger = await newBuyer()
  const id = (await order(buyer, newProduct(1))).data.orderId
  for (const path of [`/order/${id}`, `/order/${id}/tracking`])
    expect((await stranger.calls.get(path)).status).toBe(404)
  for (const action of ['pay', 'cancel', 'confirm', 'refund', 'mock-confirm'])
    expect((await stranger.calls.post(`/order/${id}/${action}`)).status).toBe(404)
  expect((await buyer.calls.post(`/order/${id}/mock-confirm`)).status).toBe(404)
  expect((await buyer.calls.post('/payment/notice', { paymentId: 'x', cents: 1 })).code).not.toBe(0)
  expect((await order({ ...stranger, addressId: buyer.addressId }, newProduct(1))).msg).toBe(
    '收货地址不存在，请重新选择',
  )
  expect((await server.as().get('/order/list')).status).toBe(401)
})
