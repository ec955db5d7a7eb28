import type { Database } from 'better-sqlite3'
import { randomBytes } from 'node:crypto'
import { copyFileSync, mkdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { videoFolder } from '../media/videos.ts'

const films = fileURLToPath(new URL('./lessons/', import.meta.url))

interface SampleLesson {
  film: string
  title: string
  isFree?: boolean
}

const courses: {
  title: string
  description: string
  cents: number
  chapter: string
  lessons: SampleLesson[]
}[] = [
  {
    title: '【示例】天干地支入门',
    description: '两节短课，认识十天干和十二地支各属哪一行。免费观看，字幕可以随时开关。',
    cents: 0,
    chapter: '第1章 干支',
    lessons: [
      { film: 'stems', title: '十天干' },
      { film: 'branches', title: '十二地支' },
    ],
  },
  {
    title: '【示例】五行生克',
    description: '看懂五行怎样相生、怎样相克。第一节可以试看，第二节购买后观看。',
    cents: 1_00,
    chapter: '第1章 生与克',
    lessons: [
      { film: 'begetting', title: '五行相生', isFree: true },
      { film: 'curbing', title: '五行相克' },
    ],
  },
]

const dayMs = 86_400_000

export function add(db: Database, lecturerId: number, now: number): void {
  db.prepare(
    `INSERT INTO lecturers (user_id, name, title, intro, credentials, contact, is_pinned)
     VALUES (?, '示例讲师', '演示账号', ?, ?, ?, 1)`,
  ).run(
    lecturerId,
    '这是一位虚构的讲师，用来演示讲师主页、课程和班期的样子。',
    '示例资历：每行写一条\n示例资历：按顺序显示',
    '示例联系方式，无需添加',
  )

  const addCourse = db.prepare(
    `INSERT INTO courses (user_id, title, description, category, price_cents, status, chapters, created_at)
     VALUES (?, ?, ?, 'bazi', ?, 1, ?, ?)`,
  )
  for (const { title, description, cents, chapter, lessons } of courses) {
    const stored = lessons.map((lesson, at) => ({
      id: at + 1,
      title: lesson.title,
      content: '',
      videoUrl: addFilm(db, lecturerId, lesson.film, now),
      isFree: lesson.isFree ?? false,
    }))
    addCourse.run(
      lecturerId,
      title,
      description,
      cents,
      JSON.stringify([{ title: chapter, lessons: stored }]),
      now,
    )
  }

  const addClass = db.prepare(
    `INSERT INTO course_sessions (user_id, title, mode, start_time, location, capacity, price_cents, description, notice)
     VALUES (?, ?, ?, ?, ?, ?, 100, ?, ?)`,
  )
  const description = '这是一个演示班期，不会真的开课。可以用来试报名、付款和 开课前退款。'
  const notice = '报名成功后，学员在这里看到开课通知。'
  const [soon, later] = [14, 30].map((days) => Math.floor(now / dayMs + days) * dayMs + 11.5 * 3_600_000)
  addClass.run(lecturerId, '【示例】线上直播班：六爻基础', 'online', soon, '', 0, description, notice)
  addClass.run(
    lecturerId,
    '【示例】线下小班：罗盘入门',
    'offline',
    later,
    '示例教室',
    12,
    description,
    notice,
  )
}

/** Each copy has a name of its own, like any video that somebody sent. */
function addFilm(db: Database, userId: number, film: string, now: number): string {
  const key = randomBytes(16).toString('hex')
  mkdirSync(videoFolder(db), { recursive: true })
  for (const type of ['mp4', 'srt'])
    copyFileSync(join(films, `${film}.${type}`), join(videoFolder(db), `${key}.${type}`))
  db.prepare('INSERT INTO videos (name, user_id, bytes, created_at) VALUES (?, ?, ?, ?)').run(
    `${key}.mp4`,
    userId,
    statSync(join(films, `${film}.mp4`)).size,
    now,
  )
  return `${key}.mp4`
}
