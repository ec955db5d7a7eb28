import type { Database } from 'better-sqlite3'
import { lecturerOfUser, shareOf } from '../courses/lecturers.ts'
import { sessionRow, statusOf, type SessionRow } from '../courses/sessions.ts'
import { Refusal } from '../frame/call.ts'
import type { ItemOffer } from '../orders/offers.ts'
import { hasBought } from '../orders/rows.ts'

const refusals = {
  cancelled: '已取消',
  full: '名额已满',
  started: '已开课，不能再报名',
  finished: '已结课，不能再报名',
}

/** A class with a place for this person. */
function openFor(
  db: Database,
  id: string,
  { userId, now, orderId }: { userId: number; now: number; orderId?: number },
): SessionRow {
  const session = sessionRow(db, id)
  if (session.user_id === userId) throw new Refusal('这是你自己的班期，无需报名')
  if (session.user_id === null) throw new Refusal('该班期已停止报名')
  if (hasBought(db, userId, 'course_session', id, orderId)) throw new Refusal('你已报名，刷新页面即可查看')
  const status = statusOf(db, session, now, orderId)
  if (status !== 'enrolling') throw new Refusal(refusals[status])
  return session
}

export const offer: ItemOffer = {
  // Else somebody attends it and has his fee back.
  refundableUntil: (db, { item_id: id }, now) =>
    Math.min(now + 72 * 60 * 60_000, sessionRow(db, id).start_time),
  quote({ db, user, now }, itemId, { exceptOrderId }) {
    const session = openFor(db, itemId, { userId: user().id, now: now(), orderId: exceptOrderId })
    // Only partners were promised a share of class fees.
    const isPartner = lecturerOfUser(db, session.user_id)?.is_partner === 1
    return {
      title: session.title,
      coverUrl: session.cover,
      cents: session.price_cents,
      seller: session.user_id ?? undefined,
      sharePercent: isPartner ? shareOf(db, 'session') : 0,
      onlyOnce: true,
    }
  },
  onPaid(db, { id, item_id: itemId, user_id: userId }, now) {
    openFor(db, itemId, { userId: userId!, now, orderId: id })
  },
}
