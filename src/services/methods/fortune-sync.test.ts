// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage } from '@/host/fakes'
import { browserHttp } from '@/host/browser/http'
import { http, HttpFailure, type HttpRequest } from '@/host/http'
import { loadFortuneProfile, saveFortuneProfile, type FortuneBirth } from '@/utils/methods/fortune-profile'
import { safeSet } from '@/utils/storage/safe-storage'
import { claimLocalData } from '@/services/records/local-data-claim'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { reconcileFortuneProfile, syncFortuneToServer } from './fortune-sync'

let server: ApiServer
let user: ReturnType<ApiServer['newUser']>
/** Runs before each request that the device sends. */
let onRequest: (request: HttpRequest) => unknown

const offline = () => {
  throw new HttpFailure('no answer', 'network')
}
const online = () => {}

beforeAll(async () => {
  server = await startApiServer()
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  const real = browserHttp()
  useFake(http, {
    ...real,
    async request(request) {
      await onRequest(request)
      return real.request(request)
    },
  })
})
afterAll(() => server.close())

const first: FortuneBirth = { name: '张三', gender: '男', birthDate: '1990-05-03', birthTime: '08:30' }
const edited: FortuneBirth = { name: '李四', gender: '女', birthDate: '1991-06-04', birthTime: '21:05' }

/** The app starts on a phone: a new one, or one that was used before. */
async function start(phone = memoryStorage()) {
  openDeviceAt(server.url, phone)
  safeSet('access_token', user.accessToken)
  safeSet('userInfo', { id: user.id })
  await reconcileFortuneProfile()
  return phone
}

const save = (birth: FortuneBirth) => syncFortuneToServer(saveFortuneProfile(birth))
const inAccount = async () => (await server.as(user.accessToken).get('/user/profile')).data

beforeEach(async () => {
  onRequest = online
  user = server.newUser()
})

test('an edit made without a network outlives restarts, reaches the account and from there another phone', async () => {
  const phone = await start()
  expect(await save(first)).toBe(true)
  onRequest = offline
  expect(await save(edited)).toBe(false)
  await start(phone)
  expect(loadFortuneProfile()).toMatchObject(edited)
  onRequest = online
  await start(phone)
  expect(loadFortuneProfile()).toMatchObject(edited)
  expect(await inAccount()).toMatchObject({ birth_date: '1991-06-04', birth_time: '21:05', gender: 2 })
  await start()
  expect(loadFortuneProfile()).toMatchObject(edited)
})

test('a birth that was entered before the login reaches the account that takes it over, unless that has its own', async () => {
  const enterAsGuest = () => {
    openDeviceAt(server.url, memoryStorage())
    saveFortuneProfile(first)
    safeSet('access_token', user.accessToken)
    safeSet('userInfo', { id: user.id })
    expect(claimLocalData()).toMatchObject({ success: true })
    return reconcileFortuneProfile()
  }
  await enterAsGuest()
  expect(await inAccount()).toMatchObject({ birth_date: '1990-05-03', birth_time: '08:30', gender: 1 })
  await save(edited)
  await enterAsGuest()
  expect(await inAccount()).toMatchObject({ birth_date: '1991-06-04' })
})

test('after a good upload, a start without a network leaves the edit, and a later change elsewhere arrives', async () => {
  const phone = await start()
  await save(first)
  await save(edited)
  onRequest = offline
  await start(phone)
  const kept = loadFortuneProfile()
  expect(kept).toMatchObject(edited)
  onRequest = online
  await start(phone)
  // Unchanged to the millisecond: else the day's kept card would no longer be found.
  expect(loadFortuneProfile()).toEqual(kept)
  await server.as(user.accessToken).put('/user/profile', { birth_year: 1975, birth_month: 2, birth_day: 1 })
  await start(phone)
  expect(loadFortuneProfile()).toMatchObject({ name: '李四', birthDate: '1975-02-01' })
})

test('a birth that was corrected on another phone comes with its name, and its owner stands among his people', async () => {
  const phone = await start()
  await save(first)
  await start()
  await save(edited)
  await start(phone)
  expect(loadFortuneProfile()).toMatchObject(edited)
  const { members } = (await server.as(user.accessToken).get('/group/picker-data')).data
  expect(members).toMatchObject([{ name: '李四', role: 'self', birth_year: 1991 }])
})

test('an edit leaves alone what another device corrected since', async () => {
  await start()
  await save(first)
  await server.as(user.accessToken).put('/user/profile', { birth_time: '09:40' })
  await save({ ...first, name: '张山' })
  expect(await inAccount()).toMatchObject({
    nick_name: '张山',
    birth_date: '1990-05-03',
    birth_time: '09:40',
  })
  await start()
  expect(loadFortuneProfile()).toMatchObject({ name: '张山', birthTime: '09:40' })
})

test('an edit during the start check wins over its answer, and the latest of quick edits over the others', async () => {
  const phone = await start()
  await save(first)
  let uploads: Promise<unknown> = Promise.resolve()
  onRequest = ({ method }) => {
    if (method !== 'GET') return
    onRequest = online
    uploads = Promise.all([save(first), save(edited)])
  }
  await start(phone)
  await uploads
  expect(loadFortuneProfile()).toMatchObject(edited)
  expect(await inAccount()).toMatchObject({ birth_date: '1991-06-04', nick_name: '李四' })
})

test.each([
  [
    'without an hour clears the one before',
    { ...edited, birthTime: '' },
    { birth_time: '', birth_hour: null },
  ],
  [
    'is stored though the account may not bear its name',
    { ...edited, name: '官方客服' },
    { nick_name: '张三' },
  ],
  [
    'named by a telephone number doesn’t rename the account',
    { ...edited, name: '138****1234' },
    { nick_name: '张三' },
  ],
])('a birth %s', async (_what, birth, expected) => {
  await start()
  await save(first)
  expect(await save(birth)).toBe(true)
  expect(await inAccount()).toMatchObject({ birth_date: '1991-06-04', ...expected })
})
