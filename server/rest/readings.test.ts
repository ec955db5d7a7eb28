// @vitest-environment node
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startApiServer } from '../../tests/support/api-server'
import { startModel } from '../../tests/support/language-model'
import { readPdf } from '../../tests/support/read-pdf'
import { forgetUnanswered } from '../readings/ai-records'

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
  model.answer = () => '先说结论：可以。'
})

const chart = {
  type: 'bazi',
  typeName: '八字',
  sizhu: { year: '庚午', month: '辛巳', day: '庚辰', hour: '辛巳' },
}
const question = (words: string, more: object = {}) => ({
  action: 'analyze',
  panType: 'bazi',
  panData: { ...chart, question: words },
  ...more,
})
const someone = (on = server) => on.as(on.newUser().accessToken)

test('a question is answered, and kept with its chart', async () => {
  const user = someone()
  const { data } = await user.post('/ai/analyze', question('今年换工作好吗？', { startedAt: 5 }))
  expect(data).toMatchObject({ analysis: '先说结论：可以。', model: '' })
  expect(model.asked[0]).toContain('庚辰')
  expect(model.asked[0]).toContain('今年换工作好吗？')
  expect((await user.get('/ai/records')).data).toMatchObject({
    total: 1,
    list: [{ id: data.id, pan_type: 'bazi', question: '今年换工作好吗？', feedback_verdict: '' }],
  })
  const { data: record } = await user.get(`/ai/records/${data.id}`)
  expect(record).toMatchObject({ pan_data: chart, ai_response: '先说结论：可以。' })
  expect((await someone().get(`/ai/records/${data.id}`)).status).toBe(404)
})

test('what was asked goes with all that belongs to it, for its asker alone', async () => {
  const [user, other] = [someone(), someone()]
  const words = '阿芳何时出嫁？'
  await user.post('/ai/analyze', question(words))
  await user.post('/jieyou/unlock', {
    recordId: (await user.post('/jieyou/cast', { question: words })).data.id,
  })
  await user.post('/notes/mutations', { mutationId: 'write', action: 'save', id: 'wedding', content: words })
  const asked = { requestId: 'ask_it', noteId: 'wedding', version: 1, question: words, mode: 'comprehensive' }
  await user.post('/notes/ai', asked)
  const list = async () => (await user.get('/ai/records')).data.list as { id: string; pan_type: string }[]
  await vi.waitFor(async () => expect(await list()).toHaveLength(3))
  for (const { id } of await list()) {
    await user.put(`/ai/records/${id}/feedback`, { verdict: 'accurate', content: words })
    expect((await other.del(`/ai/records/${id}`)).status).toBe(404)
    expect((await user.del(`/ai/records/${id}`)).code).toBe(0)
  }
  expect(await list()).toEqual([])
  for (const table of ['ai_readings', 'ai_feedback', 'jieyou_records', 'note_ai_tasks'])
    expect(JSON.stringify(server.db.prepare(`SELECT * FROM ${table}`).all())).not.toContain('阿芳')
})

test('on paper, too, what the AI wrote says so', async () => {
  const { accessToken } = server.newUser()
  const user = server.as(accessToken)
  await user.post('/ai/analyze', question('今年换工作好吗？'))
  await user.post('/notes/mutations', { mutationId: 'work', action: 'save', id: 'work', content: '想换工作' })
  await user.post('/notes/ai', { requestId: 'ask_work', noteId: 'work', version: 1, mode: 'comprehensive' })
  await vi.waitFor(async () => expect((await user.get('/ai/records')).data.total).toBe(2))
  for (const path of ['/paipan/export?scope=ai', '/notes/export?talk=1']) {
    const report = await fetch(`${server.url}/api${path}&format=pdf&direct=1`, {
      headers: { Authorization: `Bearer ${accessToken}` },
    })
    const { text } = readPdf(Buffer.from(await report.arrayBuffer()))
    expect(text).toContain('先说结论：可以。')
    expect(text).toContain('内容由人工智能生成合成')
  }
})

test('a question that got no answer is forgotten after a day', async () => {
  const user = someone()
  await user.post('/ai/analyze', question('阿强能升职吗？'))
  model.answer = () => ''
  await user.post('/ai/analyze', question('阿珍能升职吗？'))
  const kept = () => JSON.stringify(server.db.prepare('SELECT question FROM ai_readings').all())
  forgetUnanswered(server.db, Date.now())
  expect(kept()).toContain('阿珍')
  forgetUnanswered(server.db, Date.now() + 25 * 3_600_000)
  expect(kept()).toContain('阿强')
  expect(kept()).not.toContain('阿珍')
})

test('a model is reminded of what it said on this chart, and of nothing else', async () => {
  const user = someone()
  model.answer = () => '第一，官星得用；第二，流年合日。'
  const first = await user.post('/ai/analyze', question('今年如何？'))
  model.answer = () => '此人不宜远行。'
  const stranger = await someone().post('/ai/analyze', question('能出门吗？'))
  // From another tab of the chart's page, which has a type of its own.
  const more = { panType: 'bazi-mingli', earlier: [first.data.id, stranger.data.id] }
  await user.post('/ai/analyze', question('那第二点呢？', more))
  expect(model.asked.at(-1)).toContain('流年合日')
  expect(model.asked.at(-1)).not.toContain('不宜远行')
})

