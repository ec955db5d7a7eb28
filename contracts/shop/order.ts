import type { Paging } from '../call-fields.ts'

/** What can be paid for outside. Books are bought from the balance. */
export type PaymentItemType =
  | 'post'
  | 'course'
  | 'product'
  | 'recharge'
  | 'course_session'
  | 'lecturer_feature'

/** "expired" is an unpaid order that can't be paid any more. Late money may still complete it. */
export type OrderStatus =
  | 'pending'
  | 'expired'
  | 'paid'
  | 'shipped'
  | 'completed'
  | 'refunding'
  | 'refunded'
  | 'cancelled'

/** Somebody who waits for goods. */
export interface AddressFields {
  name: string
  phone: string
  province: string
  city: string
  district: string
  detail: string
}

/** The region picker's name for all districts of a city that is a province itself: no postman knows it. */
const isNoTown = /^(北京|天津|上海|重庆)(城区|郊县)$/

/** Where somebody lives, from the province down. A town that only says its province again is left out. */
export const placeNames = ({
  province = '',
  city = '',
  district = '',
  detail = '',
}: Partial<AddressFields>): string[] =>
  [province, isNoTown.test(city) || city === province ? '' : city, district, detail].filter(Boolean)

export interface AddressAnswer extends AddressFields {
  id: number
  is_default: boolean
}

/** An address as its form sends it. */
export interface AddressInput extends AddressFields {
  isDefault: boolean
}

interface OfAddress {
  addressId: number | string
}

export interface AddressCalls {
  getAddressList: object
  addAddress: AddressInput
  updateAddress: AddressInput & OfAddress
  deleteAddress: OfAddress
}

/** What somebody wants to buy. */
export interface OrderFields {
  type: PaymentItemType
  /** Absent for a top-up. */
  itemId?: number | string
  quantity: number
  /** Yuan, of a top-up. */
  amount?: number
  /** Where goods are sent. */
  addressId?: number | string
  couponTicketId?: number | string
  /** The buyer's words to the sender. */
  remark?: string
  /** Yuan for all pieces, as the buyer saw it. Nothing is ordered that costs more by now. */
  shownPrice?: number
  /** Asked whether he really wants another one, he said yes. */
  confirmRepeat?: boolean
}

interface OfOrder {
  orderId: number | string
}

/** Other servers ask by what it is paid. */
interface PaidBy {
  payType: 'wechat'
}

export interface OrderCalls {
  createProductOrder: OrderFields & PaidBy
  /** `status` and `type` are "" for all. */
  getMyOrders: Paging & { status: string; type: string }
  getDetail: OfOrder
  tracking: OfOrder
  pay: OfOrder & PaidBy & { openid?: string }
  cancel: OfOrder
  confirmReceive: OfOrder
  refund: OfOrder & { reason: string }
}

/** An order as the server tells it. Money is a number of yuan; times are text with Beijing's offset. */
export interface OrderAnswer {
  id: number
  order_no: string
  type: PaymentItemType | 'book'
  status: OrderStatus
  item_id: string
  item_name: string
  item_cover: string
  unit_price: number
  quantity: number
  total_price: number
  final_price: number
  remark: string
  /** Why the money goes back, or why it didn't come to anything. */
  close_reason: string
  logistics_company: string
  logistics_no: string
  created_at: string
}

export interface OrderDetailAnswer extends OrderAnswer {
  address: AddressFields | null
}

/** The answer to a new order. The same wish, sent again, is answered by the same order. */
export interface CreatedOrder {
  orderId: number
  /** Yuan. */
  finalPrice: number
}

/** No courier is asked: `message` says what the sender wrote down. */
export interface TrackingAnswer {
  status: 'none'
  message: string
}

/** The refusal of an order that costs more than its buyer was shown. Carries a `NewPrice`. */
export const priceRaised = 4092

export interface NewPrice {
  /** Yuan for one piece, before any ticket. */
  unitPrice: number
}

/** The same thing was bought moments ago; sent again with `confirmRepeat` the order is made. */
export const boughtMomentsAgo = 4091
