import { asRecord, flag, isRecord, listOf, number } from '../read.ts'
import { figure, many, members, needed, words, yes, type Of } from '../shape.ts'
import { readSession } from './course-session.ts'

const profile = {
  name: words,
  avatar_url: words,
  title: words,
  intro: words,
  /** One a line. */
  credentials: words,
  contact: words,
}

const lecturer = {
  ...profile,
  id: needed(number),
  is_pinned: yes,
  is_partner: yes,
  /** "" when he has never had a place on the wall. */
  featured_until: words,
}

export const readLecturer = members(lecturer)

export type Lecturer = Of<typeof readLecturer>
/** What a lecturer writes about himself. */
export type LecturerProfile = Pick<Lecturer, keyof typeof profile>
/** On the wall. */
export type LecturerCard = Omit<Lecturer, 'credentials' | 'contact' | 'is_partner' | 'featured_until'>

const readLecturerCourse = members({
  id: needed(number),
  title: words,
  cover_url: words,
  /** Lessons. */
  chapter_count: figure,
  student_count: figure,
  price: figure,
  lecturer: members({ name: words, title: words }),
})

/** In the carousel and on a lecturer's page. */
export type LecturerCourse = Of<typeof readLecturerCourse>

/** Of GET /lecturer/:id. */
export const readLecturerPage = members({
  ...lecturer,
  sessions: many(readSession),
  courses: many(readLecturerCourse),
})

export type LecturerPage = Of<typeof readLecturerPage>

/** What a place on the wall costs, and what lecturers get of sales. */
export interface LecturerRecruit {
  enabled: boolean
  /** Yuan for `days`. */
  price: number
  days: number
  maxMonths: number
  courseShareRate: number
  sessionShareRate: number
}

export const usualRecruit: LecturerRecruit = {
  enabled: true,
  price: 999,
  days: 30,
  maxMonths: 12,
  courseShareRate: 0.7,
  sessionShareRate: 0.7,
}

/** Of GET /lecturer/courses. */
export const readLecturerCourses = (answer: unknown): LecturerCourse[] =>
  listOf(asRecord(answer), 'list', readLecturerCourse)

/** Terms that an answer doesn't name stay as they were. */
export function readRecruit(value: unknown, known = usualRecruit): LecturerRecruit {
  const raw = isRecord(value) ? value : {}
  return {
    enabled: flag(raw, 'enabled', known.enabled),
    price: number(raw, 'price', known.price),
    days: number(raw, 'days', known.days),
    maxMonths: number(raw, 'maxMonths', known.maxMonths),
    courseShareRate: number(raw, 'courseShareRate', known.courseShareRate),
    sessionShareRate: number(raw, 'sessionShareRate', known.sessionShareRate),
  }
}

/** Of GET /lecturer/wall. */
export const readLecturerWall = (answer: unknown): { list: LecturerCard[]; recruit: LecturerRecruit } => ({
  list: listOf(asRecord(answer), 'list', readLecturer),
  recruit: readRecruit(asRecord(answer).recruit),
})

/** Of GET /lecturer/me. */
export const readOwnLecturer = members({
  lecturer: readLecturer,
  /** His place on the wall is running. */
  featured: yes,
  recruit: (terms) => readRecruit(terms),
})

export type OwnLecturer = Of<typeof readOwnLecturer>
