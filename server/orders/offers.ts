import type { Database } from 'better-sqlite3'
import type { Call } from '../frame/call.ts'
import { loadModules } from '../frame/modules.ts'
import type { OrderRow } from './rows.ts'

/** What a buyer asks for besides the thing itself. */
export interface OrderWish {
  quantity: number
  /** Of a top-up. */
  cents?: number
  ticketId?: number
  /** An unpaid order of the same wish: what it holds is free for this buyer. */
  exceptOrderId?: number
}

export interface Quote {
  title: string
  /** Path or "". */
  coverUrl: string
  /** For all pieces together, less the ticket. */
  cents: number
  /** One piece before any ticket; `cents` shared among the pieces when absent. */
  unitCents?: number
  seller?: number
  /** Of what was paid, in whole percent. */
  sharePercent?: number
  /** Nobody needs it twice. */
  onlyOnce?: boolean
}

/**
 * One kind of thing that is sold: the file server/offers/<type>.ts exports it as `offer`. `onPaid` runs inside the
 * transaction that books the money, with `order` as it was before. A Refusal undoes its changes, and the money goes
 * back; so it refuses whatever the quote would refuse now, not counting this order itself.
 */
export interface ItemOffer {
  quote(call: Call, itemId: string, wish: OrderWish): Quote
  onPaid(db: Database, order: OrderRow, now: number): void
  /** Takes back what `onPaid` did. */
  onRefunded?(db: Database, order: OrderRow): void
  /** Until when somebody who pays now may give it back. Never when absent; Infinity: until it is shipped. */
  refundableUntil?(db: Database, order: OrderRow, now: number): number
  /** Goods go somewhere. */
  needsAddress?: boolean
}

const offers = new Map<string, ItemOffer>()

/** Whoever answers requests about orders awaits this first. It loads each module of server/offers. */
export async function loadOffers(): Promise<void> {
  if (offers.size) return
  const modules = await loadModules<{ offer: ItemOffer }>(new URL('../offers/', import.meta.url))
  for (const [type, { offer }] of modules) offers.set(type, offer)
}

export const offerOf = (type: string): ItemOffer | undefined => offers.get(type)
