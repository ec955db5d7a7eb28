// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { refreshPublicConfig } from './public-config'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { safeRemove, safeSet, bumpAccountEpoch } from '@/utils/storage/safe-storage'
import { getSupportRoute, pollSupportUnread, supportUnreadState } from './support-unread'

let server: ApiServer
const modal = vi.fn(async (_options: object) => ({ confirm: true, cancel: false }))
const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
const top = vi.spyOn(pages, 'top')

/** What the user is told by the next poll. */
async function news() {
  modal.mockClear()
  await pollSupportUnread()
  return modal.mock.calls.map(([options]) => options)
}

function signIn(user: { id: number; accessToken: string }) {
  bumpAccountEpoch()
  safeSet('access_token', user.accessToken)
  safeSet('userInfo', { id: user.id })
}

beforeAll(async () => {
  server = await startApiServer()
  useFake(feedback, { modal })
  openDeviceAt(server.url)
  await refreshPublicConfig({ force: true })
})
afterAll(() => server.close())

test('a reply is told once, not to somebody who is reading, and anew after a change of accounts', async () => {
  const [user, agent] = [server.newUser(), server.newUser()]
  server.db.prepare('UPDATE users SET is_agent = 1 WHERE id = ?').run(agent.id)
  const write = (by: typeof user, path: string) =>
    server.as(by.accessToken).post(path, { type: 'text', content: '你好' })
  await write(user, '/support/messages')
  const reply = () => write(agent, '/support/agent/conversations/1/messages')

  signIn(user)
  expect(await news()).toEqual([])
  await reply()
  expect(await news()).toMatchObject([{ title: '客服发来消息', content: '你有 1 条未读消息' }])
  expect(open).toHaveBeenLastCalledWith('/pages/support/chat')
  expect(await news()).toEqual([])
  await reply()
  top.mockReturnValue({ route: 'pages/support/chat' } as OpenPage)
  expect(await news()).toEqual([])
  top.mockReturnValue(undefined)
  expect(await news()).toEqual([])

  signIn(agent)
  expect(await news()).toMatchObject([{ title: '收到用户新消息', content: '1 个会话有未读消息' }])
  expect([getSupportRoute(), supportUnreadState.unread]).toEqual(['/pages/support/inbox', 1])
  signIn(user)
  expect(getSupportRoute()).toBe('/pages/support/chat')
  expect(await news()).toMatchObject([{ content: '你有 2 条未读消息' }])
})

test('for a guest nothing waits, and nobody is asked', async () => {
  for (const key of ['access_token', 'userInfo']) safeRemove(key)
  const sent = vi.fn()
  const stop = http.intercept(sent)
  await pollSupportUnread()
  stop()
  expect(sent).not.toHaveBeenCalled()
  expect(supportUnreadState).toEqual({ agent: false, unread: 0, conversations: 0, latestId: 0 })
})
