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
  // Else the share looks wrong beside the price.
  const paid = order.ticket_id === null ? '' : `，用券后实付 ¥${yuanOf(order.final_cents)}`
  db.prepare(
    `INSERT INTO earnings (order_id, user_id, cents, description, settles_at, created_at)
     VALUES (?, ?, ?, ?, ?, ?)`,
  ).run(order.id, order.seller_id, cents, `《${order.title}》售出${paid}`, settlesAt, now)
}

export interface Sums {
  settled: number
  pending: number
  /** What was asked for and what was sent, without what was rejected or didn't arrive. */
  taken: number
  /** Only what was sent. */
  sent: number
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
  const { taken, sent } = db
    .prepare(
      `SELECT coalesce(sum(cents), 0) AS taken, coalesce(sum(iif(status = 'paid', cents, 0)), 0) AS sent
       FROM withdrawals WHERE user_id = ? AND status NOT IN ('rejected', 'failed')`,
    )
    .get(userId) as Pick<Sums, 'taken' | 'sent'>
  return { settled: earned('<='), pending: earned('>'), taken, sent }
}

/** Nobody is sent income that went back to its buyers: what waits is cut, the newest first. Tells by how much, in fen. */
function cutWithdrawals(db: Database, userId: number, now: number): number {
  const { settled, taken, sent } = sumsOf(db, userId, now)
  const excess = Math.min(taken - settled, taken - sent)
  const waiting = db
    .prepare(`SELECT id, cents FROM withdrawals WHERE user_id = ? AND status = 'pending' ORDER BY id DESC`)
    .all(userId) as { id: number; cents: number }[]
  const cut = db.prepare(
    'UPDATE withdrawals SET asked_cents = coalesce(asked_cents, cents), cents = cents - @off WHERE id = @id',
  )
  // It keeps its sum: a wish for nothing tells nobody what he had asked for.
  const drop = db.prepare(
    `UPDATE withdrawals SET status = 'rejected', reason = '收益已退给买家', payee = '', cents = coalesce(asked_cents, cents)
     WHERE id = @id`,
  )
  let left = Math.max(0, excess)
  for (const { id, cents } of waiting) {
    const off = Math.min(left, cents)
    if (off === cents) drop.run({ id })
    else if (off) cut.run({ id, off })
    left -= off
  }
  return Math.max(0, excess)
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
  const cut = cutWithdrawals(db, sellerId, now)
  const { settled: left, sent } = sumsOf(db, sellerId, now)
  // Of what was sent to him, as much as this sale paid for.
  const missing = Math.min(lost, sent - left)
  const inYuan = (cents: number) => `¥${yuanOf(cents).toFixed(2)}`
  const words =
    `《${orders[0]!.title}》有 ${settled.length} 笔付款退给了买家，你的累计收益减少 ${inYuan(lost)}。原因：${reason}。` +
    (cut > 0 ? `申请中的提现减少 ${inYuan(cut)}。` : '') +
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
