import { boughtMomentsAgo, type OrderCalls, type PaymentItemType } from '@contracts/shop/order'
import { readPaymentLaunch, type PaymentLaunchData } from '@contracts/shop/payment'
import { asRecord, isRecord, text, type JsonRecord } from '@contracts/read'
import { feedback } from '@/host/feedback'
import { payment as platform } from '@/host/payment'
import { runtime } from '@/host/runtime'
import { restBaseUrl } from '@/services/api/api-base'
import { apiClient, type ApiResult, type HttpMethod } from '@/services/api/cloud-adapter'
import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { amountText } from '@/utils/shop/money'
import { pause } from '@/utils/pause'
import { cleanPaymentMessage } from './pay-messages'

/**
 * The one way by which anything is bought: makes the order, opens its payment on the phone and waits until the server
 * has the money. It shows its own waiting, questions and refusals, so a page only opens the sheet, calls one of the buy
 * operations and looks at how it ended. Callers keep a second tap away themselves.
 */

export type PayType = 'wechat' | 'alipay'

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

export interface PayOptions {
  /** Yuan, as the buyer sees it for all pieces. Nothing is ordered that costs more by now. */
  shownPrice?: number
  payType?: PayType
  couponTicketId?: string | number
  addressId?: string | number
  /** The buyer's words to the sender. */
  remark?: string
  openid?: string
  /** After the question whether he really wants another one. */
  confirmRepeat?: boolean
  /** Told as soon as there is an order, whether it gets paid or not. */
  onOrder?: (orderId: string) => void
}

export interface PaymentRequest {
  type: PaymentItemType
  itemId?: string | number
  itemName: string
  quantity?: number
  payType?: PayType
  addressId?: string | number
  amount?: number
  extra?: PayOptions & { itemId?: string | number }
}

const paidStatuses = ['paid', 'completed', 'shipped']
const lostStatuses = ['cancelled', 'refunding', 'refunded']
/** Nothing that comes later changes these: signed out, no such order, another account. */
const finalCodes = [401, 404, 409]

export const failure = (code: number, msg: string, more: Partial<PaymentError> = {}): PaymentError => ({
  code,
  msg,
  ...more,
})

const stopped = () => failure(-2, '用户取消支付')

const isFailure = (error: unknown): error is PaymentError => isRecord(error) && typeof error.code === 'number'

const call = async (path: string, body: JsonRecord = {}, method: HttpMethod = 'POST'): Promise<Answer> =>
  (await apiClient.callServerAPI(path, body, method)).result

const statusOf = ({ data }: Answer): string => (isRecord(data) ? text(data, 'status', '') : '')

const readOrder = (orderId: string) => call(`/order/${orderId}`, {}, 'GET')

const present = (fields: object): JsonRecord =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined && value !== ''))

/** Shows the server's refusal and hands it on. Without an answer the caller speaks, once he has looked what came of it. */
function refuse({ code, msg, data }: Answer, fallback: string): never {
  feedback.hideLoading()
  const words = cleanPaymentMessage(msg, fallback)
  if (code > 0) feedback.toast({ title: words })
  throw failure(code || -1, words, { data })
}

function thanks(): void {
  feedback.hideLoading()
  feedback.toast({ title: '支付成功', icon: 'success' })
}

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

/** Hides the waiting however a purchase ends, and gives every failure the same form. */
async function guarded<T>(what: string, msg: string, run: () => Promise<T>): Promise<T> {
  try {
    return await run()
  } catch (error) {
    feedback.hideLoading()
    if (isFailure(error)) throw error
    if (!reportBug(error)) logWithSource('error', 'utils/payment', `${what} error:`, error)
    throw failure(-1, msg, { error })
  }
}

async function showMockPayConfirm(itemName: string, amount: string): Promise<boolean> {
  const { confirm } = await feedback.modal({
    title: '确认支付',
    content: `【开发模式】\n商品：${itemName}\n金额：¥${amount}`,
    confirmText: '模拟支付',
    cancelText: '取消',
  })
  return confirm
}

async function createOrder(request: PaymentRequest): Promise<JsonRecord> {
  const { type, itemName, quantity = 1, amount, extra = {} } = request
  const itemId = request.itemId ?? extra.itemId
  if (!type || !itemName || (!itemId && type !== 'recharge')) throw failure(-1, '参数不完整')
  feedback.showLoading({ title: '创建订单...', mask: true })
  const wish: OrderCalls['createProductOrder'] = {
    type,
    itemId,
    quantity,
    payType: 'wechat',
    amount: amount || undefined,
    addressId: request.addressId ?? extra.addressId,
    couponTicketId: extra.couponTicketId,
    remark: extra.remark,
    shownPrice: extra.shownPrice,
    confirmRepeat: extra.confirmRepeat === true || undefined,
  }
  const answer = await call('/order', present(wish))
  if (answer.code === boughtMomentsAgo && !extra.confirmRepeat) {
    feedback.hideLoading()
    const { confirm } = await feedback.modal({
      title: '已购买过',
      content: answer.msg || '您刚刚已成功购买过该商品，确定要再买一份吗？',
      confirmText: '仍要购买',
      cancelText: '不买了',
    })
    if (!confirm) throw failure(-2, '已取消')
    return createOrder({ ...request, extra: { ...extra, confirmRepeat: true } })
  }
  if (answer.code !== 0) refuse(answer, '创建订单失败，请稍后再试')
  return asRecord(answer.data)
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
async function payOrder({ orderId, type, itemName, amount, openid }: Bill): Promise<PaymentResult> {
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
  const order = await readOrder(orderId)
  if (order.code === 0 && paidStatuses.includes(statusOf(order))) {
    thanks()
    return order
  }
  const said = error instanceof Error ? error.message : String(error)
  throw said.includes('cancel') ? stopped() : failure(-1, '支付失败', { error })
}

/** Only for servers that ask for it: ours never does. */
async function confirmPayment(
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
async function waitForOrderPaid(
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
