import type { Database } from 'better-sqlite3'
import type {
  CourseCalls,
  CourseFields,
  CourseFormAnswer,
  ManagedCoursesAnswer,
  CoursePageAnswer,
  LessonAnswer,
  PurchasedCourseRow,
} from '../../contracts/community/course.ts'
import { integer } from '../../contracts/read.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import { personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import {
  chaptersOf,
  courseCard,
  courseHeads,
  courseRow,
  hasPaidLesson,
  learnerCourses,
  lessonsOf,
  mayWatch,
  noCourse,
  type CourseHead,
  type CourseRow,
} from '../courses/courses.ts'
import { lecturerOfUser, ownLecturer } from '../courses/lecturers.ts'
import { courseChanges } from '../courses/saving.ts'
import { answerOnce } from '../frame/answer-once.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'
import { changeRow } from '../frame/rows.ts'
import { countTry } from '../frame/tries.ts'
import { videoAddress } from '../media/videos.ts'
import { salesOf } from '../orders/rows.ts'

function listed({ db, query }: Call) {
  const { limit, offset } = pageIn(query, 100)
  const rows = db
    .prepare(`${courseHeads} WHERE status = 1 ORDER BY is_recommend DESC, id DESC LIMIT ? OFFSET ?`)
    .all(limit, offset) as CourseHead[]
  return { list: rows.map((row) => courseCard(db, row)) }
}

/** How many have begun each lesson. */
const learnersByLesson = (db: Database, courseId: number) =>
  new Map(
    db
      .prepare('SELECT lesson_id, count(*) FROM course_progress WHERE course_id = ? GROUP BY lesson_id')
      .raw()
      .all(courseId) as [number, number][],
  )

const teacherName = (db: Database, userId: number | null): string =>
  userId === null ? '' : (lecturerOfUser(db, userId)?.name ?? personOf(db, userId).nickName)

function detail(call: Call<'courseId'>): CoursePageAnswer {
  const { db, viewer } = call
  const course = courseRow(db, call.params.courseId)
  const seesAll = course !== undefined && mayWatch(db, viewer, course)
  if (!course || (course.status !== 1 && !seesAll)) throw noCourse()
  const learners = learnersByLesson(db, course.id)
  return {
    ...courseCard(db, course),
    description: course.description,
    content: course.description,
    original_price: yuanOf(course.original_price_cents),
    teacher: { nick_name: teacherName(db, course.user_id) },
    hasPurchased: seesAll,
    chapters: lessonsOf(course).map((lesson): LessonAnswer => {
      const isFree = lesson.isFree || course.price_cents === 0
      const isOpen = isFree || seesAll
      return {
        id: lesson.id,
        title: lesson.title,
        is_free: isFree,
        view_count: learners.get(lesson.id) ?? 0,
        video_url: isOpen ? videoAddress(call, lesson.videoUrl) : '',
        content: isOpen ? lesson.content : '',
      }
    }),
  }
}

/** Keeps the furthest place. Whose own course it is doesn't count as a learner. */
function updateProgress(call: Call<'courseId', CourseCalls['updateProgress']>): null {
  const { db, user, body } = call
  const viewer = user()
  const course = courseRow(db, call.params.courseId)
  const seesAll = course !== undefined && mayWatch(db, viewer, course)
  if (!course || (course.status !== 1 && !seesAll)) throw noCourse()
  const lessons = lessonsOf(course)
  const place = lessons.findIndex(({ id }) => id === integer(body, 'lessonId')) + 1
  const lesson = lessons[place - 1]
  if (!lesson) throw new Refusal('课时不存在', 404)
  if (!seesAll && !lesson.isFree && course.price_cents !== 0) throw new Refusal('请先购买课程', 403)
  if (course.user_id !== viewer.id)
    db.prepare(
      `INSERT INTO course_progress (course_id, lesson_id, user_id, place) VALUES (?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET place = max(place, excluded.place)`,
    ).run(course.id, lesson.id, viewer.id, place)
  return null
}

const purchased = ({ db, user }: Call): { list: PurchasedCourseRow[] } => ({
  list: learnerCourses(db, user().id).map(({ course, cents, at }) => ({
    Course: courseCard(db, course),
    price_paid: yuanOf(cents),
    created_at: beijingTimeText(at),
  })),
})

function formOf(call: Call, row: CourseRow): CourseFormAnswer {
  const { db } = call
  const learners = learnersByLesson(db, row.id)
  return {
    id: row.id,
    title: row.title,
    cover: row.cover,
    description: row.description,
    category: row.category,
    price: row.price_cents === null ? null : yuanOf(row.price_cents),
    originalPrice: yuanOf(row.original_price_cents),
    status: row.status,
    isRecommend: row.is_recommend === 1,
    chapterCount: row.lesson_count,
    studentCount: salesOf(db, 'course', row.id),
    chapters: chaptersOf(row).map(({ title, lessons }) => ({
      title,
      lessons: lessons.map((lesson) => ({
        ...lesson,
        videoUrl: videoAddress(call, lesson.videoUrl),
        viewCount: learners.get(lesson.id) ?? 0,
      })),
    })),
  }
}

/** Refuses whoever keeps no courses at all. */
function keeper(call: Call): { id: number; isAdmin: boolean } {
  const viewer = call.user()
  if (!viewer.isAdmin) ownLecturer(call)
  return viewer
}

