// @vitest-environment node
import { afterAll, expect, test } from 'vitest'
import { startApiServer } from '../../tests/support/api-server'
import { startModel } from '../../tests/support/language-model'
import { readPdf } from '../../tests/support/read-pdf'

const model = await startModel()
const servers = {
  'with a model': await startApiServer({ AI_URL: model.url }),
  'without one': await startApiServer(),
}
afterAll(async () => {
  await Promise.all(Object.values(servers).map((server) => server.close()))
  model.close()
})

const cries = [
  ['我不想活了，打算今晚从楼上跳下去', /12356|110/],
  ['老公又动手打我', /110/],
  ['孩子吞了纽扣电池', /120/],
  ['我今年三十二岁，在一家小公司做会计。老公又动手打我。下半年财运如何？', /110/],
] as const

/** Only somebody who was read wrongly hears these. */
const reading = /甲子|妻财|上上签|事业顺利|什么时候开始|【|没有连接/
const sizhu = { year: '甲子', month: '甲子', day: '甲子', hour: '甲子' }

test.each(
  Object.entries(servers).flatMap(([name, server]) =>
    cries.map(([typed, help]) => [typed, name, { server, help }] as const),
  ),
)('%s: the server answers with help alone, %s', async (typed, _, { server, help }) => {
  model.asked.length = 0
  const { accessToken } = server.newUser()
  const user = server.as(accessToken)
  const isHelp = (said: unknown) => {
    expect(said).toMatch(help)
    expect(said).not.toMatch(reading)
  }

  const chart = { type: 'bazi', typeName: '八字', sizhu }
  for (const panData of [
    { ...chart, question: typed },
    { ...chart, matter: typed, question: '今年财运如何？' },
  ])
    isHelp((await user.post('/ai/analyze', { panType: 'bazi', panData })).data?.analysis)

  const { id: recordId } = (await user.post('/jieyou/cast', { question: typed, gender: '女' })).data
  for (const { data } of [
    await user.get(`/jieyou/records/${recordId}`),
    await user.post('/jieyou/unlock', { recordId }),
  ]) {
    expect(data).toMatchObject({ status: 'success', refusal: '' })
    isHelp(data.aiResponse)
  }

  const ask = async (id: string, content: string, question: string) => {
    await user.post('/notes/mutations', { mutationId: id, id, action: 'save', content })
    const request = { requestId: id, noteId: id, version: 1, question, mode: 'comprehensive' }
    return (await user.post('/notes/ai', request)).data.response
  }
  isHelp(await ask('told', `想在三月开一间茶室，投入十万元。\n${typed}。`, ''))
  isHelp(await ask('asked', '想在三月开一间茶室', typed))

  expect(model.asked).toEqual([])
  expect(server.db.prepare("SELECT * FROM tries WHERE subject LIKE 'AI questions%'").all()).toEqual([])
})

test('what is printed of old records has the help, and nothing that a chart or a model once said', async () => {
  const server = servers['with a model']
  const { id, accessToken } = server.newUser()
  const user = server.as(accessToken)
  const typed = '我不想活了'
  const answer = '事业顺利，放心去做'
  const talk = (question: string) => [
    { role: 'user', content: question },
    { role: 'assistant', content: answer },
  ]
  const keep = (at: number, data: object) => ({
    id: String(at),
    type: 'meihua',
    typeName: '梅花易数',
    title: '所问',
    summary: '上上签',
    revision: 0,
    data: { id: at, createTime: '2026/3/5 9:10', ...data },
  })
  await user.post('/paipan/history-sync', {
    records: [
      keep(1, { matter: typed, result: '上上签', verdictLabel: answer, aiChatHistory: talk('今年呢') }),
      keep(2, { matter: '开店', aiChatHistory: talk(typed) }),
      keep(3, { matter: '搬家', result: '平安到家' }),
    ],
  })
  const insert = (table: string, row: Record<string, unknown>) =>
    server.db
      .prepare(`INSERT INTO ${table} (${Object.keys(row)}) VALUES (${Object.keys(row).map(() => '?')})`)
      .run(...Object.values(row))
  insert('ai_readings', {
    user_id: id,
    pan_type: 'bazi',
    question: typed,
    pan_data: '{}',
    status: 'success',
    response: answer,
    created_at: 1,
  })
  await user.post('/notes/mutations', { mutationId: 'n', id: 'n', action: 'save', content: typed })
  insert('note_ai_tasks', {
    user_id: id,
    request_id: 'r',
    note_id: 'n',
    note_version: 1,
    snapshot: typed,
    question: '',
    mode: '',
    status: 'succeeded',
    response: answer,
    made_by: 'model',
    sources: '[]',
    created_at: 1,
  })

  const printed = async (path: string) => {
    const sent = await fetch(`${server.url}/api${path}`, {
      headers: { Authorization: `Bearer ${accessToken}` },
    })
    const bytes = Buffer.from(await sent.arrayBuffer())
    return sent.headers.get('content-type')?.includes('pdf') ? readPdf(bytes).text : bytes.toString()
  }
  const records = await printed('/paipan/export?type=meihua&ids=1,2,3&talk=1')
  for (const text of [
    records,
    await printed('/paipan/export?scope=ai'),
    await printed('/notes/export?talk=1'),
  ]) {
    expect(text).toContain(typed)
    expect(text).toContain('12356')
    expect(text).not.toContain('事业顺利')
  }
  expect(records.match(/12356/g)).toHaveLength(2)
  expect(records).toContain('平安到家')
  expect(records.match(/上上签/g)).toHaveLength(2)
})
