import { spawn, type ChildProcess } from 'node:child_process'
import { setTimeout as wait } from 'node:timers/promises'
import { findFreePort } from '../free-port.ts'
import { asScript, clickAt, type Tab } from './tab.ts'

/** WebKitGTK, which needs a screen and so gets one of its own. */
export async function openWebKit(driver: string): Promise<Tab> {
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1024x1024x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const tab = await openDriver(driver, {}, { DISPLAY: `:${await firstLine(screen)}` })
  return {
    ...tab,
    async close() {
      await tab.close()
      screen.kill()
    },
  }
}

/**
 * WPE, the WebKit of small devices. Debian 12 has the one of Safari 16.0, older than any WebKitGTK that it still has.
 * Its screen is always 800 by 600.
 */
export const openOldWebKit = (driver: string, browser = 'cog'): Promise<Tab> =>
  openDriver(driver, {
    'wpe:browserOptions': { binary: browser, args: ['--automation', '--platform=headless'] },
  })

/** Both speak the classic WebDriver. */
async function openDriver(driver: string, wanted: object, env: NodeJS.ProcessEnv = {}): Promise<Tab> {
  const port = await findFreePort()
  const child = spawn(driver, [`--port=${port}`], {
    env: { ...process.env, ...env, LANG: 'zh_CN.UTF-8', TZ: 'Asia/Shanghai' },
    stdio: 'ignore',
  })

  async function send(method: string, path: string, body?: object): Promise<unknown> {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, {
      method,
      body: body && JSON.stringify(body),
      // A page that leaves in the middle of a script never answers it.
      signal: AbortSignal.timeout(90_000),
    })
    const { value } = (await answer.json()) as { value: unknown }
    if (!answer.ok) throw new Error((value as { message?: string }).message || `WebKit refused ${path}`)
    return value
  }
  for (let turn = 0; ; turn++) {
    if (await send('GET', '/status').catch(() => null)) break
    if (turn > 100) throw new Error(`${driver} doesn’t answer`)
    await wait(100)
  }
  const { sessionId } = (await send('POST', '/session', {
    capabilities: { alwaysMatch: wanted },
  })) as { sessionId: string }
  const command = (path: string, body: object) => send('POST', `/session/${sessionId}${path}`, body)
  await command('/timeouts', { script: 60_000, pageLoad: 60_000 })
  await command('/window/rect', { width: 360, height: 828 })

  return {
    async open(url) {
      await command('/url', { url: 'about:blank' })
      await command('/url', { url })
    },
    async run(work, ...args) {
      const script = `const done = arguments[0]; ${asScript(work, args)}.then(
        (answer) => done([answer]), (error) => done([null, String(error)]))`
      const [answer, error] = (await command('/execute/async', { script, args: [] })) as string[]
      if (error) throw new Error(error)
      return JSON.parse(answer!)
    },
    async click(x, y) {
      await command('/actions', { actions: clickAt(x, y) })
    },
    async picture() {
      return Buffer.from((await send('GET', `/session/${sessionId}/screenshot`)) as string, 'base64')
    },
    async close() {
      await send('DELETE', `/session/${sessionId}`).catch(() => {})
      child.kill()
    },
  }
}

const firstLine = (screen: ChildProcess) =>
  new Promise<string>((done, fail) => {
    screen.once('error', fail)
    screen.stdio[3]!.once('data', (line) => done(String(line).trim()))
  })
