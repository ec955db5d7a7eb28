import type { Database } from 'better-sqlite3'
import { yuanOf } from '../../contracts/shop/money.ts'
import { tellByService } from '../accounts/service-words.ts'
import { owedClasses, sessionAnswer, sessionRow, type SessionRow } from '../courses/sessions.ts'
import { Refusal, get, type Call } from '../frame/call.ts'
import type { Review } from '../frame/reviews.ts'
import { refundOrders } from '../orders/payments.ts'
import { boughtItems, isBought } from '../orders/rows.ts'

const owedOf = ({ db, viewer }: Call) => (viewer ? owedClasses(db, viewer.id) : new Set<number>())

/** The viewer's own classes come first, so that he finds link and recording again; finished ones last. */
function list(call: Call) {
  const { db, viewer } = call
  const owed = owedOf(call)
  const rows = (
    db
      .prepare(`SELECT * FROM course_sessions ORDER BY phase = 'finished', start_time, id`)
      .all() as SessionRow[]
  ).filter(({ id, phase }) => phase !== 'cancelled' || owed.has(id))
  const attended = viewer ? boughtItems(db, viewer.id, 'course_session') : new Set()
  const isOwn = (row: SessionRow) =>
    owed.has(row.id) || attended.has(String(row.id)) || (viewer !== null && row.user_id === viewer.id)
  // Nobody signs up where the lecturer has gone.
  const open = rows.filter((row) => !isOwn(row) && row.user_id !== null)
  const shown = [...rows.filter(isOwn), ...open].slice(0, 100)
  return { list: shown.map((row) => sessionAnswer(call, row)) }
}

const paidFor = (db: Database, sessionId: number) =>
  db
    .prepare(
      `SELECT id, user_id AS userId, title, final_cents AS cents FROM orders WHERE type = 'course_session' AND item_id = ?
       AND (${isBought} OR (status = 'refunding' AND close_reason = ''))`,
    )
    .all(String(sessionId)) as { id: number; userId: number | null; title: string; cents: number }[]

/** Once their fee is back, its page is gone for them as for everybody. */
function tellStudents(db: Database, sessionId: number, now: number): void {
  for (const { userId, title, cents } of paidFor(db, sessionId)) {
    const fee = cents ? `，报名费 ¥${yuanOf(cents)} 将原路退回` : ''
    if (userId !== null)
      tellByService(db, userId, `你报名的班期《${title}》已取消${fee}。`, { now, isOnce: true })
  }
}

/** A class that was called off waits here until all fees are on their way back. */
const cancelled: Review = {
  kind: 'cancelled-classes',
  title: '已取消的班期：退还报名费',
  waiting(db) {
    const rows = db
      .prepare(`SELECT id, title FROM course_sessions WHERE phase = 'cancelled'`)
      .all() as SessionRow[]
    return rows.flatMap(({ id, title }) => {
      const orders = paidFor(db, id)
      const sum = orders.reduce((all, { cents }) => all + cents, 0)
      return orders.length ? [{ id, title, lines: [`${orders.length} 名学员，共 ¥${yuanOf(sum)}`] }] : []
    })
  },
  async decide(desk, id, isApproved, reason) {
    if (!isApproved) throw new Refusal('班期已取消，报名费必须退还')
    tellStudents(desk.db, id, desk.now())
    const orders = paidFor(desk.db, id).map((order) => order.id)
    await refundOrders(desk, orders, reason || '班期已取消')
  },
}

export const reviews = [cancelled]

/** Whoever opens his purchases finds these among all classes. */
export const countForAccount = (db: Database, userId: number) => ({
  purchased:
    owedClasses(db, userId).size +
    (db
      .prepare(
        `SELECT count(*) FROM course_sessions WHERE phase != 'cancelled' AND CAST(id AS TEXT) IN
         (SELECT item_id FROM orders WHERE user_id = ? AND type = 'course_session' AND ${isBought})`,
      )
      .pluck()
      .get(userId) as number),
})

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE course_sessions SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

/** Nobody will hold what hasn't begun: it is called off, and its fees wait on the review desk. */
export const onAccountErase = (db: Database, userId: number): void => {
  const now = Date.now()
  db.prepare(
    `DELETE FROM course_sessions WHERE user_id = ? AND CAST(id AS TEXT) NOT IN
     (SELECT item_id FROM orders WHERE type = 'course_session')`,
  ).run(userId)
  const calledOff = db
    .prepare(
      `UPDATE course_sessions SET phase = 'cancelled' WHERE user_id = ? AND phase = 'open' AND start_time > ? RETURNING id`,
    )
    .pluck()
    .all(userId, now) as number[]
  for (const id of calledOff) tellStudents(db, id, now)
  // Pictures of the classes that stay.
  db.prepare(
    `UPDATE uploads SET user_id = NULL WHERE '/api/uploads/' || name IN
     (SELECT cover FROM course_sessions WHERE user_id = @userId
      UNION SELECT wechat_qr FROM course_sessions WHERE user_id = @userId)`,
  ).run({ userId })
}

export const routes = [
  get('/course-session/list', list),
  get('/course-session/:id', (call) =>
    sessionAnswer(call, sessionRow(call.db, call.params.id, owedOf(call))),
  ),
]