function managed(call: Call): ManagedCoursesAnswer {
  const { id, isAdmin } = keeper(call)
  const rows = call.db
    .prepare('SELECT * FROM courses WHERE ? OR user_id = ? ORDER BY id DESC')
    .all(isAdmin ? 1 : 0, id) as CourseRow[]
  return { list: rows.map((row) => formOf(call, row)), canRecommend: isAdmin }
}

function ownCourse(call: Call<'courseId'>): CourseRow {
  const { id, isAdmin } = keeper(call)
  const course = courseRow(call.db, call.params.courseId)
  if (!course || !(isAdmin || course.user_id === id)) throw new Refusal('课程不存在', 404)
  return course
}

/** Nobody could buy a published course without anything in its lessons, and its lecturer would wonder why. */
const write = (db: Database, id: number, changes: object): void =>
  db.transaction(() => {
    changeRow(db, 'courses', id, changes)
    if (!['status', 'chapters', 'price_cents'].some((name) => name in changes)) return
    const course = courseRow(db, id)!
    const { status, price_cents: price, lesson_count: lessons } = course
    if (status === 1 && price && !lessons) throw new Refusal('请先给课时上传视频，再发布收费课程')
    if (status === 1 && price && !hasPaidLesson(course))
      throw new Refusal('课时都开了试看：请关掉几节的试看，或把价格改为 0')
  })()

/** A lecturer may improve a lesson that somebody has paid for, but not take it away. Administrators have to be able to. */
function change(call: Call<never, CourseCalls['adminUpdate']>, before: CourseRow): void {
  const changes = courseChanges(call, before)
  const left = new Map(
    lessonsOf({ chapters: changes.chapters ?? before.chapters }).map((lesson) => [lesson.id, lesson]),
  )
  const lost = lessonsOf(before).find(
    ({ id, videoUrl }) => !left.has(id) || (videoUrl && !left.get(id)!.videoUrl),
  )
  if (lost && !call.user().isAdmin && hasLearners(call.db, before.id))
    throw new Refusal(`已有学员购买，${left.has(lost.id) ? '视频可以更换' : '课时可以修改'}，不能删除`)
  write(call.db, before.id, changes)
}

function create(call: Call<never, CourseFields>): { id: number } {
  const { db, now } = call
  const { id: userId } = keeper(call)
  const made = answerOnce(
    call,
    () => {
      const changes = courseChanges(call)
      countTry(
        call,
        [{ subject: `courses of ${userId}`, most: 60, withinMinutes: 60 }],
        '操作过于频繁，请稍后再试',
      )
      return db.transaction(() => {
        const { lastInsertRowid } = db
          .prepare(`INSERT INTO courses (user_id, title, created_at) VALUES (?, '', ?)`)
          .run(userId, now())
        write(db, Number(lastInsertRowid), changes)
        return { id: Number(lastInsertRowid) }
      })()
    },
    ({ id }) => {
      const before = courseRow(db, id)
      if (!before) return false
      change(call, before)
      return true
    },
  )
  return made
}

function update(call: Call<'courseId', CourseCalls['adminUpdate']>): null {
  const course = ownCourse(call)
  const { isRecommend, title } = call.body
  const onlyRecommends = isRecommend !== undefined && title === undefined
  if (onlyRecommends && !call.user().isAdmin) throw new Refusal('推荐课程由平台管理员设置', 403)
  change(call, course)
  return null
}

function remove(call: Call<'courseId'>): null {
  const { id } = ownCourse(call)
  if (hasLearners(call.db, id)) throw new Refusal('已有学员购买，请改为下架')
  call.db.prepare('DELETE FROM courses WHERE id = ?').run(id)
  return null
}

/** Somebody paid for it, or for the class that it records. */
const hasLearners = (db: Database, courseId: number): boolean =>
  salesOf(db, 'course', courseId) > 0 ||
  (
    db.prepare('SELECT id FROM course_sessions WHERE linked_course_id = ?').pluck().all(courseId) as number[]
  ).some((sessionId) => salesOf(db, 'course_session', sessionId) > 0)

export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  db.prepare('UPDATE courses SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
  db.prepare(
    `INSERT INTO course_progress (course_id, lesson_id, user_id, place)
     SELECT course_id, lesson_id, ?, place FROM course_progress WHERE user_id = ?
     ON CONFLICT DO UPDATE SET place = max(place, excluded.place)`,
  ).run(toUserId, fromUserId)
  db.prepare('DELETE FROM course_progress WHERE user_id = ?').run(fromUserId)
}

/** What somebody paid for stays, without its lecturer and off the shelf. */
export const onAccountErase = (db: Database, userId: number): void => {
  const courses = db.prepare('SELECT * FROM courses WHERE user_id = ?').all(userId) as CourseRow[]
  for (const { id, cover } of courses)
    if (hasLearners(db, id)) {
      db.prepare('UPDATE courses SET status = 2 WHERE id = ?').run(id)
      db.prepare(`UPDATE uploads SET user_id = NULL WHERE '/api/uploads/' || name = ?`).run(cover)
    } else db.prepare('DELETE FROM courses WHERE id = ?').run(id)
}

export const countForAccount = (db: Database, userId: number) => ({
  purchased: learnerCourses(db, userId).length,
})

const bodyLimit = 2 * 1024 * 1024

export const routes = answers<CourseCalls>('course', {
  getList: listed,
  getMyPurchasedCourses: purchased,
  getDetail: detail,
  updateProgress,
  adminList: managed,
  adminCreate: [create, { bodyLimit }],
  adminUpdate: [update, { bodyLimit }],
  adminDelete: remove,
})
