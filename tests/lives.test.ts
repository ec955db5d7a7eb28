import type { Page, Route } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { mergeAccounts } from '../server/accounts/merge.ts'
import { loadAreas } from '../server/frame/registry.ts'
import type {} from './fixture-app/main'
import { startApiServer, type ApiServer } from './support/api-server'
import { serveFixtureApp } from './support/fixture-app'
import { newPhone } from './support/phone'
import { worldOf } from './support/world'

let app: Awaited<ReturnType<typeof serveFixtureApp>>
let server: ApiServer
let phones: Phone[]
beforeAll(async () => {
  ;[app, server] = await Promise.all([serveFixtureApp(), startApiServer()])
  phones = await Promise.all([openPhone(2), openPhone(1)])
}, 120_000)
afterAll(async () => {
  app?.close()
  await server?.close()
})

// SEEDS=100 npm test … tries more series, SEED=17 begins with this one. Browsers keep their own time: none repeats exactly.
const { SEED = 1, SEEDS = process.env.SEED ? 1 : 2 } = process.env
const seeds = Array.from({ length: Number(SEEDS) }, (_, at) => Number(SEED) + at)

declare global {
  interface Window {
    diary: Awaited<ReturnType<Window['fixture']['loadDiary']>>
  }
}

type Connection = 'good' | 'none' | 'losesAnswers'

/** Bytes that the browser keeps for a phone. */
const quota = 3_000_000

async function openPhone(tabCount: number) {
  const context = await newPhone()
  const phone = { connection: 'good' as Connection, random: Math.random, tabs: [] as Page[] }
  await context.route('**/api/**', async (route: Route) => {
    const request = route.request()
    const isLost = phone.connection === 'losesAnswers' && phone.random() < 0.4
    try {
      if (phone.connection === 'none') throw new Error('no network')
      const answer = await server.fetch(request.url(), {
        method: request.method(),
        headers: request.headers(),
        body: request.postData(),
      })
      const body = await answer.text()
      if (isLost) throw new Error('lost')
      await route.fulfill({ status: answer.status, headers: Object.fromEntries(answer.headers), body })
    } catch {
      await route.abort().catch(() => {})
    }
  })
  for (let count = 0; count < tabCount; count += 1) {
    const tab = await context.newPage()
    const devTools = await context.newCDPSession(tab)
    // The browser looks only every half minute how much room there is: it has to hear of it before it first looks.
    await devTools.send('Storage.overrideQuotaForOrigin', {
      origin: new URL(app.url).origin,
      quotaSize: quota,
    })
    await tab.goto(app.url)
    await tab.waitForFunction(() => window.fixture)
    await tab.evaluate(async () => void (window.diary = await window.fixture.loadDiary()))
    phone.tabs.push(tab)
  }
  return phone
}

type Phone = Awaited<ReturnType<typeof openPhone>>

/** Fills the browser's disk to the last kilobyte, beside the app. */
const fill = ({ tabs: [tab] }: Phone) =>
  tab!.evaluate(async () => {
    const database = await new Promise<IDBDatabase>((done) => {
      const request = indexedDB.open('ballast', 1)
      request.onupgradeneeded = () => request.result.createObjectStore('stones', { autoIncrement: true })
      request.onsuccess = () => done(request.result)
    })
    const add = (size: number) =>
      new Promise<boolean>((done) => {
        const transaction = database.transaction('stones', 'readwrite')
        // What can't be packed more tightly.
        const stone = new Uint8Array(size)
        for (let at = 0; at < size; at += 65_536) crypto.getRandomValues(stone.subarray(at, at + 65_536))
        transaction.objectStore('stones').add(stone)
        transaction.oncomplete = () => done(true)
        transaction.onabort = () => done(false)
      })
    for (let size = 1_048_576; size >= 512; size /= 2) while (await add(size));
    database.close()
  })

