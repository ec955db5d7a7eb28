import type { Database } from 'better-sqlite3'
import {
  courseCategories,
  type CourseCalls,
  type CourseFields,
  type CourseStatus,
} from '../../contracts/community/course.ts'
import { asRecord, list, listOf, text } from '../../contracts/read.ts'
import { centsOf } from '../../contracts/shop/money.ts'
import { refuseForbiddenWords } from '../accounts/forbidden-words.ts'
import type { ColumnOf } from '../frame/answers.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { changesIn, filledIn, textIn, wholeIn } from '../frame/fields.ts'
import { uploadedPath } from '../frame/uploads.ts'
import { storedVideo } from '../media/videos.ts'
import { chaptersOf, lessonsOf, type CourseRow, type StoredChapter, type StoredLesson } from './courses.ts'

type Changes = Partial<Omit<CourseRow, 'id' | 'user_id' | 'lesson_count' | 'created_at'>>

type CourseCall = Call<never, CourseCalls['adminUpdate']>

/** Prices are kept in cents. */
type CourseColumn<Field extends string> = Field extends 'price' | 'originalPrice'
  ? `${ColumnOf<Field>}_cents`
  : ColumnOf<Field>

const mostCents = 99_999_99
const mostLessons = 500

/** Undefined: not sent; null: left empty, which isn't the same as free. */
function priceIn(value: unknown, label: string): number | null | undefined {
  if (value === undefined) return undefined
  if (value === null || value === '') return null
  const cents = centsOf(value)
  if (cents === undefined || cents < 0 || cents > mostCents)
    throw badField(label, '须为0至99999.99元，最多两位小数')
  return cents
}

/** The path of an uploaded picture. What stood there already may be somebody else's: administrators help out. */
export function pictureIn(
  { db, user }: Pick<Call, 'db' | 'user'>,
  value: unknown,
  label: string,
  kept = '',
): string | undefined {
  if (value === undefined) return undefined
  if (value === null || value === '') return ''
  const path = uploadedPath(db, value, user().id) ?? (uploadedPath(db, value) === kept ? kept : undefined)
  // Pictures of the app itself, which samples have.
  if (path || value === kept) return path || kept
  throw badField(label, '已不在服务器上，请重新上传')
}

function chaptersIn(call: CourseCall, before?: CourseRow): string | undefined {
  if (call.body.chapters === undefined) return undefined
  const known = before ? lessonsOf(before) : []
  const keptVideos = known.map(({ videoUrl }) => videoUrl)
  const free = new Set(known.map(({ id }) => id))
  const lessonIn = (value: unknown): StoredLesson => {
    const lesson = asRecord(value, '课时')
    const sentId = Number(lesson.id)
    const title = textIn(lesson, 'title', '课时标题', 100) ?? ''
    return {
      id: free.delete(sentId) ? sentId : 0,
      title,
      content: textIn(lesson, 'content', '课时内容', 20_000) ?? '',
      videoUrl: storedVideo(call, lesson.videoUrl, keptVideos, title ? `课时《${title}》的视频` : undefined),
      isFree: lesson.isFree === true,
    }
  }
  const sent = list(call.body, 'chapters').map((value) => asRecord(value, '章节'))
  // Before they are read, which takes long for a million.
  const count = sent.reduce((sum, chapter) => sum + list(chapter, 'lessons', []).length, 0)
  if (Math.max(sent.length, count) > mostLessons) throw badField('章节和课时', `各不能超过${mostLessons}个`)
  const chapters = sent.map((chapter): StoredChapter => ({
    title: textIn(chapter, 'title', '章节标题', 100) ?? '',
    lessons: listOf(chapter, 'lessons', lessonIn),
  }))
  // Nobody's place in a deleted lesson may come back with a new one.
  let last = before ? highestLesson(call.db, before) : 0
  for (const lesson of chapters.flatMap(({ lessons }) => lessons)) {
    if (lesson.id) continue
    // Saved again after a lost answer, a new lesson still has no number: its first coming must not count as deleted.
    const earlier = known.find((each) => free.has(each.id) && isSameLesson(each, lesson))
    lesson.id = earlier?.id ?? (last += 1)
    free.delete(lesson.id)
  }
  if (before && call.body.knownLessons !== undefined) {
    const seen = new Set(list(call.body, 'knownLessons').map(Number))
    keepUnseen(chapters, chaptersOf(before), (id) => free.has(id) && !seen.has(id))
  }
  return JSON.stringify(chapters)
}

/** Nobody can have deleted a lesson that he never saw: it came from another phone while this form lay open. */
function keepUnseen(chapters: StoredChapter[], before: StoredChapter[], isUnseen: (id: number) => boolean) {
  for (const { title, lessons } of before) {
    const unseen = lessons.filter(({ id }) => isUnseen(id))
    const chapter = chapters.find((each) => each.title === title)
    if (chapter) chapter.lessons.push(...unseen)
    else if (unseen.length) chapters.push({ title, lessons: unseen })
  }
}

/** Its writer may have corrected one of the two before he tried again. */
const isSameLesson = (one: StoredLesson, other: StoredLesson): boolean =>
  one.title === other.title || (one.videoUrl !== '' && one.videoUrl === other.videoUrl)

const highestLesson = (db: Database, course: CourseRow): number =>
  Math.max(
    0,
    ...lessonsOf(course).map(({ id }) => id),
    db
      .prepare('SELECT coalesce(max(lesson_id), 0) FROM course_progress WHERE course_id = ?')
      .pluck()
      .get(course.id) as number,
  )

/** What a form changes. Members that it doesn't send stay as they are. */
export function courseChanges(call: CourseCall, before?: CourseRow): Changes {
  const { body, db, user } = call
  const title = body.title === undefined && before ? undefined : filledIn(body, 'title', '课程标题', 100)
  const description = textIn(body, 'description', '课程简介', 20_000)
  refuseForbiddenWords(db, '课程', `${title ?? ''} ${description ?? ''}`, 'text')
  const category = text(body, 'category', undefined)
  if (category !== undefined && !Object.hasOwn(courseCategories, category)) throw badField('课程分类')
  const originalPrice = priceIn(body.originalPrice, '原价')
  const changes: Changes = changesIn({
    title,
    cover: pictureIn(call, body.cover, '课程封面', before?.cover),
    description: description === undefined ? undefined : (description ?? ''),
    category,
    price_cents: priceIn(body.price, '课程价格'),
    original_price_cents: originalPrice === undefined ? undefined : (originalPrice ?? 0),
    status: (wholeIn(body, 'status', '发布状态', 0, 2) ?? undefined) as CourseStatus | undefined,
    // Lecturers send it with their whole form, and can't change it.
    is_recommend:
      user().isAdmin && typeof body.isRecommend === 'boolean' ? (body.isRecommend ? 1 : 0) : undefined,
    chapters: chaptersIn(call, before),
  } satisfies { [Column in CourseColumn<keyof CourseFields>]: Changes[Column] })
  const { status, price_cents: price } = { ...before, ...changes }
  if (status === 1 && (price === null || price === undefined))
    throw new Refusal('发布前请填写课程价格，免费课程填 0')
  return changes
}
