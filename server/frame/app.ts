import type { Database } from 'better-sqlite3'
import { Hono, type Context } from 'hono'
import { cors } from 'hono/cors'
import { dirname } from 'node:path'
import {
  countSent,
  defaultBodyLimit,
  identify,
  limitAllButForms,
  limitBody,
  lostLogin,
  type Known,
  checkLogin,
} from './admission.ts'
import { hasHungUp } from './bodies.ts'
import type { Call, Handler } from './call.ts'
import type { ChartThreads } from './chart-threads.ts'
import { computeReply, written, type WrittenReply } from './charts.ts'
import { bodyOf, textOf } from './json-body.ts'
import { jsonAnswer } from './packed.ts'
import { computeTypes, loadAreas, loadChart, type ChartName } from './registry.ts'
import { replyToError, replyWith, type Envelope } from './reply.ts'
import type { OutsideServices } from './outside.ts'
import { storageTrouble } from './storage-trouble.ts'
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
  /** Where charts are computed; without them in this thread, as tests like it. */
  chartThreads?: ChartThreads
}

// Charts with a whole page of input, such as a judgement with its notes.
const computeBodyLimit = 2 * 1024 * 1024

/** Pages inside the phone shell come from these addresses. */
const shellOrigins = ['https://localhost', 'http://localhost', 'capacitor://localhost']

/** The API: every area's routes and the compute types, with one form for errors. */
export async function createApi(parts: AppParts): Promise<Hono<Known>> {
  const api = new Hono<Known>()
  const takeTurn = createTurns()
  // Headers are set on the answer itself: by `c.header` each answer would be made anew, for a third of its time.
  const forShell = cors({ origin: shellOrigins, exposeHeaders: ['Content-Disposition'] })
  api.use('/api/*', async (c, next) => {
    if (shellOrigins.includes(c.req.header('origin') ?? '')) return forShell(c, next)
    await next()
    // A picture that a page has shown must not count for the phone shell, which asks for it in another way.
    c.res.headers.append('Vary', 'Origin')
  })
  api.use('/api/*', async (c, next) => {
    const began = performance.now()
    await next()
    if (!c.res.headers.has('Cache-Control')) c.res.headers.set('Cache-Control', 'no-store')
    parts.log(`${nameOf(c)} ${c.res.status} ${(performance.now() - began).toFixed(1)} ms`)
  })

  const types = computeTypes()
  api.get('/api/compute/types', (c) => c.json({ success: true, data: types, msg: '' }))
  // An expired login counts as a guest here: the app's chart requests don't refresh tokens.
  const asAnybody = identify(parts, true)
  api.post('/api/compute/:type', asAnybody, limitBody(computeBodyLimit, computeBodyLimit), (c) => {
    const type = c.req.param('type')
    if (!types.includes(type)) return c.json({ success: false, msg: '暂不支持该排盘类型' }, 404)
    return answerChart(c, { type }, 'compute')
  })

  for (const area of await loadAreas())
    for (const route of area.routes) {
      const { method, path, handle, compute, isPublic = false, bodyLimit: most = defaultBodyLimit } = route
      const limit = route.isStreamed ? limitAllButForms(most) : limitBody(most)
      api.on(method, `/api${path}`, identify(parts, isPublic), limit, (c) =>
        compute ? answerChart(c, { type: path, area: area.name }, 'rest') : answer(c, path, handle),
      )
    }

  async function answer(c: Context<Known>, path: string, handle: Handler): Promise<Response> {
    const nextTurn = async () => {
      await takeTurn(c.get('client'), path)
      checkLogin(parts, c)
    }
    await takeTurn(c.get('client'), path)
    await hasRead(c)
    checkLogin(parts, c)
    const json = await textOf(jsonIn(c), nextTurn)
    if (c.get('viewer')) countSent(c.get('client'), json.length, (parts.now ?? Date.now)())
    const result = await handle(callOf(parts, c, nextTurn, await bodyOf(json, nextTurn)))
    return result instanceof Response ? result : send(c, written(replyWith(result, 'rest')))
  }

  async function answerChart(c: Context<Known>, chart: ChartName, envelope: Envelope): Promise<Response> {
    const client = c.get('client')
    await hasRead(c)
    const question = { json: jsonIn(c), query: c.req.query(), now: (parts.now ?? Date.now)(), envelope }
    if (parts.chartThreads)
      return send(c, await parts.chartThreads.compute(client, chart, question, () => hasHungUp(c)))
    await takeTurn(client, chart.type)
    return send(c, await computeReply(await loadChart(chart), question))
  }

  function send(c: Context, { status, json, failure }: WrittenReply): Promise<Response> {
    if (failure) parts.log(`${nameOf(c)} failed: ${failure}`)
    return jsonAnswer(json, c.req.header('accept-encoding'), status)
  }

  api.onError((error, c) => {
    const reply = replyToError(error)
    return send(
      c,
      written({ ...reply, failure: storageTrouble(error, dirname(parts.db.name)) ?? reply.failure }),
    )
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

const jsonIn = (c: Context<Known>) =>
  (c.req.header('content-type')?.includes('application/json') && c.get('body')) || new Uint8Array(0)

function callOf(parts: AppParts, c: Context<Known>, pause: Call['pause'], body: Call['body']): Call<string> {
  const { viewer, address, client } = c.var
  return {
    body,
    sent: c.get('body') ?? new Uint8Array(0),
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
    log: parts.log,
    raw: c,
  }
}
