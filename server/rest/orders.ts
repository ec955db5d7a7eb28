import type { Database } from 'better-sqlite3'
import {
  placeNames,
  type AddressFields,
  type OrderCalls,
  type OrderFields,
  type OrderStatus,
  type TrackingAnswer,
} from '../../contracts/shop/order.ts'
import { centsOf, yuanOf } from '../../contracts/shop/money.ts'
import { integer, text } from '../../contracts/read.ts'
import { tellByService } from '../accounts/service-words.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, post, type AccountCounts, type Call } from '../frame/call.ts'
import { textIn, wholeIn } from '../frame/fields.ts'
import type { Review, ReviewItem } from '../frame/reviews.ts'
import { makeOrder, type OrderRequest } from '../orders/making.ts'
import { loadOffers, offerOf } from '../orders/offers.ts'
import {
  askAboutPayment,
  closeOrder,
  refundOrder,
  sendMoneyBack,
  startPayment,
  takeMoney,
} from '../orders/payments.ts'
import {
  forgetSentAddresses,
  isMoneyHere,
  orderAnswer,
  orderDetail,
  shownStatus,
  type OrderRow,
} from '../orders/rows.ts'
import { addressOf } from './addresses.ts'

await loadOffers()

type ShownOrder = OrderRow & { shown_status: OrderStatus }

/** Books are bought from the balance, not here. */
const paidOutside = ['post', 'course', 'product', 'recharge', 'course_session', 'lecturer_feature']

/** A wrong one must not charge the full price. */
function ticketIn(given: unknown): number | undefined {
  if (given === undefined || given === null || given === '') return undefined
  if (!/^[1-9]\d{0,14}$/.test(String(given)) || typeof given === 'object') throw badField('抵用券编号')
  return Number(given)
}

function orderIn(call: Call<never, OrderFields>): OrderRequest {
  const { body, db } = call
  const sent = {
    type: text(body, 'type'),
    itemId: text(body, 'itemId', ''),
    quantity: wholeIn(body, 'quantity', '数量', 1, 99) ?? 1,
    amount: centsOf(body.amount),
    addressId: integer(body, 'addressId', 0),
    couponTicketId: ticketIn(body.couponTicketId),
    remark: textIn(body, 'remark', '备注', 200) ?? '',
    shownPrice: centsOf(body.shownPrice),
    confirmRepeat: body.confirmRepeat === true,
  } satisfies Record<keyof OrderFields, unknown>
  const offer = paidOutside.includes(sent.type) ? offerOf(sent.type) : undefined
  if (!offer) throw badField('商品类型')
  const type = sent.type as OrderRow['type']
  const isTopUp = type === 'recharge'
  // "007" would name the same thing, but what was bought or is held is looked up by "7".
  if (!isTopUp && !/^[1-9]\d*$/.test(sent.itemId)) throw badField('商品编号')
  const address = offer.needsAddress ? addressOf(db, call.user().id, sent.addressId) : undefined
  if (offer.needsAddress && !address) throw new Refusal('收货地址不存在，请重新选择')
  return {
    type,
    itemId: isTopUp ? '' : sent.itemId,
    wish: {
      quantity: isTopUp ? 1 : sent.quantity,
      cents: isTopUp ? sent.amount : undefined,
      ticketId: type === 'course' ? sent.couponTicketId : undefined,
    },
    address,
    remark: sent.remark,
    shownCents: sent.shownPrice,
    isRepeatMeant: sent.confirmRepeat,
  }
}

/** The viewer's own order. That of somebody else answers like none. */
function ownOrder(call: Call<'orderId'>): ShownOrder {
  const found = call.db
    .prepare(`SELECT *, ${shownStatus} AS shown_status FROM orders WHERE id = @id AND user_id = @userId`)
    .get({ id: Number(call.params.orderId), userId: call.user().id, now: call.now() })
  if (!found) throw new Refusal('订单不存在', 404)
  return found as ShownOrder
}

/** Looks at the money first: it may have come without a notice. */
async function paidOrder(call: Call<'orderId'>): Promise<ShownOrder> {
  const { id, status } = ownOrder(call)
  // Who only looks isn't kept from it when the payment service can't be reached.
  if (status === 'pending') await askAboutPayment(call, id).catch(() => {})
  return ownOrder(call)
}

function list(call: Call) {
  const { db, query, now } = call
  const size = Math.min(100, integer(query, 'pageSize', 0) || 20)
  const page = Math.max(1, integer(query, 'page', 1))
  const found = db
    .prepare(
      `SELECT *, ${shownStatus} AS shown_status FROM orders
       WHERE user_id = @userId AND (@type = '' OR type = @type) AND (@status = '' OR shown_status = @status)
       ORDER BY id DESC`,
    )
    .all({
      userId: call.user().id,
      type: query.type ?? '',
      status: query.status ?? '',
      now: now(),
    }) as ShownOrder[]
  // Some pages show everything at once, and name no page.
  const shown = query.page ? found.slice((page - 1) * size, page * size) : found
  return { list: shown.map(orderAnswer), total: found.length }
}

async function cancel(call: Call<'orderId'>): Promise<null> {
  const { id, status } = ownOrder(call)
  if (status === 'cancelled') return null
  if (status === 'pending') await closeOrder(call, id, '你已取消订单')
  if (ownOrder(call).status !== 'cancelled') throw new Refusal('订单已支付，不能取消')
  return null
}

function confirm(call: Call<'orderId'>): null {
  const { id, shown_status: status } = ownOrder(call)
  if (status === 'completed') return null
  if (status !== 'shipped') throw new Refusal('订单尚未发货，不能确认收货')
  call.db.prepare(`UPDATE orders SET status = 'completed' WHERE id = ? AND status = 'shipped'`).run(id)
  return null
}

