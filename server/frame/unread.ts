import type { Context } from 'hono'
import type { ServerResponse } from 'node:http'
import { setImmediate, setTimeout as wait } from 'node:timers/promises'
import type { Known } from './admission.ts'
import { hasHungUp } from './bodies.ts'
import { Refusal } from './call.ts'

/**
 * Answers wait in the server's memory until their reader takes them. Whoever asks on and on without reading would fill
 * it, so he gets no further answer before he has read. Bytes are counted, and not connections: a whole company can
 * share an address.
 */

const mostUnread = 20_000_000

/** A connection that has taken nothing of a waiting answer for so long is dead, or isn't meant well. */
const patienceMs = 60_000

const answersOf = new Map<string, Set<ServerResponse>>()
const linesOf = new Map<string, Promise<void>>()

function unreadBytes(client: string): number {
  let sum = 0
  const answers = answersOf.get(client) ?? []
  for (const answer of answers)
    // Those that waited behind another on a connection aren't told that it was closed.
    if (answer.req.socket.destroyed) forget(client, answer)
    else sum += answer.writableLength
  return sum
}

/** He has to read before he gets one more answer. */
export const hasTooMuchUnread = (client: string): boolean => unreadBytes(client) > mostUnread

/** Comes when the client may get one more answer. Call it right before the work for it. */
export async function hasRead(c: Context<Known>): Promise<void> {
  const { client } = c.var
  const { outgoing } = (c.env ?? {}) as { outgoing?: ServerResponse }
  if (!outgoing) return
  if (linesOf.has(client) || hasTooMuchUnread(client)) await waitInLine(client)
  // Nobody is there any more who could read it. What changes something is done all the same.
  if (hasHungUp(c) && c.req.method === 'GET') throw new Refusal('连接已断开', 499)
  watch(client, outgoing)
}

/** One after the other, or all that wait would go on at the same moment. */
async function waitInLine(client: string): Promise<void> {
  const turn = (linesOf.get(client) ?? Promise.resolve()).then(async () => {
    while (hasTooMuchUnread(client)) await wait(50)
  })
  // The answer before has been written by then.
  const end = turn.then(() => setImmediate())
  linesOf.set(client, end)
  void end.then(() => linesOf.get(client) === end && linesOf.delete(client))
  await turn
}

function watch(client: string, answer: ServerResponse): void {
  const answers = answersOf.get(client) ?? new Set()
  answersOf.set(client, answers.add(answer))
  answer.once('close', () => forget(client, answer))
  // Also comes while the server itself takes long, and that's no fault of the reader's.
  answer.setTimeout(patienceMs, () => {
    // A video is read after this has begun.
    if (answer.writableLength || !answer.req.complete) answer.req.socket.destroy()
  })
}

function forget(client: string, answer: ServerResponse): void {
  const answers = answersOf.get(client)
  answers?.delete(answer)
  if (!answers?.size) answersOf.delete(client)
}
