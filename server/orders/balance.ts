import type { Database } from 'better-sqlite3'
import { yuanOf } from '../../contracts/shop/money.ts'
import { balanceTooSmall, shortFundsText, type Funds } from '../../contracts/shop/wallet.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { insertOrder } from './making.ts'
import { offerOf } from './offers.ts'
import { deliver } from './payments.ts'
import { hasBought, orderRow } from './rows.ts'

/** The balance buys books and nothing else. It is never stored, only added up. */

const sum = (db: Database, query: string, userId: number) => db.prepare(query).pluck().get(userId) as number

export const balanceOf = (db: Database, userId: number): number =>
  sum(db, 'SELECT coalesce(sum(cents), 0) FROM wallet_entries WHERE user_id = ?', userId)

/** What somebody has asked to have back. It stays in the balance until it is sent, and can't be spent any more. */
const refundingOf = (db: Database, userId: number): number =>
  sum(
    db,
    `SELECT coalesce(sum(cents), 0) FROM balance_refunds WHERE user_id = ? AND status = 'pending'`,
    userId,
  )

export const fundsOf = (db: Database, userId: number): Funds => ({
  balance: yuanOf(balanceOf(db, userId)),
  refunding: yuanOf(refundingOf(db, userId)),
})

/** `cause` names what moved the money, such as "order 7": the same cause counts once. */
export function moveBalance(
  db: Database,
  entry: { userId: number; cents: number; remark: string; cause: string; now: number },
): void {
  db.prepare(
    `INSERT INTO wallet_entries (user_id, cents, remark, cause, created_at)
     VALUES (@userId, @cents, @remark, @cause, @now)`,
  ).run(entry)
}

/**
 * Buys something from the balance, for at most the price that the buyer saw. Order, entry, share and delivery are one
 * transaction. Whoever has it already pays nothing.
 */
export function buyFromBalance(call: Call, type: 'book', itemId: string, shownCents: number): void {
  const { db, now } = call
  const { id: userId } = call.user()
  db.transaction(() => {
    if (hasBought(db, userId, type, itemId)) return
    const wish = { quantity: 1 }
    const quote = offerOf(type)!.quote(call, itemId, wish)
    if (quote.cents > shownCents) throw new Refusal('价格已变动，请刷新后重试')
    if (quote.cents > balanceOf(db, userId) - refundingOf(db, userId))
      throw new Refusal(shortFundsText(fundsOf(db, userId)), 400, balanceTooSmall)
    const orderId = insertOrder(db, { userId, type, itemId, wish, quote, remark: '' }, now())
    const refusal = deliver(db, orderRow(db, orderId)!, now())
    if (refusal) throw new Refusal(refusal)
    if (quote.cents)
      moveBalance(db, {
        userId,
        cents: -quote.cents,
        remark: `购买《${quote.title}》`,
        cause: `order ${orderId}`,
        now: now(),
      })
  })()
}
