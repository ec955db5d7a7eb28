import { Worker } from 'node:worker_threads'
import { Refusal } from './call.ts'
import { written, type WrittenQuestion, type WrittenReply } from './charts.ts'
import type { ChartName } from './registry.ts'
import { replyToError } from './reply.ts'
import { hasTooMuchUnread } from './unread.ts'

/**
 * Charts are computed beside the server's own thread, which serves everybody. One that never ends costs only its
 * thread, which is ended and replaced.
 */
export interface ChartThreads {
  /** Whoever `hasLeft` when his turn comes gets nothing computed. */
  compute(
    client: string,
    chart: ChartName,
    question: WrittenQuestion,
    hasLeft?: () => boolean,
  ): Promise<WrittenReply>
  close(): Promise<void>
}

/** What a thread is handed. */
export interface Job {
  chart: ChartName
  question: WrittenQuestion
}

/** What it says: that it listens, that it has loaded what its job needs and now begins, or the reply. */
export type Message = 'ready' | 'loaded' | WrittenReply

interface WaitingJob extends Job {
  client: string
  hasLeft?: () => boolean
  answer: (reply: WrittenReply) => void
}

interface Thread {
  worker: Worker
  isReady: boolean
  /** Types that it has computed before. */
  known: Set<string>
  job?: WaitingJob
  deadline?: NodeJS.Timeout
}

interface Options {
  /** What a thread loads before anybody asks. */
  charts: ChartName[]
  log: (line: string) => void
  /** Where each thread begins. */
  entry?: URL
}

/** Two more would give a third more charts a second, for half a GB of memory. */
const threadCount = 2

/** The longest honest chart takes 130 ms. */
const longestMs = 2000

/** Its time is counted in steps: while the whole process stands still, as in a frozen container, one goes by. */
const stepMs = 100

/** How long an ended chart is remembered: who asked for it waits as long for the next one of that type. */
const restMs = 60_000

/** Before a thread that couldn't even start gets a successor. */
const pauseMs = 1000

/** How often somebody who didn't read his answers is looked after. */
const lookMs = 50

/** A chart that fills more ends its thread, not the server. */
const mostMemoryMb = 512

const noChart = written(replyToError(new Refusal('这一盘没有算出来，请一分钟后再试')))
const toNobody = written(replyToError(new Refusal('连接已断开', 499)))

const usualEntry = new URL('./chart-thread.mjs', import.meta.url)

export function startChartThreads({ charts, log, entry = usualEntry }: Options): ChartThreads {
  const threads = new Set<Thread>()
  const line = createLine()
  const resting = new Set<string>()
  /** Types of which a chart had to be ended lately. */
  const suspects = new Set<string>()
  let isClosed = false
  let nextLook: NodeJS.Timeout | undefined

  function start(): void {
    if (isClosed) return
    const worker = new Worker(entry, {
      workerData: charts,
      // The server's own would load what the entry loads itself.
      execArgv: [],
      resourceLimits: { maxOldGenerationSizeMb: mostMemoryMb },
    })
    const thread: Thread = { worker, isReady: false, known: new Set() }
    threads.add(thread)
    worker.on('message', (message: Message) => {
      if (message === 'loaded') return setDeadline(thread)
      thread.isReady = true
      if (message !== 'ready') finish(thread, message)
      handOut()
    })
    worker.on('error', (error) => replace(thread, error.message))
    worker.on('exit', () => replace(thread, 'it ended by itself'))
  }

  function mustWait(client: string): boolean {
    for (const { job } of threads) if (job?.client === client) return true
    if (!hasTooMuchUnread(client)) return false
    nextLook ??= setTimeout(() => {
      nextLook = undefined
      handOut()
    }, lookMs)
    return true
  }

  /** What never ends for one may do so for all, and mustn't take every thread. */
  const isHeldBack = (type: string) =>
    suspects.has(type) && [...threads].some(({ job }) => job?.chart.type === type)

  function handOut(): void {
    for (const thread of threads)
      while (thread.isReady && !thread.job) {
        const job = line.next(mustWait, isHeldBack)
        if (!job) return
        if (job.hasLeft?.()) job.answer(toNobody)
        else if (resting.has(`${job.client} ${job.chart.type}`)) job.answer(noChart)
        else begin(thread, job)
      }
  }

  function begin(thread: Thread, job: WaitingJob): void {
    const { chart, question } = job
    thread.job = job
    thread.worker.postMessage({ chart, question } satisfies Job, [question.json.buffer])
    if (thread.known.has(chart.type)) setDeadline(thread)
  }

  function setDeadline(thread: Thread): void {
    const { job } = thread
    if (!job) return
    thread.known.add(job.chart.type)
    let steps = 0
    clearInterval(thread.deadline)
    thread.deadline = setInterval(() => {
      if (++steps < longestMs / stepMs) return
      clearInterval(thread.deadline)
      // When the server's own thread was busy for long, the reply is here already, but not yet read.
      setImmediate(() => thread.job === job && replace(thread, `it took more than ${longestMs} ms`))
    }, stepMs)
  }

  function finish(thread: Thread, reply: WrittenReply): void {
    clearInterval(thread.deadline)
    thread.job?.answer(reply)
    thread.job = undefined
  }

  function replace(thread: Thread, reason: string): void {
    if (!threads.delete(thread) || isClosed) return
    void thread.worker.terminate()
    if (thread.job) {
      const { client, chart } = thread.job
      remember(resting, `${client} ${chart.type}`)
      remember(suspects, chart.type)
      finish(thread, noChart)
      log(`The chart ${chart.type} was ended: ${reason}`)
    } else {
      log(`A thread for charts was ended: ${reason}`)
    }
    if (thread.isReady) start()
    else setTimeout(start, pauseMs).unref()
    handOut()
  }

  for (let count = 0; count < threadCount; count += 1) start()
  return {
    compute: (client, chart, question, hasLeft) =>
      new Promise((answer) => {
        line.add({ client, chart, question, hasLeft, answer })
        handOut()
      }),
    async close() {
      isClosed = true
      clearTimeout(nextLook)
      for (const { deadline } of threads) clearInterval(deadline)
      await Promise.all([...threads].map(({ worker }) => worker.terminate()))
    },
  }
}

function remember(names: Set<string>, name: string): void {
  names.add(name)
  setTimeout(() => names.delete(name), restMs).unref()
}

/**
 * Who waits for a thread. Each client has one chart under way at most, the clients take turns, and so do the types that
 * one of them asked for: families and whole companies can share an address.
 */
function createLine() {
  const clients = new Map<string, Map<string, WaitingJob[]>>()
  return {
    add(job: WaitingJob): void {
      const types = clients.get(job.client) ?? new Map<string, WaitingJob[]>()
      clients.set(job.client, types)
      const jobs = types.get(job.chart.type) ?? []
      types.set(job.chart.type, jobs)
      jobs.push(job)
    },
    next(
      mustWait: (client: string) => boolean,
      isHeldBack: (type: string) => boolean,
    ): WaitingJob | undefined {
      for (const [client, types] of clients) {
        if (mustWait(client)) continue
        for (const [type, jobs] of types) {
          if (isHeldBack(type)) continue
          const job = jobs.shift()!
          // Whoever has more goes to the end.
          types.delete(type)
          if (jobs.length) types.set(type, jobs)
          clients.delete(client)
          if (types.size) clients.set(client, types)
          return job
        }
      }
      return undefined
    },
  }
}
