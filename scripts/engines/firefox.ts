import { spawn } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { asScript, clickAt, type Tab } from './tab.ts'

interface Answer {
  id: number
  result?: unknown
  message?: string
}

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
  const address = await new Promise<string>((done, fail) => {
    let text = ''
    child.once('error', fail)
    child.once('exit', () => fail(new Error(`Firefox ended: ${text.slice(-300)}`)))
    child.stderr.on('data', (part) => {
      text += part
      const found = /WebDriver BiDi listening on (ws:\S+)/.exec(text)
      if (found) done(found[1]!)
    })
  })

  const socket = new WebSocket(`${address}/session`)
  await new Promise((done, fail) => {
    socket.onopen = done
    socket.onerror = () => fail(new Error('Firefox doesn’t answer'))
  })
  const waiting = new Map<number, (answer: Answer) => void>()
  socket.onmessage = ({ data }) => {
    const answer = JSON.parse(String(data)) as Answer
    waiting.get(answer.id)?.(answer)
    waiting.delete(answer.id)
  }
  let lastId = 0
  const send = <Result>(method: string, params: object) =>
    new Promise<Result>((done, fail) => {
      const id = ++lastId
      waiting.set(id, ({ result, message }) => (result ? done(result as Result) : fail(new Error(message))))
      socket.send(JSON.stringify({ id, method, params }))
    })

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
      socket.close()
      child.kill()
      await ended
      rmSync(profile, { recursive: true, force: true })
    },
  }
}
