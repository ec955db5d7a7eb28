import type { PaymentItemType } from '@contracts/shop/order'
import { feedback } from '@/host/feedback'
import { restBaseUrl } from '@/services/api/api-base'
import { reportBug } from '@/utils/app/crash-reporter'
import { amountText } from '@/utils/shop/money'
import { confirmPayment, payOrder, showMockPayConfirm } from './pay-launch'
import { createOrder, type PayOptions, type PaymentRequest, type PayType } from './pay-order'
import { failure, guarded, isFailure, type PaymentError, type PaymentResult } from './pay-steps'
import { waitForOrderPaid } from './pay-wait'

export type { PaymentError, PaymentRequest, PaymentResult, PayOptions, PayType }

/**
 * The one way by which anything is bought: makes the order, opens its payment on the phone and waits until the server
 * has the money. It shows its own waiting, questions and refusals, so a page only opens the sheet, calls one of the buy
 * operations and looks at how it ended. Callers keep a second tap away themselves.
 */

/** Alipay takes no money at present. The buyer learns it before anything is ordered. */
function refuseAlipay(): never {
  feedback.hideLoading()
  void feedback.modal({
    title: '支付宝暂不可用',
    content: '支付宝通道暂停收款，请使用微信支付。',
    showCancel: false,
    confirmText: '知道了',
  })
  throw failure(-2, '支付宝暂不可用', { alipayDisabled: true })
}

async function pay(request: PaymentRequest): Promise<PaymentResult> {
  if (request.payType === 'alipay') refuseAlipay()
  return guarded('payment', '支付异常', async () => {
    const { orderId, finalPrice } = await createOrder(request)
    request.extra?.onOrder?.(String(orderId))
    return payOrder({
      orderId: String(orderId),
      type: request.type,
      itemName: request.itemName,
      amount: amountText(finalPrice),
      openid: request.extra?.openid,
    })
  })
}

async function payExistingOrder(
  orderId: string | number,
  options: { payType?: PayType; openid?: string; itemName?: string } = {},
): Promise<PaymentResult> {
  if (!orderId) throw failure(-1, '订单不存在')
  if (options.payType === 'alipay') refuseAlipay()
  const { itemName = '订单', openid } = options
  return guarded('payExistingOrder', '支付异常', () =>
    payOrder({ orderId: String(orderId), itemName, openid }),
  )
}

/** Something to buy, as lists and pages hold it. */
export interface Buyable {
  id?: string | number
  _id?: string | number
  itemId?: string | number
  title?: string
  name?: string
}

function buy(type: PaymentItemType, item: Buyable, itemName: string, options: PayOptions, quantity = 1) {
  const itemId = item.id || item._id || item.itemId || ''
  return pay({ type, itemId, itemName, quantity, payType: options.payType, extra: options })
}

/** In a build without payments, pages show this in place of their sheet. */
const onlinePayBlockedText = () =>
  `支付宝通道暂停收款，苹果手机网页版暂时无法在线付款。请用同一账号登录电脑版或安卓手机上的「Quelvan排盘」（${restBaseUrl()}），使用微信支付付款。给你带来不便，敬请谅解。`

export const paymentService = {
  TYPE: {
    POST: 'post',
    COURSE: 'course',
    PRODUCT: 'product',
    RECHARGE: 'recharge',
    COURSE_SESSION: 'course_session',
    LECTURER_FEATURE: 'lecturer_feature',
  } satisfies Record<string, PaymentItemType>,
  pay,
  payExistingOrder,
  confirmPayment,
  waitForOrderPaid,
  showMockPayConfirm,
  buyPost: (post: Buyable, options: PayOptions = {}) => buy('post', post, post.title || '付费内容', options),
  buyCourse: (course: Buyable, options: PayOptions = {}) =>
    buy('course', course, course.title || '课程', options),
  buySession: (session: Buyable, options: PayOptions = {}) =>
    buy('course_session', session, session.title || '课程报名', options),
  buyProduct: (product: Buyable, quantity = 1, options: PayOptions = {}) =>
    buy('product', product, product.name || product.title || '商品', options, quantity),
  buyLecturerFeature(lecturer: Buyable, months = 1, options: PayOptions = {}) {
    const count = Math.max(1, Math.floor(months) || 1)
    return buy('lecturer_feature', lecturer, `易师推荐位·${count}个月`, options, count)
  },
  rechargeBalance: (amount: number, options: PayOptions = {}) =>
    pay({
      type: 'recharge',
      itemName: `充值${amountText(amount)}元`,
      amount: Number(amount),
      payType: options.payType,
      extra: options,
    }),
  isOnlinePayBlocked: () => false,
  isAlipayDisabled: () => true,
  isDesktopPay: () => false,
  isWebNativePay: () => false,
  onlinePayBlockedText,
  async showOnlinePayBlockedTip(): Promise<void> {
    feedback.hideLoading()
    await feedback.modal({
      title: '网页版暂不支持在线支付',
      content: onlinePayBlockedText(),
      showCancel: false,
      confirmText: '知道了',
    })
  },
}

/** What a page says of a failed purchase: nothing when the buyer stopped it or has read it already. */
export function purchaseFailureText(error: unknown): string {
  if (isFailure(error)) return error.code === -1 ? error.msg : ''
  reportBug(error)
  return '支付失败'
}
