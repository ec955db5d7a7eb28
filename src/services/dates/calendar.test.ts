import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isRecord } from '@contracts/read'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import type { HttpRequest } from '@/host/http'

type Body = Record<string, unknown> & { action: string; tasks?: { args: number[] }[] }

const bodyOf = (request: HttpRequest) => request.body as Body

const inputFields = { yearZhi: '子', hourZhi: '午', shichen: 7 }
const months = [{ value: 1, maxDay: 29, label: '正月', key: '1', isLeap: false }]

/** A server that gives the same answer to every action of a kind, and its day numbers to a picker. */
function almanac(request: HttpRequest): ScriptedAnswer {
  const { action, tasks } = bodyOf(request)
  const data =
    action === 'batch'
      ? { version: 'calendar-v1', results: tasks!.map(({ args }) => [args[0]! % 30 || 30]) }
      : action === 'lunarYear'
        ? months
        : inputFields
  return { body: { success: true, data } }
}

/** The app as it starts, with what the device has stored. */
async function startApp(kept = memoryStorage(), answer: (request: HttpRequest) => ScriptedAnswer = almanac) {
  vi.resetModules()
  const { useFake } = await import('@/host/capability')
  const { http } = await import('@/host/http')
  const { storage } = await import('@/host/storage')
  const server = scriptedHttp(answer)
  useFake(storage, kept)
  useFake(http, server)
  return { server, kept, ...(await import('./calendar')), ...(await import('@/utils/storage/safe-storage')) }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('two pages that ask the same at once share a request and not the answer', async () => {
  const { server, getLunarYearMonths } = await startApp()
  const [first, second] = await Promise.all([getLunarYearMonths(2024), getLunarYearMonths(2024)])
  first[0]!.label = 'changed'
  expect(second).toEqual(months)
  expect(server.sent).toHaveLength(1)
  expect(bodyOf(server.sent[0]!)).toMatchObject({
    action: 'lunarYear',
    timeZone: 'Asia/Shanghai',
    version: 'calendar-v1',
    cacheRevision: 'solar-terms-v3',
  })
})

test('the calls of one moment leave in batches of 64, and each gets its own result', async () => {
  const { server, getLunarDays } = await startApp()
  const years = Array.from({ length: 70 }, (_, index) => 1950 + index)
  const results = await Promise.all(years.map((year) => getLunarDays(year, 1, false)))
  expect(results).toEqual(years.map((year) => [year % 30 || 30]))
  expect(server.sent.map((request) => bodyOf(request).tasks?.length)).toEqual([64, 6])
})

test('a restart needs no request for what was asked before', async () => {
  const before = await startApp()
  await before.fetchInputFields(2024, 12)
  vi.advanceTimersByTime(1000)
  const after = await startApp(before.kept)
  expect(await after.fetchInputFields(2024, 12)).toEqual(inputFields)
  expect(after.server.sent).toHaveLength(0)
})

test('without a network a month of an earlier hour will do, wherever the phone is by then', async () => {
  let isOnline = true
  const days = Array.from({ length: 31 }, (_, at) => ({
    day: at + 1,
    dateStr: `2027-01-${String(at + 1).padStart(2, '0')}`,
  }))
  const { requestCalendarAction } = await startApp(memoryStorage(), () => {
    if (!isOnline) throw new TypeError('offline')
    return { body: { success: true, data: days } }
  })
  const ask = (hour: number) => {
    const date = { year: 2027, month: 1, day: 1 }
    return requestCalendarAction('month', date, { showReligious: false, clock: { ...date, hour } })
  }
  const month = await ask(9)
  isOnline = false
  vi.stubEnv('TZ', 'Asia/Tokyo')
  expect(await ask(9)).toEqual(month)
  const later = ask(11)
  // Through the retries.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await later).toEqual(month)
  vi.unstubAllEnvs()
})

test('the newest 128 answers are kept', async () => {
  const { server, kept, fetchInputFields } = await startApp()
  for (let year = 1900; year < 1900 + 129; year += 1) await fetchInputFields(year, 12)
  vi.advanceTimersByTime(1000)
  const stored: unknown = JSON.parse(kept.get('calendar-results-v2')!)
  expect(isRecord(stored) && stored.entries).toHaveLength(128)
  await fetchInputFields(1901, 12)
  expect(server.sent).toHaveLength(129)
  await fetchInputFields(1900, 12)
  expect(server.sent).toHaveLength(130)
})

test('the judgement of a person leaves neither itself nor its question on the device', async () => {
  const answer = {
    baseInfo: {},
    proShenQiang: {},
    proGeju: {},
    proXiJi: {},
    guoSanguan: {},
    allItems: [],
    dayunListComputed: [],
    yearlyCardsComputed: [],
    narrativeSections: [],
    bottomKeyYears: [],
    dayunTagDescriptions: {},
  }
  const app = await startApp(undefined, (request) =>
    bodyOf(request).action === 'lunduanView' ? { body: { success: true, data: answer } } : almanac(request),
  )
  await app.fetchInputFields(2024, 12)
  await app.requestCalendar({
    action: 'lunduanView',
    data: { overview: { dayGan: '丙' } },
    currentYear: 2026,
  })
  vi.advanceTimersByTime(1000)
  expect(app.kept.get('calendar-results-v2')).toContain('inputFields')
  expect(app.kept.get('calendar-results-v2')).not.toContain('lunduanView')
})

test('an answer for another day is refused and asked for again', async () => {
  const reading = {
    version: 'quji-v1',
    dayGanZhi: '甲子',
    original: '甲子日，海中金。',
    explanation: '……',
    book: '三命通会',
    introduction: ['……'],
  }
  const dates = ['2024-03-06', '2024-03-05']
  const { requestCalendarAction } = await startApp(undefined, () => ({
    body: { success: true, data: { ...reading, date: dates.shift() } },
  }))
  const ask = () =>
    requestCalendarAction('quji', { year: 2024, month: 3, day: 5 }, { contentVersion: 'quji-v1' })
  await expect(ask()).rejects.toThrow('日期资料响应不完整，请重试')
  expect(await ask()).toMatchObject({ date: '2024-03-05' })
})

test('a login while the calendar loads costs nobody his answer', async () => {
  let isFirst = true
  const app = await startApp(undefined, (request) => {
    if (isFirst) app.bumpAccountEpoch()
    isFirst = false
    return almanac(request)
  })
  expect(await app.fetchInputFields(2024, 12)).toEqual(inputFields)
})
