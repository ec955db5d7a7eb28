// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { historyRegistry } from '@/utils/records/history-registry'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'
import { moveRecords } from '../records/move-records'

let server: ApiServer
let account: { id: number; accessToken: string }
let user: ApiCaller
beforeAll(async () => {
  server = await startApiServer()
})
beforeEach(() => {
  account = server.newUser()
  user = server.as(account.accessToken)
})
afterAll(() => server.close())

const firstId = 1_700_000_000_000

type Fields = Record<string, unknown>

/** As an older app sends it, which neither names itself nor tells what it knows. */
const item = (data: Fields, type = 'qimen', id: number | string = firstId) => ({
  id,
  type,
  data: { id, ...data },
})

const upload = async (...records: object[]) => (await user.post('/paipan/history-sync', { records })).data

const records = async (type = 'qimen') => (await user.get('/paipan/history-sync')).data.records[type] ?? []

test('casts of every method are kept; unknown ones are ignored, since a refused one would be sent for ever', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const sent = [...historyRegistry.map(({ type }) => item({}, type)), item({}, 'unknown'), { id: 1 }, null]
  expect(await upload(...(sent as object[]))).toMatchObject({
    synced: historyRegistry.length,
    failed: 0,
    total: historyRegistry.length + 3,
    recordMappings: [],
  })
  expect(warn.mock.calls).toEqual([['Passed over 2 records of unknown type: "unknown", "undefined"']])
  warn.mockRestore()
  const page = (await user.get('/paipan/history-sync')).data
  expect(Object.keys(page.records).sort()).toEqual(historyRegistry.map(({ type }) => type).sort())
  expect(page).toMatchObject({ total: historyRegistry.length, hasMore: false })
})

const chat = [{ role: 'user', content: '事业如何' }]
const copies: [what: string, sent: Fields[], left: Fields][] = [
  [
    'keeps the chat that an old copy lacks',
    [{ matter: '问财' }, { matter: '问财', aiChatHistory: chat, hasAiAnalysis: true }, { matter: '问财' }],
    { matter: '问财', aiChatHistory: chat, hasAiAnalysis: true },
  ],
  [
    'takes a new text and keeps it when the first copy comes again',
    [{ matter: '问财' }, { matter: '问病' }, { matter: '问财', feedback: '已应验' }],
    { matter: '问病', feedback: '已应验' },
  ],
  [
    'never wipes out a text with a blank one',
    [{ matter: '问财' }, { matter: '问病' }, { matter: ' ' }],
    { matter: '问病' },
  ],
]
test.each(copies)('a record %s', async (_, sent, left) => {
  for (const data of sent) await upload(item(data))
  expect(await records()).toEqual([{ id: firstId, ...left }])
})

test('an old copy of a deleted record is told so; one that somebody worked on lives again', async () => {
  await upload(item({ matter: '问财' }))
  await upload(item({ matter: '问病' }))
  await user.del(`/paipan/history-sync/${firstId}?type=qimen`)
  const deleted = [
    { kind: 'history', type: 'qimen', oldId: `${firstId}`, newId: `${firstId}`, deleted: true },
  ]
  expect((await upload(item({ matter: '问财' }))).recordMappings).toEqual(deleted)
  // On a full phone the cast was kept, and not that it came from here.
  const copies = [{ ...item({ matter: '问财' }), revision: 0 }]
  const { data } = await user.post('/paipan/history-sync', { records: copies, sender: 'full phone' })
  expect(data.recordMappings).toEqual(deleted)
  expect(await records()).toEqual([])
  await upload(item({ matter: '问财', feedback: '已应验' }))
  expect(await records()).toMatchObject([{ feedback: '已应验' }])
})

test('an old copy that a full phone sends twice replaces nothing', async () => {
  await upload(item({ matter: '问财' }))
  await upload(item({ matter: '问病' }))
  const copies = [{ ...item({ matter: '问财' }), revision: 0 }]
  for (let times = 0; times < 2; times += 1)
    await user.post('/paipan/history-sync', { records: copies, sender: 'full phone' })
  expect(await records()).toMatchObject([{ matter: '问病' }])
})

