import { isRecord, list, number, text } from '@contracts/read'
import type { Calls } from '@contracts/calls'
import type { AddressInput, OrderStatus } from '@contracts/shop/order'
import { apiClient } from '@/services/api/cloud-adapter'
import { standIn } from '@/utils/app/crash-reporter'
import { normalizeAddress, normalizeOrder, type Order, type ShippingAddress } from './order-view'

const pageSize = 20

/** Rejects with the server's sentence, else with the caller's. */
async function ask<Action extends keyof Calls['order']>(
  action: Action,
  data: Calls['order'][Action],
  failure: string,
): Promise<unknown> {
  const { result } = await apiClient.callFunction({ name: 'order', data: { action, data } })
  if (result.code !== 0 || result.success === false) throw new Error(result.msg || failure)
  return result.data
}

const rowsOf = (answer: unknown): unknown[] =>
  Array.isArray(answer) ? answer : isRecord(answer) ? list(answer, 'list', []) : []

const isThere = <T>(value: T | null): value is T => value !== null

/** Goods alone: what else is bought has pages of its own. `status` "" asks for all. */
export async function fetchOrders(
  status: string,
  page: number,
): Promise<{ orders: Order[]; hasMore: boolean }> {
  const data = await ask('getMyOrders', { status, type: 'product', page, pageSize }, '订单加载失败')
  const rows = rowsOf(data)
  const told = isRecord(data) ? data : {}
  const pageCount = number(told, 'totalPages', undefined)
  const total = number(told, 'total', undefined)
  const isMoreThere =
    pageCount !== undefined
      ? page < pageCount
      : total !== undefined
        ? page * pageSize < total
        : rows.length === pageSize
  return { orders: rows.map(normalizeOrder).filter(isThere), hasMore: rows.length > 0 && isMoreThere }
}

export async function fetchOrder(orderId: string): Promise<Order> {
  const order = normalizeOrder(await ask('getDetail', { orderId }, '订单加载失败'))
  if (!order?.id) throw new Error('订单不存在')
  return order
}

/** Only the answer may have got lost: then the order says by one of these statuses that it was done. */
async function unlessDone(orderId: string, statuses: OrderStatus[], change: Promise<unknown>): Promise<void> {
  try {
    await change
  } catch (error) {
    const order = await fetchOrder(orderId).catch(standIn(undefined))
    if (!order || !(statuses as string[]).includes(order.status)) throw error
  }
}

export const cancelOrder = (orderId: string) =>
  unlessDone(orderId, ['cancelled'], ask('cancel', { orderId }, '取消失败，请重试'))

export const confirmReceipt = (orderId: string) =>
  unlessDone(orderId, ['completed'], ask('confirmReceive', { orderId }, '操作失败，请重试'))

export const requestRefund = (orderId: string, reason: string) =>
  unlessDone(orderId, ['refunding', 'refunded'], ask('refund', { orderId, reason }, '申请失败'))

const shownTraces = 5

/** Where the parcel is: a heading, and the newest traces or what the sender wrote down. */
export async function fetchTracking(orderId: string): Promise<{ title: string; content: string }> {
  const data = await ask('tracking', { orderId }, '暂无物流轨迹')
  const answer = isRecord(data) ? data : {}
  const traces = list(answer, 'traces', []).filter(isRecord).slice(0, shownTraces)
  if (text(answer, 'status', '') !== 'ok' || !traces.length)
    return { title: '物流信息', content: text(answer, 'message', '') || '暂无物流轨迹' }
  return {
    title: `物流状态：${text(answer, 'state', '') || '在途'}`,
    content: traces.map((trace) => `${text(trace, 'time', '')}\n${text(trace, 'context', '')}`).join('\n\n'),
  }
}

export const fetchAddresses = async (): Promise<ShippingAddress[]> =>
  rowsOf(await ask('getAddressList', {}, '地址加载失败，请重试'))
    .map(normalizeAddress)
    .filter(isThere)

/** Without an id it is a new one. Answers its id. */
export async function saveAddress(
  { name, phone, province, city, district, detail, isDefault }: AddressInput,
  addressId = '',
): Promise<string> {
  const fields: AddressInput = { name, phone, province, city, district, detail, isDefault }
  const answer = addressId
    ? await ask('updateAddress', { addressId, ...fields }, '地址保存失败')
    : await ask('addAddress', fields, '地址保存失败')
  return addressId || (isRecord(answer) ? text(answer, 'id', '') : '')
}

export const deleteAddress = (addressId: string) => ask('deleteAddress', { addressId }, '删除失败')
