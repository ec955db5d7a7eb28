// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readSupportConversations, readSupportMessages } from '../../contracts/account/support'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'
import { eraseAccount } from '../accounts/merge'
import { loadAreas } from '../frame/registry'

let server: ApiServer
let agent: ApiCaller
beforeAll(async () => {
  server = await startApiServer()
  const { id, accessToken } = server.newUser()
  server.db.prepare('UPDATE users SET is_agent = 1 WHERE id = ?').run(id)
  agent = server.as(accessToken)
})
afterAll(() => server.close())

const newUser = () => server.as(server.newUser().accessToken)
const write = (user: ApiCaller, content: string) => user.post('/support/messages', { type: 'text', content })
const inbox = async (status = 'open') =>
  readSupportConversations((await agent.get(`/support/agent/conversations?status=${status}`)).data).list

test('a question is answered, read and marked as handled; the next line opens it again', async () => {
  const { id: userId, accessToken } = server.newUser()
  const user = server.as(accessToken)
  expect((await write(user, '充值没有到账')).data).toMatchObject({ senderType: 'user' })
  const { id, agentUnread, user: asker } = (await inbox())[0]!
  expect(agentUnread).toBe(1)
  expect(asker).toMatchObject({ id: userId, nickName: expect.stringMatching(/^易友 /) })
  const own = `/support/agent/conversations/${id}`
  expect((await agent.post(`${own}/close`)).code).not.toBe(0)

  expect(readSupportMessages((await agent.get(`${own}/messages`)).data).list).toMatchObject([
    { content: '充值没有到账' },
  ])
  const before = (await agent.get('/support/agent/unread')).data
  // A colleague's answer is no news for agents, nor the user's own line for him.
  const reply = (await agent.post(`${own}/messages`, { type: 'text', content: '请稍等', senderType: 'user' }))
    .data
  expect(reply.senderType).toBe('agent')
  expect((await agent.get('/support/agent/unread')).data).toEqual(before)
  expect((await user.get('/support/unread')).data).toEqual({ unread: 1, latestId: reply.id })
  expect(readSupportMessages((await user.get('/support/messages')).data).list).toHaveLength(2)
  expect((await user.get('/support/unread')).data).toEqual({ unread: 0, latestId: reply.id })

  expect((await agent.post(`${own}/close`)).code).toBe(0)
  expect(await inbox('closed')).toMatchObject([{ id, lastSender: 'agent', lastMessagePreview: '请稍等' }])
  await write(user, '到账了，谢谢')
  expect(await inbox()).toMatchObject([{ id, agentUnread: 1 }])
})

test('lines that come while nobody looks arrive in order and without a gap', async () => {
  const user = newUser()
  for (let number = 1; number <= 12; number++) await write(user, String(number))
  const page = async (query: string) => {
    const { list, hasMore } = readSupportMessages((await user.get(`/support/messages?limit=5&${query}`)).data)
    return {
      texts: list.map(({ content }) => Number(content)),
      first: list[0]?.id,
      last: list.at(-1)?.id,
      hasMore,
    }
  }
  const newest = await page('')
  expect(newest).toMatchObject({ texts: [8, 9, 10, 11, 12], hasMore: true })
  const older = await page(`beforeId=${newest.first}`)
  expect(older).toMatchObject({ texts: [3, 4, 5, 6, 7], hasMore: true })
  expect(await page(`beforeId=${older.first}`)).toMatchObject({ texts: [1, 2], hasMore: false })
  const next = await page('afterId=0')
  expect(next.texts).toEqual([1, 2, 3, 4, 5])
  expect((await page(`afterId=${next.last}`)).texts).toEqual([6, 7, 8, 9, 10])
})

test('who waits unread comes first, whoever wrote last', async () => {
  const [waiting, answered] = [newUser(), newUser()]
  await write(waiting, '等待中')
  await write(answered, '已看过')
  const seen = (await inbox()).find(({ lastMessagePreview }) => lastMessagePreview === '已看过')!
  await agent.get(`/support/agent/conversations/${seen.id}/messages`)
  const order = (await inbox()).map(({ lastMessagePreview }) => lastMessagePreview)
  expect(order.indexOf('等待中')).toBeLessThan(order.indexOf('已看过'))
})

test('only agents see other people’s conversations, and pictures must be one’s own uploads', async () => {
  const user = newUser()
  await write(user, '你好')
  const { id } = (await inbox())[0]!
  const refused = [
    user.get('/support/agent/conversations'),
    user.get('/support/agent/unread'),
    user.get(`/support/agent/conversations/${id}/messages`),
    user.post(`/support/agent/conversations/${id}/messages`, { type: 'text', content: '我是客服' }),
    user.post(`/support/agent/conversations/${id}/close`),
  ]
  for (const answer of await Promise.all(refused)) expect(answer.status).toBe(403)
  const picture = { type: 'image', content: 'https://elsewhere.example/x.png' }
  expect((await user.post('/support/messages', picture)).status).toBe(400)
})

test('a picture that an agent has sent stays with the user when the agent deletes his account', async () => {
  const user = newUser()
  await write(user, '在哪里充值？')
  const { id: conversation } = (await inbox())[0]!
  const leaving = server.newUser()
  server.db.prepare('UPDATE users SET is_agent = 1 WHERE id = ?').run(leaving.id)
  const keep = server.db.prepare('INSERT INTO uploads (name, user_id, created_at, bytes) VALUES (?, ?, 0, 1)')
  for (const name of ['sent.png', 'own.png']) keep.run(name, leaving.id)
  const sent = await server
    .as(leaving.accessToken)
    .post(`/support/agent/conversations/${conversation}/messages`, {
      type: 'image',
      content: '/api/uploads/sent.png',
    })
  expect(sent.code).toBe(0)
  eraseAccount(server.db, await loadAreas(), leaving.id)
  expect(server.db.prepare('SELECT name FROM uploads').pluck().all()).toEqual(['sent.png'])
})
