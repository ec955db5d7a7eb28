import { isRecord, list, number, record, text, type JsonRecord } from '@contracts/read'
import { placeNames, type AddressFields, type OrderStatus } from '@contracts/shop/order'
import { momentShown } from '@/utils/dates/shown-time'
import { amountText } from '@/utils/shop/money'

/** Orders and addresses as pages show them, from whatever spelling a server uses. Sums are yuan with two decimals. */

export interface OrderItem {
  productId: string
  name: string
  cover: string
  price: string
  quantity: number
}

export interface ShippingAddress extends AddressFields {
  id: string
  isDefault: boolean
  fullAddress: string
}

export interface Order {
  id: string
  orderNo: string
  type: string
  status: string
  statusText: string
  /** What comes next, or why the money goes back. */
  hint: string
  createTimeStr: string
  items: OrderItem[]
  totalPrice: string
  finalPrice: string
  totalQuantity: number
  remark: string
  logistics: { company: string; number: string } | null
  /** Stands in the order's own answer, not in lists. */
  address: ShippingAddress | null
}

const statuses: Record<OrderStatus, [text: string, hint: string]> = {
  pending: ['待支付', '请尽快完成支付'],
  paid: ['待发货', '等待商家发货'],
  shipped: ['待收货', '商品正在配送中'],
  completed: ['已完成', ''],
  refunding: ['退款中', '退款申请审核中'],
  refunded: ['已退款', ''],
  cancelled: ['已取消', ''],
  expired: ['已关闭', '超时未支付，订单已自动关闭'],
}

/** What an order's sum is called: nobody has paid for one that waits, or that was closed. */
export const sumName = ({ status }: Pick<Order, 'status'>): string =>
  status === 'pending' ? '应付' : ['cancelled', 'expired'].includes(status) ? '合计' : '实付'

/** Under the first of these names that says something. */
const either = (raw: JsonRecord, ...names: string[]): string =>
  names.map((name) => text(raw, name, '')).find(Boolean) ?? ''

const rowId = (raw: JsonRecord): string => either(raw, 'id', '_id')

export function normalizeAddress(raw: unknown): ShippingAddress | null {
  if (!isRecord(raw)) return null
  const address = {
    id: rowId(raw),
    name: text(raw, 'name', ''),
    phone: text(raw, 'phone', ''),
    province: text(raw, 'province', ''),
    city: text(raw, 'city', ''),
    district: text(raw, 'district', ''),
    detail: text(raw, 'detail', ''),
    isDefault: Boolean(raw.isDefault ?? raw.is_default),
    fullAddress: text(raw, 'fullAddress', ''),
  }
  return { ...address, fullAddress: address.fullAddress || placeNames(address).join('') }
}

/** A time that can't be read is shown as it came. */
export function orderTimeText(time: string): string {
  const at = /^\d+$/.test(time) ? Number(time) : time
  return !time || Number.isNaN(new Date(at).getTime()) ? time : momentShown(at)
}

const readItem = (raw: JsonRecord): OrderItem => ({
  productId: either(raw, 'productId', 'id', '_id'),
  name: either(raw, 'name', 'title') || '商品',
  cover: either(raw, 'cover', 'image'),
  price: amountText(either(raw, 'price')),
  quantity: number(raw, 'quantity', 1),
})

/** An order that lists no items is of one thing, which it names itself. */
const ownItem = (raw: JsonRecord, quantity: number): OrderItem => ({
  productId: either(raw, 'item_id', 'itemId') || rowId(raw),
  name: either(raw, 'item_name', 'itemName') || '商品',
  cover: either(raw, 'item_cover', 'itemCover'),
  price: amountText(either(raw, 'unit_price', 'unitPrice')),
  quantity,
})

function readLogistics(raw: JsonRecord): Order['logistics'] {
  const inner = record(raw, 'logistics', {})
  const company = either(raw, 'logistics_company') || either(inner, 'company')
  const parcel = either(raw, 'logistics_no') || either(inner, 'number')
  return company || parcel ? { company, number: parcel } : null
}

export function normalizeOrder(raw: unknown): Order | null {
  if (!isRecord(raw)) return null
  const status = text(raw, 'status', '')
  const type = text(raw, 'type', '')
  const totalQuantity = number(raw, 'quantity', 1) || 1
  // What isn't sent waits for no shipment.
  const isPaidService = status === 'paid' && type !== '' && type !== 'product'
  const [statusText, hint] = isPaidService
    ? ['已支付', '']
    : Object.hasOwn(statuses, status)
      ? statuses[status as OrderStatus]
      : [status, '']
  return {
    id: rowId(raw),
    orderNo: either(raw, 'orderNo', 'order_no'),
    type,
    status,
    statusText: either(raw, 'statusText') || statusText,
    hint: either(raw, 'close_reason') || hint,
    createTimeStr: orderTimeText(either(raw, 'createTimeStr', 'created_at', 'createTime')),
    items: list(raw, 'items', undefined)?.filter(isRecord).map(readItem) ?? [ownItem(raw, totalQuantity)],
    totalPrice: amountText(either(raw, 'total_price', 'totalPrice')),
    finalPrice: amountText(either(raw, 'final_price', 'finalPrice')),
    totalQuantity,
    remark: text(raw, 'remark', ''),
    logistics: readLogistics(raw),
    address: normalizeAddress(raw.address),
  }
}
