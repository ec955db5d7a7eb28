import { asRecord, flag, isRecord, listOf, number, record, text } from '../read.ts'

/**
 * A class: lessons on a date, live or in a room. The server's spelling is mixed, and pages take it as it is.
 * "cancelled" reaches only whoever waits for his fee: for everybody else such a class doesn't exist.
 */
export type SessionStatus = 'enrolling' | 'full' | 'started' | 'finished' | 'cancelled'

export interface SessionLecturer {
  /** 0 when the class has none. */
  id: number
  name: string
  avatar_url: string
  title: string
  intro: string
  /** One a line. */
  credentials: string
  is_partner: boolean
}

export interface CourseSession {
  id: number
  title: string
  cover_url: string
  mode: 'online' | 'offline'
  status: SessionStatus
  start_time: string
  location: string
  /** 0: as many as come. */
  capacity: number
  enrolled_count: number
  /** Yuan. */
  price: number
  description: string
  enrolled: boolean
  /** The next three are "" for everybody but students, the lecturer and administrators. */
  notice: string
  live_url: string
  wechat_qr_url: string
  canRefund: boolean
  /** 0 for everybody but students. */
  orderId: number
  linkedCourse: { id: number; title: string; cover_url: string } | null
  lecturer: SessionLecturer | null
}

const statuses: string[] = ['enrolling', 'full', 'started', 'finished', 'cancelled'] satisfies SessionStatus[]

/** An unknown status reads as finished: then nobody pays for what may not take place. */
const statusOf = (status: string) => (statuses.includes(status) ? status : 'finished') as SessionStatus

export function readSession(answer: unknown): CourseSession {
  const raw = asRecord(answer)
  const lecturer = isRecord(raw.lecturer) ? raw.lecturer : null
  const linkedCourse = record(raw, 'linkedCourse', {})
  return {
    id: number(raw, 'id'),
    title: text(raw, 'title', ''),
    cover_url: text(raw, 'cover_url', ''),
    mode: raw.mode === 'offline' ? 'offline' : 'online',
    status: statusOf(text(raw, 'status', '')),
    start_time: text(raw, 'start_time', ''),
    location: text(raw, 'location', ''),
    capacity: number(raw, 'capacity', 0),
    enrolled_count: number(raw, 'enrolled_count', 0),
    price: number(raw, 'price', 0),
    description: text(raw, 'description', ''),
    enrolled: flag(raw, 'enrolled', false),
    notice: text(raw, 'notice', ''),
    live_url: text(raw, 'live_url', ''),
    wechat_qr_url: text(raw, 'wechat_qr_url', ''),
    canRefund: flag(raw, 'canRefund', false),
    orderId: number(raw, 'orderId', 0),
    linkedCourse: linkedCourse.id
      ? {
          id: number(linkedCourse, 'id'),
          title: text(linkedCourse, 'title', ''),
          cover_url: text(linkedCourse, 'cover_url', ''),
        }
      : null,
    lecturer: lecturer && {
      id: number(lecturer, 'id', 0),
      name: text(lecturer, 'name', ''),
      avatar_url: text(lecturer, 'avatar_url', ''),
      title: text(lecturer, 'title', ''),
      intro: text(lecturer, 'intro', ''),
      credentials: text(lecturer, 'credentials', ''),
      is_partner: flag(lecturer, 'is_partner', false),
    },
  }
}

/** Lists come as {list}, and begin with the viewer's own classes. */
export const readSessions = (answer: unknown): CourseSession[] =>
  listOf(asRecord(answer), 'list', readSession)
