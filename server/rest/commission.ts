import type { Database } from 'better-sqlite3'
import { centsOf, yuanOf } from '../../contracts/shop/money.ts'
import {
  leastWithdrawal,
  phoneNeeded,
  type CommissionCalls,
  type EarningAnswer,
  type EarningsAnswer,
  type WithdrawalAnswer,
} from '../../contracts/shop/wallet.ts'
import { maskPhone } from '../../contracts/account/account.ts'
import { keepPayee, payeeText, userRow } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import type { Review } from '../frame/reviews.ts'
import { sumsOf } from '../orders/earnings.ts'

/** What people earn by selling, and what they had sent to them. Each sum is added up from its rows. */

/** The same sum again this soon is the same wish, whose answer got lost. */
const sameWishMs = 60_000

function stats({ db, user, now }: Call): EarningsAnswer {
  const { settled, pending, taken, sent } = sumsOf(db, user().id, now())
  return {
    totalEarned: yuanOf(settled),
    pendingAmount: yuanOf(pending),
    withdrawnAmount: yuanOf(taken),
    processingAmount: yuanOf(taken - sent),
  }
}

interface EarningRow {
  id: number
  cents: number
  description: string
  created_at: number
  settles_at: number
  returned_at: number | null
  /** Of all that had settled by then, this one included. */
  settledSoFar: number
}

/** What was sent covers the oldest income first. */
function income({ db, user, query, now }: Call) {
  const { id: userId } = user()
  const paid = db
    .prepare(`SELECT coalesce(sum(cents), 0) FROM withdrawals WHERE user_id = ? AND status = 'paid'`)
    .pluck()
    .get(userId) as number
  const rows = db
    .prepare(
      `SELECT *, sum(CASE WHEN settles_at <= @now AND returned_at IS NULL THEN cents ELSE 0 END) OVER (ORDER BY id) AS settledSoFar
       FROM earnings WHERE user_id = @userId ORDER BY id DESC LIMIT @limit OFFSET @offset`,
    )
    .all({ userId, now: now(), ...pageIn(query, 50) }) as EarningRow[]
  const statusOf = (row: EarningRow): EarningAnswer['status'] => {
    if (row.returned_at !== null) return 'refunded'
    if (row.settles_at > now()) return 'pending'
    return row.settledSoFar <= paid ? 'withdrawn' : 'settled'
  }
  return {
    list: rows.map((row): EarningAnswer => {
      return {
        id: row.id,
        amount: yuanOf(row.cents),
        description: row.description,
        status: statusOf(row),
        created_at: beijingTimeText(row.created_at),
      }
    }),
  }
}

interface WithdrawalRow {
  id: number
  user_id: number
  cents: number
  /** Before refunds left less of it. */
  asked_cents: number | null
  status: WithdrawalAnswer['status']
  reason: string
  payee: string
  sent_to: string
  created_at: number
}

/** Money goes by hand to whoever has this number. */
const phoneOf = (db: Database, userId: number): string => maskPhone(userRow(db, userId)?.phone ?? '')

function withdrawals({ db, user, query }: Call) {
  const { id: userId } = user()
  const known = phoneOf(db, userId) || '绑定的手机号'
  const rows = db
    .prepare('SELECT * FROM withdrawals WHERE user_id = @userId ORDER BY id DESC LIMIT @limit OFFSET @offset')
    .all({ userId, ...pageIn(query, 50) }) as WithdrawalRow[]
  return {
    list: rows.map(({ id, cents, status, reason, sent_to: target, created_at: at }): WithdrawalAnswer => ({
      id,
      withdraw_to: target || known,
      amount: yuanOf(cents),
      status,
      reason: ['rejected', 'failed'].includes(status) ? reason : '',
      created_at: beijingTimeText(at),
    })),
  }
}

function withdraw({ db, user, body, now }: Call<never, CommissionCalls['withdraw']>): { id: number } {
  const { id: userId } = user()
  const cents = centsOf(body.amount)
  if (!cents || cents < leastWithdrawal * 100) throw new Refusal(`最低提现${leastWithdrawal}元，最多两位小数`)
  // The money is sent by hand, so somebody has to know to whom.
  if (!userRow(db, userId).phone) throw new Refusal('请先绑定手机号，再申请提现', 400, phoneNeeded)
  return db.transaction(() => {
    const same = db
      .prepare(
        `SELECT id FROM withdrawals WHERE user_id = ? AND cents = ? AND status = 'pending' AND created_at > ?`,
      )
      .get(userId, cents, now() - sameWishMs) as { id: number } | undefined
    if (same) return same
    const { settled, taken } = sumsOf(db, userId, now())
    if (cents > settled - taken) throw new Refusal('可提现金额不足')
    const { lastInsertRowid } = db
      .prepare('INSERT INTO withdrawals (user_id, cents, created_at) VALUES (?, ?, ?)')
      .run(userId, cents, now())
    return { id: Number(lastInsertRowid) }
  })()
}

const waitingWithdrawals: Review = {
  kind: 'withdrawals',
  title: '提现',
  hint: '驳回理由，申请人会看到',
  waiting: (db) =>
    (
      db.prepare(`SELECT * FROM withdrawals WHERE status = 'pending' ORDER BY id`).all() as WithdrawalRow[]
    ).map(({ id, user_id: userId, cents, asked_cents: asked, payee }) => ({
      id,
      title: `提现 ¥${yuanOf(cents).toFixed(2)}`,
      lines: [
        ...(asked ? [`原申请 ¥${yuanOf(asked).toFixed(2)}，其余已退给买家`] : []),
        payee || payeeText(db, userId),
        '通过前请先完成转账',
      ],
    })),
  decide({ db }, id, isApproved, reason) {
    const { user_id: userId } = db.prepare('SELECT * FROM withdrawals WHERE id = ?').get(id) as WithdrawalRow
    db.prepare(
      `UPDATE withdrawals SET status = ?, reason = ?, sent_to = ?, payee = '' WHERE id = ? AND status = 'pending'`,
    ).run(isApproved ? 'paid' : 'rejected', reason, phoneOf(db, userId), id)
  },
}

export const reviews: Review[] = [waitingWithdrawals]

export const onAccountErase = (db: Database, userId: number): void => keepPayee(db, 'withdrawals', userId)

export const routes = answers<CommissionCalls>('commission', {
  getMyStats: stats,
  getMyCommissions: income,
  getWithdrawRecords: withdrawals,
  withdraw,
})
