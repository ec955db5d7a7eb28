import type { Database } from 'better-sqlite3'
import type { CourseSession, SessionStatus } from '../../contracts/community/course-session.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { heldPieces, isBought, isMoneyHere, payableMs, salesOf } from '../orders/rows.ts'
import { courseRow, mayWatch } from './courses.ts'
import { lecturerAnswer, lecturerOfUser } from './lecturers.ts'

/** A row of the table "course_sessions". */
export interface SessionRow {
  id: number
  user_id: number | null
  title: string
  cover: string
  mode: string
  phase: 'open' | 'finished' | 'cancelled'
  start_time: number
  location: string
  capacity: number
  price_cents: number
  description: string
  notice: string
  live_url: string
  wechat_qr: string
  linked_course_id: number | null
}

const noSession = () => new Refusal('班期不存在或已取消', 404)

/** A cancelled class is gone for everybody but those in whose `owed` classes it is. */
export function sessionRow(db: Database, id: unknown, owed = new Set<number>()): SessionRow {
  const found = db.prepare('SELECT * FROM course_sessions WHERE id = ?').get(Number(id)) as
    | SessionRow
    | undefined
  if (!found || (found.phase === 'cancelled' && !owed.has(found.id))) throw noSession()
  return found
}

/** The cancelled classes whose fee somebody doesn't have back yet, as their ids. */
export const owedClasses = (db: Database, userId: number): Set<number> =>
  new Set(
    db
      .prepare(
        `SELECT course_sessions.id FROM course_sessions JOIN orders ON item_id = CAST(course_sessions.id AS TEXT)
         WHERE type = 'course_session' AND orders.user_id = ? AND phase = 'cancelled' AND ${isMoneyHere}`,
      )
      .pluck()
      .all(userId) as number[],
  )

/** `ownOrderId`: an unpaid order whose place counts as free, since it is the asking person's. */
export function statusOf(db: Database, row: SessionRow, now: number, ownOrderId = 0): SessionStatus {
  if (row.phase !== 'open') return row.phase
  if (row.start_time <= now) return 'started'
  if (row.capacity <= 0) return 'enrolling'
  const taken =
    salesOf(db, 'course_session', row.id) + heldPieces(db, 'course_session', row.id, now, ownOrderId)
  return taken < row.capacity ? 'enrolling' : 'full'
}

interface SignUp {
  id: number
  status: string
  refundable_until: number | null
}

/** Somebody's order for a class: the paid one, or the one that he may still pay. */
const signUpOf = (db: Database, userId: number, sessionId: number, now: number) =>
  db
    .prepare(
      `SELECT id, status, refundable_until FROM orders WHERE user_id = ? AND type = 'course_session' AND item_id = ?
       AND (${isBought} OR (status = 'pending' AND created_at > ?))
       ORDER BY status = 'pending', id DESC LIMIT 1`,
    )
    .get(userId, String(sessionId), now - payableMs) as SignUp | undefined

/** Notice, links and the group's picture are for students, the lecturer and administrators alone. */
export function sessionAnswer({ db, viewer, now }: Call, row: SessionRow): CourseSession {
  const order = viewer ? signUpOf(db, viewer.id, row.id, now()) : undefined
  // Whoever sees a cancelled class at all has paid for it.
  const isStudent = row.phase === 'cancelled' || (order !== undefined && order.status !== 'pending')
  const isInside = isStudent || (viewer !== null && (viewer.isAdmin || row.user_id === viewer.id))
  const lecturer = lecturerOfUser(db, row.user_id)
  const status = statusOf(db, row, now(), order?.id)
  const recording = status === 'finished' ? courseRow(db, row.linked_course_id) : undefined
  const showsRecording = recording && (recording.status === 1 || mayWatch(db, viewer, recording))
  return {
    id: row.id,
    title: row.title,
    cover_url: row.cover,
    mode: row.mode === 'offline' ? 'offline' : 'online',
    status,
    start_time: beijingTimeText(row.start_time),
    location: row.location,
    capacity: Math.max(0, row.capacity),
    enrolled_count: salesOf(db, 'course_session', row.id),
    price: yuanOf(row.price_cents),
    description: row.description,
    enrolled: isStudent,
    notice: isInside ? row.notice : '',
    live_url: isInside && status !== 'cancelled' ? row.live_url : '',
    wechat_qr_url: isInside ? row.wechat_qr : '',
    canRefund: status !== 'cancelled' && order?.status === 'paid' && (order.refundable_until ?? 0) > now(),
    orderId: isStudent ? (order?.id ?? 0) : 0,
    linkedCourse: showsRecording
      ? { id: recording.id, title: recording.title, cover_url: recording.cover }
      : null,
    lecturer: lecturer ? sessionLecturer(lecturerAnswer(lecturer)) : null,
  }
}

/** Without his contact, which stands on his own page while it is open. */
const sessionLecturer = (lecturer: ReturnType<typeof lecturerAnswer>) => {
  const { id, name, avatar_url, title, intro, credentials, is_partner } = lecturer
  return { id, name, avatar_url, title, intro, credentials, is_partner }
}
