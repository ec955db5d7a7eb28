import type { Database } from 'better-sqlite3'
import { randomBytes } from 'node:crypto'
import type { PaymentStart } from '../../contracts/shop/payment.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { tellByService } from '../accounts/service-words.ts'
import { Refusal } from '../frame/call.ts'
import type { OutsideServices, PaymentState } from '../frame/outside.ts'
import { keepShare, returnShares } from './earnings.ts'
import { offerOf } from './offers.ts'
import { hasBought, orderRow, payableMs, type OrderRow } from './rows.ts'

/** What money needs: a call has all of it, and so have the stand-ins and the server's own rounds. */
export interface Desk {
  db: Database
  outside: OutsideServices
  now(): number
}

interface PaymentRow {
  id: string
  order_id: number
  cents: number
  paid_cents: number | null
  state: 'open' | 'paid' | 'closed' | 'refunded'
}

const paymentOf = (db: Database, orderId: number) =>
  db.prepare('SELECT * FROM payments WHERE order_id = ?').get(orderId) as PaymentRow | undefined

const noService = () => new Refusal('支付服务暂不可用，请稍后重试', 503)

/** Asks the payment service; whoever can't reach it must not guess. */
async function asked<T>(question: (() => Promise<T>) | undefined): Promise<T> {
  if (!question) throw noService()
  try {
    return await question()
  } catch (error) {
    console.error('The payment service failed:', error)
    throw noService()
  }
}

/**
 * Gives the buyer what he paid for and the seller his share. Runs inside a transaction; what the offer refuses leaves
 * no trace. Answers why not, null when all is well.
 */
export function deliver(db: Database, order: OrderRow, now: number): string | null {
  const offer = offerOf(order.type)
  if (!offer) return '该内容已下架'
  const refundableUntil = offer.refundableUntil?.(db, order, now)
  const until = refundableUntil === Infinity ? null : (refundableUntil ?? now)
  try {
    db.transaction(() => {
      offer.onPaid(db, order, now)
      db.prepare('UPDATE orders SET status = ?, refundable_until = ?, paid_at = ? WHERE id = ?').run(
        refundableUntil === undefined ? 'completed' : 'paid',
        until,
        now,
        order.id,
      )
      keepShare(db, order, until ?? now, now)
    })()
    return null
  } catch (error) {
    if (error instanceof Refusal) return error.message
    throw error
  }
}

/** Why money for this order can't be kept, though it came. */
function whyNot(db: Database, order: OrderRow, payment: PaymentRow, cents: number): string | null {
  if (cents !== payment.cents) return '支付金额不符'
  if (order.user_id === null) return '账号已注销'
  if (order.status !== 'pending') return '订单已取消'
  if (order.is_once && hasBought(db, order.user_id, order.type, order.item_id)) return '你已购买过'
  return null
}

/**
 * Money goes back, and the buyer has no other place to learn it from. He may have left the payment's page
 * long ago, and what isn't goods stands in no list of orders.
 */
function tellOfMoneyBack(db: Database, orderId: number, now: number): void {
  const order = orderRow(db, orderId)!
  const cents = paymentOf(db, orderId)?.paid_cents
  if (order.user_id === null || !cents) return
  const words = `“${order.title}”的付款 ¥${yuanOf(cents).toFixed(2)} 将原路退回。原因：${order.close_reason}`
  tellByService(db, order.user_id, words, { now })
}

/**
 * The only way by which money comes in. Notices come twice, late and in any order: whatever was booked before changes
 * nothing, and money that buys nothing any more is marked to go back, which `sendMoneyBack` does.
 */
function settlePayment(db: Database, paymentId: string, cents: number, now: number): void {
  db.transaction(() => {
    const payment = db
      .prepare(
        `UPDATE payments SET state = 'paid', paid_cents = ? WHERE id = ? AND state IN ('open', 'closed') RETURNING *`,
      )
      .get(cents, paymentId) as PaymentRow | undefined
    if (!payment) return
    const order = orderRow(db, payment.order_id)!
    const reason = whyNot(db, order, payment, cents) ?? deliver(db, order, now)
    if (!reason) return
    db.prepare(`UPDATE orders SET status = 'refunding', close_reason = ? WHERE id = ?`).run(reason, order.id)
    tellOfMoneyBack(db, order.id, now)
  })()
}