test('a cast that a phone brings from a joined account replaces none of the same moment', async () => {
  await user.post('/paipan/history-sync', { records: [item({ matter: '问财' })], sender: 'one' })
  const origin = { sourceUserId: '9', kind: 'history', type: 'qimen', oldId: String(firstId), variant: false }
  const brought = [item({ matter: '问病', _accountMergeOrigin: origin })]
  for (let times = 0; times < 2; times += 1)
    await user.post('/paipan/history-sync', { records: brought, sender: 'other' })
  expect((await records()).map((record: Fields) => record.matter).sort()).toEqual(['问病', '问财'].sort())
})

test('a cast that one device changes without end keeps a short past, and the line of another device', async () => {
  const long = (at: number): Fields =>
    Object.fromEntries(Array.from({ length: 300 }, (_, field) => [`${field}`.padStart(200, 'f'), at]))
  const send = async (sender: string, revision: number, ...copies: Fields[]) => {
    const sent = copies.map((copy) => ({ ...item(copy), revision }))
    await user.post('/paipan/history-sync', { sender, records: sent })
    return (await user.get('/paipan/history-sync')).data.revision as number
  }
  const known = await send('phone', 0, long(0))
  await send('tablet', known, { ...long(0), matter: '问财' })
  // The phone never hears of that line.
  for (const from of [1, 21, 41])
    await send('phone', known, ...Array.from({ length: 20 }, (_, at) => long(from + at)))
  expect(await records()).toEqual([{ id: firstId, ...long(60), matter: '问财' }])
  const past = server.db.prepare('SELECT length(changes) FROM history_records WHERE user_id = ?').pluck()
  expect(past.get(account.id)).toBeLessThan(1_100_000)
})

test('a device deletes only what its user has seen of a cast', async () => {
  const send = async (sender: string, data: Fields, revision: number) => {
    await user.post('/paipan/history-sync', { sender, records: [{ ...item(data), revision }] })
    return (await user.get('/paipan/history-sync')).data.revision as number
  }
  const deleteKnowing = (revision: number) =>
    user.del(`/paipan/history-sync/${firstId}?type=qimen&sender=phone&revision=${revision}`)
  const known = await send('phone', { matter: '问财' }, 0)
  const newest = await send('tablet', { matter: '问财', aiChatHistory: chat }, known)
  await deleteKnowing(known)
  expect(await records()).toMatchObject([{ aiChatHistory: chat }])
  await deleteKnowing(newest)
  expect(await records()).toEqual([])
})

test('a tab that never had a line of another takes it from no cast, and who has fetched it can', async () => {
  const send = (data: Fields, revision: number) =>
    user.post('/paipan/history-sync', { sender: 'browser', records: [{ ...item(data), revision }] })
  await send({ matter: '问财', feedback: '已应验' }, 0)
  await send({ matter: '问病' }, 0)
  expect(await records()).toEqual([{ id: firstId, matter: '问病', feedback: '已应验' }])
  await send({ matter: '问病' }, (await user.get('/paipan/history-sync')).data.revision)
  expect(await records()).toEqual([{ id: firstId, matter: '问病' }])
})

test('a text id becomes the same number each time, and the record is found by both', async () => {
  const sent = item({ subject: '王女士' }, 'dadingshu', `${firstId}_k3x9pq`)
  const { recordMappings } = await upload(sent)
  expect(recordMappings).toMatchObject([{ oldId: sent.id, newId: `${firstId}` }])
  expect((await upload(sent)).recordMappings).toEqual(recordMappings)
  expect(await records('dadingshu')).toHaveLength(1)
  await user.del(`/paipan/history-sync/${sent.id}?type=dadingshu`)
  expect(await records('dadingshu')).toEqual([])
})

test('of two casts that a copied phone gave one text id, each device deletes its own', async () => {
  const id = `${firstId}_k3x9pq`
  const send = (sender: string, data: Fields | null) => {
    const record = { id, type: 'dadingshu', data: data && { id, ...data }, revision: 0 }
    return user.post('/paipan/history-sync', { sender, records: [record] })
  }
  await send('phone', { subject: '王女士', number: 12 })
  await send('copy', { subject: '李先生', number: 47 })
  expect(await records('dadingshu')).toHaveLength(2)
  await send('copy', null)
  expect(await records('dadingshu')).toMatchObject([{ subject: '王女士' }])
})

