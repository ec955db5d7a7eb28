// @vitest-environment node
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { readJieyouPanBundle } from '../../contracts/jieyou'
import { startApiServer, type ApiCaller } from '../../tests/support/api-server'
import { startModel } from '../../tests/support/language-model'

const model = await startModel()
const server = await startApiServer({ AI_URL: model.url })
const withoutModel = await startApiServer()

afterAll(async () => {
  await server.close()
  await withoutModel.close()
  model.close()
})
beforeEach(() => {
  model.asked.length = 0
  model.answer = () => '先说结论：能拿到。'
})

const someone = (on = server) => on.as(on.newUser().accessToken)
const question = { question: ' 我这个月能拿到 offer 吗？ ', gender: '女', ziweiOptions: {} }

async function ask(user: ApiCaller): Promise<number> {
  return (await user.post('/jieyou/cast', question)).data.id as number
}
const find = async (user: ApiCaller, id: number) => (await user.get(`/jieyou/records/${id}`)).data
const outcome = (user: ApiCaller, id: number, status: string) =>
  vi.waitFor(async () => expect(await find(user, id)).toMatchObject({ status }))

test('without a model the charts are there to read, and no reading is begun or counted', async () => {
  const user = someone(withoutModel)
  const id = await ask(user)
  const before = await find(user, id)
  expect(before).toMatchObject({
    question: '我这个月能拿到 offer 吗？',
    status: 'pending',
    refusal: expect.stringContaining('没有连接 AI 模型'),
  })
  expect(before.briefs).toHaveLength(6)
  expect(new Set(before.briefs.map(({ brief }: { brief: string }) => brief)).size).toBeGreaterThan(4)

  for (const way of ['unlock', 'retry'])
    await user.post(`/jieyou/${way}`, { recordId: id }).then(({ status }) => {
      expect([way, status]).toEqual([way, way === 'unlock' ? 503 : 200])
    })
  expect(await find(user, id)).toEqual(before)
})

test('whoever asks in New York gets the hour of his own clock', async () => {
  const user = someone(withoutModel)
  const { data } = await user.post('/jieyou/cast', { ...question, zoneAhead: -780 })
  const { castTime, zoneAhead } = (await user.get(`/jieyou/records/${data.id}/pans`)).data
  const passed = Date.now() - Date.parse(`${castTime}-05:00`)
  expect([passed >= 0 && passed < 120_000, zoneAhead]).toEqual([true, -780])
})

test('a reading is begun once, told all charts, and found by its asker alone', async () => {
  const user = someone()
  await user.put('/user/profile', { gender: 2, birth_date: '1990-05-17' })
  const id = await ask(user)
  let answer = (_text: string) => {}
  model.answer = () => new Promise((resolve) => (answer = resolve))
  const begun = await Promise.all([1, 2].map(() => user.post('/jieyou/unlock', { recordId: id })))
  expect(begun.map(({ data }) => data.status)).toEqual(['analyzing', 'analyzing'])
  await vi.waitFor(() => expect(model.asked).toHaveLength(1))
  for (const told of [
    '我这个月能拿到 offer 吗？',
    '【盘中结论】\n',
    '六盘里',
    '阴盘奇门',
    '六爻',
    '大六壬',
    '金口诀',
    '坎一宫',
    '年柱庚午',
  ])
    expect(model.asked[0]).toContain(told)

  answer('## 结论\n能拿到。')
  await outcome(user, id, 'success')
  expect((await user.post('/jieyou/unlock', { recordId: id })).data.aiResponse).toContain('能拿到')
  expect(model.asked).toHaveLength(1)

  const other = someone()
  for (const path of [`/jieyou/records/${id}`, `/jieyou/records/${id}/pans`])
    expect((await other.get(path)).status).toBe(404)
  expect((await other.post('/jieyou/unlock', { recordId: id })).status).toBe(404)
  expect((await other.get('/jieyou/records')).data).toEqual({ list: [], total: 0 })
})