/** Books a sum that came in, and sends it back at once where it buys nothing. */
export async function takeMoney(desk: Desk, paymentId: string, cents: number): Promise<void> {
  settlePayment(desk.db, paymentId, cents, desk.now())
  const orderId = desk.db.prepare('SELECT order_id FROM payments WHERE id = ?').pluck().get(paymentId)
  if (orderId) await sendMoneyBack(desk, orderId as number)
  // Made since the copy from which the server was put back. Only the log can tell somebody to send the money back.
  else console.error(`Money came for a payment that nobody knows here: ${paymentId}, ${cents} cents`)
}

/**
 * Sends back what an order that is marked for it has cost. When that fails the order stays marked, and the server's next
 * round or the review desk sends it again: the payment service pays each payment back only once.
 */
export async function sendMoneyBack({ db, outside }: Desk, orderId: number): Promise<boolean> {
  const order = orderRow(db, orderId)
  if (order?.status !== 'refunding' || !order.close_reason) return false
  const payment = paymentOf(db, orderId)
  if (payment?.state === 'paid') {
    const money = { id: payment.id, cents: payment.paid_cents! }
    try {
      await asked(outside.refundPayment && (() => outside.refundPayment!(money)))
    } catch {
      return false
    }
  }
  db.transaction(() => {
    db.prepare(`UPDATE payments SET state = 'refunded' WHERE order_id = ? AND state = 'paid'`).run(orderId)
    db.prepare(`UPDATE orders SET status = 'refunded' WHERE id = ? AND status = 'refunding'`).run(orderId)
  })()
  return true
}

/**
 * Gives orders of one thing back: first stock, place and share, then the money. The other way round a lost answer would
 * leave the buyer with both. An order that is being given back already stays as it is. `isNews`: the buyers don't know of
 * it yet, or find it nowhere later.
 */
export async function refundOrders(
  desk: Desk,
  orderIds: number[],
  reason: string,
  { isNews = false } = {},
): Promise<void> {
  const { db, now } = desk
  db.transaction(() => {
    const orders = orderIds.map((id) => orderRow(db, id)).filter((order) => order !== undefined)
    const kept = orders.filter(
      ({ status, close_reason: closed }) =>
        ['paid', 'shipped', 'completed'].includes(status) || (status === 'refunding' && !closed),
    )
    for (const order of kept) {
      offerOf(order.type)?.onRefunded?.(db, order)
      db.prepare(`UPDATE orders SET status = 'refunding', close_reason = ? WHERE id = ?`).run(
        reason,
        order.id,
      )
      if (isNews) tellOfMoneyBack(db, order.id, now())
    }
    returnShares(db, kept, reason, now())
  })()
  for (const id of orderIds) await sendMoneyBack(desk, id)
}

export const refundOrder = (desk: Desk, orderId: number, reason: string, more?: { isNews: boolean }) =>
  refundOrders(desk, [orderId], reason, more)

/** Books what the payment service says. */
async function takeState(desk: Desk, payment: PaymentRow, { state, cents }: PaymentState): Promise<void> {
  if (state === 'paid') await takeMoney(desk, payment.id, cents)
  if (state === 'closed')
    desk.db.prepare(`UPDATE payments SET state = 'closed' WHERE id = ? AND state = 'open'`).run(payment.id)
}

/** A notice may never come. So whoever looks at an unpaid order asks the payment service first. */
export async function askAboutPayment(desk: Desk, orderId: number): Promise<void> {
  const { db, outside } = desk
  const payment = paymentOf(db, orderId)
  if (payment?.state !== 'open') return
  const find = outside.findPayment && (() => outside.findPayment!(payment.id))
  await takeState(desk, payment, await asked(find))
}

