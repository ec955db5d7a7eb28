import { asRecord, isRecord, number, rowsIn, text, type JsonRecord } from '@contracts/read'
import { priceRaised } from '@contracts/shop/order'
import { currentAccountId, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { sumOf } from '@/utils/shop/money'
import { cancelOrder, fetchOrder } from './orders'
import { failure } from './pay-steps'
import { paymentService, type PaymentError, type PayOptions, type PaymentResult } from './payment'

/**
 * The goods that somebody means to buy. They stay on his device until they are paid. A line whose order was made but not
 * paid remembers it: the payment may still arrive, from another page or late, and must take the line out, or it
 * would be bought once more.
 */

export interface CartLine {
  id: string
  name: string
  cover: string
  /** Yuan, as the device knows it. The server charges its own. */
  price: number
  quantity: number
  /** Its order that waits for money. */
  unpaid: UnpaidOrder | null
  /** As it is stored, with whatever else it carries. */
  stored: JsonRecord
}

interface UnpaidOrder {
  id: string
  quantity: number
  addressId: string
  remark: string
}

/** An order takes no more of one thing. */
export const mostPieces = 99

const key = 'cart'

function readUnpaid(raw: unknown): UnpaidOrder | null {
  if (!isRecord(raw)) return null
  return {
    id: text(raw, 'id', ''),
    quantity: number(raw, 'quantity', 0),
    addressId: text(raw, 'addressId', ''),
    remark: text(raw, 'remark', ''),
  }
}

const readLine = (stored: JsonRecord): CartLine => ({
  id: text(stored, 'id', '') || text(stored, '_id', ''),
  name: text(stored, 'name', '') || text(stored, 'title', '') || '商品',
  cover: text(stored, 'cover', '') || text(stored, 'image', ''),
  price: number(stored, 'price', 0),
  quantity: number(stored, 'quantity', 0),
  unpaid: readUnpaid(stored.unpaid),
  stored,
})

export function getCart(account = currentAccountId()): CartLine[] {
  return rowsIn(safeGet<unknown>(key, [], account)).map(readLine)
}

/** False when the device refused it; then all stays as it was. */
export const saveCart = (lines: CartLine[], account = currentAccountId()): boolean =>
  safeSet(
    key,
    lines.map(({ stored, quantity, unpaid }) => ({ ...stored, quantity, unpaid: unpaid ?? undefined })),
    { account },
  )

/** What can be ordered. The rest stays in the cart. */
export const isBuyable = ({ id, quantity, stored }: CartLine): boolean =>
  id !== '' && Number.isInteger(quantity) && quantity > 0 && number(stored, 'price', -1) >= 0

type Change = (line: CartLine) => CartLine | null

/** Changes a line as it is stored by now. Null takes it out. */
function changeWhere(isMeant: (line: CartLine) => boolean, account: string, change: Change): boolean {
  const lines = getCart(account)
  const found = lines.find(isMeant)
  return saveCart(
    lines.flatMap((line) => (line === found ? (change(line) ?? []) : line)),
    account,
  )
}

const changeLine = (id: string, account: string, change: Change) =>
  changeWhere((line) => line.id === id, account, change)

/** For the page that shows the cart: a line that was paid or changed meanwhile doesn't come back by it. */
export const changeShownLine = (shown: CartLine, change: Change): boolean =>
  changeWhere(
    ({ stored }) => JSON.stringify(stored) === JSON.stringify(shown.stored),
    currentAccountId(),
    change,
  )

/** Pieces that were added meanwhile stay. */
const takeOut = (id: string, bought: number, account: string): boolean =>
  changeLine(id, account, (line) =>
    line.quantity > bought ? { ...line, quantity: line.quantity - bought, unpaid: null } : null,
  )

const paidStatuses = ['paid', 'shipped', 'completed']

/**
 * Asks about the orders that were left unpaid, and takes out what was paid after all. Answers whether anything was;
 * rejects when nobody can tell.
 */
export async function settleCart(): Promise<boolean> {
  const account = currentAccountId()
  let isChanged = false
  for (const { id, unpaid } of getCart(account)) {
    if (!unpaid) continue
    const { status } = await fetchOrder(unpaid.id)
    if (status === 'pending') continue
    if (paidStatuses.includes(status)) {
      takeOut(id, unpaid.quantity, account)
      isChanged = true
      continue
    }
    // Late money would still buy it, beside the order that follows.
    if (status === 'expired') await cancelOrder(unpaid.id)
    changeLine(id, account, (line) => ({ ...line, unpaid: null }))
  }
  return isChanged
}

const takeNewPrice = (id: string, account: string, answer: unknown): boolean =>
  changeLine(id, account, (line) => {
    const price = number(asRecord(answer), 'unitPrice', line.price)
    return { ...line, stored: { ...line.stored, price } }
  })

/** Orders and pays one line, which then leaves the cart. Rejects as the payment service does. */
export async function buyCartLine(
  { id, name, price, quantity, unpaid }: CartLine,
  options: PayOptions & { addressId: string },
): Promise<PaymentResult> {
  const account = currentAccountId()
  const { addressId, remark = '' } = options
  // An order for other wishes keeps pieces from this one, and might be paid beside it.
  const isOther = unpaid && (unpaid.quantity !== quantity || unpaid.addressId !== addressId)
  if (isOther)
    await cancelOrder(unpaid.id).catch((error: Error) => {
      throw failure(-1, error.message)
    })
  const onOrder = (orderId: string) =>
    void changeLine(id, account, (line) => ({
      ...line,
      unpaid: { id: orderId, quantity, addressId, remark },
    }))
  const shownPrice = sumOf([{ price, quantity }])
  const result = await paymentService
    .buyProduct({ id, name }, quantity, { ...options, shownPrice, onOrder })
    .catch((error: PaymentError) => {
      if (error.code === priceRaised) takeNewPrice(id, account, error.data)
      throw error
    })
  if (!takeOut(id, quantity, account)) throw failure(-1, '订单已创建，购物车保存失败，请到订单列表查看')
  return result
}
