// @vitest-environment node
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { events } from '@/host/events'
import { http } from '@/host/http'
import { useUserStore } from '@/stores/user'
import { currentAccountId, safeGet } from '@/utils/storage/safe-storage'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { apiClient } from './cloud-adapter'

const twoHoursMs = 2 * 60 * 60_000

let server: ApiServer
let sent: { method: string; url: URL }[]

function signIn() {
  const user = server.newUser()
  useUserStore().login({ ...user, userInfo: { id: user.id } })
  return user
}

/** Any call that needs a login. */
const sendEvent = (eventId: string) =>
  apiClient.callServerAPI('/product-events', { tool: 'bazi', event: 'ai_open', eventId })

const refreshes = () => sent.filter(({ url }) => url.pathname === '/api/auth/refresh').length

beforeAll(async () => {
  server = await startApiServer()
  http.intercept(({ method, url }) => sent.push({ method, url: new URL(url) }))
})
afterAll(() => server.close())

beforeEach(() => {
  sent = []
  openDeviceAt(server.url)
  setActivePinia(createPinia())
})

test('calls that meet an expired token together renew it once, and all succeed', async () => {
  signIn()
  server.passTime(twoHoursMs)
  const answers = await Promise.all(['1', '2', '3'].map(sendEvent))
  expect(answers.map(({ result }) => result.code)).toEqual([0, 0, 0])
  expect(refreshes()).toBe(1)
  expect(server.db.prepare('SELECT count(*) FROM product_events').pluck().get()).toBe(3)
})

test('a lost answer to a refresh doesn’t log out, even if the next try comes late', async () => {
  const { refreshToken } = signIn()
  await fetch(`${server.url}/api/auth/refresh`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refreshToken }),
  })
  server.passTime(twoHoursMs)
  expect((await sendEvent('late')).result.code).toBe(0)
})

test('a login that the server ended is over on the device too, and says so once', async () => {
  const expired = vi.fn()
  events.on('auth:expired', expired)
  const { id } = signIn()
  server.db.prepare('DELETE FROM logins WHERE user_id = ?').run(id)
  const answers = await Promise.all([sendEvent('1'), sendEvent('2')])
  expect(answers.map(({ result }) => result.code)).toEqual([401, 401])
  expect(expired).toHaveBeenCalledTimes(1)
  expect(currentAccountId()).toBe('guest')
  expect(safeGet('userInfo')).toBeUndefined()
  expect(useUserStore().isLoggedIn).toBe(false)
})

test('an answer for the account before is dropped', async () => {
  signIn()
  const call = sendEvent('first')
  signIn()
  expect((await call).result).toEqual({ code: 409, success: false, msg: '账号已切换', data: {} })
})

const requests = [
  [
    'course',
    'getComments',
    { courseId: 12, page: 1, tag: null },
    'GET /api/course/12/comments?courseId=12&page=1',
  ],
  ['book', 'delete', { bookId: 5, reason: 'x' }, 'DELETE /api/book/5'],
  ['community', 'getUserPosts', { id: 7 }, 'GET /api/community/user/7/posts?id=7'],
  // Ids come from links and push messages too.
  [
    'community',
    'likePost',
    { postId: '../../auth/logoff?x=' },
    'POST /api/community/posts/..%2F..%2Fauth%2Flogoff%3Fx%3D/like',
  ],
  ['community', 'likePost', { postId: '..' }, 'POST /api/community/posts//like'],
  ['community', 'likePost', { postId: '%2e%2e' }, 'POST /api/community/posts/%252e%252e/like'],
] as const
for (const [name, action, data, request] of requests)
  test(`${name}:${action} with ${JSON.stringify(data)} asks for ${request}`, async () => {
    await apiClient.callFunction({ name, data: { action, data } } as never)
    expect(sent.map(({ method, url }) => `${method} ${url.pathname}${url.search}`)).toEqual([request])
  })

test('whatever happens, a call answers', async () => {
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  expect((await apiClient.callFunction({ name: 'constructor', data: {} } as never)).result.code).toBe(-1)
  expect((await apiClient.callServerAPI('/nowhere', {}, 'GET')).result.code).toBe(404)
  openDeviceAt('http://127.0.0.1:1')
  expect((await apiClient.callServerAPI('/nowhere')).result).toMatchObject({ code: -1, msg: '网络请求失败' })
  expect(await apiClient.downloadBlob('/nowhere')).toMatchObject({ ok: false, statusCode: 0 })
  expect(await apiClient.uploadImage('nothing.png')).toBe('')
})