/** Whoever looks at his balance asks about his top-ups. When the service can't be reached he sees what is known. */
export async function askAboutTopUps(desk: Desk, userId: number): Promise<void> {
  const open = desk.db
    .prepare(
      `SELECT orders.id FROM orders JOIN payments ON order_id = orders.id
       WHERE user_id = ? AND type = 'recharge' AND status = 'pending' AND state = 'open'`,
    )
    .pluck()
    .all(userId) as number[]
  await Promise.allSettled(open.map((id) => askAboutPayment(desk, id)))
}

/** Payments that are being closed at this moment. */
const closing = new Set<string>()

/** Ends an unpaid order. Refuses when it turns out to be paid, or when nobody can tell. */
export async function closeOrder(desk: Desk, orderId: number, reason: string): Promise<void> {
  const { db, outside } = desk
  const payment = paymentOf(db, orderId)
  if (payment?.state === 'open') {
    const close = outside.closePayment && (() => outside.closePayment!(payment.id))
    closing.add(payment.id)
    try {
      await takeState(desk, payment, await asked(close))
    } finally {
      closing.delete(payment.id)
    }
  }
  db.prepare(
    `UPDATE orders SET status = 'cancelled', close_reason = ? WHERE id = ? AND status = 'pending'`,
  ).run(reason, orderId)
}

/** Opens the order's one payment, or answers the one that is open. */
export async function startPayment(desk: Desk, orderId: number): Promise<PaymentStart> {
  const { db, outside, now } = desk
  await askAboutPayment(desk, orderId)
  const order = orderRow(db, orderId)!
  if (['paid', 'shipped', 'completed'].includes(order.status)) return { status: 'paid' }
  const isClosed = paymentOf(db, orderId)?.state === 'closed'
  if (isClosed && order.status === 'pending') await closeOrder(desk, orderId, '支付已关闭')
  if (isClosed || order.status !== 'pending' || order.created_at <= now() - payableMs)
    throw new Refusal('订单已超时关闭，请重新下单')
  if (!outside.startPayment) throw noService()
  // Stored before the service hears of it, or money could come for an unknown payment.
  db.prepare('INSERT OR IGNORE INTO payments (id, order_id, cents, created_at) VALUES (?, ?, ?, ?)').run(
    randomBytes(16).toString('hex'),
    orderId,
    order.final_cents,
    now(),
  )
  const { id, cents } = paymentOf(db, orderId)!
  const launch = await asked(() => outside.startPayment!({ id, cents, title: order.title }))
  // Closed while the service answered, which may have heard of the closing first: nobody would look for its money.
  if (closing.has(id) || paymentOf(db, orderId)!.state === 'closed')
    throw new Refusal('订单状态已变化，请刷新后重试')
  return { status: 'pending', amount: yuanOf(cents), ...launch }
}

const dayMs = 86_400_000

/**
 * The server's round: asks about all open payments, and closes those of orders that nobody will pay any more. In another
 * order each time: one that the service always fails on must not keep the same others from being asked about.
 */
export async function checkOpenPayments(desk: Desk): Promise<void> {
  const open = desk.db
    .prepare(
      `SELECT order_id AS id, orders.created_at AS madeAt FROM payments JOIN orders ON orders.id = order_id
       WHERE payments.state = 'open' ORDER BY random()`,
    )
    .all() as { id: number; madeAt: number }[]
  for (const { id, madeAt } of open)
    try {
      if (madeAt < desk.now() - dayMs) await closeOrder(desk, id, '超时未支付')
      else await askAboutPayment(desk, id)
    } catch {
      // The service can't be reached: the next round asks again.
      return
    }
}

/** The same for money that should have gone back when the service couldn't be reached, or the server ended. */
export async function sendOwedMoney(desk: Desk): Promise<void> {
  const owed = desk.db.prepare(`SELECT id FROM orders WHERE status = 'refunding' AND close_reason != ''`)
  for (const id of owed.pluck().all() as number[]) await sendMoneyBack(desk, id)
}
