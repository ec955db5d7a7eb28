import type { OrderCalls, PaymentItemType } from '@contracts/shop/order'
import { readPaymentLaunch, type PaymentLaunchData } from '@contracts/shop/payment'
import { feedback } from '@/host/feedback'
import { payment as platform } from '@/host/payment'
import { runtime } from '@/host/runtime'
import { amountText } from '@/utils/shop/money'
import type { PayType } from './pay-order'
import { call, failure, guarded, present, refuse, stopped, thanks, type PaymentResult } from './pay-steps'
import { findPaidOrder, waitForOrderPaid } from './pay-wait'

/** The second step: opens an order's payment on the phone, by whichever way the server names. */

export async function showMockPayConfirm(itemName: string, amount: string): Promise<boolean> {
  const { confirm } = await feedback.modal({
    title: '确认支付',
    content: `【开发模式】\n商品：${itemName}\n金额：¥${amount}`,
    confirmText: '模拟支付',
    cancelText: '取消',
  })
  return confirm
}

interface Bill {
  orderId: string
  /** Goods when absent. */
  type?: PaymentItemType
  itemName: string
  /** As the dialog shows it. */
  amount?: string
  openid?: string
}

/** Opens the order's payment and sees it through. */
export async function payOrder({ orderId, type, itemName, amount, openid }: Bill): Promise<PaymentResult> {
  feedback.showLoading({ title: '正在发起支付...', mask: true })
  const answer = await call(
    `/order/${orderId}/pay`,
    present({ payType: 'wechat', openid } satisfies Omit<OrderCalls['pay'], 'orderId'>),
  )
  if (answer.code !== 0) refuse(answer, '发起支付失败，请稍后再试')
  const launch = readPaymentLaunch(answer.data)
  if (launch.status === 'paid' && !launch.payment) {
    thanks()
    return answer
  }
  feedback.hideLoading()
  if (launch.payScene === 'native' && launch.payment?.codeUrl) throw failure(-1, '当前环境不支持扫码支付')
  if (launch.payScene === 'wap' && launch.payment?.wapUrl)
    return payOutside({ orderId, type }, String(launch.payment.wapUrl), launch.paymentProvider)
  if (launch.mock) {
    if (!(await showMockPayConfirm(itemName, amount ?? amountText(launch.amount)))) throw stopped()
    return confirmPayment(orderId, 'wechat', type)
  }
  if (!platform.available()) throw failure(-1, '当前环境无法付款')
  try {
    await launchPlatformPayment(launch)
  } catch (error) {
    return afterFailedSheet(orderId, error)
  }
  return waitForOrderPaid(orderId, { type })
}

/** So long the money may take once its buyer is back. The server asks the payment service each time it is asked. */
const afterReturnMs = 12_000

/** Whoever comes back without having paid isn't kept waiting for the whole two minutes. */
async function payOutside(
  { orderId, type }: Pick<Bill, 'orderId' | 'type'>,
  url: string,
  provider: string,
): Promise<PaymentResult> {
  let backAt = Infinity
  const stopListening = runtime.onVisibility((visible) => (backAt = visible ? Date.now() : Infinity))
  try {
    await openPayPage(url, provider)
    return await waitForOrderPaid(orderId, {
      type,
      timeoutMs: 120_000,
      intervalMs: 3000,
      isGivenUp: () => Date.now() > backAt + afterReturnMs,
    })
  } finally {
    stopListening()
  }
}

/** A browser opens a window only soon after a tap. When it didn't, the next tap does. */
async function openPayPage(url: string, provider: string): Promise<void> {
  if (await runtime.openExternal(url))
    return feedback.toast({ title: provider === 'wechat' ? '正在跳转微信支付…' : '正在跳转支付宝…' })
  const { confirm } = await feedback.modal({
    title: '打开支付页面',
    content: '付款在另一个页面完成，付好后请返回。',
    confirmText: '打开',
    cancelText: '取消',
  })
  if (!confirm) throw stopped()
  await runtime.openExternal(url)
}

async function launchPlatformPayment({ paymentProvider, payment }: PaymentLaunchData): Promise<void> {
  const order = payment ?? {}
  if (paymentProvider === 'alipay' && order.orderString)
    return platform.pay('alipay', { orderInfo: order.orderString })
  if (/^(wechat|wxpay)$/.test(paymentProvider) && order.prepayid) return platform.pay('wxpay', order)
  if (order.orderInfo) {
    const provider = order.provider === 'wxpay' ? 'wxpay' : 'alipay'
    return platform.pay(provider, { orderInfo: order.orderInfo })
  }
  const { timeStamp, nonceStr, package: packed, signType, paySign } = order
  return platform.pay('', { timeStamp, nonceStr, package: packed, signType, paySign })
}

/** Whoever closed the payment's sheet may have paid a moment before. */
async function afterFailedSheet(orderId: string, error: unknown): Promise<PaymentResult> {
  const paid = await findPaidOrder(orderId)
  if (paid) {
    thanks()
    return paid
  }
  const said = error instanceof Error ? error.message : String(error)
  throw said.includes('cancel') ? stopped() : failure(-1, '支付失败', { error })
}

/** Only for servers that ask for it: ours never does. */
export async function confirmPayment(
  orderId: string,
  channel: PayType = 'wechat',
  type?: PaymentItemType,
): Promise<PaymentResult> {
  return guarded('confirm payment', '确认支付失败', async () => {
    feedback.showLoading({ title: '确认支付中...', mask: true })
    const answer = await call(`/order/${orderId}/mock-confirm`, { payType: channel })
    if (answer.code !== 0) refuse(answer, '确认支付失败')
    thanks()
    return waitForOrderPaid(orderId, { type, timeoutMs: 10_000 })
  })
}
