import type { Database } from 'better-sqlite3'
import { yuanOf } from '../../contracts/shop/money.ts'
import type { BalanceRefundAnswer, WalletCalls, WalletEntryAnswer } from '../../contracts/shop/wallet.ts'
import { keepPayee, payeeText } from '../accounts/users.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import type { Review } from '../frame/reviews.ts'
import { balanceOf, moveBalance } from '../orders/balance.ts'
import { askAboutTopUps } from '../orders/payments.ts'

interface EntryRow {
  id: number
  user_id: number
  cents: number
  remark: string
  created_at: number
}

type RefundRow = Omit<EntryRow, 'remark'> & Pick<BalanceRefundAnswer, 'status' | 'reason'> & { payee: string }

const seconds = (ms: number) => Math.floor(ms / 1000)

async function records(call: Call) {
  const { db, query } = call
  const { id: userId } = call.user()
  await askAboutTopUps(call, userId)
  const rows = db
    .prepare(
      'SELECT * FROM wallet_entries WHERE user_id = @userId ORDER BY id DESC LIMIT @limit OFFSET @offset',
    )
    .all({ userId, ...pageIn(query) }) as EntryRow[]
  return {
    list: rows.map(({ id, cents, remark, created_at: at }): WalletEntryAnswer => ({
      id,
      amount: yuanOf(cents),
      remark,
      change_time: seconds(at),
    })),
    total: db.prepare('SELECT count(*) FROM wallet_entries WHERE user_id = ?').pluck().get(userId) as number,
  }
}

function refunds({ db, user }: Call) {
  const rows = db
    .prepare('SELECT * FROM balance_refunds WHERE user_id = ? ORDER BY id DESC')
    .all(user().id) as RefundRow[]
  return {
    list: rows.map(({ id, cents, status, reason, created_at: at }): BalanceRefundAnswer => ({
      id,
      amount: yuanOf(cents),
      status,
      reason: status === 'rejected' ? reason : '',
      created_at: seconds(at),
    })),
  }
}

const balanceRefunds: Review = {
  kind: 'balance-refunds',
  title: '余额退回',
  hint: '驳回理由，申请人会看到',
  waiting: (db) =>
    (
      db.prepare(`SELECT * FROM balance_refunds WHERE status = 'pending' ORDER BY id`).all() as RefundRow[]
    ).map(({ id, user_id: userId, cents, payee }) => ({
      id,
      title: `退回 ¥${yuanOf(cents).toFixed(2)}`,
      lines: [
        payee || payeeText(db, userId),
        `当前余额 ¥${yuanOf(balanceOf(db, userId)).toFixed(2)}，通过前请先按原路退款`,
      ],
    })),
  decide({ db, now }, id, isApproved, reason) {
    db.transaction(() => {
      const { user_id: userId, cents } = db
        .prepare('SELECT * FROM balance_refunds WHERE id = ?')
        .get(id) as RefundRow
      if (isApproved && cents > balanceOf(db, userId)) throw new Refusal('余额不足，不能退回')
      db.prepare(`UPDATE balance_refunds SET status = ?, reason = ?, payee = '' WHERE id = ?`).run(
        isApproved ? 'paid' : 'rejected',
        reason,
        id,
      )
      if (isApproved)
        moveBalance(db, { userId, cents: -cents, remark: '余额退回', cause: `refund ${id}`, now: now() })
    })()
  },
}

export const reviews: Review[] = [balanceRefunds]

export const onAccountErase = (db: Database, userId: number): void => keepPayee(db, 'balance_refunds', userId)

export const routes = answers<WalletCalls>('wallet', { getRecords: records, getWithdrawRecords: refunds })
