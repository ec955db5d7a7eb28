// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

/** Rows 1 to `count` of a table, as a program would have made them. */
const fill = (count: number, table: string, columns: string, values: string) =>
  server.db.exec(
    `WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${count})
     INSERT INTO ${table} (${columns}) SELECT ${values} FROM n`,
  )

const castOf = (id: number, matter: string) => ({ records: [{ type: 'bazi', id, data: { matter } }] })
const noteOf = (id: string, content: string) => ({
  mutationId: `${id}_${content}`,
  id,
  action: 'save',
  content,
})

const full = [
  {
    what: 'casts',
    fillFor: (id: number) =>
      fill(
        100_000,
        'history_records',
        'user_id, type, id, revision, data, changes',
        `${id}, 'bazi', i, i, '{}', '[{"revision":1,"device":"","fields":{}}]'`,
      ),
    add: (user: ApiCaller) => user.post('/paipan/history-sync', castOf(200_000, '新')),
    change: (user: ApiCaller) => user.post('/paipan/history-sync', castOf(5, '改')),
  },
  {
    what: 'notes',
    fillFor: (id: number) =>
      fill(
        50_000,
        'notes',
        'user_id, id, version, text_version, revision, content, pinned, created_at, updated_at',
        `${id}, 'n' || i, 1, 1, i, '', 0, 1, 1`,
      ),
    add: (user: ApiCaller) => user.post('/notes/mutations', noteOf('new', 'a')),
    change: (user: ApiCaller) => user.post('/notes/mutations', { ...noteOf('n5', 'b'), baseVersion: 1 }),
  },
  {
    what: 'cases',
    fillFor: (id: number) =>
      fill(
        20_000,
        'cases',
        'user_id, tool, id, type_name, matter, judgment, feedback, date_str, base_data, saved_at',
        `${id}, 'bazi', i, '', '', '', '', '', '{}', i`,
      ),
    add: (user: ApiCaller) => user.post('/paipan/case-sync', { localId: 200_000, tool: 'bazi' }),
    change: (user: ApiCaller) => user.post('/paipan/case-sync', { localId: 5, tool: 'bazi', matter: '改' }),
  },
  {
    what: 'groups',
    fillFor: (id: number) => fill(200, 'member_groups', 'user_id, name, icon', `${id}, i, ''`),
    add: (user: ApiCaller) => user.post('/group/groups', { name: '新' }),
    change: async (user: ApiCaller) => {
      const [{ id }] = (await user.get('/group/groups')).data
      return user.put(`/group/groups/${id}`, { name: '改' })
    },
  },
]

for (const { what, fillFor, add, change } of full)
  test(`an account that is full of ${what} gets no more, and can still change what it has`, async () => {
    const { id, accessToken } = server.newUser()
    fillFor(id)
    const user = server.as(accessToken)
    expect(await add(user)).toMatchObject({ code: 400, msg: expect.stringContaining('已满') })
    expect(await change(user)).toMatchObject({ code: 0 })
  })

test('nor can an account that is full of casts note without end what it deleted', async () => {
  const { id, accessToken } = server.newUser()
  full[0]!.fillFor(id)
  const count = server.db.prepare('SELECT count(*) FROM history_records WHERE user_id = ?').pluck()
  const remove = (...ids: (number | string)[]) => {
    const records = ids.map((each) => ({ type: 'bazi', id: each, data: null, revision: 0 }))
    return server.as(accessToken).post('/paipan/history-sync', { records, sender: 'phone' })
  }
  expect(await remove(300_000, 'never-was')).toMatchObject({ code: 0 })
  expect(count.get(id)).toBe(100_000)
})