const makeRoom = ({ tabs: [tab] }: Phone) =>
  tab!.evaluate(() => new Promise((done) => (indexedDB.deleteDatabase('ballast').onsuccess = done)))

test.each(seeds)(
  'each line that a phone called saved is on every phone in the end, series %i',
  async (seed) => {
    const { random, pick, newText } = worldOf(seed)
    const [own, other] = [server.newUser(), server.newUser()]
    async function signIn({ tabs }: Phone, user: typeof own) {
      await tabs[0]!.evaluate((user) => window.diary.signIn(user), user)
      for (const tab of tabs)
        await tab.waitForFunction((id) => window.diary.account() === id, String(user.id))
    }
    for (const phone of phones) {
      phone.random = random
      await signIn(phone, phone === phones[0] ? own : other)
    }

    const saved: string[] = []
    const write = (kind: 'cast' | 'ask' | 'note') => async (phone: Phone) => {
      const line = newText(kind)
      const isSaved = await pick(phone.tabs).evaluate(([kind, line]) => window.diary[kind](line), [
        kind,
        line,
      ] as const)
      if (isSaved) saved.push(line)
    }
    const running: Promise<unknown>[] = []
    const acts: ((phone: Phone) => unknown)[] = [
      write('cast'),
      write('cast'),
      write('ask'),
      write('ask'),
      write('note'),
      write('note'),
      // Both at once.
      ({ tabs }) => running.push(...tabs.map((tab) => tab.evaluate(() => window.diary.synchronise()))),
      (phone) => (phone.connection = pick(['good', 'none', 'losesAnswers'])),
      () => random() < 0.5 && server.kill()(),
      (phone) => random() < 0.4 && fill(phone),
      (phone) => random() < 0.4 && makeRoom(phone),
    ]
    for (let step = 0; step < 60; step += 1) {
      await pick(acts)(pick(phones))
      if (step !== 40) continue
      mergeAccounts(server.db, await loadAreas(), other.id, own.id)
      server.db.prepare('DELETE FROM logins WHERE user_id = ?').run(other.id)
      await signIn(phones[1]!, own)
    }
    await Promise.all(running)

    for (const phone of phones) {
      phone.connection = 'good'
      await makeRoom(phone)
    }
    const tabs = phones.flatMap((phone) => phone.tabs)
    const missing = async () => {
      for (const tab of tabs) await tab.evaluate(() => window.diary.synchronise())
      const lists = await Promise.all(tabs.map((tab) => tab.evaluate(() => window.diary.lines())))
      return lists.map((lines) => [
        ...saved.filter((line) => !lines.includes(line)),
        ...lines.filter((line, at) => lines.indexOf(line) !== at).map((line) => `${line} twice`),
      ])
    }
    await expect.poll(missing, { timeout: 40_000 }).toEqual(tabs.map(() => []))
  },
)

test('a note that somebody writes in one tab stays one note while the other synchronises', async () => {
  const user = server.newUser()
  const { tabs } = phones[0]!
  await tabs[0]!.evaluate((user) => window.diary.signIn(user), user)
  for (const tab of tabs) await tab.waitForFunction((id) => window.diary.account() === id, String(user.id))
  const running = tabs[1]!.evaluate(async () => {
    for (let count = 0; count < 40; count += 1) {
      await window.diary.synchronise()
      await new Promise((done) => setTimeout(done, Math.random() * 60))
    }
  })
  await tabs[0]!.evaluate(async () => {
    for (let count = 1; count <= 300; count += 1) {
      window.diary.type(`text ${count}`)
      if (Math.random() < 0.7) await new Promise((done) => setTimeout(done, Math.random() * 20))
    }
  })
  await running
  for (const tab of [...tabs, ...tabs]) await tab.evaluate(() => window.diary.synchronise())
  for (const tab of tabs) expect(await tab.evaluate(() => window.diary.lines())).toEqual(['text 300'])
})
