import { beforeEach, expect, test, vi } from 'vitest'
import type { BaziDayunPeriod } from '@contracts/bazi/chart'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { HttpFailure, http } from '@/host/http'
import { storage } from '@/host/storage'
import { padToRowsOfThree } from './lunduan-constants'
import { buildLunduanInput } from './lunduan-input'
import { requestLunduanResult, type LunduanSource } from '@/services/methods/lunduan-request'
import { computeChartShenshu } from '@/services/methods/shenshu-calc'
import { bumpAccountEpoch, safeSet } from '@/utils/storage/safe-storage'

const pillars = {
  yearGan: '庚',
  yearZhi: '午',
  monthGan: '辛',
  monthZhi: '巳',
  dayGan: '辛',
  dayZhi: '未',
  timeGan: '壬',
  timeZhi: '辰',
}
const source = { basic: { ...pillars, birthYear: 1990 }, daYun: [] } as unknown as LunduanSource
const result = { body: { code: 0, data: { overview: { mingliMeta: {} } } } }

function serve(...script: Parameters<typeof scriptedHttp>) {
  const server = scriptedHttp(...script)
  useFake(http, server)
  return server
}

beforeEach(() => {
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})

test('pages that want the same judgement share one request; a reload asks anew', async () => {
  const server = serve(result)
  const [first, second] = await Promise.all([
    requestLunduanResult(source, 'male'),
    requestLunduanResult(source, 'male'),
    requestLunduanResult(source, 'male', { fresh: true }),
  ])
  expect(server.sent).toHaveLength(2)
  expect(first).toEqual(second)
  expect(first).not.toBe(second)
})

test('a judgement is asked for again after a lost connection, but not after a refusal', async () => {
  vi.useFakeTimers()
  const server = serve(new HttpFailure('timeout', 'timeout'), result)
  const asked = requestLunduanResult(source, 'male')
  await vi.runAllTimersAsync()
  expect((await asked).overview).toMatchObject({ mingliMeta: {} })
  expect(server.sent).toHaveLength(2)
  vi.useRealTimers()

  const refusing = serve({ status: 401, body: {} })
  await expect(requestLunduanResult(source, 'male')).rejects.toThrow('API错误: 401')
  expect(refusing.sent).toHaveLength(1)
  serve({ body: { code: 0, data: { overview: [] } } })
  await expect(requestLunduanResult(source, 'male')).rejects.toThrow('命理论断数据不完整，请重试')
})

test('a judgement never reaches another account', async () => {
  safeSet('access_token', 'first')
  serve(() => {
    bumpAccountEpoch()
    return result
  })
  await expect(requestLunduanResult(source, 'male')).rejects.toThrow('账号已切换，请重新加载')
})

test('the judgement gets no hour that isn’t known, and of the luck periods only what it needs', () => {
  const period = {
    pillar: '壬午',
    startYear: 2000,
    endYear: 2009,
    startAge: 11,
    endAge: 20,
    isTongxian: false,
    isCurrent: true,
  }
  const input = buildLunduanInput({
    basic: { ...pillars, unknownHour: true },
    birthYear: 1990,
    daYun: [{ ...period, gan: '壬', zhi: '午', shiShen: '伤官' } satisfies BaziDayunPeriod],
    nowYear: 2030,
  })
  expect(input).toMatchObject({
    basic: { birthYear: 1990, timeGan: '', timeZhi: '', unknownHour: true },
    nowYear: 2030,
  })
  expect(input?.daYun).toEqual([period])
  const assumed = buildLunduanInput({ basic: pillars, assumedTime: '12:00' })
  expect(assumed?.basic).toMatchObject({ timeZhi: '', unknownHour: true })
  expect(buildLunduanInput({ basic: { ...pillars, dayZhi: '' } })).toBeNull()
})

test('the zodiac numbers are asked for by the branches, and come with their verdicts', async () => {
  const server = serve(
    { body: { success: true, data: { name: '乾' } } },
    { body: { success: true, data: { duanyu: ['吉'] } } },
  )
  const birth = { yearZhi: '午', timeZhi: '', lunarMonth: 4, lunarDay: 12, gender: 'female' as const }
  expect(await computeChartShenshu(birth)).toEqual({ name: '乾', duanyu: ['吉'] })
  expect(server.sent[0]!.body).toEqual({
    method: 'renshi',
    params: { yearZhi: '午', lunarMonth: 4, lunarDay: 12, hour: 0 },
  })
  expect(await computeChartShenshu({ ...birth, yearZhi: '' })).toBeNull()
  expect(server.sent).toHaveLength(2)
})

test('a row of three is filled with empty cells', () => {
  const tabs = ['a', 'b', 'c', 'd'].map((key) => ({ key, title: key }))
  const keys = padToRowsOfThree(tabs).map((row) => row.map(({ key }) => key))
  expect(keys).toEqual([
    ['a', 'b', 'c'],
    ['d', '_pad1', '_pad2'],
  ])
  expect(padToRowsOfThree([])).toEqual([])
})
