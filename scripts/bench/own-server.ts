import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { findFreePort } from '../free-port.ts'

/** A process of its own, so that the measuring doesn't slow down what it measures. */
export async function startOwnServer(env: NodeJS.ProcessEnv = { TRUSTED_PROXIES: '1' }) {
  const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-bench-'))
  const port = await findFreePort()
  const child = spawn(process.execPath, ['--import', 'tsx', 'server/start.ts'], {
    env: { ...process.env, PORT: String(port), DATA_DIR: dataDir, QUIET: '1', ...env },
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  const url = `http://127.0.0.1:${port}`
  while (!(await fetch(`${url}/api/compute/types`).catch(() => undefined))) {
    if (child.exitCode !== null) throw new Error('The server did not start.')
    await wait(50)
  }
  return {
    url,
    port,
    dataDir,
    pid: child.pid!,
    isAlive: () => child.exitCode === null && child.signalCode === null,
    standInsUrl: `http://127.0.0.1:${port + 1}`,
    async end() {
      if (this.isAlive()) {
        const ended = new Promise((done) => child.once('exit', done))
        child.kill('SIGTERM')
        const killing = setTimeout(() => child.kill('SIGKILL'), 10_000)
        await ended
        clearTimeout(killing)
      }
      rmSync(dataDir, { recursive: true, force: true })
    },
  }
}

export type OwnServer = Awaited<ReturnType<typeof startOwnServer>>
