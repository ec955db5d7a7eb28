import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openSocket, printedAddress } from './socket.ts'
import { asScript, clickAt, type Tab } from './tab.ts'

/** Firefox through WebDriver BiDi, which it speaks by itself. */
export async function openFirefox(program: string, settings: Record<string, unknown> = {}): Promise<Tab> {
  const profile = mkdtempSync(join(tmpdir(), 'quelvan-firefox-'))
  const lines = Object.entries(settings).map(
    ([name, value]) => `user_pref(${JSON.stringify(name)}, ${JSON.stringify(value)});\n`,
  )
  writeFileSync(join(profile, 'user.js'), lines.join(''))
  const child = spawn(program, ['--headless', '--remote-debugging-port=0', '--profile', profile], {
    env: { ...process.env, TZ: 'Asia/Shanghai' },
    stdio: ['ignore', 'ignore', 'pipe'],
  })
  const ended = new Promise((done) => child.once('exit', done))
  const address = await printedAddress(child, /WebDriver BiDi listening on (ws:\S+)/)
  const { send, close } = await openSocket(`${address}/session`)

  await send('session.new', { capabilities: {} })
  const { contexts } = await send<{ contexts: { context: string }[] }>('browsingContext.getTree', {})
  const { context } = contexts[0]!
  await send('browsingContext.setViewport', { context, viewport: { width: 360, height: 780 } })

  return {
    async open(url) {
      await send('browsingContext.navigate', { context, url: 'about:blank', wait: 'complete' })
      await send('browsingContext.navigate', { context, url, wait: 'complete' })
    },
    async run(work, ...args) {
      const answer = await send<{ result: { value: string }; exceptionDetails?: { text: string } }>(
        'script.evaluate',
        { expression: asScript(work, args), awaitPromise: true, target: { context } },
      )
      if (answer.exceptionDetails) throw new Error(answer.exceptionDetails.text)
      return JSON.parse(answer.result.value)
    },
    async click(x, y) {
      await send('input.performActions', { context, actions: clickAt(x, y) })
    },
    async picture() {
      const { data } = await send<{ data: string }>('browsingContext.captureScreenshot', { context })
      return Buffer.from(data, 'base64')
    },
    async close() {
      close()
      child.kill()
      await ended
      rmSync(profile, { recursive: true, force: true })
    },
  }
}
