import type { Database } from 'better-sqlite3'
import { Hono, type Context } from 'hono'
import { cors } from 'hono/cors'
import { UnreadableField } from '../../contracts/read.ts'
import {
  countSent,
  defaultBodyLimit,
  identify,
  limitAllButForms,
  limitBody,
  lostLogin,
  type Known,
} from './admission.ts'
import { PlainAnswer, Refusal, type Call, type Handler } from './call.ts'
import { bodyOf } from './json-body.ts'
import { computeTypes, loadAreas, loadCompute } from './registry.ts'
import type { OutsideServices } from './outside.ts'
import type { Tokens } from './tokens.ts'
import { createTurns } from './turns.ts'
import { hasRead } from './unread.ts'

export interface AppParts {
  db: Database
  tokens: Tokens
  log: (line: string) => void
  outside?: OutsideServices
  /** The server's clock, which tests move. */
  now?: () => number
  /** How many proxies stand before the server, see `clientAddress`. */
  trustedProxies?: number
}

// Charts with a whole page of input, such as a judgement with its notes.
const computeBodyLimit = 2 * 1024 * 1024

/** Pages inside the phone shell come from these addresses. */
const shellOrigins = ['https://localhost', 'http://localhost', 'capacitor://localhost']

/** The API: every area's routes and the compute types, with one form for errors. */
export async function createApi(parts: AppParts): Promise<Hono<Known>> {
  const api = new Hono<Known>()
  const takeTurn = createTurns()
  api.use('/api/*', cors({ origin: shellOrigins, exposeHeaders: ['Content-Disposition'] }))
  api.use('/api/*', async (c, next) => {
    const began = performance.now()
    await next()
    if (!c.res.headers.has('Cache-Control')) c.header('Cache-Control', 'no-store')
    parts.log(`${nameOf(c)} ${c.res.status} ${(performance.now() - began).toFixed(1)} ms`)
  })

  api.get('/api/compute/types', (c) => c.json({ success: true, data: computeTypes(), msg: '' }))
  // An expired login counts as a guest here: the app's chart requests don't refresh tokens.
  const asAnybody = identify(parts, true)
  api.post('/api/compute/:type', asAnybody, limitBody(computeBodyLimit, computeBodyLimit), async (c) => {
    const compute = await loadCompute(c.req.param('type'))
    if (!compute) return c.json({ success: false, msg: '暂不支持该排盘类型' }, 404)
    const nextTurn = () => takeTurn(c.get('client'), `compute ${c.req.param('type')}`)
    return answer(parts, c, nextTurn, (call) => compute(call.body, call), 'compute')
  })

  for (const area of await loadAreas())
    for (const route of area.routes) {
      const { method, path, handle, isPublic = false, bodyLimit: most = defaultBodyLimit } = route
      const limit = route.isStreamed ? limitAllButForms(most) : limitBody(most)
      api.on(method, `/api${path}`, identify(parts, isPublic), limit, (c) =>
        answer(parts, c, () => takeTurn(c.get('client'), path), handle, 'rest'),
      )
    }

  api.onError((error, c) => {
    if (error instanceof Refusal) return refuse(c, error)
    parts.log(`${nameOf(c)} failed: ${error.stack}`)
    return c.json({ code: 500, success: false, msg: '服务器出错，请稍后重试' }, 500)
  })
  api.all('/api/*', (c) => c.json({ code: 404, msg: '接口不存在' }, 404))
  return api
}

/**
 * For the log, without the query, which carries tokens and what people ask, and without the name of a client's picture
 * or a paid video, by which anybody can open it. Encoded: a path may hold line breaks.
 */
const nameOf = (c: Context) =>
  `${c.req.method} ${new URL(c.req.url).pathname.replace(/^(\/api\/uploads\/).+/, '$1…')}`

const refuse = (c: Context, { message, status, code, data }: Refusal): Response =>
  c.json({ code, success: false, msg: message, data }, status as 400)

async function answer(
  parts: AppParts,
  c: Context<Known>,
  nextTurn: () => Promise<void>,
  handle: Handler,
  kind: 'rest' | 'compute',
): Promise<Response> {
  try {
    const json = c.req.header('content-type')?.includes('application/json') ? await c.req.text() : ''
    if (c.get('viewer')) countSent(c.get('client'), json.length, (parts.now ?? Date.now)())
    await nextTurn()
    await hasRead(c)
    const result = await handle(callOf(parts, c, nextTurn, json))
    if (result instanceof Response) return result
    if (result instanceof PlainAnswer) return c.json(result.body as object, result.status as 200)
    const data = result ?? null
    return c.json(kind === 'compute' ? { success: true, data, msg: '' } : { code: 0, msg: '', data })
  } catch (error) {
    if (error instanceof Refusal) return refuse(c, error)
    if (error instanceof UnreadableField) return refuse(c, new Refusal(error.message))
    parts.log(`${nameOf(c)} failed: ${(error as Error)?.stack ?? error}`)
    return refuse(c, new Refusal('服务器出错，请稍后重试', 500))
  }
}

function callOf(parts: AppParts, c: Context<Known>, pause: Call['pause'], json: string): Call {
  const { viewer, address, client } = c.var
  return {
    body: bodyOf(json),
    query: c.req.query(),
    params: c.req.param() as Record<string, string>,
    viewer,
    user() {
      if (!viewer) throw lostLogin()
      return viewer
    },
    db: parts.db,
    tokens: parts.tokens,
    outside: parts.outside ?? {},
    now: parts.now ?? Date.now,
    address,
    client,
    pause,
    header: (name) => c.req.header(name) ?? '',
    raw: c,
  }
}
