// @vitest-environment node
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { quotaError } from '@/host/browser/storage'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http, HttpFailure } from '@/host/http'
import { storage, type KeyValueStorage } from '@/host/storage'
import { useUserStore } from '@/stores/user'
import { readCases } from '@/utils/cases/case-registry'
import { askToDeleteCase } from '@/utils/cases/delete-case'
import {
  getHistoryRecords,
  removeHistoryRecords,
  saveHistoryRecord,
  updateHistoryRecord,
} from '@/utils/records/history-storage'
import { listOpenDeletions } from '@/utils/records/open-deletions'
import { captureSession, safeRemove, safeSet } from '@/utils/storage/safe-storage'
import { startApiServer, type ApiCaller, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { newDevice } from '../../../tests/support/two-devices'
import { syncCaseToCloud } from './case-sync'
import { flushQueue } from './history-queue'
import { doubtSyncState, readSyncState } from './history-sync-state'
import { restoreFromServer, smartSync, syncAllToServer } from './history-sync-service'

const key = 'meihuaHistory'

let server: ApiServer
let user: ApiCaller
/** Runs while a request is on its way: the server has answered, and the device hasn't heard it yet. */
let onTheWay: (url: string) => void

beforeAll(async () => {
  server = await startApiServer()
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = await server.fetch(url, init)
    onTheWay(url)
    return answer
  })
})
afterAll(() => server.close())
beforeEach(() => {
  onTheWay = () => {}
  openDeviceAt(server.url)
  setActivePinia(createPinia())
  const account = server.newUser()
  user = server.as(account.accessToken)
  useUserStore().login({ ...account, userInfo: { id: account.id } })
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
afterEach(() => void vi.restoreAllMocks())

function copyOf(from: KeyValueStorage, to = memoryStorage()): KeyValueStorage {
  for (const name of from.keys()) to.set(name, from.get(name)!)
  return to
}

const idsHere = () => getHistoryRecords(key).map(({ id }) => id)
const onServer = async () => (await user.get('/paipan/history-sync')).data.records.meihua ?? []

test('what is deleted while a synchronisation runs doesn’t come back, not even for a moment', async () => {
  for (const id of [1, 2]) saveHistoryRecord(key, { id })
  await smartSync()
  updateHistoryRecord(key, ({ id }) => id === 1, { matter: '问财' })
  onTheWay = (url) => {
    if (url.includes('limit=')) removeHistoryRecords(key, ({ id }) => id === 1)
  }
  await smartSync()
  expect(idsHere()).toEqual([2])
  await flushQueue()
  expect(listOpenDeletions()).toEqual({ meihua: [] })
  expect(await onServer()).toEqual([{ id: 2 }])
})

test('a phone that ends the app while years of casts are cleared goes on from there', async () => {
  safeSet(
    key,
    Array.from({ length: 210 }, (_, at) => ({ id: at + 1 })),
  )
  await smartSync()
  const leftOpen: number[] = []
  onTheWay = () => void leftOpen.push(listOpenDeletions().meihua!.length)
  removeHistoryRecords(key, () => true)
  await smartSync()
  expect(leftOpen.slice(0, 2)).toEqual([210, 10])
  expect(await onServer()).toEqual([])
})

test('the last text counts, also an erased one, whatever was on its way', async () => {
  saveHistoryRecord(key, { id: 1, matter: '问财' })
  onTheWay = () => {
    onTheWay = () => {}
    updateHistoryRecord(key, () => true, { matter: '' })
  }
  await flushQueue()
  await flushQueue()
  expect(await onServer()).toEqual([{ id: 1, matter: '' }])
})

test('a text that is changed back goes out like any other', async () => {
  for (const id of [1, 2]) saveHistoryRecord(key, { id, matter: '问财' })
  await smartSync()
  for (const matter of ['问婚', '问财']) {
    updateHistoryRecord(key, ({ id }) => id === 1, { matter })
    await flushQueue()
  }
  expect((await onServer()).map(({ matter }: { matter: string }) => matter)).toEqual(['问财', '问财'])
})

for (const [what, part] of [
  ['a deletion', '/paipan/history-sync'],
  ['a restore', 'limit='],
] as const)
  test(`a guest’s casts that are claimed during ${what} are compared with all that the server has`, async () => {
    for (const id of [1, 2]) saveHistoryRecord(key, { id })
    await smartSync()
    // Another device has cast meanwhile.
    await user.post('/paipan/history-sync', { records: [{ id: 3, type: 'meihua', data: {} }] })
    let isClaimed = false
    onTheWay = (url) => {
      if (isClaimed || !url.includes(part)) return
      isClaimed = true
      doubtSyncState(captureSession())
    }
    if (what === 'a restore') await restoreFromServer()
    else {
      removeHistoryRecords(key, ({ id }) => id === 1)
      await flushQueue()
    }
    expect([isClaimed, readSyncState().revision]).toEqual([true, 0])
  })

test('many long records get through a network that is too slow for all of them at once', async () => {
  for (let id = 1; id <= 12; id += 1) saveHistoryRecord(key, { id, aiChatHistory: ['答'.repeat(40_000)] })
  const { fetch } = globalThis
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    String(init.body).length > 200_000 ? Promise.reject(new Error('timeout')) : fetch(url, init),
  )
  onTestFinished(() => void vi.stubGlobal('fetch', fetch))
  // As often as the app tries by itself.
  for (let tries = 0; tries < 4; tries += 1) await smartSync()
  expect(await onServer()).toHaveLength(12)
})

test('so they do through a proxy that refuses what is large', async () => {
  const { fetch } = globalThis
  onTestFinished(() => void vi.stubGlobal('fetch', fetch))
  // An app of its own: this one has learned from the slow network to send less.
  vi.stubGlobal('fetch', server.fetch)
  const { signIn, history, smartSync } = await newDevice()
  const account = server.newUser()
  signIn(account)
  for (let id = 1; id <= 12; id += 1)
    history.saveHistoryRecord(key, { id, aiChatHistory: ['答'.repeat(40_000)] })
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) =>
    String(init.body).length > 200_000 ? new Response('<html>', { status: 413 }) : server.fetch(url, init),
  )
  for (let tries = 0; tries < 4; tries += 1) await smartSync()
  const { data } = await server.as(account.accessToken).get('/paipan/history-sync')
  expect(data.records.meihua).toHaveLength(12)
})

