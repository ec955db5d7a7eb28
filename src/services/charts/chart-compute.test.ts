import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { events } from '@/host/events'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback, type ModalAnswer, type ModalOptions } from '@/host/feedback'
import { HttpFailure, http, type HttpRequest } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { storage } from '@/host/storage'
import { bumpAccountEpoch } from '@/utils/storage/safe-storage'
import { computeChart as compute, type ChartOptions, type ChartReader } from './chart-compute'

/** What is asked doesn't matter here. */
const computeChart = compute as (
  type: string,
  input?: object,
  options?: ChartOptions & { read?: ChartReader<unknown> },
) => Promise<unknown>

const chart = (data: unknown): ScriptedAnswer => ({ body: { success: true, data } })
const refusal = (status: number, msg: string): ScriptedAnswer => ({ status, body: { success: false, msg } })
const lost = new HttpFailure('request timeout', 'timeout')

const cancel = { confirm: false, cancel: true }
const retry = { confirm: true, cancel: false }

let dialogs: { options: ModalOptions; answer: (answer: ModalAnswer) => void }[]

function serve(...script: Parameters<typeof scriptedHttp>) {
  const server = scriptedHttp(...script)
  useFake(http, server)
  return server
}

beforeEach(() => {
  vi.useFakeTimers()
  dialogs = []
  useFake(storage, memoryStorage())
  useFake(feedback, {
    modal: (options) => new Promise((answer) => dialogs.push({ options, answer })),
  })
  // What earlier tests left in memory belongs to another login.
  bumpAccountEpoch()
})
afterEach(() => void vi.useRealTimers())

test('equal questions share one request, and the answer is kept', async () => {
  const server = serve(chart({ palaces: [1] }))
  const [first, second] = await Promise.all([
    computeChart('qimen', { year: 2024, month: 2 }),
    computeChart('qimen', { month: 2, year: 2024 }),
  ])
  ;(first as { palaces: number[] }).palaces.push(2)
  expect(second).toEqual({ palaces: [1] })
  expect(await computeChart('qimen', { year: 2024, month: 2 })).toEqual({ palaces: [1] })
  expect(server.sent).toHaveLength(1)
})

test('an answer of yesterday is asked for again', async () => {
  vi.setSystemTime(new Date(2026, 4, 3, 23, 59))
  const server = serve(chart('today the 3rd'), chart('today the 4th'))
  await computeChart('zeri')
  vi.setSystemTime(new Date(2026, 4, 4, 0, 1))
  expect(await computeChart('zeri')).toBe('today the 4th')
  expect(server.sent).toHaveLength(2)
})

test('a chart drawn by lot is asked for each time', async () => {
  const server = serve(chart('大吉'), chart('小吉'))
  expect([await computeChart('tarot'), await computeChart('tarot')]).toEqual(['大吉', '小吉'])
  expect(server.sent).toHaveLength(2)
})

test('of 41 charts the one that was not looked at for longest is forgotten', async () => {
  const server = serve(chart(0))
  const look = (number: number) => computeChart('qimen', { number })
  for (let number = 1; number <= 40; number += 1) await look(number)
  await look(1)
  await look(41)
  expect(server.sent).toHaveLength(41)
  await look(1)
  expect(server.sent).toHaveLength(41)
  await look(2)
  expect(server.sent).toHaveLength(42)
})

test('a fresh question leaves the running one alone and forgets its answer', async () => {
  const answers: ((answer: ScriptedAnswer) => void)[] = []
  const server = serve(() => new Promise((answer) => answers.push(answer)))
  const running = computeChart('qimen')
  const fresh = computeChart('qimen', {}, { noCache: true })
  answers[1]!(chart('new'))
  answers[0]!(chart('old'))
  expect([await running, await fresh]).toEqual(['old', 'new'])
  const later = computeChart('qimen')
  expect(server.sent).toHaveLength(3)
  answers[2]!(chart('newest'))
  expect(await later).toBe('newest')
})

