import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { findFreePort } from '../scripts/free-port.ts'
import { openStore } from '../server/frame/store.ts'
import { createTokens } from '../server/frame/tokens.ts'

const port = await findFreePort()

/** A process of its own, as `npm start` runs it. */
async function startServer(dataDir: string, more: NodeJS.ProcessEnv = {}): Promise<ChildProcess> {
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/start.ts'], {
    env: { ...process.env, PORT: String(port), DATA_DIR: dataDir, STAND_INS: 'off', ...more },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  await once(server.stdout, 'data')
  return server
}

/** Every renewal is a write. Null when the connection ended before an answer came. */
async function renew(refreshToken: string): Promise<string | null> {
  const answer = await fetch(`http://127.0.0.1:${port}/api/auth/refresh`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refreshToken }),
  }).catch(() => null)
  if (!answer) return null
  const { code, data } = await answer.json()
  return code === 0 ? data.refreshToken : null
}

test('a server killed in the middle of writes has kept all that it had answered', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-killed-'))
  const db = openStore(dataDir)
  const tokens = createTokens(db, dataDir)
  const answered = Array.from({ length: 8 }, () => {
    const { lastInsertRowid } = db.prepare('INSERT INTO users (created_at) VALUES (0)').run()
    return tokens.issue(Number(lastInsertRowid)).refreshToken
  })
  db.close()

  let server = await startServer(dataDir)
  onTestFinished(async () => {
    server.kill('SIGKILL')
    if (server.exitCode === null && server.signalCode === null) await once(server, 'exit')
    rmSync(dataDir, { recursive: true, force: true })
  })
  let answers = 0
  const writers = answered.map(async (token, user) => {
    for (let next = await renew(token); next; next = await renew(next)) {
      answered[user] = next
      answers += 1
    }
  })
  await expect.poll(() => answers, { timeout: 40_000 }).toBeGreaterThan(200)
  server.kill('SIGKILL')
  await Promise.all(writers)

  server = await startServer(dataDir)
  for (const token of answered) expect(await renew(token)).toBeTruthy()
})

test('a service that fails when nobody listens any more doesn’t end the server', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-stray-'))
  const services = join(dataDir, 'services.mjs')
  writeFileSync(services, "export const sendText = () => { Promise.reject(new Error('hung up')) }")
  const server = await startServer(dataDir, { OUTSIDE_SERVICES: services })
  onTestFinished(async () => {
    server.kill('SIGKILL')
    if (server.exitCode === null && server.signalCode === null) await once(server, 'exit')
    rmSync(dataDir, { recursive: true, force: true })
  })
  for (const phone of ['13800138000', '13800138001']) {
    const answer = await fetch(`http://127.0.0.1:${port}/api/auth/sms/send`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ phone, type: 'login' }),
    })
    expect((await answer.json()).code).toBe(0)
  }
})
