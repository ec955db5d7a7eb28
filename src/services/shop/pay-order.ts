import { asRecord, type JsonRecord } from '@contracts/read'
import { boughtMomentsAgo, type OrderCalls, type PaymentItemType } from '@contracts/shop/order'
import { feedback } from '@/host/feedback'
import { call, failure, present, refuse } from './pay-steps'

/** The first step of a purchase: its order. */

export type PayType = 'wechat' | 'alipay'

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

export async function createOrder(request: PaymentRequest): Promise<JsonRecord> {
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
