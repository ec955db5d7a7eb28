// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { loadAreas } from '../frame/registry'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

/** Everything that costs money or is for students, each as number 1 of its kind, by somebody without a nickname. */
function addSecrets(): void {
  const { id } = server.newUser()
  const add = (sql: string) => server.db.prepare(sql.replaceAll('$user', String(id))).run()
  const lesson = {
    id: 1,
    title: '',
    content: 'SECRET',
    videoUrl: 'https://a.example/SECRET.mp4',
    isFree: false,
  }
  add(`UPDATE users SET phone = '13800137913' WHERE id = $user`)
  add(`INSERT INTO posts (user_id, is_case) VALUES ($user, 1)`)
  for (const [status, price] of Object.entries({ published: 990, pending: 0 }))
    add(`INSERT INTO post_versions (post_id, title, content, html, price_cents, status, reject_reason)
         VALUES (1, '', 'SECRET', '<p>SECRET</p>', ${price}, '${status}', 'SECRET')`)
  add(`INSERT INTO post_comments (post_id, user_id, content) VALUES (1, $user, '')`)
  add(`INSERT INTO likes (type, item_id, user_id) VALUES ('post', 1, $user)`)
  add(`INSERT INTO lecturers (user_id, name, is_pinned) VALUES ($user, '', 1)`)
  add(`INSERT INTO courses (user_id, title, price_cents, status, chapters)
       VALUES ($user, '', 990, 1, '${JSON.stringify([{ title: '', lessons: [lesson] }])}')`)
  add(`INSERT INTO course_sessions (user_id, title, price_cents, start_time, notice, live_url, wechat_qr)
       VALUES ($user, '', 990, 4e12, 'SECRET', 'SECRET', 'SECRET')`)
  add(`INSERT INTO books (user_id, title, price_cents, download_url, download_password)
       VALUES ($user, '', 990, 'SECRET', 'SECRET')`)
  add(`INSERT INTO announcements (title, content) VALUES ('', '')`)
  add(`INSERT INTO announcement_comments (announcement_id, user_id, content) VALUES (1, $user, '')`)
}

test('no address of the server gives a stranger what others pay for, nor the end of a phone', async () => {
  addSecrets()
  const stranger = server.as(server.newUser().accessToken)
  await stranger.post('/community/posts/1/favorite', { favorite: true })
  const routes = (await loadAreas()).flatMap((area) => area.routes).filter(({ method }) => method === 'GET')
  const answered: string[] = []
  for (const reader of [server.as(), stranger])
    for (const { path } of routes) {
      const answer = await reader.get(path.replace(/:\w+/g, '1'))
      expect(JSON.stringify(answer), path).not.toMatch(/SECRET|7913/)
      if (answer.code === 0) answered.push(path)
    }
  expect(answered).toEqual(
    expect.arrayContaining([
      '/community/posts/:postId',
      '/community/hot',
      '/user/favorites',
      '/course/:courseId',
      '/course-session/:id',
      '/lecturer/:id',
      '/book/:bookId',
      '/announcements/:id/comments',
    ]),
  )
})
