import type { IncomingMessage, RequestListener } from 'node:http'
import { tooManyAtOnce } from './admission.ts'
import { countBytes, headBytesOf } from './bodies.ts'
import { written } from './charts.ts'
import { replyToError } from './reply.ts'
import { haveAllArrived } from './turns.ts'

/** Milliseconds of requests that begin at a stretch. */
const stretchMs = 10

/**
 * Bytes of a client's heads that may wait here. Heads of 100 KB take five times as much once they are read, and a thousand
 * of them can come at once.
 */
const mostWaiting = 4_000_000

const refusal = written(replyToError(tooManyAtOnce()))

/** Requests that came together begin by turns, one of each client. */
export function byTurns(
  clientOf: (request: IncomingMessage) => string,
  listener: RequestListener,
): RequestListener {
  const lines = new Map<string, (() => void)[]>()
  const waiting = countBytes()
  let isServing = false

  async function serve(): Promise<void> {
    isServing = true
    while (lines.size) {
      await haveAllArrived()
      const until = performance.now() + stretchMs
      for (const [client, line] of lines) {
        line.shift()!()
        // Whoever has more goes to the end.
        lines.delete(client)
        if (line.length) lines.set(client, line)
        if (performance.now() > until) break
      }
    }
    isServing = false
  }

  return (request, response) => {
    const client = clientOf(request)
    if (waiting.of(client) > mostWaiting) {
      response.writeHead(refusal.status, { 'Content-Type': 'application/json' }).end(refusal.json)
      return
    }
    const isGone = waiting.add(client, headBytesOf(request))
    const line = lines.get(client) ?? []
    line.push(() => {
      isGone()
      listener(request, response)
    })
    lines.set(client, line)
    if (!isServing) void serve()
  }
}
