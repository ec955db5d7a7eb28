import type { Context, MiddlewareHandler } from 'hono'
import { setTimeout as wait } from 'node:timers/promises'
import type { AppParts } from './app.ts'
import { announcedBytes, countBytes, headBytes, readBody } from './bodies.ts'
import { Refusal, type Viewer } from './call.ts'
import { clientAddress } from './client-address.ts'
import { createQueue } from './turns.ts'

/** What is decided about a request before its body is read: reading is work that strangers could make. */

/** What is known then. */
export interface Known {
  Variables: {
    viewer: Viewer | null
    address: string
    client: string
    /** What was sent, undefined where the route reads it itself. */
    body?: Uint8Array<ArrayBuffer>
  }
}

export const defaultBodyLimit = 256 * 1024

export const tooManyAtOnce = () => new Refusal('一时来的请求太多，请稍后再试', 429)

export const lostLogin = () => new Refusal('登录令牌无效或已过期，请重新登录', 401)

const tokenIn = (c: Context) => /^Bearer (.+)$/.exec(c.req.header('authorization') ?? '')?.[1]

/**
 * For a request that has waited. Its account may have been joined to another meanwhile: what it writes would be where
 * nobody looks any more.
 */
export function checkLogin({ tokens }: AppParts, c: Context<Known>): void {
  if (c.get('viewer') && !tokens.viewerOf(tokenIn(c) ?? '')) throw lostLogin()
}

export const identify =
  (parts: AppParts, isPublic: boolean): MiddlewareHandler<Known> =>
  async (c, next) => {
    const token = tokenIn(c)
    const viewer = token ? parts.tokens.viewerOf(token) : null
    if (token && !viewer && !isPublic) {
      await readBody(c, 0)
      throw lostLogin()
    }
    const { incoming } = (c.env ?? {}) as { incoming?: { socket: { remoteAddress?: string } } }
    const address = clientAddress(
      incoming?.socket.remoteAddress,
      c.req.header('x-forwarded-for'),
      parts.trustedProxies,
    )
    c.set('viewer', viewer)
    c.set('address', address)
    c.set('client', viewer ? `user ${viewer.id}` : address)
    await next()
  }

/**
 * Bytes of a client's requests that may be under way when one more begins. Families and whole companies share an
 * address, but nobody may fill the server's memory, also not by hanging up: what changes something is done all the same.
 */
const mostHeld = 20_000_000

/** Besides its head and body, for what is kept about a request and its connection. */
const requestBytes = 8000
/** What arrives of a body before anybody reads it. */
const unreadBodyBytes = 64 * 1024

const held = countBytes()
const heldOfLarge = countBytes()

const readAlone = createQueue(5000)

/** Reads the body and keeps others' memory free of it. Each client's large ones are read one after the other. */
export function limitBody(most: number, mostOfGuests = defaultBodyLimit): MiddlewareHandler<Known> {
  return async (c, next) => {
    const { client, viewer } = c.var
    if (held.of(client) > mostHeld) throw tooManyAtOnce()
    const mostOfThis = viewer ? most : Math.min(most, mostOfGuests)
    const length = announcedBytes(c) ?? mostOfThis
    const isLarge = length > defaultBodyLimit

    const readAndGoOn = async () => {
      const body = await readBody(c, mostOfThis)
      if (body) {
        c.set('body', body)
        return next()
      }
      if (!viewer && most > mostOfGuests) throw new Refusal('内容较大，请先登录再试', 401)
      // What is still on its way would be taken for the next request.
      return c.json({ code: 413, success: false, msg: '内容过大，请精简后重试' }, 413, {
        Connection: 'close',
      })
    }
    const readWhenThereIsRoom = async () => {
      while (heldOfLarge.of(client) > mostHeld) await wait(50)
      return during(heldOfLarge.add(client, Math.min(length, mostOfThis)), readAndGoOn)
    }

    const isGone = held.add(client, requestBytes + headBytes(c) + (isLarge ? unreadBodyBytes : length))
    return during(isGone, () => (isLarge ? readAlone(client, readWhenThereIsRoom) : readAndGoOn()))
  }
}

async function during<Result>(end: () => void, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work()
  } finally {
    end()
  }
}

/** For what reads a form piece by piece: members alone send one, and anything else would be read as a whole. */
export function limitAllButForms(most: number): MiddlewareHandler<Known> {
  const limit = limitBody(most)
  return async (c, next) => {
    if (!/^multipart\/form-data; *boundary=[^\s;]+$/i.test(c.req.header('content-type') ?? ''))
      return limit(c, next)
    if (c.get('viewer')) return next()
    await readBody(c, 0)
    throw lostLogin()
  }
}

/** Characters that an account may send in a day. Whoever brings along the records of ten years sends a tenth. */
const mostADay = 500_000_000

const sentToday = new Map<string, number>()
let today = 0

/** Keeps the disk from being filled within hours. Begins anew with the server. */
export function countSent(client: string, characters: number, now: number): void {
  const day = Math.floor(now / 86_400_000)
  if (day !== today) sentToday.clear()
  today = day
  const sum = (sentToday.get(client) ?? 0) + characters
  if (sum > mostADay) throw new Refusal('今天上传的内容太多，请明天再试', 429)
  sentToday.set(client, sum)
}
