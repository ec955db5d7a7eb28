import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { HttpFailure, http } from '@/host/http'
import { storage, type KeyValueStorage } from '@/host/storage'
import { safeSet } from '@/utils/storage/safe-storage'
import { currentClock, fetchChartView, usePaipanCache } from './chart-cache'
import { keptDays } from './chart-views'

const day = 24 * 60 * 60_000
const noon = new Date(2024, 4, 31, 12).getTime()

const signIn = (id: number) => {
  safeSet('access_token', 'token')
  safeSet('userInfo', { id })
}

let kept: KeyValueStorage
const { getCache, setCache, cleanExpired } = usePaipanCache()

beforeEach(() => {
  vi.useFakeTimers({ now: noon })
  kept = memoryStorage()
  useFake(storage, kept)
})
afterEach(() => void vi.useRealTimers())

test('a chart is found by its input, by its own account only, and for a week however often it is read', () => {
  signIn(1)
  expect(setCache('liuyao', { method: '铜钱', lines: [7, 8] }, { name: '乾' })).toBe(true)
  vi.advanceTimersByTime(6 * day)
  expect(getCache('liuyao', { lines: [7, 8], method: '铜钱' })).toEqual({ name: '乾' })
  expect(getCache('liuyao', { lines: [8, 7], method: '铜钱' })).toBeUndefined()
  signIn(2)
  expect(getCache('liuyao', { method: '铜钱', lines: [7, 8] })).toBeUndefined()
  signIn(1)
  vi.advanceTimersByTime(day)
  expect(getCache('liuyao', { method: '铜钱', lines: [7, 8] })).toBeUndefined()
})

test('fifty charts are kept; a clean-up takes those that are too old', () => {
  const charts = () => kept.keys().filter((key) => key.includes('pp_cache_v2_'))
  for (let number = 0; number <= 50; number += 1) {
    if (number === 41) vi.advanceTimersByTime(day)
    setCache('qimen_v3', { number }, { number })
  }
  expect(charts()).toHaveLength(50)
  expect(getCache('qimen_v3', { number: 0 })).toBeUndefined()
  vi.advanceTimersByTime(6 * day)
  expect(cleanExpired()).toBe(40)
  expect(charts()).toHaveLength(10)
  expect(getCache('qimen_v3', { number: 50 })).toEqual({ number: 50 })
})

const view = (ju: number): ScriptedAnswer => ({ body: { success: true, data: { palaces: [], ju } } })
const lost = new HttpFailure('request timeout', 'timeout')

/** Runs through the retries. */
async function ask(params: object) {
  const asked = fetchChartView('taigong-view', params as never).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(3000)
  return asked
}

test('without a connection an answer of this week to the same question stands in, and says of which day it is', async () => {
  useFake(http, scriptedHttp(view(3), lost))
  expect(await ask({ level: 1 })).toMatchObject({ ju: 3 })
  expect(await ask({ level: 1 })).toMatchObject({ ju: 3 })
  expect(await ask({ level: 2 })).toBe('排盘请求超时，请稍后重试')
  expect(keptDays).toEqual({})
  vi.setSystemTime(noon + 6 * day)
  vi.stubEnv('TZ', 'Asia/Tokyo')
  expect(await ask({ level: 1 })).toMatchObject({ ju: 3 })
  expect(keptDays).toEqual({ 'taigong-view': '2024-05-31' })
  vi.unstubAllEnvs()
  vi.setSystemTime(noon + 7 * day)
  expect(await ask({ level: 1 })).toBe('排盘请求超时，请稍后重试')
})

test('an answer that is no chart is a failure, not a reason to show the old one', async () => {
  useFake(http, scriptedHttp(view(3), { body: { success: true, data: { ju: 4 } } }))
  await ask({ level: 1 })
  expect(await ask({ level: 1 })).toBe('盘面数据不完整，请重试')
})

test('a slow answer does not replace the newer one that is kept', async () => {
  const after = (ms: number, ju: number) => () =>
    new Promise<ScriptedAnswer>((answer) => setTimeout(() => answer(view(ju)), ms))
  useFake(http, scriptedHttp(after(2000, 1), after(1000, 2), lost))
  await Promise.all([ask({ level: 1 }), ask({ level: 1 })])
  expect(await ask({ level: 1 })).toMatchObject({ ju: 2 })
})

test("the clock of a day's view is the same all day", () => {
  expect(currentClock({ dateOnly: true })).toEqual({
    timeZone: 'Asia/Shanghai',
    now: new Date(2024, 4, 31).getTime(),
    date: '2024-5-31',
  })
})
