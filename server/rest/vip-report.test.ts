// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readVipReport, readVipReportEntries } from '../../contracts/life-report'
import { moveLifeReports } from '../life-report/reports.ts'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const form = {
  name: '周晓岚',
  gender: 'female',
  year: 1985,
  month: 11,
  day: 23,
  solar: 1,
  hour: 23,
  minute: 20,
  hourIdx: 1,
  city: '',
  longitude: null,
  latitude: null,
  lifeContext: { focus: 'money' },
}
const make = async (user: ApiCaller, changes = {}) =>
  readVipReport((await user.post('/vip-report/generate', { ...form, ...changes })).data)
const listOf = async (user: ApiCaller) => readVipReportEntries((await user.get('/vip-report/records')).data)

test('the same form answers the stored report, another one makes its own', async () => {
  const user = server.as(server.newUser().accessToken)
  const first = await make(user)
  const again = await make(user, { city: '成都', lifeContext: { debt: '', focus: 'money' } })
  expect(again).toEqual(first)
  // Both are 子 of one date, and lie a day apart.
  const early = await make(user, { hour: 0 })
  expect(early.recordId).not.toBe(first.recordId)
  expect(JSON.stringify(early.boards[0])).not.toBe(JSON.stringify(first.boards[0]))

  expect((await listOf(user)).map(({ id }) => id)).toEqual([early.recordId, first.recordId])
  expect(readVipReport((await user.get(`/vip-report/records/${first.recordId}`)).data)).toEqual(first)
})

test('no account sees another’s report', async () => {
  const [one, other] = [server.as(server.newUser().accessToken), server.as(server.newUser().accessToken)]
  const { recordId } = await make(one)
  expect((await make(other)).recordId).not.toBe(recordId)
  expect((await other.get(`/vip-report/records/${recordId}`)).status).toBe(404)
  expect(await listOf(other)).toHaveLength(1)
  expect((await server.as().post('/vip-report/generate', form)).status).toBe(401)
})

test('two accounts that become one keep each report once', async () => {
  const [kept, given] = [server.newUser(), server.newUser()]
  for (const { accessToken } of [kept, given]) await make(server.as(accessToken))
  await make(server.as(given.accessToken), { name: '周晓峰' })
  moveLifeReports(server.db, given.id, kept.id)
  const names = (await listOf(server.as(kept.accessToken))).map(({ name }) => name)
  expect(names.sort()).toEqual(['周晓岚', '周晓峰'])
})

const refused: [what: string, changes: object, says: string][] = [
  ['a name of blanks', { name: '  ' }, '姓名'],
  ['a day that doesn’t exist', { month: 2, day: 30 }, '出生日期'],
  ['a birth to come', { year: 2099 }, '出生日期'],
  ['no sex', { gender: 3 }, '性别'],
]
for (const [what, changes, says] of refused)
  test(`refuses ${what}`, async () => {
    const user = server.as(server.newUser().accessToken)
    expect((await user.post('/vip-report/generate', { ...form, ...changes })).msg).toContain(says)
    expect(await listOf(user)).toEqual([])
  })
