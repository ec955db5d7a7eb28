import type { Database } from 'better-sqlite3'
import { courseRow, hasPaidLesson, isLearner, type CourseRow } from '../courses/courses.ts'
import { shareOf } from '../courses/lecturers.ts'
import { discountOf, spendTicket } from '../courses/tickets.ts'
import { Refusal } from '../frame/call.ts'
import type { ItemOffer } from '../orders/offers.ts'

/** A course that this person may buy. */
function forSale(
  db: Database,
  id: string,
  userId: number,
  orderId?: number,
): CourseRow & { price_cents: number } {
  const course = courseRow(db, id)
  if (course?.status !== 1 || course.price_cents === null) throw new Refusal('该课程已下架')
  if (course.user_id === userId) throw new Refusal('这是你自己的课程，无需购买')
  if (isLearner(db, userId, course.id, orderId)) throw new Refusal('你已购买过，刷新页面即可查看')
  if (!course.lesson_count) throw new Refusal('该课程还没有内容，暂不能购买')
  if (course.price_cents && !hasPaidLesson(course)) throw new Refusal('课时都可免费观看，无需购买')
  return { ...course, price_cents: course.price_cents }
}

export const offer: ItemOffer = {
  quote({ db, user, now }, itemId, { ticketId }) {
    const { id: userId } = user()
    const { title, cover, price_cents: cents, user_id: seller } = forSale(db, itemId, userId)
    const discount = ticketId ? discountOf(db, { userId, ticketId, cents, now: now() }) : 0
    return {
      title,
      coverUrl: cover,
      cents: cents - discount,
      unitCents: cents,
      seller: seller ?? undefined,
      sharePercent: shareOf(db, 'course'),
      onlyOnce: true,
    }
  },
  onPaid(
    db,
    { id, item_id: itemId, user_id: buyer, ticket_id: ticketId, unit_cents: cents, final_cents: paid },
    now,
  ) {
    const userId = buyer!
    forSale(db, itemId, userId, id)
    // A ticket that took nothing off, as from a free course, isn't spent.
    if (!ticketId || paid === cents) return
    discountOf(db, { userId, ticketId, cents, now })
    spendTicket(db, ticketId, id, now)
  },
}
