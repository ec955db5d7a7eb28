// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { createStandIns } from './stand-ins'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('no page can frame the review desk or the text messages; the app frames payment and 微信', async () => {
  const mayFrame = async (path: string) =>
    !(await server.standIns(path)).headers.get('content-security-policy')?.includes("frame-ancestors 'none'")
  const paths = ['/', '/review', '/messages', '/pay', '/pay/1', '/weixin']
  expect(await Promise.all(paths.map(mayFrame))).toEqual([false, false, false, true, true, true])
})

const sentOn = [
  ['a client’s address', { 'x-forwarded-for': '192.0.2.1' }],
  ['its own name', { via: '1.1 proxy' }],
  ['the host that was asked', { host: 'example.com' }],
  ['a host without the desk’s port', { host: '127.0.0.1' }],
] as const
for (const [what, headers] of sentOn)
  test(`the desk refuses what a proxy sends on with ${what}`, async () => {
    expect((await server.standIns('/review', { headers })).status).toBe(403)
  })

test('the desk refuses what a proxy sends on without a word, and takes what a browser asks', async () => {
  const desk = await createStandIns(5181, { db: server.db, appOrigins: [], deskAlone: true })
  const statusOf = async (connection?: string) => {
    const headers = { host: '127.0.0.1:5181', ...(connection && { connection }) }
    return (await desk.request('http://127.0.0.1:5181/review', { headers }, { incoming: { headers } })).status
  }
  // As nginx asks by itself, since 1.29.7 and before; and Chromium.
  expect(await Promise.all([undefined, 'close', 'keep-alive'].map(statusOf))).toEqual([403, 403, 200])
})

test('without stand-ins the desk is still there, and nothing else', async () => {
  const desk = await createStandIns(5181, { db: server.db, appOrigins: [], deskAlone: true })
  const statusOf = async (path: string) =>
    (await desk.request(`http://127.0.0.1:5181${path}`, { headers: { host: '127.0.0.1:5181' } })).status
  expect(await Promise.all(['/review', '/messages', '/pay', '/weixin'].map(statusOf))).toEqual([
    200, 404, 404, 404,
  ])
})
