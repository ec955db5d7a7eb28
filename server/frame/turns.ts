import { setImmediate, setTimeout as wait } from 'node:timers/promises'

/**
 * One thread serves everybody. So that nobody's pile of requests holds up the others, each client's work is done in
 * pieces, with the others' between them, and whoever kept the thread busy for long waits as long before he goes on.
 */

/** Milliseconds of work at a stretch before a client has to rest. A page that opens needs less. */
const stretchMs = 100

/** Requests that take less than this never wait for a rest: families and whole companies can share an address. */
const lightMs = 5

/**
 * Node takes up one connection each time its loop goes round. Behind a pile of them somebody else's would wait for as many
 * pieces of work, so none begins while more come, or for this long at most.
 */
const arrivalMs = 50

let arrivals = 0

/** For each new connection. */
export const noteArrival = (): void => void (arrivals += 1)

/** Takes two rounds of the loop when nobody comes. */
export async function haveAllArrived(): Promise<void> {
  const until = performance.now() + arrivalMs
  // The rest of a round that has taken up its connection says nothing about the next one.
  await setImmediate()
  let before: number
  do {
    before = arrivals
    await setImmediate()
  } while (arrivals !== before && performance.now() < until)
}

interface Client {
  /** When he will have rested from all that he had done, by `performance.now()`. */
  restedAt: number
  /** By kind of work, so that what is done at once doesn't wait behind what takes long. */
  lines: Map<string, Line>
}

interface Line {
  last: Promise<unknown>
  waiting: number
  /** What its latest two turns took. One alone may have been held up by something else. */
  tookMs: [number, number]
}

/**
 * Waits for a client's next turn with a kind of work. What he then does counts as his up to his next `await` of
 * something outside.
 */
export type TakeTurn = (client: string, kind: string) => Promise<void>

export function createTurns(): TakeTurn {
  const clients = new Map<string, Client>()
  const restMsOf = (client: Client) => client.restedAt - performance.now()

  async function begin(client: Client, line: Line): Promise<void> {
    const isLight = () => Math.min(...line.tookMs) <= lightMs
    // `byTurns` has let others in before it began. Each further look could take as long again.
    if (isLight()) return
    await haveAllArrived()
    // Again, since another line of his may have gone on meanwhile.
    while (!isLight()) {
      const ms = restMsOf(client) - stretchMs
      if (ms <= 0) return
      await wait(ms)
    }
  }

  async function end(client: Client, line: Line): Promise<void> {
    const began = performance.now()
    // Comes when all that could go on at once has done so.
    await new Promise<void>((done) => process.nextTick(done))
    const tookMs = performance.now() - began
    line.tookMs = [line.tookMs[1], tookMs]
    client.restedAt = Math.max(client.restedAt, began) + 2 * tookMs
    await setImmediate()
    line.waiting -= 1
  }

  /** What is left of a rest isn't forgotten, or each request would begin with a fresh stretch. */
  async function forget(name: string, client: Client, kind: string, line: Line): Promise<void> {
    const restMs = restMsOf(client)
    if (restMs > 0) await wait(restMs, undefined, { ref: false })
    if (!line.waiting && client.lines.get(kind) === line) client.lines.delete(kind)
    if (!client.lines.size && clients.get(name) === client) clients.delete(name)
  }

  return (name, kind) => {
    const client = clients.get(name) ?? { restedAt: 0, lines: new Map<string, Line>() }
    clients.set(name, client)
    const line = client.lines.get(kind) ?? {
      last: Promise.resolve(),
      waiting: 0,
      tookMs: [0, 0] as [number, number],
    }
    client.lines.set(kind, line)
    line.waiting += 1
    const turn = line.last.then(() => begin(client, line))
    line.last = turn.then(() => end(client, line))
    void line.last.then(() => (line.waiting ? undefined : forget(name, client, kind, line)))
    return turn
  }
}

/**
 * Does one thing at a time for each client, such as hashing a password. The next one waits for `longestMs` at most: what
 * hangs on a connection that is dead, as when a phone changes networks, must not hold up what its user does then.
 */
export function createQueue(longestMs?: number) {
  const lines = new Map<string, Promise<unknown>>()
  return <Result>(client: string, work: () => Promise<Result>): Promise<Result> => {
    const before = lines.get(client) ?? Promise.resolve()
    const result = before.then(work)
    const isDone = result.catch(() => {})
    const end = before
      .then(() => (longestMs ? Promise.race([isDone, wait(longestMs, undefined, { ref: false })]) : isDone))
      .then(() => {
        if (lines.get(client) === end) lines.delete(client)
      })
    lines.set(client, end)
    return result
  }
}

const pieceMs = 20

/** Does something with each item, as many at a stretch as others can wait for. `together` wraps such a piece. */
export async function inPieces<Item>(
  items: Iterable<Item>,
  pause: () => Promise<void>,
  work: (item: Item) => void,
  together = (piece: () => void) => piece(),
): Promise<void> {
  const rest = items[Symbol.iterator]()
  let next = rest.next()
  while (!next.done) {
    together(() => {
      const until = performance.now() + pieceMs
      for (; !next.done && performance.now() < until; next = rest.next()) work(next.value)
    })
    if (!next.done) await pause()
  }
}

/** A long text that is written while it is read. */
export function streamInPieces(
  texts: Iterable<string>,
  pause: () => Promise<void>,
): ReadableStream<Uint8Array> {
  const rest = texts[Symbol.iterator]()
  const encoder = new TextEncoder()
  return new ReadableStream({
    async pull(stream) {
      await pause()
      const until = performance.now() + pieceMs
      const piece: string[] = []
      let next = rest.next()
      for (; !next.done; next = rest.next()) {
        piece.push(next.value)
        if (performance.now() > until) break
      }
      if (piece.length) stream.enqueue(encoder.encode(piece.join('')))
      if (next.done) stream.close()
    },
  })
}
