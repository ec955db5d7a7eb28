import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { readBySun, toStandardTime } from './date-normalize'

beforeEach(() => void useFake(storage, memoryStorage()))

test('a corrected time may fall on another day, and its place goes along', async () => {
  const newYearsEve = { year: 2025, month: 12, day: 31, hour: 22, minute: 47 }
  const server = scriptedHttp({ body: { success: true, data: { value: newYearsEve } } })
  useFake(http, server)
  expect(
    await readBySun(
      { year: 2026, month: 1, day: 1, hour: 0, minute: 10 },
      { name: '昆明', longitude: 101.7 },
    ),
  ).toMatchObject(newYearsEve)
  expect(server.sent[0]!.body).toMatchObject({
    operation: 'solar',
    date: { year: 2026, month: 1, day: 1, hour: 0, minute: 10 },
    longitude: 101.7,
  })
})

test('an answer without a moment is refused', async () => {
  useFake(http, scriptedHttp({ body: { success: true, data: { value: 'true' } } }))
  const clock = { year: 1988, month: 7, day: 1, hour: 12, minute: 0 }
  await expect(toStandardTime(clock)).rejects.toThrow('日期资料响应不完整，请重试')
})
