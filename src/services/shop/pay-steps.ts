import { isRecord, type JsonRecord } from '@contracts/read'
import { feedback } from '@/host/feedback'
import { apiClient, type ApiResult, type HttpMethod } from '@/services/api/cloud-adapter'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { cleanPaymentMessage } from './pay-messages'

/** What the steps of a purchase have in common: how they ask the server, and how they fail. */

type Answer = ApiResult['result']

export interface PaymentResult extends Answer {
  /** Left to finish on a page outside the app. */
  pending?: boolean
}

/**
 * How a purchase failed. Code -2: the buyer stopped it, show nothing. -1: show `msg`. Any other: the server's, which the
 * buyer has read already.
 */
export interface PaymentError {
  code: number
  msg: string
  data?: unknown
  error?: unknown
  alipayDisabled?: boolean
}

export const failure = (code: number, msg: string, more: Partial<PaymentError> = {}): PaymentError => ({
  code,
  msg,
  ...more,
})

export const stopped = () => failure(-2, '用户取消支付')

export const isFailure = (error: unknown): error is PaymentError =>
  isRecord(error) && typeof error.code === 'number'

export const call = async (
  path: string,
  body: JsonRecord = {},
  method: HttpMethod = 'POST',
): Promise<Answer> => (await apiClient.callServerAPI(path, body, method)).result

export const present = (fields: object): JsonRecord =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined && value !== ''))

/** Shows the server's refusal and hands it on. Without an answer the caller speaks, once he has looked what came of it. */
export function refuse({ code, msg, data }: Answer, fallback: string): never {
  feedback.hideLoading()
  const words = cleanPaymentMessage(msg, fallback)
  if (code > 0) feedback.toast({ title: words })
  throw failure(code || -1, words, { data })
}

export function thanks(): void {
  feedback.hideLoading()
  feedback.toast({ title: '支付成功', icon: 'success' })
}

/** Hides the waiting however a purchase ends, and gives every failure the same form. */
export async function guarded<T>(what: string, msg: string, run: () => Promise<T>): Promise<T> {
  try {
    return await run()
  } catch (error) {
    feedback.hideLoading()
    if (isFailure(error)) throw error
    if (!reportBug(error)) logWithSource('error', 'utils/payment', `${what} error:`, error)
    throw failure(-1, msg, { error })
  }
}
