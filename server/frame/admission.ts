import type { Context, MiddlewareHandler } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { AppParts } from './app.ts'
import { Refusal, type Viewer } from './call.ts'
import { clientAddress } from './client-address.ts'
import { createQueue } from './turns.ts'

/** What is decided about a request before its body is read: reading is work that strangers could make. */

/** What is known then. */
export interface Known {
  Variables: { viewer: Viewer | null; address: string; client: string }
}

export const defaultBodyLimit = 256 * 1024
/** More than any area takes. */
const mostDiscarded = 101 * 1024 * 1024

/** The app recognises a lost login by the word 令牌. */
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
      await discardBody(c)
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
 * Reads what a client sends without keeping it. One that is still sending would take the answer for a broken
 * connection, and try again for ever instead of renewing its login.
 */
async function discardBody(c: Context): Promise<void> {
  const { body } = c.req.raw
  // Of a body without a length as much was read as may come.
  if (!body || body.locked) return
  const reader = body.getReader()
  for (let left = mostDiscarded; left > 0;) {
    const { done, value } = await reader.read()
    if (done) return
    left -= value.length
  }
}

const readAlone = createQueue(5000)

/** Each client's large bodies are read one after the other. */
export function limitBody(most: number, mostOfGuests = defaultBodyLimit): MiddlewareHandler<Known> {
  const onError = async (c: Context<Known>): Promise<Response> => {
    await discardBody(c)
    if (!c.get('viewer') && most > mostOfGuests) throw new Refusal('内容较大，请先登录再试', 401)
    // What is still on its way would be taken for the next request.
    return c.json({ code: 413, success: false, msg: '内容过大，请精简后重试' }, 413, { Connection: 'close' })
  }
  const forUsers = bodyLimit({ maxSize: most, onError })
  const forGuests = bodyLimit({ maxSize: Math.min(most, mostOfGuests), onError })
  return (c, next) => {
    const limit = c.get('viewer') ? forUsers : forGuests
    const isSmall = Number(c.req.header('content-length') ?? 0) <= defaultBodyLimit
    if (isSmall && !c.req.header('transfer-encoding')) return limit(c, next)
    return readAlone(c.get('client'), () => limit(c, next))
  }
}

/** For what reads a form piece by piece: members alone send one, and anything else would be read as a whole. */
export function limitAllButForms(most: number): MiddlewareHandler<Known> {
  const limit = limitBody(most)
  return async (c, next) => {
    if (!/^multipart\/form-data; *boundary=[^\s;]+$/i.test(c.req.header('content-type') ?? ''))
      return limit(c, next)
    if (c.get('viewer')) return next()
    await discardBody(c)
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
