import type { Database } from 'better-sqlite3'
import { yuanOf } from '../../contracts/shop/money.ts'
import { tellByService } from '../accounts/service-words.ts'
import type { OrderRow } from './rows.ts'

/**
 * What sellers earn: a share of what was paid, to the nearest fen and booked once for each order, so that no more goes
 * out than came in. It never goes into the balance, or each yuan could be spent twice.
 */

const shareOf = ({ final_cents: cents, share_percent: percent }: OrderRow): number =>
  Math.round((cents * percent) / 100)

export function keepShare(db: Database, order: OrderRow, settlesAt: number, now: number): void {
  const cents = shareOf(order)
  if (!order.seller_id || !cents) return
  db.prepare(
    `INSERT INTO earnings (order_id, user_id, cents, description, settles_at, created_at)
     VALUES (?, ?, ?, ?, ?, ?)`,
  ).run(order.id, order.seller_id, cents, `《${order.title}》售出`, settlesAt, now)
}

export interface Sums {
  settled: number
  pending: number
  /** Without what was rejected or didn't arrive. */
  taken: number
}

export function sumsOf(db: Database, userId: number, now: number): Sums {
  const earned = (condition: string) =>
    db
      .prepare(
        `SELECT coalesce(sum(cents), 0) FROM earnings
         WHERE user_id = ? AND returned_at IS NULL AND settles_at ${condition} ?`,
      )
      .pluck()
      .get(userId, now) as number
  const taken = db
    .prepare(
      `SELECT coalesce(sum(cents), 0) FROM withdrawals WHERE user_id = ? AND status NOT IN ('rejected', 'failed')`,
    )
    .pluck()
    .get(userId) as number
  return { settled: earned('<='), pending: earned('>'), taken }
}

/**
 * The orders of one thing go back to their buyers, and its seller's shares with them. He hears only of what had settled:
 * that he may have spent already.
 */
export function returnShares(db: Database, orders: OrderRow[], reason: string, now: number): void {
  const take = db.prepare(
    `UPDATE earnings SET returned_at = @now WHERE order_id = @id AND returned_at IS NULL
     RETURNING user_id AS sellerId, cents, settles_at AS settlesAt`,
  )
  const settled = orders
    .map(
      ({ id }) => take.get({ id, now }) as { sellerId: number; cents: number; settlesAt: number } | undefined,
    )
    .filter((share) => share !== undefined)
    .filter(({ settlesAt }) => settlesAt <= now)
  if (!settled.length) return
  const { sellerId } = settled[0]!
  const lost = settled.reduce((sum, { cents }) => sum + cents, 0)
  const { settled: left, taken } = sumsOf(db, sellerId, now)
  // Of what he had sent to him, as much as this sale paid for.
  const missing = Math.min(lost, taken - left)
  const inYuan = (cents: number) => `¥${yuanOf(cents).toFixed(2)}`
  const words =
    `《${orders[0]!.title}》有 ${settled.length} 笔付款退给了买家，你的累计收益减少 ${inYuan(lost)}。原因：${reason}。` +
    (missing > 0 ? `其中已提现的 ${inYuan(missing)} 不用退回，由以后的收益补上。` : '')
  tellByService(db, sellerId, words, { now })
}

/** What one thing has earned its seller so far, in fen. */
export const earnedWith = (db: Database, type: string, itemId: string | number): number =>
  db
    .prepare(
      `SELECT coalesce(sum(earnings.cents), 0) FROM earnings JOIN orders ON orders.id = order_id
       WHERE type = ? AND item_id = ? AND returned_at IS NULL`,
    )
    .pluck()
    .get(type, String(itemId)) as number
