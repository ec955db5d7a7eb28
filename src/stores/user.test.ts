import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { events } from '@/host/events'
import { http } from '@/host/http'
import type { KeyValueStorage } from '@/host/storage'
import { apiClient } from '@/services/api/cloud-adapter'
import { currentAccountId } from '@/utils/storage/safe-storage'
import { registerSessionHooks } from '@/utils/account/session-hooks'
import { openDeviceAt } from '../../tests/support/device'
import { useUserStore } from './user'

const minutes = 60_000

/** A JSON Web Token, but for a signature that only the server would look at. */
const tokenFor = (lifeMs: number) => `x.${btoa(JSON.stringify({ exp: (Date.now() + lifeMs) / 1000 }))}.y`

function openDevice(capacity?: number): KeyValueStorage {
  setActivePinia(createPinia())
  return openDeviceAt('http://localhost', memoryStorage(capacity))
}

beforeEach(() => {
  useFake(http, scriptedHttp({ status: 500 }))
})

test('a login files records under the user, starts the synchronisation and keeps no second copy of the tokens', async () => {
  const device = openDevice()
  const runHistoryAutoSync = vi.fn(async () => ({ success: true }))
  const syncNotes = vi.fn(async () => undefined)
  registerSessionHooks({ runHistoryAutoSync, syncNotes })
  useUserStore().login({ accessToken: 'a.b.c', refreshToken: 'r', isNew: true, id: 42, nickName: '甲' })
  await Promise.resolve()
  expect(currentAccountId()).toBe('42')
  expect(device.get('userInfo')).toBe('{"id":42,"nickName":"甲"}')
  expect(runHistoryAutoSync).toHaveBeenCalledWith({ force: true })
  expect(syncNotes).toHaveBeenCalledOnce()
  useUserStore().logout()
  expect(currentAccountId()).toBe('guest')
  expect(device.keys().filter((key) => key !== 'device_id')).toEqual([])
})

const refused = [
  ['has no user id', undefined, { nickName: '微信用户' }, '登录失败，请重试'],
  ['doesn’t fit on the device', 200, { id: 42, nickName: '甲'.repeat(200) }, '登录状态暂时无法保存，请重试'],
] as const
for (const [what, capacity, userInfo, message] of refused)
  test(`a login that ${what} fails, and nobody is signed in`, () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const device = openDevice(capacity)
    const user = useUserStore()
    expect(() => user.login({ accessToken: 'a.b.c', refreshToken: 'r', userInfo })).toThrow(message)
    expect([user.isLoggedIn, user.token, device.keys()]).toEqual([false, '', []])
  })

for (const [lifeMs, requests] of [
  [4 * minutes, 1],
  [6 * minutes, 0],
] as const)
  test(`a token that ends in ${lifeMs / minutes} minutes is renewed at the start ${requests} times`, () => {
    openDevice()
    const server = scriptedHttp({ status: 500 })
    useFake(http, server)
    apiClient.setToken(tokenFor(lifeMs), 'r')
    useUserStore().restoreFromStorage()
    expect(server.sent).toHaveLength(requests)
  })

test('a store that is full when the new tokens come ends the login as a whole', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const device = openDevice(300)
  const user = useUserStore()
  user.login({ accessToken: 'a.b.c', refreshToken: 'r', userInfo: { id: 42 } })
  const data = { accessToken: 'x'.repeat(300), refreshToken: 'r2' }
  useFake(http, scriptedHttp({ body: { code: 0, data } }))
  expect(await apiClient.refreshAccessToken()).toBe('')
  expect([user.isLoggedIn, user.userInfo, device.keys()]).toEqual([false, null, ['login_ended']])
})

test('of two operations on the profile the later one counts', async () => {
  openDevice()
  const user = useUserStore()
  user.login({ accessToken: 'a.b.c', refreshToken: 'r', userInfo: { id: 42, nickName: '甲' } })
  useFake(http, scriptedHttp({ body: { code: 0 } }, { body: { code: 0, data: { nickName: '乙' } } }))
  const update = user.updateProfile({ nickName: '丙' })
  const fetched = user.fetchUserInfo()
  expect([await update, await fetched, user.displayName]).toEqual([false, { nickName: '乙' }, '乙'])
})

test('when another tab signs somebody else in, this one follows and drops what it was doing', async () => {
  const device = openDevice()
  const user = useUserStore()
  user.login({ accessToken: 'a.b.c', refreshToken: 'r', userInfo: { id: 42 } })
  useFake(http, scriptedHttp({ body: { code: 0, data: { nickName: '甲' } } }))
  const answer = apiClient.callFunction({ name: 'user', data: { action: 'getProfile' } })
  device.set('userInfo', '{"id":43,"nickName":"乙"}')
  events.emit('storage:outside', 'userInfo')
  expect([currentAccountId(), user.displayName]).toEqual(['43', '乙'])
  expect((await answer).result.code).toBe(409)
})

test('tokens that another tab has renewed are taken over as they are, also where the clock is ahead', () => {
  openDevice()
  const server = scriptedHttp({ status: 500 })
  useFake(http, server)
  useUserStore().login({ accessToken: 'a.b.c', refreshToken: 'r', userInfo: { id: 42 } })
  apiClient.setToken(tokenFor(-minutes), 'r2')
  const before = server.sent.length
  events.emit('storage:outside', 'access_token')
  expect([useUserStore().refreshToken, server.sent.length]).toEqual(['r2', before])
})
