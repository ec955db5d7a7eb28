// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { buy } from '../../tests/support/buying'
import { addSamples, removeSamples } from './samples'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

test('samples come and go; what somebody bought stays with him', async () => {
  const guest = server.as()
  const lists = ['/community/case-market', '/book/list', '/announcements'] as const
  const titles = async () =>
    (await Promise.all(lists.map((path) => guest.get(path)))).map(({ data }) =>
      data.list.map(({ title }: { title: string }) => title),
    )
  expect([await addSamples(server.db), await addSamples(server.db)]).toEqual([true, false])
  const shown = await titles()
  expect(shown.map(({ length }) => length)).toEqual([4, 2, 1])
  for (const title of shown.flat()) expect(title).toMatch(/^【示例】/)

  const buyer = server.as(server.newUser().accessToken)
  const posts = (await guest.get(lists[0])).data.list as { id: number; price: number }[]
  const { id } = posts.find(({ price }) => price > 0)!
  await buy(server, buyer, { type: 'post', itemId: String(id) })
  expect(await removeSamples(server.db)).toBe(true)
  expect(await titles()).toEqual([[], [], []])
  expect((await buyer.get(`/community/posts/${id}`)).data.post.content).toContain('坤宫三世卦')
  expect(server.db.prepare('SELECT count(*) FROM posts').pluck().get()).toBe(1)
})