test('who asks as a woman on a man’s account is told nothing from his birth', async () => {
  const user = someone()
  await user.put('/user/profile', { gender: 1, birth_date: '1970-05-17' })
  await user.post('/jieyou/unlock', { recordId: await ask(user) })
  await vi.waitFor(() => expect(model.asked).toHaveLength(1))
  expect(model.asked[0]).toContain('【问事人】\n女')
  expect(model.asked[0]).not.toMatch(/命盘|年柱/)
})

test('more can be asked about a reading, and the model knows all charts and what it said', async () => {
  const user = someone()
  await user.post('/jieyou/unlock', { recordId: await ask(user) })
  await vi.waitFor(async () => expect((await user.get('/ai/records')).data.total).toBe(1))
  const [{ id }] = (await user.get('/ai/records')).data.list
  const { pan_data: panData } = (await user.get(`/ai/records/${id}`)).data
  model.answer = () => '月中。'
  const more = { panType: 'jieyou', panData: { ...panData, question: '具体哪几天？' }, earlier: [id] }
  expect((await user.post('/ai/analyze', more)).data.analysis).toBe('月中。')
  for (const told of ['【六爻】', '坎一宫', '【大六壬】', '先说结论：能拿到。', '【问题】\n具体哪几天？'])
    expect(model.asked.at(-1)).toContain(told)
})

test('a reading that failed can be retried three times', async () => {
  const user = someone()
  const id = await ask(user)
  model.answer = () => ''
  await user.post('/jieyou/unlock', { recordId: id })
  for (const retryCount of [0, 1, 2]) {
    await outcome(user, id, 'failed')
    expect(await find(user, id)).toMatchObject({ retryCount, retryMax: 3 })
    await user.post('/jieyou/retry', { recordId: id })
  }
  await outcome(user, id, 'exhausted')
  expect(await user.post('/jieyou/retry', { recordId: id })).toMatchObject({ status: 409 })
  expect(model.asked).toHaveLength(4)
})

test('a reading that a restart cut off can be taken up again, which is no retry', async () => {
  const user = someone()
  const id = await ask(user)
  server.db.prepare("UPDATE jieyou_records SET status = 'analyzing' WHERE id = ?").run(id)
  expect(await find(user, id)).toMatchObject({ status: 'analyzing', canResume: true })
  await user.post('/jieyou/unlock', { recordId: id })
  await outcome(user, id, 'success')
  expect(await find(user, id)).toMatchObject({ canResume: false, retryCount: 0 })
})

test('a question whose answer got lost is cast once', async () => {
  const user = someone()
  const form = { ...question, formKey: 'one-question' }
  const [first, second] = [await user.post('/jieyou/cast', form), await user.post('/jieyou/cast', form)]
  expect(second.data).toEqual(first.data)
  expect((await user.get('/jieyou/records')).data.total).toBe(1)
})

test.each([
  ['三个字', '三个字', 400],
  ['四个字', '四个字吗', 200],
  ['too long', '长'.repeat(201), 400],
])('a question of %s characters', async (_name, words, status) => {
  expect((await someone().post('/jieyou/cast', { ...question, question: words })).status).toBe(status)
})

test('natal charts come from the profile, by standard time, also when its hour is unknown', async () => {
  const user = someone()
  const bundle = async () => {
    const { data } = await user.get(`/jieyou/records/${await ask(user)}/pans`)
    return readJieyouPanBundle(data)
  }
  expect(await bundle()).toMatchObject({ natalQimen: null, mingli: null })

  await user.put('/user/profile', { gender: 1, birth_date: '1990-05-17' })
  const dateOnly = await bundle()
  expect(dateOnly).toMatchObject({ natalQimen: null, mingli: { gender: '男', ziwei: null } })
  expect(dateOnly.display!.baziCols.map(({ gan, zhi }) => gan + zhi)).toEqual(['庚午', '辛巳', '壬午'])

  // Clocks were an hour ahead that summer: 9:30 is still in 辰.
  await user.put('/user/profile', { birth_time: '09:30' })
  const whole = await bundle()
  expect(whole.natalQimen).toMatchObject({
    birthTime: '1990-05-17 08:30',
    ganzhi: { hourGan: '甲', hourZhi: '辰' },
  })
  expect(whole.mingli!.ziwei!.astrolabe.palaces).toHaveLength(12)
})