test('a cast that got its new id in an answer that a proxy lost stays one cast, with its last words', async () => {
  const list = 'dadingshu_history'
  saveHistoryRecord(list, { id: '1700000000000_k3x9pq', subject: '王女士' })
  const { fetch } = globalThis
  onTestFinished(() => void vi.stubGlobal('fetch', fetch))
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = await fetch(url, init)
    return init.method === 'POST' ? new Response('<html>', { status: 502 }) : answer
  })
  await smartSync()
  updateHistoryRecord(list, ({ id }) => id === '1700000000000_k3x9pq', { subject: '王女士，次子' })
  vi.stubGlobal('fetch', fetch)
  await smartSync()
  const castWith = (subject: string) => [{ id: 1_700_000_000_000, subject }]
  expect(getHistoryRecords(list)).toEqual(castWith('王女士，次子'))
  updateHistoryRecord(list, () => true, { subject: '王女士，长子' })
  await smartSync()
  expect(getHistoryRecords(list)).toEqual(castWith('王女士，长子'))
  const { data } = await user.get('/paipan/history-sync')
  expect(data.records.dadingshu).toEqual(castWith('王女士，长子'))
})

test('a cast whose new id a full phone couldn’t keep doesn’t stand there twice once there is room', async () => {
  const list = 'dadingshu_history'
  saveHistoryRecord(list, { id: '1700000000000_k3x9pq', subject: '王女士' })
  const kept = copyOf(storage)
  let isFull = false
  const undo = useFake(storage, {
    ...kept,
    set(name, text) {
      if (isFull) throw quotaError()
      kept.set(name, text)
    },
  })
  onTestFinished(undo)
  // Room again while the next request, which fetches, is on its way.
  onTheWay = (url) => void (isFull = !url.includes('limit='))
  await smartSync()
  expect(getHistoryRecords(list)).toHaveLength(1)
  isFull = false
  onTheWay = () => {}
  expect(await smartSync()).toMatchObject({ success: true })
  expect(getHistoryRecords(list)).toEqual([{ id: 1_700_000_000_000, subject: '王女士' }])
})