test('a deletion without a type never hits two tools', async () => {
  await upload(item({}), item({}, 'bazi'), item({}, 'bazi', firstId + 1))
  await user.del(`/paipan/history-sync/${firstId}`)
  await user.del(`/paipan/history-sync/${firstId + 1}`)
  expect([await records(), await records('bazi')]).toMatchObject([[{ id: firstId }], [{ id: firstId }]])
  await user.del('/paipan/history-sync?type=bazi')
  expect([await records(), await records('bazi')]).toMatchObject([[{ id: firstId }], []])
})

test('pages are bounded by count and size, and together hold everything that changes meanwhile', async () => {
  const long = 'x'.repeat(2.5 * 1024 * 1024)
  await upload(...Array.from({ length: 21 }, (_, at) => item({ at }, 'qimen', firstId + at)))
  for (const at of [21, 22]) await upload(item({ long }, 'qimen', firstId + at))
  const seen = new Map<number, Fields>()
  const counts: number[] = []
  for (let [hasMore, cursor] = [true, '']; hasMore;) {
    const { data } = await user.get(`/paipan/history-sync?limit=20${cursor}`)
    for (const record of data.records.qimen) seen.set(record.id, record)
    counts.push(data.records.qimen.length)
    hasMore = data.hasMore
    cursor = `&cursor=${data.nextCursor}`
    if (counts.length === 1) await upload(item({ at: 0, matter: '问财' }))
  }
  expect(counts).toEqual([20, 2, 2])
  expect(seen.size).toBe(23)
  expect(seen.get(firstId)).toMatchObject({ matter: '问财' })
})

test('the report shows what people typed as text, and nobody else’s records', async () => {
  const data = {
    matter: '<script>alert(1)</script>',
    aiChatHistory: [{ type: 'ai', content: '"吉" & <b>利</b>' }],
  }
  await upload({ ...item(data), title: data.matter, typeName: '阴盘奇门' })
  const report = (token: string, query = '&talk=1') =>
    fetch(`${server.url}/api/paipan/export?direct=1&ids=${firstId},7${query}`, {
      headers: { Authorization: `Bearer ${token}` },
    })
  const page = await (await report(account.accessToken)).text()
  expect(page).toContain('事项：&lt;script&gt;alert(1)&lt;/script&gt;')
  expect(page).toContain('&quot;吉&quot; &amp; &lt;b&gt;利&lt;/b&gt;')
  expect(page).toContain('内容由人工智能生成合成')
  expect(page).not.toMatch(/<script|<b>/)
  expect((await report(server.newUser().accessToken)).status).toBe(404)
  const forClient = await (await report(account.accessToken, '')).text()
  expect(forClient).toContain('alert(1)')
  expect(forClient).not.toMatch(/利|人工智能/)
})

test('the report names an oracle and its question, and tells each time as Beijing reads it', async () => {
  await upload(
    item({ type: '巧连神数-问话', dizhi: '生意能否好转', time: Date.UTC(2027, 0, 1, 10, 44) }, 'divination'),
    item({ phoneNo: '13912345678', createTime: '2027-01-01T16:05:01.113Z' }, 'haoma', 7),
  )
  const page = await (
    await fetch(`${server.url}/api/paipan/export?direct=1&ids=${firstId},7`, {
      headers: { Authorization: `Bearer ${account.accessToken}` },
    })
  ).text()
  for (const words of [
    '<h3>诸葛神推-问话</h3>',
    '所问：生意能否好转',
    '2027-01-01 18:44',
    '2027-01-02 00:05',
  ])
    expect(page).toContain(words)
})

test('the report says the hour nobody knows, the hexagram by its name alone, and the sex in everyday words', async () => {
  const hourNote = '林小雨没有记录出生时辰，暂按中午12点排盘'
  await upload(
    { ...item({ guaName: '震坤', matter: '面试' }, 'meihua', 7), summary: '雷地豫' },
    item({ name: '林小雨', gender: '坤造', birthTime: '1990年6月15日 12:00', hourNote }, 'bazi'),
  )
  const page = await (
    await fetch(`${server.url}/api/paipan/export?direct=1&ids=${firstId},7`, {
      headers: { Authorization: `Bearer ${account.accessToken}` },
    })
  ).text()
  for (const words of [hourNote, '雷地豫', '性别：女']) expect(page).toContain(words)
  expect(page).not.toContain('震坤')
})