test('another phone finds what was said on this chart by its pillars, ju and mode', async () => {
  const user = someone()
  const sizhu = { year: '丙午', month: '甲午', day: '庚辰', hour: '辛巳' }
  const plate = (juNum: number, dateStr: string, hour = sizhu.hour) => ({
    panType: 'qimen',
    panData: { chartInfo: { sizhu: { ...sizhu, hour }, juNum }, dateStr, panMode: '时家', question: dateStr },
  })
  for (const each of [plate(3, '先'), plate(3, '后'), plate(5, '别局'), plate(3, '别时', '壬午')])
    await user.post('/ai/analyze', each)
  const found = async (more: object) => {
    const query = new URLSearchParams({
      pan_type: 'qimen',
      szYear: sizhu.year,
      szMonth: sizhu.month,
      szDay: sizhu.day,
      szHour: sizhu.hour,
      ...more,
    })
    const { list } = (await user.get(`/ai/records/match?${query}`)).data
    return list.map(({ question: asked, pan_data }: { question: string; pan_data: object }) => {
      expect(pan_data).toEqual({ dateStr: asked })
      return asked
    })
  }
  expect(await found({ juNum: '3', panMode: '时家' })).toEqual(['先', '后'])
  expect(await found({})).toEqual(['先', '后', '别局'])
  expect(await found({ panMode: '日家' })).toEqual([])
})

test('a question that is sent twice is asked once, and one that failed is asked again', async () => {
  const user = someone()
  let finish = (_: string) => {}
  model.answer = () => new Promise((done) => (finish = done))
  const body = question('何时结婚？', { requestId: 'question-one', startedAt: 1000 })
  const first = user.post('/ai/analyze', body)
  await vi.waitFor(() => expect(model.asked).toHaveLength(1))
  const second = user.post('/ai/analyze', { ...body, startedAt: 2000 })
  await vi.waitFor(async () =>
    expect((await user.get('/ai/records/latest?pan_type=bazi&since=2000')).data).toEqual({
      record: null,
      running: true,
    }),
  )
  finish('明年秋天。')
  expect((await first).data).toEqual((await second).data)
  expect(model.asked).toHaveLength(1)

  model.answer = () => ''
  const failing = question('何时搬家？', { requestId: 'question-two', startedAt: 3000 })
  expect((await user.post('/ai/analyze', failing)).status).toBe(503)
  expect((await user.get('/ai/records/latest?pan_type=bazi&since=3000')).data.record.status).toBe('failed')
  model.answer = () => '冬天。'
  expect((await user.post('/ai/analyze', failing)).data.analysis).toBe('冬天。')
  expect((await user.get('/ai/records')).data.total).toBe(2)
})

test('a phone that slept finds the reading that it began, and no other', async () => {
  const user = someone()
  const latest = async (since: number) =>
    (await user.get(`/ai/records/latest?pan_type=bazi&since=${since}`)).data
  await user.post('/ai/analyze', question('甲的盘', { startedAt: 1000 }))
  await user.post('/ai/analyze', question('乙的盘', { startedAt: 2000 }))
  expect((await latest(1000)).record.question).toBe('甲的盘')
  expect(await latest(1500)).toEqual({ record: null, running: false })
})

test('a page without a chart is refused before the model is asked', async () => {
  const answer = await someone().post('/ai/analyze', {
    panType: 'bazi',
    panData: { type: 'bazi', typeName: '八字', sizhu: {}, dayGan: '', question: '我的命如何？' },
  })
  expect(answer.status).toBe(400)
  expect(answer.msg).toContain('没有收到盘面')
  expect(model.asked).toEqual([])
})

test('without a model one sentence says so, and nothing is kept', async () => {
  const user = someone(withoutModel)
  const answer = await user.post('/ai/analyze', question('今年如何？'))
  expect(answer.status).toBe(503)
  expect(answer.msg).toContain('没有连接 AI 模型')
  expect((await user.get('/ai/records')).data.total).toBe(0)
  // Also before he has typed a question.
  expect((await user.get('/settings/ai')).data).toEqual({ refusal: answer.msg })
  expect((await someone().get('/settings/ai')).data).toEqual({ refusal: '' })
})

test('people tell what became of the matter', async () => {
  const user = someone()
  const { id } = (await user.post('/ai/analyze', question('能中标吗？'))).data
  const path = `/ai/records/${id}/feedback`
  expect((await user.get(path)).data).toBeNull()
  expect((await user.put(path, { verdict: 'maybe' })).status).toBe(400)
  expect((await user.put(path, { verdict: 'partial', content: '中了第二标' })).data).toMatchObject({
    verdict: 'partial',
    content: '中了第二标',
  })
  expect((await user.get('/ai/records')).data.list[0].feedback_verdict).toBe('partial')
  expect((await someone().put(path, { verdict: 'accurate' })).status).toBe(404)
})