test('casts that an older version filed under one id, or under none, all reach the account', async () => {
  safeSet(key, [{ id: 5, matter: '甲' }, { id: 5, matter: '乙' }, { matter: '丙' }])
  await smartSync()
  const matters = (records: object[]) => new Set(records.map((each) => (each as { matter: string }).matter))
  expect(matters(await onServer())).toEqual(new Set(['甲', '乙', '丙']))
  expect(new Set(idsHere()).size).toBe(3)
})

test('an app that ends while another device’s cast comes in doesn’t take it for one of its own', async () => {
  await smartSync()
  await user.post('/paipan/history-sync', {
    sender: 'tablet',
    records: [{ id: 1, type: 'meihua', data: { id: 1, matter: '问财' } }],
  })
  const atItsEnd = memoryStorage()
  const kept = copyOf(storage)
  const undo = useFake(storage, {
    ...kept,
    set(name, text) {
      kept.set(name, text)
      if (name.endsWith(key)) copyOf(kept, atItsEnd)
    },
  })
  await smartSync()
  undo()
  openDeviceAt(server.url, atItsEnd)
  expect(updateHistoryRecord(key, ({ id }) => id === 1, { feedback: '已应验' })).toBe(true)
  await smartSync()
  expect(await onServer()).toEqual([{ id: 1, matter: '问财', feedback: '已应验' }])
})

test('a list that the device has lost is fetched again, without what was deleted elsewhere meanwhile', async () => {
  for (const id of [1, 2, 3]) saveHistoryRecord(key, { id })
  saveHistoryRecord('tarotHistory', { id: 4 })
  await smartSync()
  await user.del('/paipan/history-sync/3?type=meihua')
  await user.del('/paipan/history-sync/4?type=tarot')
  safeRemove(key)
  expect(await smartSync()).toMatchObject({ success: true, restored: 2 })
  expect(idsHere().sort()).toEqual([1, 2])
  expect(getHistoryRecords('tarotHistory')).toEqual([])
})

/** Another server than ours may count no revisions: it gets every record each time, and has the last word on none. */
const answer = (data: object) => ({ body: { code: 0, data } })
const page = (data: object) => answer({ records: {}, hasMore: false, ...data })

test('a server without revisions gets all records, and only adds what is missing here', async () => {
  const network = scriptedHttp(({ method }) =>
    method === 'GET'
      ? page({ records: { meihua: [{ id: 1, matter: '旧' }, { id: 3 }] } })
      : answer({ synced: 2, failed: 0, total: 2 }),
  )
  const restoreNetwork = useFake(http, network)
  for (const id of [1, 2]) saveHistoryRecord(key, { id, matter: '新' })
  expect(await restoreFromServer()).toMatchObject({ success: true, restored: 1 })
  expect(getHistoryRecords(key).find(({ id }) => id === 1)).toMatchObject({ matter: '新' })
  await syncAllToServer()
  await syncAllToServer()
  restoreNetwork()
  const uploads = network.sent.flatMap(({ body }) => (body as { records?: unknown[] }).records ?? [])
  expect(uploads).toHaveLength(6)
})

