import { centsOf, yuanOf } from '@contracts/shop/money'
import type { EarningsAnswer } from '@contracts/shop/wallet'

/** For tags and lists: "¥99", "¥9.9", "免费". */
export function priceText(yuan: unknown): string {
  const amount = Number(yuan)
  return amount > 0 ? `¥${yuanOf(Math.round(amount * 100))}` : '免费'
}

/** For sums that people pay or get: always two decimals. "0.00" for whatever isn't a number. */
export function amountText(yuan: unknown): string {
  const amount = Number(yuan ?? 0)
  return (Number.isFinite(amount) ? yuanOf(Math.round(amount * 100)) : 0).toFixed(2)
}

/** Adds up in whole fen. Prices that aren't money count as nothing. */
export const sumOf = (lines: { price: unknown; quantity: number }[]): number =>
  yuanOf(lines.reduce((sum, { price, quantity }) => sum + (centsOf(price) ?? 0) * quantity, 0))

/** What an author may have sent to him, in yuan. Shares that may still go back to buyers aren't part of what was earned. */
export const withdrawable = ({
  totalEarned,
  withdrawnAmount,
}: Pick<EarningsAnswer, 'totalEarned' | 'withdrawnAmount'>): number =>
  yuanOf(Math.max(0, Math.round((totalEarned - withdrawnAmount) * 100)))

/** What somebody types as a sum, with the digits and points of a Chinese keyboard. */
export const cleanAmount = (typed: string): string =>
  typed
    .normalize('NFKC')
    .replaceAll('。', '.')
    .replace(/[^\d.]/g, '')
