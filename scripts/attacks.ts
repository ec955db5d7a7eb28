import { fork } from 'node:child_process'
import { once } from 'node:events'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { request } from 'node:http'
import { connect, type Socket } from 'node:net'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { openStore } from '../server/frame/store.ts'
import { createTokens } from '../server/frame/tokens.ts'
import { startOwnServer, type OwnServer } from './bench/own-server.ts'

/**
 * `npm run attacks [-- <part of a name>]`: what one caller can do to all others. Each attack meets a server of its own, on
 * this machine only, and ends by itself after some seconds. Expected: others never wait longer than 300 ms, the server's
 * memory grows by 400 MB at most, and no file stays open.
 */

/** Of an attack that goes on and on. */
const attackMs = 10_000
/** Of any attack: what the server hasn't answered by then counts as it is. */
const longestMs = 40_000

interface Attack {
  name: string
  /** Without trusted proxies, where connections have a limit. */
  isDirect?: boolean
  /** Comes before others are watched. */
  prepare?: (target: Target) => Promise<unknown>
  run: (target: Target) => Promise<void>
}

/** Calls the server as one member. */
function targetAt({ port, dataDir }: OwnServer) {
  const db = openStore(dataDir)
  const { lastInsertRowid } = db.prepare('INSERT INTO users (created_at) VALUES (0)').run()
  const { accessToken, refreshToken } = createTokens(db, dataDir).issue(Number(lastInsertRowid))
  db.close()
  const until = () => Date.now() + attackMs
  return {
    port,
    refreshToken,
    /** On a connection of its own, which is gone behind the answer. */
    async ask(method: string, path: string, body?: object, isGuest = false): Promise<void> {
      const headers = {
        'Content-Type': 'application/json',
        'X-Forwarded-For': '192.0.2.1',
        ...(!isGuest && { Authorization: `Bearer ${accessToken}` }),
      }
      const asked = request({ port, method, path: `/api${path}`, headers, agent: false, timeout: longestMs })
      asked.on('timeout', () => asked.destroy(new Error('No answer came.')))
      const [answer] = await once(asked.end(body && JSON.stringify(body)), 'response')
      await once(answer.resume(), 'end')
    },
    /** So many at a time, and on and on until the attack is over. */
    async flood(atOnce: number, work: (round: number) => Promise<unknown>): Promise<void> {
      const end = until()
      let round = 0
      const one = async () => {
        while (Date.now() < end) await work((round += 1)).catch(() => wait(50))
      }
      await Promise.all(Array.from({ length: atOnce }, one))
    },
  }
}

type Target = ReturnType<typeof targetAt>

/** Opens connections that say something and never read. */
async function open(port: number, count: number, said: string): Promise<Socket[]> {
  const sockets: Socket[] = []
  for (let at = 0; at < count; at += 1) {
    const socket = connect(port, '127.0.0.1').pause()
    socket.on('error', () => {})
    if (said) socket.write(said)
    sockets.push(socket)
    if (at % 200 === 199) await wait(20)
  }
  return sockets
}

const requestFor = (path: string) => `GET ${path} HTTP/1.1\r\nHost: x\r\nX-Forwarded-For: 192.0.2.1\r\n\r\n`

function largestBuiltFile(): string {
  const sizeOf = (name: string) => statSync(join('dist/assets', name)).size
  const names = readdirSync('dist/assets').filter((name) => name.endsWith('.js'))
  return `/assets/${names.reduce((one, other) => (sizeOf(one) > sizeOf(other) ? one : other))}`
}

const listOf = (length: number) => Array.from({ length }, () => 0)

const castOf = (id: number, data: object) => ({ type: 'bazi', id, typeName: '八字', title: '', data })

const longCase = (localId: number) => ({
  localId,
  tool: 'bazi',
  typeName: '八字',
  judgment: '好'.repeat(3_700_000),
  baseData: { name: '张三丰' },
})

