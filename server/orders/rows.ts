import type { Database } from 'better-sqlite3'
import type { OrderAnswer, OrderDetailAnswer, OrderStatus } from '../../contracts/shop/order.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { beijingTimeText } from '../calendar/moment.ts'

/** A row of the table "orders". */
export interface OrderRow {
  id: number
  order_no: string
  user_id: number | null
  type: OrderAnswer['type']
  item_id: string
  title: string
  cover: string
  quantity: number
  unit_cents: number
  final_cents: number
  ticket_id: number | null
  seller_id: number | null
  share_percent: number
  is_once: 0 | 1
  address: string | null
  remark: string
  status: Exclude<OrderStatus, 'expired'>
  refundable_until: number | null
  refund_reason: string
  close_reason: string
  logistics_company: string
  logistics_no: string
  paid_at: number | null
  created_at: number
}

/** For so long an unpaid order keeps its pieces. */
export const payableMs = 15 * 60_000

/** What everybody reads and filters by. No timer closes orders: their age does. Wants `now` and `payableMs`. */
export const shownStatus = `CASE
  WHEN status = 'pending' AND created_at <= @now - ${payableMs} THEN 'expired'
  WHEN status = 'paid' AND refundable_until <= @now THEN 'completed'
  ELSE status END`

/**
 * Of buyers who have deleted their accounts only what is still to be sent needs to know where to, which includes goods whose
 * refund may be refused.
 */
export function forgetSentAddresses(db: Database, leaving = 0): void {
  db.prepare(
    `UPDATE orders SET address = NULL, remark = '' WHERE (user_id IS NULL OR user_id = ?) AND (address IS NOT NULL OR remark != '')
     AND NOT (type = 'product' AND (status = 'paid' OR (status = 'refunding' AND close_reason = '')))`,
  ).run(leaving)
}

export const orderRow = (db: Database, id: number) =>
  db.prepare('SELECT * FROM orders WHERE id = ?').get(id) as OrderRow | undefined

/** The statuses in which a buyer has what he paid for, as a condition on orders. */
export const isBought = `status IN ('paid', 'shipped', 'completed')`

/** The same while money is on its way back: it has come, and isn't with its buyer again. */
export const isMoneyHere = `status IN ('paid', 'shipped', 'completed', 'refunding')`

export const hasBought = (
  db: Database,
  userId: number,
  type: string,
  itemId: string | number,
  exceptOrderId = 0,
): boolean =>
  db
    .prepare(
      `SELECT 1 FROM orders WHERE user_id = ? AND type = ? AND item_id = ? AND id != ? AND ${isBought} LIMIT 1`,
    )
    .get(userId, type, String(itemId), exceptOrderId) !== undefined

/** Which of these things somebody has bought, as their ids. */
export const boughtItems = (db: Database, userId: number, type: string): Set<string> =>
  new Set(
    db
      .prepare(`SELECT item_id FROM orders WHERE user_id = ? AND type = ? AND ${isBought}`)
      .pluck()
      .all(userId, type) as string[],
  )

/** What somebody has bought of one kind, each thing once, newest first. */
export const purchasesOf = (db: Database, userId: number, type: string) =>
  db
    .prepare(
      `SELECT item_id, final_cents AS cents, max(paid_at) AS paid_at FROM orders
       WHERE user_id = ? AND type = ? AND ${isBought} GROUP BY item_id ORDER BY paid_at DESC, max(id) DESC`,
    )
    .all(userId, type) as { item_id: string; cents: number; paid_at: number }[]

/** How many pieces were sold and kept. */
export const salesOf = (db: Database, type: string, itemId: string | number): number =>
  db
    .prepare(`SELECT coalesce(sum(quantity), 0) FROM orders WHERE type = ? AND item_id = ? AND ${isBought}`)
    .pluck()
    .get(type, String(itemId)) as number

/** Pieces that unpaid orders keep for their buyers. */
export const heldPieces = (
  db: Database,
  type: string,
  itemId: string | number,
  now: number,
  exceptOrderId = 0,
): number =>
  db
    .prepare(
      `SELECT coalesce(sum(quantity), 0) FROM orders
       WHERE type = ? AND item_id = ? AND status = 'pending' AND created_at > ? AND id != ?`,
    )
    .pluck()
    .get(type, String(itemId), now - payableMs, exceptOrderId) as number

/** With where the money is, unless the staff wrote it: nobody is told that he has it before it was sent. */
function closeReasonOf({ status, close_reason: reason }: OrderRow): string {
  const money = status === 'refunding' ? '正在原路退款' : status === 'refunded' ? '已原路退款' : ''
  if (!reason || !money) return reason
  return reason.includes('原路退款')
    ? reason.replace('已原路退款', money)
    : `${reason.replace(/。$/, '')}，${money}`
}

export const orderAnswer = (row: OrderRow & { shown_status: OrderStatus }): OrderAnswer => ({
  id: row.id,
  order_no: row.order_no,
  type: row.type,
  status: row.shown_status,
  item_id: row.item_id,
  item_name: row.title,
  item_cover: row.cover,
  unit_price: yuanOf(row.unit_cents),
  quantity: row.quantity,
  total_price: yuanOf(row.unit_cents * row.quantity),
  final_price: yuanOf(row.final_cents),
  remark: row.remark,
  close_reason: closeReasonOf(row),
  logistics_company: row.logistics_company,
  logistics_no: row.logistics_no,
  created_at: beijingTimeText(row.created_at),
})

export const orderDetail = (row: OrderRow & { shown_status: OrderStatus }): OrderDetailAnswer => ({
  ...orderAnswer(row),
  address: row.address ? JSON.parse(row.address) : null,
})
