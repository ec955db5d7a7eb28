import { asRecord, isRecord, text } from '@contracts/read'
import type { PaymentItemType } from '@contracts/shop/order'
import { feedback } from '@/host/feedback'
import { pause } from '@/utils/pause'
import { call, failure, guarded, thanks, type PaymentResult } from './pay-steps'

/** The last step: waits until the server has the money. */

const paidStatuses = ['paid', 'completed', 'shipped']
const lostStatuses = ['cancelled', 'refunding', 'refunded']
/** Nothing that comes later changes these: signed out, no such order, another account. */
const finalCodes = [401, 404, 409]

const statusOf = ({ data }: PaymentResult): string => (isRecord(data) ? text(data, 'status', '') : '')

const readOrder = (orderId: string) => call(`/order/${orderId}`, {}, 'GET')

/** Null while the server has no money for it. */
export async function findPaidOrder(orderId: string): Promise<PaymentResult | null> {
  const order = await readOrder(orderId)
  return order.code === 0 && paidStatuses.includes(statusOf(order)) ? order : null
}

const slowestMs = 10_000

/** Where something appears once its money has come. */
const placeOf: Record<PaymentItemType, string> = {
  product: '订单',
  post: '已购内容',
  course: '已购内容',
  course_session: '已购内容',
  recharge: '我的余额',
  lecturer_feature: '讲师工作台',
}

/** Reads the order until the server has the money. The first look is at once. */
export async function waitForOrderPaid(
  orderId: string,
  {
    type = 'product' as PaymentItemType,
    timeoutMs = 0,
    intervalMs = 0,
    isGivenUp = (): boolean => false,
  } = {},
): Promise<PaymentResult> {
  const interval = intervalMs || 1500
  const deadline = Date.now() + (timeoutMs || 60_000)
  let wait = interval
  return guarded('wait for payment', '支付确认失败', async () => {
    // Without a mask: two minutes are long, and the page below has its way back.
    feedback.showLoading({ title: '支付确认中...' })
    while (Date.now() < deadline) {
      const order = await readOrder(orderId)
      const status = order.code === 0 ? statusOf(order) : ''
      if (paidStatuses.includes(status)) {
        thanks()
        return order
      }
      if (lostStatuses.includes(status)) {
        const reason = text(asRecord(order.data), 'close_reason', '')
        throw failure(-1, reason || '订单状态异常', { data: order.data })
      }
      if (finalCodes.includes(order.code)) throw failure(-1, order.msg || '支付确认失败')
      wait = order.code === 429 ? Math.min(wait * 2, slowestMs) : order.code === 0 ? interval : wait
      if (isGivenUp()) throw failure(-1, '尚未收到付款，如已付款请稍后刷新查看')
      await pause(wait)
    }
    throw failure(-1, `支付确认超时，请稍后在${placeOf[type]}中查看`)
  })
}
