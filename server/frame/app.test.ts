// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { countSent } from './admission'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('nobody can write a line of his own into the log, or open a picture or a video by what stands in it', async () => {
  await fetch(`${server.url}/api/x%0AGET%20/api/user/profile%20200?token=secret`)
  for (const file of ['0f.png', 'video/482019-pass/0f.mp4']) await fetch(`${server.url}/api/uploads/${file}`)
  expect(server.logged).toEqual([
    expect.stringMatching(/^GET \/api\/x%0AGET%20\/api\/user\/profile%20200 404 [\d.]+ ms$/),
    expect.stringMatching(/^GET \/api\/uploads\/… 404/),
    expect.stringMatching(/^GET \/api\/uploads\/… 4\d\d/),
  ])
})

test('an upload with a login that has ended hears so, and one without a login isn’t read', async () => {
  const body = { records: [], text: 'x'.repeat(5_000_000) }
  for (const [token, word] of [
    ['a.b.c', '令牌'],
    [undefined, '登录'],
  ])
    expect(await server.as(token).post('/paipan/history-sync', body)).toMatchObject({
      status: 401,
      msg: expect.stringContaining(word!),
    })
})

test('no account fills the disk in a day; the next day it goes on', () => {
  const day = 86_400_000
  countSent('user 0', 400_000_000, day)
  countSent('user 00', 400_000_000, day)
  expect(() => countSent('user 0', 200_000_000, day + 1)).toThrow('今天上传的内容太多')
  countSent('user 0', 200_000_000, 2 * day)
})

test('a large body may hold brackets in its texts, but not inside each other without end', async () => {
  const ask = (more: object) =>
    server.as().post('/compute/calendar', { action: 'day', date: { year: 2024, month: 2, day: 10 }, ...more })
  const brackets = '"[{\\'.repeat(100_000)
  expect((await ask({ matter: brackets })).status).toBe(200)
  let deep: unknown[] = []
  for (let level = 0; level < 200; level += 1) deep = [deep]
  expect(await ask({ matter: brackets, deep })).toMatchObject({
    status: 400,
    msg: expect.stringContaining('JSON'),
  })
})
