import { asRecord, isRecord, listOf, number } from '../read.ts'
import { figure, members, needed, oneOf, words, yes, type Of } from '../shape.ts'

/**
 * A class: lessons on a date, live or in a room. The server's spelling is mixed, and pages take it as it is.
 * "cancelled" reaches only whoever waits for his fee: for everybody else such a class doesn't exist.
 */
export type SessionStatus = 'enrolling' | 'full' | 'started' | 'finished' | 'cancelled'

const statuses: string[] = ['enrolling', 'full', 'started', 'finished', 'cancelled'] satisfies SessionStatus[]

/** An unknown status reads as finished: then nobody pays for what may not take place. */
const readStatus = (status: unknown) =>
  (statuses.includes(status as string) ? status : 'finished') as SessionStatus

const readSessionLecturer = members({
  /** 0 when the class has none. */
  id: figure,
  name: words,
  avatar_url: words,
  title: words,
  intro: words,
  /** One a line. */
  credentials: words,
  is_partner: yes,
})

export type SessionLecturer = Of<typeof readSessionLecturer>

const readLinkedCourse = members({ id: needed(number), title: words, cover_url: words })

export const readSession = members({
  id: needed(number),
  title: words,
  cover_url: words,
  mode: oneOf('offline', 'online'),
  status: readStatus,
  start_time: words,
  location: words,
  /** 0: as many as come. */
  capacity: figure,
  enrolled_count: figure,
  /** Yuan. */
  price: figure,
  description: words,
  enrolled: yes,
  /** The next three are "" for everybody but students, the lecturer and administrators. */
  notice: words,
  live_url: words,
  wechat_qr_url: words,
  canRefund: yes,
  /** 0 for everybody but students. */
  orderId: figure,
  linkedCourse: (course) => (isRecord(course) && course.id ? readLinkedCourse(course) : null),
  lecturer: (lecturer) => (isRecord(lecturer) ? readSessionLecturer(lecturer) : null),
})

export type CourseSession = Of<typeof readSession>

/** Lists come as {list}, and begin with the viewer's own classes. */
export const readSessions = (answer: unknown): CourseSession[] =>
  listOf(asRecord(answer), 'list', readSession)