test('a case keeps its id; a text id becomes a number that no other case of the user has', async () => {
  const sync = async (tool: string, localId: number | string) =>
    (await user.post('/paipan/case-sync', { tool, localId, matter: '问财', baseData: {} })).data
  expect(await sync('qimen', firstId)).toMatchObject({ localId: `${firstId}`, previousLocalId: `${firstId}` })
  const { localId } = await sync('liuyao', `${firstId}_old`)
  expect(Number(localId)).toBeGreaterThan(firstId)
  expect((await sync('liuyao', `${firstId}_old`)).localId).toBe(localId)
})

test('joined accounts lose no cast and no case, and every id leads to its record', async () => {
  const other = server.newUser()
  const [kept, moving] = [server.as(other.accessToken), user]
  await kept.post('/paipan/history-sync', { records: [item({ matter: '乙' })] })
  await upload(item({ matter: '甲' }), item({}, 'bazi'), item({}, 'qimen', firstId + 1))
  await user.del(`/paipan/history-sync/${firstId + 1}?type=qimen`)
  const cases = [
    { tool: 'qimen', localId: 5, baseData: { historyRecordId: firstId } },
    // Its cast was never sent.
    { tool: 'liuyao', localId: 6, baseData: { historyRecordId: 77 } },
  ]
  for (const each of cases) await moving.post('/paipan/case-sync', each)
  await kept.post('/paipan/case-sync', { tool: 'qimen', localId: 5 })

  const mappings = server.db.transaction(() => moveRecords(server.db, account.id, other.id))()
  const newIdOf = (kind: string, type: string, oldId: number) =>
    mappings.find((each) => each.kind === kind && each.type === type && each.oldId === `${oldId}`)?.newId
  expect(newIdOf('history', 'bazi', firstId)).toBe(`${firstId}`)
  expect(newIdOf('history', 'qimen', firstId + 1)).toBe(`${firstId + 1}`)
  expect(newIdOf('history', 'liuyao', 77)).toBe('77')
  expect(newIdOf('case', 'liuyao', 6)).toBe('6')

  const { data } = await kept.get('/paipan/history-sync')
  const newId = Number(newIdOf('history', 'qimen', firstId))
  expect(data.records.qimen).toMatchObject([
    { id: firstId, matter: '乙' },
    { id: newId, matter: '甲', _accountMergeOrigin: { oldId: `${firstId}`, variant: true } },
  ])
  const movedCase = server.db
    .prepare('SELECT base_data FROM cases WHERE user_id = ? AND id = ?')
    .pluck()
    .get(other.id, Number(newIdOf('case', 'qimen', 5)))
  expect(JSON.parse(movedCase as string)).toEqual({ historyRecordId: `${newId}` })
})

test('a device of an account without casts hears of each one that comes with another account', async () => {
  const other = server.newUser()
  const { revision } = (await server.as(other.accessToken).get('/paipan/history-sync')).data
  await upload(item({}, 'qimen', firstId), item({}, 'qimen', firstId + 1))
  server.db.transaction(() => moveRecords(server.db, account.id, other.id))()
  const { data } = await server.as(other.accessToken).get(`/paipan/history-sync?since=${revision}`)
  expect(data.records.qimen).toMatchObject([{ id: firstId }, { id: firstId + 1 }])

  // It then knows them: its own copies are no news.
  const device = server.as(other.accessToken)
  const copies = data.records.qimen.map(({ id, ...copy }: { id: number }) => ({
    ...item(copy, 'qimen', id),
    revision: data.revision,
  }))
  await device.post('/paipan/history-sync', { records: copies, sender: 'phone' })
  expect((await device.get('/paipan/history-sync')).data.revision).toBe(data.revision)
})

test('more records than a device sends at once are refused before any work', async () => {
  const many = Array.from({ length: 201 }, (_, index) => item({}, 'qimen', firstId + index))
  expect(await user.post('/paipan/history-sync', { records: many })).toMatchObject({
    status: 413,
    msg: '一次最多同步200条记录',
  })
  expect(await records()).toEqual([])
})
