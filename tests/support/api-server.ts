import { getRequestListener } from '@hono/node-server'
import type { Database } from 'better-sqlite3'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { TokenPair } from '../../contracts/account/token-pair.ts'
import { outsideServices } from '../../server/frame/outside.ts'
import { settingsFrom } from '../../server/frame/settings.ts'
import { createStandIns } from '../../server/frame/stand-ins.ts'
import { openStore } from '../../server/frame/store.ts'
import { createTokens } from '../../server/frame/tokens.ts'

interface ApiAnswer {
  status: number
  code: number
  msg: string
  // Tests say themselves what they expect.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  data: any
}

type Send = (path: string, body?: object) => Promise<ApiAnswer>

/** Somebody's calls, with paths such as "/user/profile". */
export type ApiCaller = Record<'get' | 'post' | 'put' | 'del', Send>

export interface ApiServer {
  url: string
  /** Reaches the server without a network, so that the same calls are always answered in the same order. */
  fetch: typeof fetch
  db: Database
  /** What an operator reads. */
  logged: string[]
  /** Makes a user and signs him in. */
  newUser(): TokenPair & { id: number }
  /** Calls with an access token, or as a guest, and perhaps from another network. */
  as(token?: string, address?: string): ApiCaller
  /** The code in the newest text message to this phone. */
  codeFor(phone: string): Promise<string>
  /** The local stand-ins of outside services, as a browser on this machine reaches them. */
  standIns(path: string, init?: RequestInit): Promise<Response>
  /** The server's clock runs on by this much. */
  passTime(ms: number): void
  /** Somebody sets the clock, by this much ahead of the time or behind it. Logins know nothing of that: they would end. */
  setClock(ahead: number): void
  /** Puts the server back from a copy that `db.serialize()` made, as an operator does who has lost his disk. */
  putBack(copy: Buffer): () => Promise<void>
  /** Ends the server wherever it is: no request gets an answer. Call the answer to start it anew on what it had written. */
  kill(): () => Promise<void>
  close(): Promise<void>
}

/** The real API with an empty store of its own, for tests that need no browser. */
export async function startApiServer(env: NodeJS.ProcessEnv = {}): Promise<ApiServer> {
  const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-api-'))
  let [passed, ahead] = [0, 0]
  const logged: string[] = []
  const settings = settingsFrom({ DATA_DIR: dataDir, ...env })
  const standInsHost = `127.0.0.1:${settings.port + 1}`
  async function start() {
    // A test may have loaded the modules anew since, and the areas, which are loaded on demand, have to fit.
    const { createApi } = await import('../../server/frame/app.ts')
    const { setClock } = await import('../../server/records/revisions.ts')
    const db = openStore(dataDir)
    setClock(db, () => Date.now() + passed + ahead)
    const tokens = createTokens(db, dataDir, () => Date.now() + passed)
    const outside = await outsideServices(db, settings)
    const api = await createApi({
      db,
      tokens,
      log: (line) => void logged.push(line),
      trustedProxies: 1,
      outside,
      now: () => Date.now() + passed,
    })
    const standInsApp = await createStandIns(settings.port + 1, {
      db,
      appOrigins: [`http://127.0.0.1:${settings.port}`],
      outside,
      now: () => Date.now() + passed,
    })
    return { db, tokens, api, standInsApp, isDead: false }
  }
  let running = await start()
  const server = createServer(getRequestListener((request, bindings) => running.api.fetch(request, bindings)))
  // Test and server share a process: after a long step the server would close a connection that the test takes up.
  server.keepAliveTimeout = 0
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const standIns: ApiServer['standIns'] = async (path, init) =>
    running.standInsApp.request(`http://${standInsHost}${path}`, {
      ...init,
      headers: { host: standInsHost, ...init?.headers },
    })
  function kill() {
    running.isDead = true
    running.db.close()
    return async () => void (running = await start())
  }
  return {
    url,
    async fetch(address, init) {
      const asked = running
      const answer = asked.isDead || (await asked.api.request(String(address), init))
      if (answer === true || asked.isDead) throw new TypeError('The server was killed')
      return answer
    },
    standIns,
    async codeFor(phone) {
      return (await (await standIns(`/messages.json?to=${phone}`)).json())[0].code
    },
    as(token, address) {
      const send =
        (method: string): Send =>
        async (path, body) => {
          const answer = await fetch(`${url}/api${path}`, {
            method,
            headers: {
              'Content-Type': 'application/json',
              ...(token && { Authorization: `Bearer ${token}` }),
              ...(address && { 'X-Forwarded-For': address }),
            },
            body: body && JSON.stringify(body),
          })
          return { status: answer.status, ...(await answer.json()) }
        }
      return { get: send('GET'), post: send('POST'), put: send('PUT'), del: send('DELETE') }
    },
    get db() {
      return running.db
    },
    logged,
    newUser() {
      const id = Number(
        running.db.prepare('INSERT INTO users (created_at) VALUES (?)').run(Date.now()).lastInsertRowid,
      )
      return { id, ...running.tokens.issue(id) }
    },
    passTime(ms) {
      passed += ms
    },
    setClock: (ms) => void (ahead = ms),
    kill,
    putBack(copy) {
      const file = running.db.name
      const restart = kill()
      for (const end of ['-wal', '-shm']) rmSync(file + end, { force: true })
      writeFileSync(file, copy)
      return restart
    },
    async close() {
      server.closeAllConnections()
      await new Promise((done) => server.close(done))
      running.isDead = true
      running.db.close()
      rmSync(dataDir, { recursive: true, force: true })
    },
  }
}
