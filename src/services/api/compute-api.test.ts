import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { HttpFailure, http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import { safeSet } from '@/utils/storage/safe-storage'
import { computeApi } from './compute-api'

const result = { body: { success: true, data: null, msg: '' } }
const refusedToken = { status: 401, body: { success: false, msg: '令牌已过期' } }
const missingCookie = { status: 403, body: { success: false, msg: '请刷新页面' } }

const failAfter =
  (ms: number) =>
  ({ timeoutMs }: HttpRequest) =>
    new Promise<Error>((answer) =>
      setTimeout(() => answer(new HttpFailure('request timeout', 'timeout')), Math.min(ms, timeoutMs!)),
    )

function serve(...script: Parameters<typeof scriptedHttp>) {
  const server = scriptedHttp(...script)
  useFake(http, server)
  return server
}

beforeEach(() => {
  vi.useFakeTimers()
  useFake(storage, memoryStorage())
})
afterEach(() => void vi.useRealTimers())

test('a connection that fails early is tried once more within the time that is left', async () => {
  const server = serve(failAfter(500), result)
  const asked = computeApi.request('hehun')
  await vi.advanceTimersByTimeAsync(1500)
  expect(await asked).toBeNull()
  expect(server.sent.map(({ timeoutMs }) => timeoutMs)).toEqual([30_000, 28_500])
})

test('a connection that fails late is given up', async () => {
  const server = serve(failAfter(28_000))
  const outcome = expect(computeApi.request('hehun')).rejects.toMatchObject({
    message: '排盘请求超时，请稍后重试',
    code: 'NETWORK_TIMEOUT',
  })
  await vi.advanceTimersByTimeAsync(28_000)
  await outcome
  expect(server.sent).toHaveLength(1)
})

test('a refused token is replaced by the one that another call has fetched meanwhile', async () => {
  safeSet('access_token', 'old')
  const renewing = () => {
    safeSet('access_token', 'new')
    return refusedToken
  }
  const server = serve(renewing, result, refusedToken)
  expect(await computeApi.request('hehun')).toBeNull()
  expect(server.sent.map(({ headers }) => headers?.Authorization)).toEqual(['Bearer old', 'Bearer new'])
  await expect(computeApi.request('hehun')).rejects.toMatchObject({ message: '令牌已过期', statusCode: 401 })
  expect(server.sent).toHaveLength(3)
})

test('an answer of a proxy alone says that the server is being updated', async () => {
  serve({ status: 502, body: '<html>' }, { status: 503, body: { success: false, msg: '繁忙' } })
  await expect(computeApi.request('hehun')).rejects.toMatchObject({ message: '服务正在更新，请稍后重试' })
  await expect(computeApi.request('hehun')).rejects.toMatchObject({ message: '繁忙' })
})

test('a page that came without its protection cookie waits for it', async () => {
  const cookie = 'a1'.repeat(32)
  const server = serve(missingCookie, result)
  const asked = computeApi.request('hehun')
  await vi.advanceTimersByTimeAsync(300)
  document.cookie = `_csrf_token=${cookie}`
  await vi.advanceTimersByTimeAsync(100)
  expect(await asked).toBeNull()
  expect(server.sent.map(({ headers }) => headers?.['X-CSRF-Token'])).toEqual([undefined, cookie])
  document.cookie = '_csrf_token=; max-age=0'
})
