import { setImmediate } from 'node:timers/promises'
import { parentPort, workerData } from 'node:worker_threads'
import type { Chart } from './call.ts'
import type { Job, Message } from './chart-threads.ts'
import { questionModel } from '../questions/question.ts'
import { computeReply } from './charts.ts'
import { loadChart, type ChartName } from './registry.ts'

/** The inside of a chart thread: one question after the other, each with one reply. */

const encoder = new TextEncoder()
const known = new Set<string>()

const say = (message: Message, handedOver: ArrayBuffer[] = []) => parentPort!.postMessage(message, handedOver)

async function compute({ chart, question }: Job) {
  const found = await loadChart(chart).catch(
    (error): Chart =>
      () =>
        Promise.reject(error),
  )
  if (!known.has(chart.type)) say('loaded')
  known.add(chart.type)
  return computeReply(found, question)
}

parentPort!.on('message', async (job: Job) => {
  const { json, ...reply } = await compute(job)
  // Written here, so that the server's own thread only passes it on.
  const bytes = typeof json === 'string' ? encoder.encode(json) : json
  say({ ...reply, json: bytes }, [bytes.buffer])
})
// Nobody's question waits for the reader of questions.
questionModel()
say('ready')

// So that the first chart of a type comes as fast as the next ones. What fails to load says so when it is asked for.
for (const chart of workerData as ChartName[]) {
  await loadChart(chart).catch(() => {})
  await setImmediate()
}
