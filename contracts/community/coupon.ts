import { asRecord, number } from '../read.ts'
import { figure, many, members, needed, oneOf, words, yes, type Of } from '../shape.ts'

const ticket = members({
  id: needed(number),
  /** Yuan. */
  amount: figure,
  usable: yes,
  type_label: words,
  /** An unpaid order holds no ticket, so there is nothing in between. */
  status: oneOf('used', 'unused'),
  /** "" until then. */
  used_at: words,
  created_at: words,
})

/** A ticket that makes one course cheaper. Each account may spend one in a calendar year. */
export type CouponTicket = Of<typeof ticket>

const tickets = members({
  list: many(ticket),
  /** This year's ticket is spent. */
  year_quota_used: yes,
})

export type CouponTickets = Of<typeof tickets>

/** Of GET /coupon/tickets. */
export const readCouponTickets = (answer: unknown): CouponTickets => tickets(asRecord(answer))
