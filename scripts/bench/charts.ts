import { Agent, request } from 'node:http'
import { median, report } from './report.ts'

/** How fast the server computes, for one person and for many. */

type Body = Record<string, unknown>

interface Asked {
  name: string
  type: string
  /** Another moment each time, since pages step from moment to moment. */
  bodyOf: (count: number) => Body
}

const dateOf = (count: number) => ({
  year: 1950 + (count % 100),
  month: 1 + (count % 12),
  day: 1 + (count % 28),
})

/** A chart's head. */
export const momentInfo = (count: number): Body => ({
  action: 'info',
  date: { ...dateOf(count), hour: count % 24 },
})

const charts: Asked[] = [
  { name: 'calendar', type: 'calendar', bodyOf: momentInfo },
  {
    name: '阴盘奇门',
    type: 'qimen',
    bodyOf: (count) => ({ ...dateOf(count), hour: count % 24, minute: count % 60 }),
  },
  {
    name: '四柱八字',
    type: 'bazi-result',
    bodyOf: (count) => ({
      birth: [...Object.values(dateOf(count)), count % 24, count % 60],
      gender: 1 + (count % 2),
      now: [2026, 5, 5, 12, 0],
    }),
  },
  {
    name: '紫微斗数',
    type: 'ziwei-view',
    bodyOf(count) {
      const { year, month, day } = dateOf(count)
      const birth = { birthDate: `${year}-${month}-${day}`, birthHour: count % 24, birthMinute: count % 60 }
      return { input: { ...birth, gender: 'male', sex: 1, horoscopeDate: '2026-5-5' } }
    },
  },
]

/** All that a page with date wheels may ask at once. */
const fullBatch: Asked = {
  name: 'a batch of 64 calendar tasks',
  type: 'calendar',
  bodyOf: (count) => ({
    action: 'batch',
    tasks: Array.from({ length: 64 }, (_, at) => {
      const date = [1950 + (count % 100), 1 + (at % 12), 1 + (at % 28)]
      return at % 2
        ? { source: 'picker', method: 'pickerSolarToLunar', args: date }
        : { source: 'calendar', method: 'getSizhu', args: [...date, at % 24] }
    }),
  }),
}

export async function measureCharts(url: string): Promise<void> {
  for (const chart of charts) {
    await answersPerSecond(url, chart, 10, 1500)
    report(`${chart.name} for 50 clients`, await answersPerSecond(url, chart, 50, 3000), 'a second')
  }
  for (const chart of [...charts, fullBatch])
    report(`${chart.name} alone, there and back`, await timeAlone(url, chart), 'ms')
}

/** Clients that each ask again as soon as they are answered. */
async function answersPerSecond(url: string, chart: Asked, clients: number, forMs: number): Promise<number> {
  const agent = new Agent({ keepAlive: true, maxSockets: clients })
  const began = performance.now()
  let count = 0
  const client = async (number: number) => {
    while (performance.now() - began < forMs) await ask(url, agent, chart, count++, number)
  }
  await Promise.all(Array.from({ length: clients }, (_, number) => client(number)))
  const seconds = (performance.now() - began) / 1000
  agent.destroy()
  return count / seconds
}

async function timeAlone(url: string, chart: Asked): Promise<number> {
  const agent = new Agent({ keepAlive: true })
  const times: number[] = []
  for (let count = 0; count < 300; count += 1) {
    const began = performance.now()
    await ask(url, agent, chart, count, 0)
    times.push(performance.now() - began)
  }
  agent.destroy()
  return median(times)
}

/** The server counts a proxy before it, so each client can have an address of his own. */
const ask = (url: string, agent: Agent, { type, bodyOf }: Asked, count: number, client: number) =>
  new Promise<void>((done, fail) => {
    const headers = { 'Content-Type': 'application/json', 'X-Forwarded-For': `10.0.0.${client}` }
    request(`${url}/api/compute/${type}`, { method: 'POST', agent, headers }, (response) => {
      if (response.statusCode !== 200) fail(new Error(`The chart ${type} answered ${response.statusCode}.`))
      response.resume().on('end', done)
    })
      .on('error', fail)
      .end(JSON.stringify(bodyOf(count)))
  })
