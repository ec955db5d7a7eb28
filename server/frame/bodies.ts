import type { Context } from 'hono'
import type { IncomingMessage } from 'node:http'
import { Refusal } from './call.ts'

/** Reads what clients send. What is read waits in the server's memory until its turn comes. */

/** More than any area takes. */
const mostDiscarded = 101 * 1024 * 1024

/** A connection that brings nothing of an unfinished body for so long is dead, or isn't meant well. */
const patienceMs = 60_000

/** Of a body that doesn't say how long it will be. */
const firstBytes = 16 * 1024

/** Undefined where the app is asked without a network, as by tests. */
const incomingOf = (c: Context) => (c.env as { incoming?: IncomingMessage } | undefined)?.incoming

/** Nobody is there any more who could read an answer. */
export const hasHungUp = (c: Context): boolean => incomingOf(c)?.socket.destroyed ?? false

/** What the address and the head of a request have. */
export const headBytesOf = ({ url = '', rawHeaders }: IncomingMessage): number =>
  rawHeaders.reduce((sum, { length }) => sum + length, url.length)

export function headBytes(c: Context): number {
  const incoming = incomingOf(c)
  return incoming ? headBytesOf(incoming) : 0
}

/** As the head says; undefined when it says nothing. */
export function announcedBytes(c: Context): number | undefined {
  if (c.req.header('transfer-encoding') || !incomingOf(c)) return undefined
  return Number(c.req.header('content-length') ?? 0)
}

/**
 * The whole body, undefined when it has more than `most` bytes. A longer one is read too, without keeping it: who is
 * still sending would take the answer for a broken connection, and try again for ever.
 */
export async function readBody(c: Context, most: number): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const announced = announcedBytes(c)
  if (announced === 0) return new Uint8Array(0)
  const incoming = incomingOf(c)
  const pieces = (incoming ?? c.req.raw.body ?? []) as AsyncIterable<Uint8Array>
  let body = new Uint8Array(announced === undefined ? firstBytes : announced > most ? 0 : announced)
  let size = 0
  incoming?.setTimeout(patienceMs, () => incoming.destroy())
  try {
    for await (const piece of pieces) {
      const start = size
      size += piece.length
      if (size > mostDiscarded) break
      if (size > most) continue
      if (size > body.length) {
        const longer = new Uint8Array(Math.max(size, 2 * body.length))
        longer.set(body)
        body = longer
      }
      body.set(piece, start)
    }
  } catch {
    throw new Refusal('连接已断开', 499)
  } finally {
    incoming?.setTimeout(0)
  }
  if (size > most) return undefined
  return size === body.length ? body : body.slice(0, size)
}

/** Sums of bytes or of other things, one for each client. */
export function countBytes() {
  const sums = new Map<string, number>()
  const of = (client: string) => sums.get(client) ?? 0
  return {
    of,
    /** Call the answer when they are gone. */
    add(client: string, bytes: number): () => void {
      sums.set(client, of(client) + bytes)
      return () => {
        sums.set(client, of(client) - bytes)
        if (!of(client)) sums.delete(client)
      }
    },
  }
}
