import type { Database } from 'better-sqlite3'
import { randomInt } from 'node:crypto'
import {
  boughtMomentsAgo,
  priceRaised,
  type AddressFields,
  type CreatedOrder,
  type NewPrice,
} from '../../contracts/shop/order.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { countTry } from '../frame/tries.ts'
import { offerOf, type OrderWish, type Quote } from './offers.ts'
import { askAboutPayment, closeOrder, deliver } from './payments.ts'
import { hasBought, isBought, orderRow, payableMs, type OrderRow } from './rows.ts'

export interface OrderRequest {
  type: OrderRow['type']
  itemId: string
  wish: OrderWish
  address?: AddressFields
  remark: string
  /** What the buyer said yes to. Absent when his app doesn't tell. */
  shownCents?: number
  /** The buyer was told that he bought the same moments ago, and wants another. */
  isRepeatMeant: boolean
}

interface NewOrder extends Pick<OrderRequest, 'type' | 'itemId' | 'wish' | 'address' | 'remark'> {
  userId: number
  quote: Quote
}

const momentsMs = 10 * 60_000

/** The time to the second, and six digits that nobody can guess. */
const newOrderNumber = (now: number) =>
  beijingTimeText(now).slice(0, 19).replace(/\D/g, '') + String(randomInt(1_000_000)).padStart(6, '0')

export function insertOrder(db: Database, order: NewOrder, now: number): number {
  const { userId, type, itemId, wish, quote, address, remark } = order
  const { lastInsertRowid } = db
    .prepare(
      `INSERT INTO orders (order_no, user_id, type, item_id, title, cover, quantity, unit_cents, final_cents,
         ticket_id, seller_id, share_percent, is_once, address, remark, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
    )
    .run(
      newOrderNumber(now),
      userId,
      type,
      itemId,
      quote.title,
      quote.coverUrl,
      wish.quantity,
      quote.unitCents ?? Math.round(quote.cents / wish.quantity),
      quote.cents,
      wish.ticketId ?? null,
      quote.seller ?? null,
      quote.sharePercent ?? 0,
      quote.onlyOnce ? 1 : 0,
      address ? JSON.stringify(address) : null,
      remark,
      now,
    )
  return Number(lastInsertRowid)
}

const unpaidOrders = (db: Database, userId: number, type: string, itemId: string) =>
  db
    .prepare(
      `SELECT * FROM orders WHERE user_id = ? AND type = ? AND item_id = ? AND status = 'pending' ORDER BY id DESC`,
    )
    .all(userId, type, itemId) as OrderRow[]

/** Refuses whoever just paid for the same: most likely he doesn't know that it worked. */
function refuseRepeat(db: Database, userId: number, { type, itemId, wish }: OrderRequest, now: number) {
  const found = db
    .prepare(
      `SELECT 1 FROM orders WHERE user_id = ? AND type = ? AND item_id = ? AND paid_at > ?
       AND (type != 'recharge' OR final_cents = ?) AND ${isBought}`,
    )
    .get(userId, type, itemId, now - momentsMs, wish.cents ?? 0)
  if (!found) return
  const question =
    type === 'recharge'
      ? `你刚刚已充值${yuanOf(wish.cents!)}元，确定要再充一次吗？`
      : '你刚刚已购买过该商品，确定要再买一份吗？'
  throw new Refusal(question, 409, boughtMomentsAgo)
}

function refuseHigherPrice({ cents, unitCents }: Quote, { wish }: OrderRequest): never {
  const price: NewPrice = { unitPrice: yuanOf(unitCents ?? Math.round(cents / wish.quantity)) }
  throw new Refusal(`现在要付 ¥${yuanOf(cents).toFixed(2)}，请核对后再买`, 409, priceRaised, price)
}

/**
 * Makes an order, or answers the one that an equal wish made before: its answer may have got lost. Of a thing that
 * nobody needs twice there is one unpaid order at a time, so that nobody can pay two of them.
 */
export async function makeOrder(call: Call, request: OrderRequest): Promise<CreatedOrder> {
  const { db, now, outside } = call
  const { id: userId } = call.user()
  const { type, itemId, address, remark } = request
  const offer = offerOf(type)!
  const wants = JSON.stringify(address ?? null)

  /** The quote, the unpaid order for the same wish, and whether that one still costs the same. */
  const look = (): { quote: Quote; like?: OrderRow; equal?: OrderRow } => {
    const young = unpaidOrders(db, userId, type, itemId).filter((each) => each.created_at > now() - payableMs)
    const like = young.find(
      (each) =>
        each.quantity === request.wish.quantity &&
        each.ticket_id === (request.wish.ticketId ?? null) &&
        (each.address ?? 'null') === wants &&
        (type !== 'recharge' || each.final_cents === request.wish.cents),
    )
    const quote = offer.quote(call, itemId, { ...request.wish, exceptOrderId: like?.id })
    if (quote.onlyOnce && request.wish.quantity !== 1) throw badField('数量', '须为1')
    if (quote.cents > (request.shownCents ?? Infinity)) refuseHigherPrice(quote, request)
    return { quote, like, equal: like?.final_cents === quote.cents ? like : undefined }
  }

  const first = look()
  if (first.quote.cents && !outside.startPayment) throw new Refusal('支付服务暂不可用，请稍后重试', 503)
  for (const { id } of unpaidOrders(db, userId, type, itemId)) {
    if (id === first.equal?.id) continue
    if (first.quote.onlyOnce || id === first.like?.id) await closeOrder(call, id, '已重新下单')
    // Its money may have come without a notice: whoever doesn't know that would pay again.
    else if (!request.isRepeatMeant) await askAboutPayment(call, id)
  }

  // Others were served while the payment service answered, so all is looked at once more.
  const made = db.transaction((): OrderRow => {
    const { quote, equal } = look()
    if (quote.onlyOnce && hasBought(db, userId, type, itemId))
      throw new Refusal('你已购买过，刷新页面即可查看')
    if (!quote.onlyOnce && !request.isRepeatMeant) refuseRepeat(db, userId, request, now())
    if (equal) {
      db.prepare('UPDATE orders SET remark = ? WHERE id = ?').run(remark, equal.id)
      return equal
    }
    // Each new order keeps pieces from others.
    countTry(
      call,
      [{ subject: `orders of ${call.client}`, most: 20, withinMinutes: 10 }],
      '下单过于频繁，请稍后再试',
    )
    const id = insertOrder(db, { userId, type, itemId, wish: request.wish, quote, address, remark }, now())
    const order = orderRow(db, id)!
    const refusal = quote.cents ? null : deliver(db, order, now())
    if (refusal) throw new Refusal(refusal)
    return order
  })()
  return { orderId: made.id, finalPrice: yuanOf(made.final_cents) }
}