const oneRecord = { records: { meihua: [{ id: 1 }] } }
const badPages: [reason: string, ...pages: ReturnType<typeof answer>[]][] = [
  ['api_failed', answer({ records: { meihua: [{ matter: '问财' }] } })],
  ['pagination_failed', page({ ...oneRecord, total: 2 })],
  ['pagination_failed', page({ ...oneRecord, hasMore: true, nextCursor: 'a' })],
  ['pagination_failed', page({ hasMore: true, nextCursor: 'a' })],
  ['unsupported_types', page({ records: { tomorrow: [{ id: 1 }] } })],
]
test.each(badPages)('a restore that can’t be complete says %s', async (reason, ...pages) => {
  const restoreNetwork = useFake(http, scriptedHttp(...pages))
  expect(await restoreFromServer()).toMatchObject({ success: false, reason })
  restoreNetwork()
  expect(idsHere()).toEqual([])
})

test('a page that a cut took away is asked for again, and those before it are not', async () => {
  const network = scriptedHttp(
    page({ ...oneRecord, hasMore: true, nextCursor: 'a' }),
    new HttpFailure('cut', 'network'),
    page({ records: { meihua: [{ id: 2 }] } }),
  )
  const restoreNetwork = useFake(http, network)
  expect(await restoreFromServer()).toMatchObject({ success: true, restored: 2 })
  restoreNetwork()
  expect(network.sent.map(({ url }) => url.includes('cursor=a'))).toEqual([false, true, true])
})

test('a case that found no network when it was saved goes out with the next synchronisation, as it is by then', async () => {
  const save = async (id: number, judgment: string) => {
    const record = { id, name: '王女士', judgment }
    safeSet('baziCaseList', [record, ...readCases('baziCaseList').filter((each) => each.id !== id)])
    const baseData = { name: '王女士' }
    await syncCaseToCloud({
      record,
      storageKey: 'baziCaseList',
      tool: 'bazi',
      baseData,
      session: captureSession(),
    })
  }
  const restoreNetwork = useFake(http, {
    ...http,
    request: () => Promise.reject(new HttpFailure('cut', 'network')),
  })
  for (const id of [1, 2]) await save(id, '可成')
  await save(2, '不成')
  await save(3, '删去')
  safeSet(
    'baziCaseList',
    readCases('baziCaseList').filter(({ id }) => id !== 3),
  )
  restoreNetwork()
  const kept = () =>
    server.db
      .prepare("SELECT id, judgment, base_data ->> '$.name' AS name FROM cases WHERE user_id = ? ORDER BY id")
      .all(Number(captureSession().account))
  expect(kept()).toEqual([])
  expect(await smartSync()).toMatchObject({ success: true })
  expect(kept()).toEqual([
    { id: 1, judgment: '可成', name: '王女士' },
    { id: 2, judgment: '不成', name: '王女士' },
  ])
  const asked = vi.fn()
  onTheWay = asked
  await smartSync()
  expect(asked).not.toHaveBeenCalledWith(expect.stringContaining('case-sync'))
})

test('a deleted case leaves nothing on the server, however slowly it had been sent', async () => {
  const record = { id: 7, matter: '问财', judgment: '丈夫不知情' }
  safeSet('qimenCaseList', [record])
  const saved = {
    record,
    storageKey: 'qimenCaseList',
    tool: 'qimen',
    baseData: {},
    session: captureSession(),
  }
  const sending = syncCaseToCloud(saved)
  useFake(feedback, { modal: async () => ({ confirm: true, cancel: false }), toast: () => {} })
  expect(await askToDeleteCase('qimenCaseList', 7)).toBe(true)
  await flushQueue()
  await sending
  expect(server.db.prepare('SELECT * FROM cases WHERE matter = ?').all('问财')).toEqual([])
  expect(listOpenDeletions()).toEqual({ 'case:qimen': [] })
})

test('why the server won’t take a cast is told in its own words', async () => {
  const network = scriptedHttp(({ method }) =>
    method === 'GET' ? page({}) : { status: 400, body: { code: 400, msg: '账号里的排盘记录已满' } },
  )
  const restoreNetwork = useFake(http, network)
  saveHistoryRecord(key, { id: 1, matter: '问财' })
  expect((await smartSync()).uploadResult?.refusal).toBe('账号里的排盘记录已满')
  restoreNetwork()
})
