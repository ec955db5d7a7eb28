import type { Database } from 'better-sqlite3'
import type {
  Lecturer,
  LecturerCourse,
  LecturerPage,
  LecturerProfile,
  OwnLecturer,
} from '../../contracts/community/lecturer.ts'
import { refuseForbiddenWords } from '../accounts/forbidden-words.ts'
import { courseCard, courseHeads, type CourseHead } from '../courses/courses.ts'
import {
  isFeatured,
  isPresented,
  lecturerAnswer,
  lecturersWhere,
  ownLecturer,
  recruitTerms,
  type LecturerRow,
} from '../courses/lecturers.ts'
import { pictureIn } from '../courses/saving.ts'
import { sessionAnswer, type SessionRow } from '../courses/sessions.ts'
import { Refusal, get, put, type Call } from '../frame/call.ts'
import { changesIn, filledIn, textIn } from '../frame/fields.ts'
import { changeRow } from '../frame/rows.ts'

/** Pinned ones first, then whoever stays longest. */
function wall({ db, now }: Call) {
  const rows = lecturersWhere(db, 'is_pinned = 1 OR featured_until > @now', { now: now() }).sort(
    (a, b) => b.is_pinned - a.is_pinned || (b.featured_until ?? 0) - (a.featured_until ?? 0),
  )
  const list = rows.map((row) => {
    const { id, name, avatar_url, title, intro, is_pinned } = lecturerAnswer(row)
    return { id, name, avatar_url, title, intro, is_pinned }
  })
  return { list, recruit: recruitTerms(db) }
}

function coursesOf(
  db: Database,
  { user_id: userId, name, title }: LecturerRow,
): (LecturerCourse & { order: number })[] {
  const rows = db
    .prepare(`${courseHeads} WHERE status = 1 AND user_id = ? ORDER BY is_recommend DESC, id DESC`)
    .all(userId) as CourseHead[]
  return rows.map((row) => {
    const { id, title: courseTitle, cover_url, chapter_count, student_count, price } = courseCard(db, row)
    const lecturer = { name, title }
    const order = row.is_recommend * 1e9 + id
    return { id, title: courseTitle, cover_url, chapter_count, student_count, price, lecturer, order }
  })
}

const withoutOrder = ({ order: _order, ...course }: LecturerCourse & { order: number }): LecturerCourse =>
  course

const courses = ({ db }: Call): { list: LecturerCourse[] } => ({
  list: lecturersWhere(db, 'TRUE', {})
    .flatMap((row) => coursesOf(db, row))
    .sort((a, b) => b.order - a.order)
    .slice(0, 20)
    .map(withoutOrder),
})

function page(call: Call<'id'>): LecturerPage {
  const { db, viewer, now, params } = call
  const row = lecturersWhere(db, 'lecturers.id = @id', { id: Number(params.id) })[0]
  const isInside = viewer !== null && (viewer.isAdmin || row?.user_id === viewer.id)
  if (!row || !(isPresented(row, now()) || isInside)) throw new Refusal('讲师不存在或推荐已到期', 404)
  const sessions = db
    .prepare(
      `SELECT * FROM course_sessions WHERE user_id = ? AND phase != 'cancelled' ORDER BY phase = 'finished', start_time`,
    )
    .all(row.user_id) as SessionRow[]
  return {
    ...lecturerAnswer(row),
    sessions: sessions.map((session) => sessionAnswer(call, session)),
    courses: coursesOf(db, row).map(withoutOrder),
  }
}

function me(call: Call): OwnLecturer {
  const row = ownLecturer(call)
  return {
    lecturer: lecturerAnswer(row),
    featured: isFeatured(row, call.now()),
    recruit: recruitTerms(call.db),
  }
}

function save(call: Call<never, LecturerProfile>): Lecturer {
  const { body, db } = call
  const row = ownLecturer(call)
  const textOf = (name: keyof LecturerProfile, label: string, most: number) => {
    const value = textIn(body, name, label, most)
    return value === null ? '' : value
  }
  const changes = changesIn({
    name: body.name === undefined ? undefined : filledIn(body, 'name', '姓名', 64),
    avatar: pictureIn(call, body.avatar_url, '照片', row.avatar),
    title: textOf('title', '头衔', 128),
    intro: textOf('intro', '个人简介', 4000),
    credentials: textOf('credentials', '个人资历', 4000),
    // Where to reach him belongs here, so no words are forbidden.
    contact: textOf('contact', '联系方式', 255),
  } satisfies Record<Exclude<keyof LecturerProfile, 'avatar_url'> | 'avatar', unknown>)
  refuseForbiddenWords(db, '姓名', changes.name ?? '')
  refuseForbiddenWords(
    db,
    '资料',
    `${changes.title ?? ''} ${changes.intro ?? ''} ${changes.credentials ?? ''}`,
    'text',
  )
  changeRow(db, 'lecturers', row.id, changes)
  return lecturerAnswer({ ...row, ...changes })
}

/**
 * Of two lecturers the one stays who is on the wall for longer. What the maker gave to either stays with him, and so do
 * the days that he has paid for the other.
 */
export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  const [from, to] = [fromUserId, toUserId].map(
    (id) => db.prepare('SELECT * FROM lecturers WHERE user_id = ?').get(id) as LecturerRow | undefined,
  )
  if (!from) return
  const [kept, gone] = to && (to.featured_until ?? 0) >= (from.featured_until ?? 0) ? [to, from] : [from, to]
  if (gone) db.prepare('DELETE FROM lecturers WHERE id = ?').run(gone.id)
  const leftMs = Math.max(0, (gone?.featured_until ?? 0) - Date.now())
  db.prepare(
    `UPDATE lecturers SET user_id = ?, is_pinned = max(is_pinned, ?), is_partner = max(is_partner, ?),
       featured_until = featured_until + ? WHERE id = ?`,
  ).run(toUserId, gone?.is_pinned ?? 0, gone?.is_partner ?? 0, leftMs, kept.id)
}

export const routes = [
  get('/lecturer/wall', wall),
  get('/lecturer/courses', courses),
  get('/lecturer/me', me),
  put('/lecturer/me', save),
  get('/lecturer/:id', page),
]