test('a lost connection and a busy server are tried again after 0.6 and 1.5 seconds', async () => {
  const server = serve(lost, refusal(503, '繁忙'), chart('here'))
  const asked = computeChart('qimen')
  await vi.advanceTimersByTimeAsync(599)
  expect(server.sent).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1 + 1499)
  expect(server.sent).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(1)
  expect(await asked).toBe('here')
})

test('a refusal is shown at once with its reason', async () => {
  const server = serve(refusal(400, '年份超出范围'))
  const asked = computeChart('qimen')
  await vi.advanceTimersByTimeAsync(0)
  expect(server.sent).toHaveLength(1)
  expect(dialogs[0]?.options).toMatchObject({ title: '排盘失败', content: '年份超出范围' })
  dialogs[0]!.answer(cancel)
  await expect(asked).rejects.toMatchObject({ message: '年份超出范围', handled: true })
})

test('three charts that fail together ask once, and the answer counts for all', async () => {
  let online = false
  const server = serve((request: HttpRequest) => (online ? chart(request.body) : lost))
  const asked = [1, 2, 3].map((number) => computeChart('qimen', { number }))
  const outcomes = Promise.allSettled(asked)
  await vi.advanceTimersByTimeAsync(2100)
  expect(dialogs).toHaveLength(1)
  expect(dialogs[0]!.options.title).toBe('网络连接失败')

  dialogs[0]!.answer(retry)
  await vi.advanceTimersByTimeAsync(2100)
  expect(dialogs).toHaveLength(2)
  online = true
  dialogs[1]!.answer(retry)
  await vi.advanceTimersByTimeAsync(0)
  expect((await outcomes).map((outcome) => outcome.status)).toEqual(['fulfilled', 'fulfilled', 'fulfilled'])
  expect(server.sent).toHaveLength(9 + 9 + 3)
})

test('a page that has closed meanwhile asks nothing', async () => {
  const page = { loaded: true }
  vi.spyOn(pages, 'top').mockReturnValueOnce(page as OpenPage)
  serve(lost)
  const outcome = expect(computeChart('qimen')).rejects.toMatchObject({ handled: true })
  page.loaded = false
  await vi.advanceTimersByTimeAsync(2100)
  await outcome
  expect(dialogs).toEqual([])
})

test("nobody sees a chart that was computed for another account, nor waits for that account's retry", async () => {
  const switched = { message: '账号已切换，请重新加载', code: 'ACCOUNT_SESSION_CHANGED' }
  const server = serve(() => {
    bumpAccountEpoch()
    return chart('theirs')
  }, lost)
  await expect(computeChart('qimen')).rejects.toMatchObject(switched)

  const asked = computeChart('qimen')
  const outcome = expect(asked).rejects.toMatchObject(switched)
  await vi.advanceTimersByTimeAsync(2100)
  bumpAccountEpoch()
  dialogs[0]!.answer(retry)
  await outcome
  expect(server.sent).toHaveLength(4)
})

test('only a slow computation tells the skeletons', async () => {
  const told: boolean[] = []
  events.on<boolean>('pan-compute-loading', (loading) => told.push(loading))
  const after = (ms: number) => () =>
    new Promise<ScriptedAnswer>((answer) => setTimeout(() => answer(chart(ms)), ms))
  serve(after(200), after(2000))
  const quick = computeChart('tarot')
  await vi.advanceTimersByTimeAsync(200)
  await quick
  await vi.advanceTimersByTimeAsync(1000)
  expect(told).toEqual([])
  const slow = computeChart('tarot')
  await vi.advanceTimersByTimeAsync(250)
  expect(told).toEqual([true])
  await vi.advanceTimersByTimeAsync(1750)
  await slow
  expect(told).toEqual([true, false])
})

test('an answer that the page cannot read counts as a failed chart', async () => {
  serve(chart({ palaces: null }))
  const read = () => {
    throw new Error('palaces')
  }
  await expect(computeChart('qimen', {}, { read, silent: true })).rejects.toThrow('排盘结果不完整，请重试')
})
