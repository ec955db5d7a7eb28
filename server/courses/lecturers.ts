import type { Database } from 'better-sqlite3'
import type { Lecturer, LecturerRecruit } from '../../contracts/community/lecturer.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { readAppSetting } from '../frame/app-settings.ts'

/** A row of the table "lecturers". */
export interface LecturerRow {
  id: number
  user_id: number | null
  name: string
  avatar: string
  title: string
  intro: string
  credentials: string
  contact: string
  is_pinned: 0 | 1
  is_partner: 0 | 1
  featured_until: number | null
}

/**
 * Makes the rows of lecturers whose application was approved, at the desk or by hand. The real name of the application
 * is for its reviewer: they begin with their nickname.
 */
function welcomeLecturers(db: Database): void {
  const approved = db
    .prepare(
      `SELECT id FROM users
       WHERE id IN (SELECT user_id FROM applications WHERE role = 'teacher' AND status = 'approved')
       AND id NOT IN (SELECT user_id FROM lecturers WHERE user_id IS NOT NULL)`,
    )
    .pluck()
    .all() as number[]
  for (const id of approved)
    db.prepare('INSERT INTO lecturers (user_id, name) VALUES (?, ?)').run(id, personOf(db, id).nickName)
}

/** Lecturers by the words of a condition on their row. Whose newest application isn't approved is none any more. */
export function lecturersWhere(db: Database, condition: string, values: object): LecturerRow[] {
  welcomeLecturers(db)
  return db
    .prepare(
      `SELECT lecturers.* FROM lecturers WHERE (${condition}) AND coalesce((SELECT status FROM applications
         WHERE applications.user_id = lecturers.user_id AND role = 'teacher' ORDER BY id DESC LIMIT 1
       ), 'approved') = 'approved'`,
    )
    .all(values) as LecturerRow[]
}

export const lecturerOfUser = (db: Database, userId: number | null): LecturerRow | undefined =>
  lecturersWhere(db, 'lecturers.user_id = @userId', { userId })[0]

/** The viewer as a lecturer. */
export function ownLecturer({ db, user }: Call): LecturerRow {
  const found = lecturerOfUser(db, user().id)
  if (!found) throw new Refusal('你还不是平台讲师，申请通过后即可使用', 403)
  return found
}

export const isFeatured = ({ featured_until: until }: LecturerRow, now: number): boolean => (until ?? 0) > now

/** On the wall, and with a page that everybody sees. */
export const isPresented = (row: LecturerRow, now: number): boolean =>
  row.is_pinned === 1 || isFeatured(row, now)

export const recruitTerms = (db: Database): LecturerRecruit => readAppSetting(db, 'recruit')

/** In whole percent, as orders keep it. */
export const shareOf = (db: Database, sold: 'course' | 'session'): number =>
  Math.round(recruitTerms(db)[sold === 'course' ? 'courseShareRate' : 'sessionShareRate'] * 100)

export const lecturerAnswer = (row: LecturerRow): Lecturer => ({
  id: row.id,
  name: row.name,
  avatar_url: row.avatar,
  title: row.title,
  intro: row.intro,
  credentials: row.credentials,
  contact: row.contact,
  is_pinned: row.is_pinned === 1,
  is_partner: row.is_partner === 1,
  featured_until: row.featured_until ? beijingTimeText(row.featured_until) : '',
})
