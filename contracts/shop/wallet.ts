import type { Paging } from '../call-fields.ts'
import { asRecord, integer, listOf, number, text, type JsonRecord } from '../read.ts'
import { yuanOf } from './money.ts'

/** Yuan. Less isn't paid out. */
export const leastWithdrawal = 10

/** A movement of the balance. Money is a number of yuan, below 0 when it went out. */
export interface WalletEntryAnswer {
  id: number
  amount: number
  remark: string
  /** Unix seconds. */
  change_time: number
}

/** What somebody has in his balance, in yuan. */
export interface Funds {
  balance: number
  /** Of it, what is on its way back to him and can't be spent. */
  refunding: number
}

export const freeFunds = ({ balance, refunding }: Funds): number =>
  yuanOf(Math.max(0, Math.round((balance - refunding) * 100)))

/** The refusal of a purchase that costs more than what is free. */
export const balanceTooSmall = 4021

export const shortFundsText = (funds: Funds): string =>
  `余额不足，可用 ¥${freeFunds(funds).toFixed(2)}` +
  (funds.refunding > 0 ? `，另有 ¥${funds.refunding.toFixed(2)} 正在退回` : '')

/** Money that somebody asked back from his balance. */
export interface BalanceRefundAnswer {
  id: number
  amount: number
  status: 'pending' | 'paid' | 'rejected'
  /** Why it was refused. */
  reason: string
  /** Unix seconds. */
  created_at: number
}

/** What selling has brought so far, in yuan. `pendingAmount` may still go back to buyers. */
export interface EarningsAnswer {
  totalEarned: number
  pendingAmount: number
  /** Also what waits to be sent. */
  withdrawnAmount: number
  /** Of it, what waits. */
  processingAmount: number
}

export interface EarningAnswer {
  id: number
  amount: number
  description: string
  /** "refunded": its buyer has his money back, so it counts in no sum. */
  status: 'pending' | 'settled' | 'withdrawn' | 'refunded'
  created_at: string
}

/** The refusal of a withdrawal by somebody whom nobody could reach. */
export const phoneNeeded = 4032

export interface WithdrawalAnswer {
  id: number
  /** The phone number that the money goes to, without its middle. */
  withdraw_to: string
  amount: number
  status: 'pending' | 'paid' | 'rejected' | 'failed'
  /** Why it was refused. */
  reason: string
  created_at: string
}

export interface WalletCalls {
  getRecords: Paging
  getWithdrawRecords: object
}

export interface CommissionCalls {
  getMyStats: object
  getMyCommissions: Paging
  getWithdrawRecords: Paging
  /** Yuan. */
  withdraw: { amount: number }
}

/** Other servers know more of them. */
type AnyStatus<Row> = Omit<Row, 'status'> & { status: string }

export type BalanceRefund = AnyStatus<BalanceRefundAnswer>
export type Earning = AnyStatus<EarningAnswer>
export type Withdrawal = AnyStatus<WithdrawalAnswer>

const rowsOf = <Row>(answer: unknown, read: (row: JsonRecord) => Row): Row[] => {
  const data = asRecord(answer)
  return listOf(data, 'list' in data ? 'list' : 'rows', (row) => read(asRecord(row)))
}

const moneyOf = (row: JsonRecord) => ({ id: integer(row, 'id'), amount: number(row, 'amount') })

export function readWalletEntries(answer: unknown): { list: WalletEntryAnswer[]; total: number } {
  const list = rowsOf(answer, (row) => ({
    ...moneyOf(row),
    remark: text(row, 'remark', ''),
    change_time: number(row, 'change_time', 0),
  }))
  return { list, total: integer(asRecord(answer), 'total', 0) || list.length }
}

export const readBalanceRefunds = (answer: unknown): BalanceRefund[] =>
  rowsOf(answer, (row) => ({
    ...moneyOf(row),
    status: text(row, 'status', ''),
    reason: text(row, 'reason', ''),
    created_at: number(row, 'created_at', 0),
  }))

export function readEarnings(answer: unknown): EarningsAnswer {
  const data = asRecord(answer)
  return {
    totalEarned: number(data, 'totalEarned', 0),
    pendingAmount: number(data, 'pendingAmount', 0),
    withdrawnAmount: number(data, 'withdrawnAmount', 0),
    processingAmount: number(data, 'processingAmount', 0),
  }
}

export const readIncome = (answer: unknown): Earning[] =>
  rowsOf(answer, (row) => ({
    ...moneyOf(row),
    description: text(row, 'description', ''),
    status: text(row, 'status', ''),
    created_at: text(row, 'created_at', ''),
  }))

export const readWithdrawals = (answer: unknown): Withdrawal[] =>
  rowsOf(answer, (row) => ({
    ...moneyOf(row),
    withdraw_to: text(row, 'withdraw_to', ''),
    status: text(row, 'status', ''),
    reason: text(row, 'reason', ''),
    created_at: text(row, 'created_at', ''),
  }))
