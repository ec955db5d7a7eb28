import { readCouponTickets } from '@contracts/community/coupon'
import { readCourseCards, readCourseDetail } from '@contracts/community/course'
import { readSession, readSessions } from '@contracts/community/course-session'
import { readLecturerCourses, readLecturerPage, readLecturerWall } from '@contracts/community/lecturer'
import { answerTo } from '@/services/api/answer-to'
import { requireAnswer } from '@/services/api/ask-server'
import { pathSegment } from '@/services/api/api-base'
import { apiClient, type ApiResult } from '@/services/api/cloud-adapter'

/** Courses, classes, lecturers and tickets. Each call rejects as `answerTo` says. */

type Ask = () => Promise<ApiResult>

const at =
  (path: string): Ask =>
  () =>
    apiClient.callServerAPI(path, {}, 'GET')

export const fetchCourses = () => requireAnswer('course', 'getList', readCourseCards, {})
export const fetchCourse = (courseId: string) =>
  requireAnswer('course', 'getDetail', readCourseDetail, { courseId })

/** One's own classes come first. */
export const fetchSessions = () => answerTo(at('/course-session/list'), readSessions)
export const fetchSession = (id: string) => answerTo(at(`/course-session/${pathSegment(id)}`), readSession)

export const fetchLecturerWall = () => answerTo(at('/lecturer/wall'), readLecturerWall)
export const fetchLecturerCourses = () => answerTo(at('/lecturer/courses'), readLecturerCourses)
export const fetchLecturer = (id: string) => answerTo(at(`/lecturer/${pathSegment(id)}`), readLecturerPage)

export const fetchTickets = () => answerTo(at('/coupon/tickets'), readCouponTickets)
