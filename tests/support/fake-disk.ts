import { AsyncLocalStorage } from 'node:async_hooks'
import { vi } from 'vitest'

/**
 * What a browser keeps, with as many tabs as a test wants: each has a database connection and hears the others. It does
 * what real ones do and no test can ask of them: refuse a write late, cut a connection, stay silent.
 */

type Work = () => void

interface Tab {
  isClosed: boolean
  /** By name: the last that waits for its turn among the browser's tabs. */
  turns: Map<string, Promise<unknown>>
}

/** The modules ask for the database and for channels by global names, at any time: this tells who asks. */
const asking = new AsyncLocalStorage<Tab>()

export interface FakeDisk {
  rows: Map<string, string>
  /** Characters of all texts. */
  capacity: number
  /** How often the next requests for a connection stay without an answer, and how often they are refused. */
  silences: number
  refusals: number
  /** Safari before iOS 15 has no `commit`. */
  hasCommit: boolean
  /** As in Chrome: the texts that a transaction replaces make no room for its new ones. */
  countsReplaced: boolean
  usedSize(): number
  /** Ends the connections of all tabs, and what is on its way in them. */
  cut(): void
  /** Until nothing is on its way any more. */
  rest(): Promise<void>
}

export interface FakeTab {
  /** Runs what belongs to this tab. */
  enter<T>(work: () => T): T
  /** Nothing reaches the tab any more. What it has ended by hand is written all the same. */
  close(): void
}

const locks = {
  request<T>(name: string, _options: object, work: () => Promise<T>): Promise<T> {
    const turns = asking.getStore()?.turns
    if (!turns) return work()
    const own = Promise.resolve(turns.get(name)).then(work, work)
    turns.set(name, own)
    return own
  },
}

export function fakeDisk(): FakeDisk & { openTab(): FakeTab } {
  const disk = {
    rows: new Map<string, string>(),
    capacity: Infinity,
    silences: 0,
    refusals: 0,
    hasCommit: true,
    countsReplaced: true,
  }
  const turns: Tab['turns'] = new Map()
  const queue: Transaction[] = []
  const channels: Channel[] = []
  let generation = 0
  let open = 0
  let isRunning = false

  const later = (work: Work) => {
    open += 1
    setImmediate(() => {
      open -= 1
      work()
    })
  }

  const tell = (tab: Tab, work: Work | null | undefined) => {
    if (work && !tab.isClosed) asking.run(tab, work)
  }

  class Channel {
    onmessage: ((event: { data: unknown }) => void) | null = null
    readonly tab = asking.getStore()!
    constructor(readonly name: string) {
      channels.push(this)
    }
    postMessage(data: unknown) {
      for (const other of channels)
        if (other !== this && other.name === this.name)
          later(() => tell(other.tab, () => other.onmessage?.({ data })))
    }
  }

  class Transaction {
    oncomplete: Work | null = null
    onabort: Work | null = null
    error: { name: string } | null = null
    isEnded = false
    readonly requests: { run(): unknown; answer: { result?: unknown; onsuccess: Work | null } }[] = []
    readonly changes = new Map<string, string | undefined>()
    readonly born = generation
    commit: Work | undefined = disk.hasCommit ? () => void (this.isEnded = true) : undefined
    constructor(readonly tab: Tab) {
      queue.push(this)
      if (!isRunning) {
        isRunning = true
        later(runNext)
      }
    }
    objectStore() {
      const ask = (run: () => unknown) => {
        const answer = { onsuccess: null as Work | null }
        this.requests.push({ run, answer })
        return answer
      }
      const all = () => new Map([...disk.rows, ...this.changes])
      return {
        get: (key: string) => ask(() => all().get(key)),
        getAll: () => ask(() => [...disk.rows.values()]),
        getAllKeys: () => ask(() => [...disk.rows.keys()]),
        put: (text: string, key: string) => ask(() => this.changes.set(key, text)),
        delete: (key: string) => ask(() => this.changes.set(key, undefined)),
      }
    }
    finish() {
      const rows = new Map([...disk.rows, ...this.changes])
      for (const [key, text] of rows) if (text === undefined) rows.delete(key)
      const sizeOf = (all: Map<string, string | undefined>) =>
        [...all.values()].reduce((sum, text) => sum + (text?.length ?? 0), 0)
      const written = sizeOf(this.changes)
      const size = disk.countsReplaced ? sizeOf(disk.rows) + written : sizeOf(rows)
      const isCut = this.born !== generation
      const isFull = written > 0 && size > disk.capacity && size > sizeOf(disk.rows)
      if (isCut || isFull) this.error = { name: isCut ? 'UnknownError' : 'QuotaExceededError' }
      else disk.rows = rows as Map<string, string>
      tell(this.tab, this.error ? this.onabort : this.oncomplete)
    }
  }

  /** One after the other. A closed tab's are taken back, unless it had ended them. */
  function runNext() {
    const transaction = queue[0]!
    const { requests, tab, isEnded } = transaction
    const next = tab.isClosed && !isEnded ? undefined : requests.shift()
    if (next) {
      next.answer.result = next.run()
      tell(tab, next.answer.onsuccess)
      return later(runNext)
    }
    queue.shift()
    if (!tab.isClosed || isEnded) transaction.finish()
    isRunning = queue.length > 0
    if (isRunning) later(runNext)
  }

  const connect = (tab: Tab) => {
    const born = generation
    return {
      close() {},
      transaction() {
        if (born !== generation) throw new Error('The connection was cut')
        return new Transaction(tab)
      },
    }
  }

  const database = {
    open() {
      const tab = asking.getStore()!
      const request: { result?: unknown; onsuccess?: Work; onerror?: Work } = {}
      if (disk.silences > 0) disk.silences -= 1
      else
        later(() => {
          if (disk.refusals > 0) {
            disk.refusals -= 1
            return tell(tab, request.onerror)
          }
          request.result = connect(tab)
          tell(tab, request.onsuccess)
        })
      return request
    },
  }

  vi.stubGlobal('indexedDB', database)
  vi.stubGlobal('BroadcastChannel', Channel)
  if (typeof window === 'undefined') vi.stubGlobal('navigator', { cookieEnabled: true, locks })
  return Object.assign(disk, {
    usedSize: () => [...disk.rows.values()].reduce((sum, text) => sum + text.length, 0),
    cut: () => void (generation += 1),
    async rest() {
      while (open) await new Promise(setImmediate)
    },
    openTab() {
      const tab = { isClosed: false, turns }
      return {
        enter: <T>(work: () => T): T => asking.run(tab, work),
        close: () => void (tab.isClosed = true),
      }
    },
  })
}
