import type { OnceMade } from '../call-fields.ts'
import { asRecord, flag, isRecord, list, listOf, number, record, text, type JsonRecord } from '../read.ts'

/** What a course teaches, in the order of the choice. */
export const courseCategories = {
  bazi: '八字命理',
  qimen: '奇门遁甲',
  meihua: '梅花易数',
  liuyao: '六爻预测',
  fengshui: '风水堪舆',
  other: '其他',
} as const

export type CourseCategory = keyof typeof courseCategories

/** 0 draft, 1 published, 2 off the shelf: whoever bought it goes on learning. */
export type CourseStatus = 0 | 1 | 2

// What the server sends. A course leaves it in three forms, and what it calls a chapter in lists and on the course's
// page is a lesson: only the form of its lecturer knows real chapters.

/** In lists. */
export interface CourseCardAnswer {
  id: number
  title: string
  description: string
  cover_url: string
  /** Lessons. */
  chapter_count: number
  student_count: number
  /** Yuan. */
  price: number
  category: string
}

export interface LessonAnswer {
  id: number
  title: string
  is_free: boolean
  view_count: number
  /** "" where somebody may not watch. */
  video_url: string
  content: string
}

/** On the course's own page. */
export interface CoursePageAnswer extends CourseCardAnswer {
  /** The whole introduction. */
  content: string
  original_price: number
  teacher: { nick_name: string }
  /** Also for its lecturer, for administrators and for students of the class that it records. */
  hasPurchased: boolean
  /** The lessons of all chapters. */
  chapters: LessonAnswer[]
}

/** As its lecturer writes it. */
export interface CourseFields {
  title: string
  cover: string
  description: string
  category: string
  /** Null until somebody has decided it; 0 is free. */
  price: number | null
  originalPrice: number
  status: CourseStatus
  /** Only administrators change it. */
  isRecommend: boolean
  chapters: CourseChapter[]
}

/** In the hands of whoever keeps it. */
export interface CourseFormAnswer extends CourseFields {
  id: number
  chapterCount: number
  studentCount: number
}

export interface ManagedCoursesAnswer {
  list: CourseFormAnswer[]
  /** Only administrators decide what is recommended. */
  canRecommend: boolean
}

export interface CourseChapter {
  title: string
  lessons: CourseFormLesson[]
}

export interface CourseFormLesson {
  /** Absent for a new one. It must come back, since learners' places hang on it. */
  id?: number
  title: string
  content: string
  /** Of an uploaded video, or a link. */
  videoUrl: string
  isFree: boolean
  viewCount: number
}

interface OfCourse {
  courseId: number | string
}

export interface CourseCalls {
  getList: object
  getMyPurchasedCourses: object
  getDetail: OfCourse
  /** `progress` is the lesson's place in the course, from 1. */
  updateProgress: OfCourse & { lessonId: number; progress: number }
  adminList: object
  adminCreate: CourseFields & OnceMade
  /** With `knownLessons`, the lessons that the form began with, others stay that have come since. */
  adminUpdate: Partial<CourseFields> & OfCourse & { knownLessons?: (number | undefined)[] }
  adminDelete: OfCourse
}

export interface PurchasedCourseRow {
  Course: CourseCardAnswer
  /** Yuan. 0 for the recording of a class that was paid for. */
  price_paid: number
  created_at: string
}

// What pages get.

export interface CourseCard {
  id: number
  title: string
  description: string
  coverUrl: string
  lessons: number
  students: number
  price: number
  category: string
}

function toCourseCard(value: unknown): CourseCard {
  const raw = asRecord(value, 'course')
  return {
    id: number(raw, 'id'),
    title: text(raw, 'title', ''),
    description: text(raw, 'description', ''),
    coverUrl: text(raw, 'cover_url', ''),
    lessons: number(raw, 'chapter_count', 0),
    students: number(raw, 'student_count', 0),
    price: number(raw, 'price', 0),
    category: text(raw, 'category', ''),
  }
}

export const readCourseCards = (answer: unknown): CourseCard[] =>
  listOf(asRecord(answer), 'list', toCourseCard)

export interface CourseLesson {
  id: number
  title: string
  isFree: boolean
  videoUrl: string
  content: string
  viewCount: number
}

export interface CourseDetail {
  id: number
  title: string
  cover: string
  teacherName: string
  lessonCount: number
  studentCount: number
  price: number
  originalPrice: number
  description: string
  content: string
  isPurchased: boolean
  lessons: CourseLesson[]
}

const readLesson = (value: unknown): CourseLesson => {
  const raw = asRecord(value, 'lessons')
  return {
    id: number(raw, 'id'),
    title: text(raw, 'title', ''),
    isFree: flag(raw, 'isFree', false),
    videoUrl: text(raw, 'videoUrl', ''),
    content: text(raw, 'content', ''),
    viewCount: number(raw, 'viewCount', 0),
  }
}

/** Reads what the client's "course:getDetail" answers. */
export function readCourseDetail(answer: unknown): CourseDetail {
  const raw = asRecord(answer)
  return {
    id: number(raw, 'id'),
    title: text(raw, 'title', ''),
    cover: text(raw, 'cover', ''),
    teacherName: text(raw, 'teacherName', ''),
    lessonCount: number(raw, 'lessonCount', 0),
    studentCount: number(raw, 'studentCount', 0),
    price: number(raw, 'price', 0),
    originalPrice: number(raw, 'original_price', 0),
    description: text(raw, 'description', ''),
    content: text(raw, 'content', ''),
    isPurchased: flag(raw, 'isPurchased', false),
    lessons: list(raw, 'chapters', []).flatMap((chapter) => listOf(asRecord(chapter), 'lessons', readLesson)),
  }
}

const readChapter = (value: unknown): CourseChapter => {
  const raw = isRecord(value) ? value : {}
  return { title: text(raw, 'title', ''), lessons: listOf(raw, 'lessons', readLesson) }
}

const statusIn = (raw: JsonRecord): CourseStatus => {
  const status = number(raw, 'status', 0)
  return status === 1 || status === 2 ? status : 0
}

/** The courses that somebody may change, with all that the form needs. */
export const readManagedCourses = (answer: unknown): ManagedCoursesAnswer => ({
  canRecommend: flag(asRecord(answer), 'canRecommend', false),
  list: listOf(asRecord(answer), 'list', (value) => {
    const raw = asRecord(value, 'course')
    return {
      id: number(raw, 'id'),
      title: text(raw, 'title', ''),
      cover: text(raw, 'cover', ''),
      description: text(raw, 'description', ''),
      category: text(raw, 'category', ''),
      price: raw.price === null ? null : number(raw, 'price', 0),
      originalPrice: number(raw, 'originalPrice', 0),
      status: statusIn(raw),
      isRecommend: flag(raw, 'isRecommend', false),
      chapterCount: number(raw, 'chapterCount', 0),
      studentCount: number(raw, 'studentCount', 0),
      chapters: listOf(raw, 'chapters', readChapter),
    }
  }),
})

export interface PurchasedCourse {
  id: number
  title: string
  description: string
  coverUrl: string
  lessons: number
  /** Yuan, as paid. */
  price: number
  createTime: string
}

export const readPurchasedCourses = (answer: unknown): PurchasedCourse[] =>
  listOf(asRecord(answer), 'list', (each) => {
    const row = asRecord(each)
    const { id, title, description, coverUrl, lessons } = toCourseCard(record(row, 'Course'))
    return {
      id,
      title,
      description,
      coverUrl,
      lessons,
      price: number(row, 'price_paid', 0),
      createTime: text(row, 'created_at', ''),
    }
  })
