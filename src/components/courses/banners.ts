import type { CourseSession, SessionStatus } from '@contracts/community/course-session'
import type { LecturerCourse } from '@contracts/community/lecturer'

export interface CourseBanner {
  key: string
  url: string
  cover: string
  title: string
  /** Who teaches. */
  sub: string
  tags: string[]
  /** The viewer has signed up. */
  isOwn: boolean
}

export const sessionUrl = (id: number) => `/pages/course-session/session-detail?id=${id}`
export const courseUrl = (id: number | string) => `/pages/course-detail/course-detail?id=${id}`

export const modeText = ({ mode }: Pick<CourseSession, 'mode'>) =>
  mode === 'offline' ? '线下面授' : '线上直播'

/** What invites people, and students of the class. */
export const statusTexts: Record<SessionStatus, string> = {
  enrolling: '火热报名中',
  full: '已满员 即将开课',
  started: '已开课',
  finished: '已结课',
  cancelled: '已取消',
}

/** For whoever waits for his fee. */
export const cancelledText = ({ price }: Pick<CourseSession, 'price'>): string =>
  price > 0 ? '已取消，报名费将原路退回' : '已取消'

export function sessionEnrollText({
  capacity,
  enrolled_count: count,
}: Pick<CourseSession, 'capacity' | 'enrolled_count'>): string {
  if (capacity > 0) return `已报名 ${count}/${capacity}`
  return count > 0 ? `已报名 ${count} 人` : ''
}

const teacherOf = (lecturer: { name: string; title: string } | null) =>
  [lecturer?.name, lecturer?.title].filter(Boolean).join(' · ')

const mostSessions = 5
const mostBanners = 8

/** Classes first. One's own never fall off the end: this is where a student finds them again. */
export function bannersOf(sessions: CourseSession[], courses: LecturerCourse[]): CourseBanner[] {
  // A finished class whose fee can still go back has its button on its page alone.
  const running = sessions.filter(
    ({ status, canRefund }) => !['finished', 'cancelled'].includes(status) || canRefund,
  )
  return [
    ...running
      .filter(({ enrolled }, at) => enrolled || at < mostSessions)
      .map((session) => ({
        key: `s${session.id}`,
        url: sessionUrl(session.id),
        cover: session.cover_url,
        title: session.title,
        sub: teacherOf(session.lecturer),
        tags: [modeText(session), statusTexts[session.status], sessionEnrollText(session)].filter(Boolean),
        isOwn: session.enrolled,
      })),
    ...courses.map((course) => ({
      key: `c${course.id}`,
      url: courseUrl(course.id),
      cover: course.cover_url,
      title: course.title,
      sub: teacherOf(course.lecturer),
      tags: ['名师好课', course.student_count > 0 ? `${course.student_count} 人已报名` : '火热报名中'],
      isOwn: false,
    })),
  ].slice(0, mostBanners)
}
