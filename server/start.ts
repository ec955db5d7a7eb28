import { getRequestListener } from '@hono/node-server'
import { createServer, type IncomingMessage, type RequestListener, type Server } from 'node:http'
import { networkInterfaces } from 'node:os'
import { resolve } from 'node:path'
import { yearWithoutDaysOff } from './calendar/festivals.ts'
import { beijingNow } from './calendar/moment.ts'
import { createApi } from './frame/app.ts'
import { byTurns } from './frame/arrivals.ts'
import { builtFiles } from './frame/built-files.ts'
import { startChartThreads } from './frame/chart-threads.ts'
import { clientAddress } from './frame/client-address.ts'
import { limitConnections } from './frame/connections.ts'
import { outsideServices } from './frame/outside.ts'
import { allCharts } from './frame/registry.ts'
import { settingsFrom, type ServerSettings } from './frame/settings.ts'
import { createStandIns } from './frame/stand-ins.ts'
import { lockStore, openStore } from './frame/store.ts'
import { forgetUnanswered } from './readings/ai-records.ts'
import { forgetSentAddresses } from './orders/rows.ts'
import { deleteUnusedVideos } from './media/videos.ts'
import { checkOpenPayments, sendOwedMoney } from './orders/payments.ts'
import { addSampleGoods } from './orders/sample-goods.ts'
import { createTokens } from './frame/tokens.ts'
import { noteArrival } from './frame/turns.ts'
import { questionModel } from './questions/question.ts'

export interface RunningServer {
  url: string
  standInsUrl: string
  close(): Promise<void>
}

/** A video of 100 MB over a slow line. */
const longestUploadMs = 60 * 60_000

/** Somebody reads a page or fills in a form, and what he then asks needs no handshake. */
const idleMs = 60_000

/**
 * Connections that may wait to be taken up. Those above it are tried again after a second, whoever else had filled the
 * line.
 */
const backlog = 4096

/** Serves app and API on one port, and the stand-ins on the next. */
export async function startServer(settings: ServerSettings): Promise<RunningServer> {
  const { port, host, dataDir } = settings
  const lock = lockStore(dataDir)
  const db = openStore(dataDir)
  if (settings.dev) addSampleGoods(db)
  const tokens = createTokens(db, dataDir)
  const log = settings.quiet ? () => {} : (line: string) => console.log(line)
  const outside = await outsideServices(db, settings)
  const { trustedProxies } = settings
  const chartThreads = settings.chartThreads
    ? startChartThreads({ charts: await allCharts(), log })
    : undefined
  // 解忧 and the orders for the language model read questions in this thread: nobody waits for the reader then.
  questionModel()
  const api = await createApi({ db, tokens, log, outside, trustedProxies, chartThreads })

  // Record exports name over a thousand ids in their address.
  const server = createServer({
    maxHeaderSize: 128 * 1024,
    requestTimeout: longestUploadMs,
    keepAliveTimeout: idleMs,
    // Some releases of Node count the idle time too, and would cut off the request that ends it.
    headersTimeout: idleMs + 10_000,
  })
  const pages = settings.dev
    ? await developmentPages(server)
    : { listener: builtFiles(resolve('dist')), close: async () => {} }
  const apiListener = getRequestListener(api.fetch)
  const clientOf = ({ socket, headers }: IncomingMessage) =>
    clientAddress(socket.remoteAddress, String(headers['x-forwarded-for'] ?? ''), trustedProxies)
  server.on('connection', noteArrival)
  // Behind proxies all come from one address, and the proxy counts them.
  if (!trustedProxies) limitConnections(server)
  server.on(
    'request',
    byTurns(clientOf, (request, response) =>
      (request.url?.startsWith('/api/') ? apiListener : pages.listener)(request, response),
    ),
  )
  await listen(server, port, host)

  const appOrigins = [`http://127.0.0.1:${port}`, `http://localhost:${port}`]
  const standIns = createServer(
    getRequestListener(
      (await createStandIns(port + 1, { db, appOrigins, outside, deskAlone: !settings.standIns })).fetch,
    ),
  )
  // Always this machine only, whatever the app's own address is.
  await listen(standIns, port + 1, '127.0.0.1')
  const servers = [server, standIns]

  const goRound = () => {
    // Notices of payments get lost, also while the server is down, and buyers close the app: somebody has to ask.
    const desk = { db, outside, now: Date.now }
    void checkOpenPayments(desk)
    void sendOwedMoney(desk)
    void deleteUnusedVideos(db, Date.now())
    forgetSentAddresses(db)
    forgetUnanswered(db, Date.now())
  }
  goRound()
  const rounds = setInterval(goRound, 10 * 60_000)
  rounds.unref()

  return {
    url: `http://${host === '0.0.0.0' ? '127.0.0.1' : host}:${port}`,
    standInsUrl: `http://127.0.0.1:${port + 1}`,
    async close() {
      clearInterval(rounds)
      await pages.close()
      await Promise.all(
        servers.map(
          (each) =>
            new Promise<void>((done) => {
              each.close(() => done())
              each.closeIdleConnections()
              // A page that keeps asking must not hold up the end.
              setTimeout(() => each.closeAllConnections(), 2000).unref()
            }),
        ),
      )
      await chartThreads?.close()
      db.close()
      lock.close()
    },
  }
}

