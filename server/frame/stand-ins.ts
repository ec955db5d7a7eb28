import type { Database } from 'better-sqlite3'
import { Hono, type Context } from 'hono'
import { csrf } from 'hono/csrf'
import { html } from 'hono/html'
import type { IncomingMessage } from 'node:http'
import { loadModules } from './modules.ts'
import type { OutsideServices } from './outside.ts'
import { standInPage } from './stand-in-page.ts'

interface StandInParts {
  db: Database
  appOrigins: string[]
  /** What the API has, for the one that decides in the maker's place. */
  outside?: OutsideServices
  /** The server's clock. */
  now?: () => number
  /** Only what stands in for no service: the desk, where somebody decides. Refunds wait there. */
  deskAlone?: boolean
}

/**
 * Local stand-ins of outside services, each a file of server/stand-ins that exports `standIn`. They have a listener
 * of their own that only this machine reaches, and never pretend to be the real service.
 */
export interface StandIn {
  title: string
  /** Where its page is, such as "/messages". */
  path: string
  /** The app shows it in a frame. */
  isFramed?: boolean
  routes: (app: Hono, parts: StandInParts) => void
  /** The functions by which the API reaches it. */
  services?: (db: Database) => OutsideServices
}

export async function loadStandIns(): Promise<StandIn[]> {
  const modules = await loadModules<{ standIn: StandIn }>(new URL('../stand-ins/', import.meta.url))
  return modules.map(([, { standIn }]) => standIn)
}

/** What proxies note when they send on what others ask. */
const proxyHeaders = ['via', 'forwarded', 'x-forwarded-for', 'x-forwarded-host', 'x-real-ip']

/**
 * Some note nothing unless told to. But browsers ask to keep the connection, and that word is for the next listener alone:
 * a proxy takes it out, whoever put it in.
 */
function isFromProxy(c: Context): boolean {
  const { incoming } = (c.env ?? {}) as { incoming?: IncomingMessage }
  const isDirect = !incoming || incoming.headers.connection?.toLowerCase() === 'keep-alive'
  return !isDirect || proxyHeaders.some((name) => c.req.header(name) !== undefined)
}

export async function createStandIns(port: number, parts: StandInParts): Promise<Hono> {
  const app = new Hono()
  const hosts = [`127.0.0.1:${port}`, `localhost:${port}`]
  // Nobody logs in here. A foreign page could otherwise read the inbox through a host name that points here, and a proxy
  // would let the whole internet pay out refunds.
  app.use(async (c, next) =>
    hosts.includes(c.req.header('host') ?? '') && !isFromProxy(c)
      ? next()
      : c.text('这一页只在服务器本机打开，不能经过代理', 403),
  )
  app.use(csrf())
  const standIns = (await loadStandIns()).filter(({ services }) => !parts.deskAlone || !services)
  const isFramed = (asked: string) =>
    standIns.some(({ path, isFramed: may }) => may && `${asked}/`.startsWith(`${path}/`))
  app.use(async (c, next) => {
    await next()
    // A foreign page could lay its own picture over the frame, and get a withdrawal clicked through.
    if (!isFramed(c.req.path)) c.header('Content-Security-Policy', "frame-ancestors 'none'")
  })
  for (const standIn of standIns) standIn.routes(app, parts)
  app.get('/', (c) => {
    // By this the app knows that there are stand-ins.
    const origin = c.req.header('origin')
    if (!parts.deskAlone && origin && parts.appOrigins.includes(origin))
      c.header('Access-Control-Allow-Origin', origin)
    return c.html(
      standInPage(
        '本机替身服务',
        html`<ul>
          ${standIns.map(({ title, path }) => html`<li><a href="${path}">${title}</a></li>`)}
        </ul>`,
      ),
    )
  })
  return app
}
