import type { IncomingMessage, RequestListener } from 'node:http'
import type { Socket } from 'node:net'
import { setImmediate } from 'node:timers/promises'
import { tooManyAtOnce } from './admission.ts'
import { countBytes, headBytesOf } from './bodies.ts'
import { written } from './charts.ts'
import { replyToError } from './reply.ts'
import { haveAllArrived } from './turns.ts'

/** Milliseconds of requests that begin at a stretch. Then those before them go on: few are answered in one step. */
const stretchMs = 1

/** Stretches between two looks whether more connections come. Milliseconds would all be lost while the machine is busy. */
const stretches = 10

/**
 * Bytes of a client's heads that may wait here. Heads of 100 KB take five times as much once they are read, and a thousand
 * of them can come at once.
 */
const mostWaiting = 4_000_000

/** Requests of one connection that may wait for the answer before them. Browsers and proxies wait with asking. */
const mostBehind = 3

/**
 * Stands for `destroy` of a request that hasn't begun. When its connection closes, Node would give each of them an error,
 * whose stack takes longer than anything else that is done for it.
 */
function nobodyHears(this: IncomingMessage) {
  return this
}

const refusal = written(replyToError(tooManyAtOnce()))

/**
 * Requests that came together begin by turns, one of each client, and those of one connection one after the other: an
 * answer that waits behind another isn't told when its reader has gone, and what it holds, such as an open file, would
 * stay for good.
 */
export function byTurns(
  clientOf: (request: IncomingMessage) => string,
  listener: RequestListener,
): RequestListener {
  const lines = new Map<string, (() => void)[]>()
  const waiting = countBytes()
  /** By connection, while one of its requests is under way. */
  const behind = new WeakMap<Socket, (() => void)[]>()
  let isServing = false

  async function serve(): Promise<void> {
    isServing = true
    for (let stretch = 0; lines.size; stretch += 1) {
      if (stretch % stretches === 0) await haveAllArrived()
      const until = performance.now() + stretchMs
      for (const [client, line] of lines) {
        line.shift()!()
        // Whoever has more goes to the end.
        lines.delete(client)
        if (line.length) lines.set(client, line)
        if (performance.now() > until) break
      }
      await setImmediate()
    }
    isServing = false
  }

  function join(client: string, begin: () => void): void {
    const line = lines.get(client) ?? []
    line.push(begin)
    lines.set(client, line)
    if (!isServing) void serve()
  }

  return (request, response) => {
    const { socket } = request
    request.destroy = nobodyHears
    // Cut off below, and what had come with the same packet still follows.
    if (socket.destroyed) return
    const client = clientOf(request)
    if (waiting.of(client) > mostWaiting) {
      response.writeHead(refusal.status, { 'Content-Type': 'application/json' }).end(refusal.json)
      return
    }
    const isGone = waiting.add(client, headBytesOf(request))
    const next = () => {
      const enter = behind.get(socket)?.shift()
      if (enter) enter()
      else behind.delete(socket)
    }
    const begin = () => {
      isGone()
      if (socket.destroyed) return next()
      Reflect.deleteProperty(request, 'destroy')
      response.once('close', next)
      listener(request, response)
    }
    const line = behind.get(socket)
    if (!line) {
      behind.set(socket, [])
      join(client, begin)
    } else if (line.push(() => join(client, begin)) > mostBehind) socket.destroy()
  }
}