function listen(server: Server, port: number, host: string): Promise<void> {
  return new Promise((done, fail) => {
    server.once('error', (error: NodeJS.ErrnoException) =>
      fail(
        error.code === 'EADDRINUSE' ? new Error(`Port ${port} is taken. Set PORT to another one.`) : error,
      ),
    )
    server.listen({ port, host, backlog }, done)
  })
}

interface PageServer {
  listener: RequestListener
  close(): Promise<void>
}

/** The app's sources through Vite, in this process: a proxy would turn a stopped server into an answer. */
async function developmentPages(server: Server): Promise<PageServer> {
  const { createServer: createVite } = await import('vite')
  const vite = await createVite({
    server: { middlewareMode: true, ws: { server } },
    appType: 'spa',
  })
  if (process.env.HMR === 'off') {
    const { hot } = vite.environments.client
    const send = hot.send.bind(hot) as (message: object) => void
    // Pages hear of no changed file. Without the reload after a newly met library they would run two copies of Vue.
    hot.send = (message: object | string) => {
      if (typeof message === 'object' && 'type' in message && message.type === 'full-reload')
        if (!('triggeredBy' in message)) send(message)
    }
  }
  return { listener: vite.middlewares as RequestListener, close: () => vite.close() }
}

async function startAsTold(flags: string[]) {
  const settings = settingsFrom(process.env, flags)
  return { settings, running: await startServer(settings) }
}

/** The commands `npm start` and `npm run dev`. */
export async function start(flags: string[] = []): Promise<void> {
  const { settings, running } = await startAsTold(flags).catch((error: Error) => {
    console.error(error.message)
    process.exit(1)
  })
  console.log(`\nQuelvan排盘  ${running.url}`)
  if (settings.host === '0.0.0.0')
    for (const address of Object.values(networkInterfaces()).flat())
      if (address?.family === 'IPv4' && !address.internal)
        console.log(`             http://${address.address}:${settings.port}`)
  console.log(
    settings.standIns ? `本机替身服务  ${running.standInsUrl}` : `本机审核     ${running.standInsUrl}/review`,
  )
  const unplanned = yearWithoutDaysOff(beijingNow())
  if (unplanned) console.log(`${unplanned}年的放假安排还没有填入 server/calendar/days-off.ts`)
  // What nobody waits for, perhaps in a module with outside services, must not end the server for everybody.
  for (const event of ['unhandledRejection', 'uncaughtException'] as const)
    process.on(event, (error: unknown) => console.error('Nobody handled:', error))
  let ending = false
  for (const signal of ['SIGINT', 'SIGTERM'] as const)
    process.on(signal, () => {
      if (ending) process.exit(1)
      ending = true
      void running.close().then(() => process.exit(0))
    })
}

if (process.argv[1]?.endsWith('start.ts')) void start(process.argv.slice(2))
