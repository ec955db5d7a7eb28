import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { HttpFailure, http } from '@/host/http'
import { storage } from '@/host/storage'
import { bumpAccountEpoch, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { buildBaziChartRequest, fetchBaziChart, patchBaziSnapshot } from './bazi-chart'

const dayMs = 86_400_000

const chart = (dayGan: string): ScriptedAnswer => ({
  body: { success: true, data: { version: 'bazi-result-v1', basic: { dayGan } } },
})
const offline = new HttpFailure('no network', 'network')

/** Born some years after 1900, so that each number is another person. */
const birthOf = (years: number) =>
  buildBaziChartRequest(0, 'male', 1, false, Date.now(), `${1900 + years}-05-06 08:30`)

function serve(...script: Parameters<typeof scriptedHttp>) {
  const server = scriptedHttp(...script)
  useFake(http, server)
  return server
}

/** Waits through the pauses between repetitions. */
async function ask<Answer>(asked: Promise<Answer>): Promise<Answer> {
  asked.catch(() => {})
  await vi.runAllTimersAsync()
  return asked
}

beforeEach(() => {
  vi.useFakeTimers()
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})
afterEach(() => void vi.useRealTimers())

const waits = [
  ['six days', 6 * dayMs, true],
  ['eight days', 8 * dayMs, false],
  ['a clock that was set back', -dayMs, false],
] as const
for (const [name, wait, isServed] of waits)
  test(`without a network after ${name} the chart ${isServed ? 'opens from the device' : 'is not to be had'}`, async () => {
    serve(chart('辛'))
    expect(await ask(fetchBaziChart(birthOf(90)))).toMatchObject({ offlineSnapshot: false })
    const savedAt = Date.now()
    vi.setSystemTime(savedAt + wait)
    serve(offline)
    const again = ask(fetchBaziChart(birthOf(90)))
    if (isServed) expect(await again).toMatchObject({ basic: { dayGan: '辛' }, offlineSnapshot: true })
    else await expect(again).rejects.toThrow('网络连接失败')
  })

test('a chart opens from the device also after the login got a new token, and takes up one place', async () => {
  for (const token of ['first', 'second']) {
    safeSet('access_token', token)
    serve(chart('辛'))
    await ask(fetchBaziChart(birthOf(90)))
  }
  safeSet('access_token', 'third')
  serve(offline)
  expect(await ask(fetchBaziChart(birthOf(90)))).toMatchObject({ offlineSnapshot: true })
  expect(safeGet('pp_cache_bazi_result_server_v2')).toHaveLength(1)
})

test('a refusal of the server reaches the user although the chart is on the device', async () => {
  serve(chart('辛'))
  await ask(fetchBaziChart(birthOf(90)))
  serve({ status: 400, body: { success: false, msg: '出生时间缺失' } })
  await expect(ask(fetchBaziChart(birthOf(90)))).rejects.toThrow('出生时间缺失')
})

test('an answer without pillars is refused, but for the pages that add to a chart', async () => {
  serve({ body: { success: true, data: { version: 'bazi-result-v1', tuiyunYearsTitle: '2026-2030' } } })
  await expect(ask(fetchBaziChart(birthOf(90)))).rejects.toThrow('八字结果不完整，请重试')
  const page = await ask(fetchBaziChart({ ...birthOf(90), action: 'tuiyun' as const, startYear: 2026 }))
  expect(page.tuiyunYearsTitle).toBe('2026-2030')
})

test('the four newest charts are kept, whatever decades were looked at', async () => {
  serve(chart('辛'))
  for (const years of [1, 2, 3, 4, 5, 2]) await ask(fetchBaziChart(birthOf(years)))
  for (const dayun of [1, 2, 3, 4, 5]) await ask(fetchBaziChart({ ...birthOf(2), selection: { dayun } }))
  serve(offline)
  const kept = []
  for (const years of [1, 2, 3, 4, 5])
    kept.push(
      await ask(fetchBaziChart(birthOf(years))).then(
        ({ offlineSnapshot }) => offlineSnapshot,
        () => false,
      ),
    )
  expect(kept).toEqual([false, true, true, true, true])
})

test('of two calls for one birth the later one is kept, whichever answer comes first', async () => {
  const answers: ((answer: ScriptedAnswer) => void)[] = []
  serve(() => new Promise((answer) => answers.push(answer)))
  const [first, second] = [fetchBaziChart(birthOf(90)), fetchBaziChart(birthOf(90))]
  answers[1]!(chart('乙'))
  answers[0]!(chart('甲'))
  expect((await first).basic.dayGan + (await second).basic.dayGan).toBe('甲乙')
  serve(offline)
  expect((await ask(fetchBaziChart(birthOf(90)))).basic.dayGan).toBe('乙')
})

test('what is learnt later stays with the chart, the report’s text doesn’t', async () => {
  serve(chart('辛'))
  const request = birthOf(90)
  await ask(fetchBaziChart(request))
  patchBaziSnapshot(request, { shenshuResult: { name: '乾' }, lunduanReportText: '报告' })
  patchBaziSnapshot(birthOf(91), { shenshuResult: { name: '坤' } })
  serve(offline)
  const served = await ask(fetchBaziChart(birthOf(90)))
  expect(served.shenshuResult).toEqual({ name: '乾' })
  expect(served).not.toHaveProperty('lunduanReportText')
})

test('nobody sees the charts of the account before', async () => {
  safeSet('access_token', 'first')
  safeSet('userInfo', { id: 1 })
  serve(chart('辛'))
  await ask(fetchBaziChart(birthOf(90)))
  const asked = fetchBaziChart(birthOf(91))
  bumpAccountEpoch()
  safeSet('access_token', 'second')
  safeSet('userInfo', { id: 2 })
  await expect(ask(asked)).rejects.toThrow('账号已切换，请重新加载')
  serve(offline)
  await expect(ask(fetchBaziChart(birthOf(90)))).rejects.toThrow('网络连接失败')
})

test('a renewed token doesn’t interrupt a chart that is under way', async () => {
  safeSet('access_token', 'first')
  serve(async () => {
    safeSet('access_token', 'renewed')
    return chart('辛')
  })
  expect((await ask(fetchBaziChart(birthOf(90)))).basic.dayGan).toBe('辛')
  expect(safeGet('access_token')).toBe('renewed')
})
