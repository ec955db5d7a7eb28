import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type {} from './fixture-app/main'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone } from './support/phone'

let app: Awaited<ReturnType<typeof serveFixtureApp>>
beforeAll(async () => void (app = await serveFixtureApp()))
afterAll(() => app?.close())

/** A browser of its own that can be killed like one that the phone's system ends. */
async function startBrowser(profile: string, quota?: number) {
  const flags = ['--headless', '--no-sandbox', '--no-first-run', '--remote-debugging-port=0']
  const child = spawn(process.env.CHROMIUM!, [...flags, `--user-data-dir=${profile}`], { detached: true })
  const address = await new Promise<string>((done) => {
    let said = ''
    child.stderr.on('data', (words) => {
      said += words
      const found = /listening on (ws:\S+)/.exec(said)
      if (found) done(found[1]!)
    })
  })
  const browser = await chromium.connectOverCDP(address)
  const page = await browser.contexts()[0]!.newPage()
  const devTools = await page.context().newCDPSession(page)
  // The browser looks only every half minute how much room there is: it has to hear of it before it first looks.
  if (quota)
    await devTools.send('Storage.overrideQuotaForOrigin', {
      origin: new URL(app.url).origin,
      quotaSize: quota,
    })
  await page.goto(app.url)
  await page.waitForFunction(() => window.fixture)
  return {
    page,
    async kill() {
      // The whole group: the part that writes to the disk is a process of its own.
      process.kill(-child.pid!, 'SIGKILL')
      await once(child, 'exit')
    },
  }
}

test('what was written a moment before the browser is killed is there again', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'quelvan-profile-'))
  onTestFinished(() => rmSync(profile, { recursive: true, force: true, maxRetries: 5 }))
  const before = await startBrowser(profile)
  await before.page.evaluate(() => {
    const { storage } = window.fixture
    storage.set('baziHistory', '甲'.repeat(1_000_000))
    storage.set('access_token', 'renewed')
    storage.set('privacy_consent', 'old')
    storage.remove('privacy_consent')
  })
  await before.page.waitForTimeout(1000)
  await before.kill()
  const after = await startBrowser(profile)
  const kept = await after.page.evaluate(() => {
    const { storage } = window.fixture
    return [storage.size('baziHistory'), storage.get('access_token'), storage.get('privacy_consent')]
  })
  await after.kill()
  expect(kept).toEqual([1_000_000, 'renewed', null])
})

test('on a full phone nothing is called saved that a restart would lose', async () => {
  const profile = mkdtempSync(join(tmpdir(), 'quelvan-profile-'))
  onTestFinished(() => rmSync(profile, { recursive: true, force: true, maxRetries: 5 }))
  const before = await startBrowser(profile, 6_000_000)
  const write = (key: string, length: number) =>
    before.page.evaluate(
      ([key, length]) => {
        // What can't be packed more tightly.
        const signs = Array.from({ length }, () => 0x4e00 + Math.random() * 20_000)
        const pieces = Array.from({ length: length / 1000 }, (_, at) =>
          signs.slice(at * 1000, at * 1000 + 1000),
        )
        try {
          window.fixture.storage.set(key, pieces.map((piece) => String.fromCharCode(...piece)).join(''))
          return true
        } catch {
          return false
        }
      },
      [key, length] as const,
    )
  const untilWritten = () => before.page.waitForTimeout(500)
  // Until it knows that no other tab is open, the app writes each text twice.
  await before.page.waitForTimeout(1500)
  expect(await write('old', 2_000_000)).toBe(true)
  await untilWritten()
  // The browser takes it, and tells a moment later that there was no room.
  expect(await write('late', 1_500_000)).toBe(true)
  await untilWritten()
  expect([await write('more', 1000), await write('more', 1000)]).toEqual([false, false])
  await before.page.evaluate(() => window.fixture.storage.remove('old'))
  await untilWritten()
  expect(await write('more', 1000)).toBe(true)
  await untilWritten()
  await before.kill()
  const after = await startBrowser(profile)
  const kept = await after.page.evaluate(() => ['late', 'more'].map(window.fixture.storage.size))
  await after.kill()
  expect(kept).toEqual([1_500_000, 1000])
})

test('another tab follows', async () => {
  const phone = await newPhone()
  const [one, other] = [await phone.newPage(), await phone.newPage()]
  for (const tab of [one, other]) {
    await tab.goto(app.url)
    await tab.waitForFunction(() => window.fixture)
  }
  const seen = () => other.evaluate(() => window.fixture.storage.get('notes'))
  await one.evaluate(() => window.fixture.storage.set('notes', '第一条'))
  await expect.poll(seen).toBe('第一条')
  await one.evaluate(() => window.fixture.storage.remove('notes'))
  await expect.poll(seen).toBe(null)
  // Cuts the connections of both, as an iPhone does in the background.
  await one.evaluate(() => new Promise((done) => (indexedDB.deleteDatabase('quelvan').onsuccess = done)))
  await one.evaluate(() => window.fixture.storage.set('notes', '第二条'))
  await expect.poll(seen).toBe('第二条')
})

test('two tabs that write one list at the same time keep what either added', async () => {
  const phone = await newPhone()
  const tabs = [await phone.newPage(), await phone.newPage()]
  for (const tab of tabs) {
    await tab.goto(app.url)
    await tab.waitForFunction(() => window.fixture)
  }
  const write = (tab: Page, from: number) =>
    tab.evaluate(async (from) => {
      const { storage } = window.fixture
      for (let id = from; id < from + 60; id += 1) {
        storage.set(
          'baziHistory',
          JSON.stringify([{ id }, ...JSON.parse(storage.get('baziHistory') ?? '[]')]),
        )
        await new Promise((done) => setTimeout(done, Math.random() * 20))
      }
    }, from)
  await Promise.all([write(tabs[0]!, 100), write(tabs[1]!, 200)])
  const idsIn = (tab: Page) =>
    tab.evaluate(() =>
      JSON.parse(window.fixture.storage.get('baziHistory')!).map(({ id }: { id: number }) => id),
    )
  for (const tab of tabs) await expect.poll(async () => new Set(await idsIn(tab)).size).toBe(120)
  // Closed right after a write, while the other writes too.
  await Promise.all([
    write(tabs[0]!, 300),
    tabs[1]!.evaluate(() => {
      const { storage } = window.fixture
      storage.set('baziHistory', JSON.stringify([{ id: 1 }, ...JSON.parse(storage.get('baziHistory')!)]))
    }),
  ])
  await tabs[1]!.close()
  const next = await phone.newPage()
  await next.goto(app.url)
  await next.waitForFunction(() => window.fixture)
  await expect.poll(async () => new Set(await idsIn(next)).size).toBe(181)
  await expect.poll(async () => new Set(await idsIn(tabs[0]!)).size).toBe(181)
})