/** Goods wait for the review desk; whatever else may be given back goes back at once. */
async function refund(call: Call<'orderId', OrderCalls['refund']>): Promise<null> {
  const { id, type, shown_status: status } = ownOrder(call)
  if (status === 'refunding' || status === 'refunded') return null
  if (status !== 'paid') throw new Refusal('该订单不支持退款')
  const reason = textIn(call.body, 'reason', '退款原因', 200) ?? ''
  if (type !== 'product') await refundOrder(call, id, '你已申请退款', { isNews: true })
  else
    call.db
      .prepare(`UPDATE orders SET status = 'refunding', refund_reason = ? WHERE id = ? AND status = 'paid'`)
      .run(reason, id)
  return null
}

function tracking(call: Call<'orderId'>): TrackingAnswer {
  const { logistics_company: company, logistics_no: number } = ownOrder(call)
  return { status: 'none', message: company || number ? `${company}：${number}` : '商品尚未发货' }
}

/** What a payment service calls by itself. */
async function notice(call: Call) {
  const { outside, sent } = call
  const said = await outside.readPaymentNotice?.(new TextDecoder().decode(sent), call.header)
  if (!said) throw new Refusal('无法识别', 400)
  await takeMoney(call, said.paymentId, said.cents)
  return said.reply ?? null
}

const receiverText = (address: AddressFields): string =>
  [address.name, address.phone, ...placeNames(address)].join(' ')

/** Orders for the review desk, with the sum that came in: it is what goes back. */
const waiting =
  (condition: string) =>
  (db: Database): ReviewItem[] =>
    (
      db
        .prepare(
          `SELECT orders.*, coalesce(paid_cents, final_cents) AS came FROM orders
           LEFT JOIN payments ON payments.order_id = orders.id WHERE ${condition} ORDER BY orders.id`,
        )
        .all() as (OrderRow & { came: number })[]
    ).map((order) => ({
      id: order.id,
      title: `${order.title} × ${order.quantity}，¥${yuanOf(order.came).toFixed(2)}`,
      lines: [
        `订单 ${order.order_no}`,
        order.address ? receiverText(JSON.parse(order.address)) : '',
        order.remark && `备注：${order.remark}`,
        order.refund_reason && `退款原因：${order.refund_reason}`,
        order.close_reason,
      ].filter(Boolean),
    }))

const shipments: Review = {
  kind: 'shipments',
  title: '待发货',
  hint: '快递公司 单号；驳回时填理由',
  waiting: waiting(`type = 'product' AND status = 'paid'`),
  async decide(desk, id, isApproved, reason) {
    if (!isApproved) return refundOrder(desk, id, reason || '商品无法发货', { isNews: true })
    const [company, ...number] = reason.split(/\s+/)
    if (!company || !number.length) throw new Refusal('请填写快递公司和单号，中间用空格分开')
    desk.db
      .prepare(
        `UPDATE orders SET status = 'shipped', logistics_company = ?, logistics_no = ?
         WHERE id = ? AND status = 'paid'`,
      )
      .run(company, number.join(' '), id)
    forgetSentAddresses(desk.db)
  },
}

const givenBack: Review = {
  kind: 'refunds',
  title: '申请退款',
  hint: '理由，买家会看到',
  waiting: waiting(`status = 'refunding' AND close_reason = ''`),
  async decide(desk, id, isApproved, reason) {
    if (isApproved) return refundOrder(desk, id, reason || '退款申请已通过')
    const order = desk.db
      .prepare(
        `UPDATE orders SET status = 'paid', refund_reason = '' WHERE id = ? AND status = 'refunding' AND close_reason = ''
         RETURNING *`,
      )
      .get(id) as OrderRow | undefined
    if (!order?.user_id) return
    const words = `你对订单 ${order.order_no}（${order.title}）的退款申请未通过${reason && `：${reason}`}`
    tellByService(desk.db, order.user_id, words, { now: desk.now() })
  },
}

const stuckMoney: Review = {
  kind: 'money-back',
  title: '退款未完成',
  waiting: waiting(`status = 'refunding' AND close_reason != ''`),
  async decide(desk, id, isApproved) {
    if (!isApproved) throw new Refusal('这是买家的钱，必须退回')
    if (!(await sendMoneyBack(desk, id))) throw new Refusal('支付服务暂不可用，请稍后重试')
  },
}

export const reviews: Review[] = [shipments, givenBack, stuckMoney]

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  for (const table of ['orders', 'wallet_entries', 'balance_refunds', 'earnings', 'withdrawals'])
    db.prepare(`UPDATE ${table} SET user_id = ? WHERE user_id = ?`).run(toUserId, fromUserId)
  db.prepare('UPDATE orders SET seller_id = ? WHERE seller_id = ?').run(toUserId, fromUserId)
}

/** Orders stay, without their buyer. */
export const onAccountErase = (db: Database, userId: number): void => forgetSentAddresses(db, userId)

export const countForAccount = (db: Database, userId: number): Partial<AccountCounts> => {
  const countGoods = (condition: string) =>
    db
      .prepare(`SELECT count(*) FROM orders WHERE user_id = ? AND type = 'product' AND ${condition}`)
      .pluck()
      .get(userId) as number
  return { orders: countGoods('TRUE'), purchased: countGoods(isMoneyHere) }
}

export const routes = [
  ...answers<OrderCalls>('order', {
    createProductOrder: async (call) => makeOrder(call, orderIn(call)),
    getMyOrders: list,
    getDetail: async (call) => orderDetail(await paidOrder(call)),
    tracking,
    pay: (call) => startPayment(call, ownOrder(call).id),
    cancel,
    confirmReceive: confirm,
    refund,
  }),
  post('/payment/notice', notice),
]
