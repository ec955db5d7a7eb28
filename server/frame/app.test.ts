// @vitest-environment node
import { Agent, request } from 'node:http'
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

test('a body may hold brackets in its texts, but not inside each other without end', async () => {
  const ask = (more: object) =>
    server.as().post('/compute/calendar', { action: 'day', date: { year: 2024, month: 2, day: 10 }, ...more })
  const brackets = Array.from({ length: 300 }, () => '"[{\\'.repeat(100))
  expect((await ask({ brackets })).status).toBe(200)
  let deep: unknown[] = []
  for (let level = 0; level < 200; level += 1) deep = [deep]
  for (const more of [{ brackets, deep }, { deep }])
    expect(await ask(more)).toMatchObject({ status: 400, msg: expect.stringContaining('JSON') })
})

test('after a body that is too large the next request on its way is answered too', async () => {
  const agent = new Agent({ keepAlive: true, maxSockets: 1 })
  const ask = (method: string, path: string, body = '') =>
    new Promise<number | undefined>((done, fail) => {
      const headers = { 'Content-Type': 'application/json', 'Content-Length': body.length }
      request(`${server.url}/api${path}`, { method, agent, headers }, (response) =>
        response.resume().on('end', () => done(response.statusCode)),
      )
        .on('error', fail)
        .end(body)
    })
  const tooLarge = ask('POST', '/compute/calendar', 'x'.repeat(3_000_000))
  expect(await Promise.all([tooLarge, ask('GET', '/settings/tool-visibility')])).toEqual([413, 200])
  agent.destroy()
})

// Each took the server 0.1 to 16 seconds.
const longTexts: [path: string, body: object][] = [
  ['/compute/naming', { action: 'analyze', originalName: '王'.repeat(60_000) }],
  ['/compute/sanshi', { matter: '问'.repeat(200_000) }],
  ['/compute/tarot', { action: 'draw', cards: [{ ['x'.repeat(600_000)]: 1 }] }],
  ['/astrology/compare', { people: [{ name: 'x'.repeat(30_000) }, { name: 'y' }] }],
]
for (const [path, body] of longTexts)
  test(`${path} refuses a text without an end`, async () => {
    // The first question loads the method, which takes a busy machine long enough by itself.
    await server.as().post(path, {})
    const began = performance.now()
    const { status, msg } = await server.as().post(path, body)
    expect([status, msg]).toEqual([400, expect.stringContaining('个字')])
    expect(performance.now() - began).toBeLessThan(1000)
  })
