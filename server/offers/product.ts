import type { Database } from 'better-sqlite3'
import { Refusal } from '../frame/call.ts'
import type { ItemOffer } from '../orders/offers.ts'
import { heldPieces } from '../orders/rows.ts'

interface Product {
  title: string
  cover: string
  price_cents: number
  stock: number
  is_on_sale: 0 | 1
}

/** Goods in stock that no other unpaid order keeps. */
function available(db: Database, id: string, quantity: number, now: number, orderId?: number): Product {
  const product = db.prepare('SELECT * FROM products WHERE id = ?').get(id) as Product | undefined
  if (!product?.is_on_sale) throw new Refusal('该商品已下架')
  const free = product.stock - heldPieces(db, 'product', id, now, orderId)
  if (free < quantity) throw new Refusal(free > 0 ? `库存不足，仅剩${free}件` : '该商品已售罄')
  return product
}

const changeStock = (db: Database, id: string, pieces: number) =>
  db.prepare('UPDATE products SET stock = stock + ? WHERE id = ?').run(pieces, id)

export const offer: ItemOffer = {
  needsAddress: true,
  refundableUntil: () => Infinity,
  quote({ db, now }, itemId, { quantity, exceptOrderId }) {
    const { title, cover, price_cents: unitCents } = available(db, itemId, quantity, now(), exceptOrderId)
    return { title, coverUrl: cover, cents: unitCents * quantity, unitCents }
  },
  onPaid(db, { id, item_id: itemId, quantity }, now) {
    available(db, itemId, quantity, now, id)
    changeStock(db, itemId, -quantity)
  },
  onRefunded(db, { item_id: itemId, quantity }) {
    changeStock(db, itemId, quantity)
  },
}
