// @vitest-environment node
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, expect, test } from 'vitest'
import { startChartThreads, type ChartThreads } from './chart-threads'
import type { WrittenReply } from './charts'
import { allCharts } from './registry'

let threads: ChartThreads
const logged: string[] = []
const log = (line: string) => void logged.push(line)
afterEach(() => threads.close())

const questionOf = (body: object, envelope: 'rest' | 'compute' = 'compute') => ({
  json: new TextEncoder().encode(JSON.stringify(body)),
  query: {},
  now: Date.UTC(2026, 4, 5, 4),
  envelope,
})
const read = ({ status, json }: WrittenReply) => {
  const text = typeof json === 'string' ? json : new TextDecoder().decode(json)
  return { status, ...(JSON.parse(text) as { msg: string; data: unknown }) }
}

/** Its charts take as long as their type says, or fill the memory. */
const entry = new URL(
  `data:text/javascript,${encodeURIComponent(`
    import { parentPort } from 'node:worker_threads'
    parentPort.on('message', ({ chart: { type } }) => {
      parentPort.postMessage('loaded')
      const until = performance.now() + Number(type.replace(/\\D/g, '') || Infinity)
      const filled = []
      while (performance.now() < until) if (type === 'greedy') filled.push({})
      parentPort.postMessage({ status: 200, json: '{}' })
    })
    parentPort.postMessage('ready')
  `)}`,
)

test('a chart that never ends holds up nobody else, and who asked for it waits before the next one', async () => {
  threads = startChartThreads({ charts: [], log, entry })
  const compute = async (client: string, type: string) =>
    read(await threads.compute(client, { type }, questionOf({ matter: '秘密' })))
  const endless = Promise.all([1, 2, 3, 4].map(() => compute('unlucky', 'endless')))
  const began = performance.now()
  for (let count = 0; count < 20; count += 1) await compute('stranger', '1 ms')
  expect(performance.now() - began).toBeLessThan(1500)
  for (const { status, msg } of await endless)
    expect([status, msg]).toEqual([400, expect.stringContaining('没有算出来')])
  // All four took the time of one.
  expect(performance.now() - began).toBeLessThan(3900)
  expect((await compute('unlucky', '1 ms')).status).toBe(200)
  expect(logged).toEqual([expect.stringContaining('endless')])
  expect(logged[0]).not.toContain('秘密')

  // What never ends for two more takes one thread at most.
  const others = ['second', 'third'].map((client) => compute(client, 'endless'))
  const before = performance.now()
  for (let count = 0; count < 20; count += 1) await compute('stranger', '1 ms')
  expect(performance.now() - before).toBeLessThan(1500)
  await Promise.all(others)

  // The memory of one thread isn't that of the server.
  expect((await compute('unlucky', 'greedy')).status).toBe(400)
  expect((await compute('stranger', '1 ms')).status).toBe(200)
})

test('somebody’s pile leaves room for others, and for what he asks besides', async () => {
  threads = startChartThreads({ charts: [], log, entry })
  const done: string[] = []
  const ask = (client: string, type: string) =>
    threads.compute(client, { type }, questionOf({})).then(() => void done.push(`${client} ${type}`))
  const pile = Array.from({ length: 10 }, () => ask('greedy', '30 ms'))
  await Promise.all([ask('greedy', '1 ms'), ask('modest', '30 ms')])
  expect(done.length).toBeLessThanOrEqual(5)
  await Promise.all(pile)
  expect(done).toHaveLength(12)
})

test('nothing is computed for those who have left, and nobody pays for a pause of the whole process', async () => {
  threads = startChartThreads({ charts: [], log, entry })
  const ask = async (type: string, hasLeft = false) =>
    read(await threads.compute('one', { type }, questionOf({}), () => hasLeft)).status
  expect(await ask('1 ms')).toBe(200)
  const began = performance.now()
  const left = Array.from({ length: 20 }, () => ask('300 ms', true))
  expect(await Promise.all([ask('1 ms'), ...left])).toEqual([200, ...left.map(() => 499)])
  expect(performance.now() - began).toBeLessThan(3000)

  const slow = ask('3000 ms')
  await wait(200)
  for (const until = performance.now() + 2500; performance.now() < until;);
  expect(await slow).toBe(200)
})

test('a thread computes what the server itself would, for types and for routes', async () => {
  threads = startChartThreads({ charts: [], log })
  const ask = async (chart: { type: string; area?: string }, body: object) =>
    read(await threads.compute('one', chart, questionOf(body, chart.area ? 'rest' : 'compute')))
  const date = { year: 2024, month: 2, day: 10, hour: 12 }
  expect(await ask({ type: 'calendar' }, { action: 'info', date })).toMatchObject({
    status: 200,
    success: true,
    data: { sizhu: { day: '甲辰' } },
  })
  expect(await ask({ type: 'calendar' }, { action: 'nothing' })).toMatchObject({
    status: 400,
    success: false,
  })
  expect((await ask({ type: 'zeri' }, { action: 'calendar', year: 2026, month: 5 })).status).toBe(200)
  const places = (await allCharts()).find(({ type }) => type === '/astrology/places')!
  expect(await ask(places, { query: '佛山' })).toMatchObject({ code: 0, data: expect.anything() })
})