const attackList: Attack[] = [
  {
    name: '20 connections ask 1,500 times and read nothing',
    async run({ port }) {
      const sockets = await open(port, 20, requestFor(largestBuiltFile()).repeat(1500))
      await wait(attackMs / 2)
      for (const socket of sockets) socket.destroy()
    },
  },
  {
    name: '2,000 connections read one file slowly',
    async run({ port }) {
      const sockets = await open(port, 2000, requestFor(largestBuiltFile()))
      await wait(attackMs / 2)
      for (const socket of sockets) socket.destroy()
    },
  },
  {
    name: '1,000 ask for six files and break off',
    async run({ port }) {
      const sockets = await open(port, 1000, requestFor(largestBuiltFile()).repeat(6))
      for (const socket of sockets) socket.destroy()
    },
  },
  {
    name: '15,000 connections that say nothing',
    isDirect: true,
    async run({ port }) {
      const sockets = await open(port, 15_000, '')
      await wait(attackMs / 5)
      for (const socket of sockets) socket.destroy()
    },
  },
  {
    name: '5,000 heads of 110 KB that never end',
    isDirect: true,
    async run({ port }) {
      const head = `GET / HTTP/1.1\r\nHost: x\r\nX-Long: ${'x'.repeat(110_000)}`
      const sockets = await open(port, 5000, head)
      await wait(attackMs / 5)
      for (const socket of sockets) socket.destroy()
    },
  },
  {
    name: "31 questions to the notes' AI beside 40 long cases",
    async prepare({ ask }) {
      for (let id = 1; id <= 40; id += 1) await ask('POST', '/paipan/case-sync', longCase(id))
      const note = { mutationId: 'first', id: 'note', action: 'save', content: '张三丰问财' }
      await ask('POST', '/notes/mutations', note)
    },
    async run({ ask }) {
      for (let at = 0; at < 31; at += 1)
        await ask('POST', '/notes/ai', { requestId: `r${at}`, noteId: 'note', version: 1, question: '如何' })
    },
  },
  {
    name: 'one cast with 900,000 members in a field',
    run: ({ ask, flood }) =>
      flood(1, (round) =>
        ask('POST', '/paipan/history-sync', {
          records: [castOf(1, { round, members: listOf(900_000) })],
        }),
      ),
  },
  {
    name: 'tiny casts without end, and then all cleared',
    async run({ ask, flood }) {
      await flood(4, (round) =>
        ask('POST', '/paipan/history-sync', {
          records: listOf(200).map((_, at) => castOf(round * 200 + at, { at })),
        }),
      )
      await ask('DELETE', '/paipan/history-sync')
    },
  },
  {
    name: 'groups without end, looked at all the time',
    run: ({ ask, flood }) =>
      flood(50, (round) =>
        round % 100 ? ask('POST', '/group/groups', { name: `${round}` }) : ask('GET', '/group/groups'),
      ),
  },
  {
    name: '200 MB of notes, counted all the time',
    async prepare({ ask }) {
      const content = '好'.repeat(600_000)
      for (let at = 0; at < 110; at += 1)
        await ask('POST', '/notes/mutations', { mutationId: `m${at}`, id: `n${at}`, action: 'save', content })
    },
    run: ({ ask, flood }) => flood(4, (round) => ask('GET', round % 2 ? '/member/stats' : '/notes/export')),
  },
  {
    name: 'a login renewed without end',
    run: ({ ask, refreshToken, flood }) =>
      flood(20, () => ask('POST', '/auth/refresh', { refreshToken }, true)),
  },
  {
    name: 'charts with 200,000 members',
    run: ({ ask, flood }) => flood(8, () => ask('POST', '/compute/bazi', { members: listOf(200_000) }, true)),
  },
]

export async function attacks([part = '']: string[]): Promise<void> {
  for (const attack of attackList.filter(({ name }) => name.includes(part))) await measure(attack)
}

async function measure({ name, isDirect, prepare, run }: Attack): Promise<void> {
  const server = await startOwnServer({
    NODE_OPTIONS: '--max-old-space-size=2048',
    TRUSTED_PROXIES: isDirect ? '0' : '1',
  })
  try {
    const target = targetAt(server)
    await prepare?.(target)
    const visitor = fork(join(import.meta.dirname, 'bench/visitor.mjs'), [server.url])
    // Its threads for charts still load what they need.
    await wait(1500)
    const files = openFiles(server)
    const memory = residentMb(server)
    let most = memory
    const watching = setInterval(() => (most = Math.max(most, residentMb(server))), 50)
    const tooLate = wait(longestMs, 'It took too long.', { ref: false })
    const trouble = await Promise.race([run(target), tooLate]).catch((error: Error) => error.message)
    if (trouble) console.log(`  ${trouble}`)
    await wait(500)
    visitor.send('end')
    const [{ longest, failed, slept }] = await once(visitor, 'message')
    clearInterval(watching)
    let left = openFiles(server) - files
    // Connections that nobody uses any more live for a minute.
    for (let second = 0; left > 0 && second < 75; second += 1) {
      await wait(1000)
      left = openFiles(server) - files
    }
    const results = [
      `others waited ${longest.toFixed(0)} ms`,
      `${(most - memory).toFixed(0)} MB more`,
      `${Math.max(left, 0)} files left open`,
      ...(failed ? [`${failed} answers failed`] : []),
      // Then the machine was busy, and the first figure says little.
      ...(slept > 50 ? [`the watch itself was ${slept.toFixed(0)} ms late`] : []),
    ]
    console.log(`${name}\n  ${server.isAlive() ? results.join(', ') : 'The server ended.'}`)
  } finally {
    await server.end()
  }
}

const openFiles = ({ pid, isAlive }: OwnServer) => (isAlive() ? readdirSync(`/proc/${pid}/fd`).length : 0)

const residentMb = ({ pid, isAlive }: OwnServer) =>
  isAlive() ? Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1]) / 1024 : 0
