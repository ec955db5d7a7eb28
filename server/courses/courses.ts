import type { Database } from 'better-sqlite3'
import type {
  CourseCardAnswer,
  CourseChapter,
  CourseFormLesson,
  CourseStatus,
} from '../../contracts/community/course.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { Refusal, type Viewer } from '../frame/call.ts'
import { hasBought, isBought, purchasesOf, salesOf } from '../orders/rows.ts'

/** A row of the table "courses". */
export interface CourseRow {
  id: number
  user_id: number | null
  title: string
  cover: string
  description: string
  category: string
  price_cents: number | null
  original_price_cents: number
  status: CourseStatus
  is_recommend: 0 | 1
  chapters: string
  /** Kept up to date by the database. */
  lesson_count: number
  created_at: number
}

/** A course without its lessons, which may be long. */
export type CourseHead = Omit<CourseRow, 'chapters' | 'original_price_cents' | 'created_at'>

export const courseHeads = `SELECT id, user_id, title, cover, description, category, price_cents, status, is_recommend,
  lesson_count FROM courses`

export type StoredLesson = Omit<CourseFormLesson, 'viewCount'> & { id: number }
export type StoredChapter = Omit<CourseChapter, 'lessons'> & { lessons: StoredLesson[] }

export const courseRow = (db: Database, id: unknown): CourseRow | undefined =>
  db.prepare('SELECT * FROM courses WHERE id = ?').get(Number(id)) as CourseRow | undefined

export const noCourse = () => new Refusal('课程不存在或已下架', 404)

export const chaptersOf = ({ chapters }: Pick<CourseRow, 'chapters'>): StoredChapter[] => JSON.parse(chapters)

/** Something that only buyers see. */
export const hasPaidLesson = (course: Pick<CourseRow, 'chapters'>): boolean =>
  lessonsOf(course).some(({ isFree, videoUrl, content }) => !isFree && (videoUrl || content.trim()))

export const lessonsOf = (course: Pick<CourseRow, 'chapters'>): StoredLesson[] =>
  chaptersOf(course).flatMap(({ lessons }) => lessons)

/** The finished classes that somebody attended and that a course records, with the time when they were paid. */
const attendedRecordings = (db: Database, userId: number): { courseId: number; paidAt: number }[] =>
  db
    .prepare(
      `SELECT linked_course_id AS courseId, paid_at AS paidAt
       FROM course_sessions JOIN orders ON type = 'course_session' AND item_id = CAST(course_sessions.id AS TEXT)
       WHERE orders.user_id = ? AND ${isBought} AND phase = 'finished'
       AND linked_course_id IS NOT NULL ORDER BY orders.id DESC`,
    )
    .all(userId) as { courseId: number; paidAt: number }[]

/** Bought it, or attended the class that it records. */
export const isLearner = (db: Database, userId: number, courseId: number, exceptOrderId?: number): boolean =>
  hasBought(db, userId, 'course', courseId, exceptOrderId) ||
  attendedRecordings(db, userId).some((each) => each.courseId === courseId)

/** Everything in it, whatever its price and also when it is off the shelf. */
export const mayWatch = (db: Database, viewer: Viewer | null, course: CourseRow): boolean =>
  viewer !== null && (viewer.isAdmin || course.user_id === viewer.id || isLearner(db, viewer.id, course.id))

export const courseCard = (db: Database, row: CourseHead): CourseCardAnswer => ({
  id: row.id,
  title: row.title,
  description: [...row.description].slice(0, 120).join(''),
  cover_url: row.cover,
  chapter_count: row.lesson_count,
  student_count: salesOf(db, 'course', row.id),
  price: yuanOf(row.price_cents ?? 0),
  category: row.category,
})

/** What somebody bought, and the recordings of his classes: newest first. */
export function learnerCourses(
  db: Database,
  userId: number,
): { course: CourseRow; cents: number; at: number }[] {
  const recordings = attendedRecordings(db, userId).map(({ courseId, paidAt }) => ({
    item_id: String(courseId),
    cents: 0,
    paid_at: paidAt,
  }))
  // Somebody may have attended two classes with one recording, and bought it too: then it is known by its price.
  const each = new Map(
    [...recordings, ...purchasesOf(db, userId, 'course')].map((found) => [found.item_id, found]),
  )
  return [...each.values()]
    .sort((a, b) => b.paid_at - a.paid_at)
    .flatMap(({ item_id: id, cents, paid_at: at }) => {
      const course = courseRow(db, id)
      return course ? [{ course, cents, at }] : []
    })
}
