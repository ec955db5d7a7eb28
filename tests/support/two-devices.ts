import { createPinia } from 'pinia'
import { expect, vi } from 'vitest'
import type { KeyValueStorage } from '@/host/storage'
import type { ApiServer } from './api-server'
import { outsideTime } from './own-time'
import { fakeDisk, type FakeTab } from './fake-disk'
import { worldOf, type World } from './world'

/**
 * Phones with the same two people through whatever people, networks and browsers do to them. What happens follows from the
 * seed alone, so that a series which fails can be repeated.
 */

type User = ReturnType<ApiServer['newUser']>
type Connection = 'good' | 'none' | 'losesAnswers'
export type Device = Awaited<ReturnType<typeof newDevice>>

/** A browser in which several tabs have the app open. They share what it keeps, and with it who is signed in. */
export interface Browser {
  disk: ReturnType<typeof fakeDisk>
  tabs: { device: unknown; tab: FakeTab }[]
}

export const newBrowser = (): Browser => {
  const disk = fakeDisk()
  // Real browsers have local storage for who is signed in. Here that has to fit on a full disk, too.
  disk.countsReplaced = false
  return { disk, tabs: [] }
}

/** The app's modules are loaded once more, so that devices share nothing but the server, or their browser. */
export async function newDevice(browser?: Browser) {
  vi.resetModules()
  vi.stubGlobal('location', new URL('http://127.0.0.1'))
  const { useFake } = await import('@/host/capability')
  const { memoryStorage } = await import('@/host/fakes')
  const { browserStorage, quotaError } = await import('@/host/browser/storage')
  const { storage } = await import('@/host/storage')
  const { ownChanges } = await import('@/host/own-changes')
  const { http, HttpFailure } = await import('@/host/http')
  const { browserHttp } = await import('@/host/browser/http')
  const { useUserStore } = await import('@/stores/user')
  const history = await import('@/utils/records/history-storage')
  const notes = await import('@/utils/notes/notes-store')
  const { smartSync } = await import('@/services/records/history-sync-service')
  const { flushQueue } = await import('@/services/records/history-queue')
  const { syncNotes } = await import('@/services/notes/notes-sync')

  const pinia = createPinia()
  const device = {
    history,
    notes,
    smartSync,
    flushQueue,
    syncNotes,
    connection: 'good' as Connection,
    /** Between 0 and 1: decides which answers get lost. */
    random: Math.random,
    /** Characters that the accounts' data may take. */
    capacity: Infinity,
    usedSize: () => 0,
    kept: memoryStorage(),
    browser,
    /** Runs what happens on the device. */
    enter: <T>(work: () => T): T => work(),
    /** An app that was just installed, or a phone that was set up from a copy of another. */
    async reset(original?: { kept: KeyValueStorage }) {
      if (browser) return openTab(browser)
      const kept = memoryStorage()
      for (const key of original?.kept.keys() ?? []) kept.set(key, original!.kept.get(key)!)
      device.kept = kept
      const sizeOf = (key: string) => (key.startsWith('account_data') ? kept.size(key) : 0)
      device.usedSize = () => kept.keys().reduce((sum, key) => sum + sizeOf(key), 0)
      device.recover()
      useFake(storage, {
        ...kept,
        set(key, text) {
          const growth = key.startsWith('account_data') ? text.length - sizeOf(key) : 0
          if (growth > 0 && device.usedSize() + growth > device.capacity) throw quotaError()
          kept.set(key, text)
        },
      })
    },
    /** The network is back, and there is room again. */
    recover() {
      Object.assign(device, { connection: 'good', capacity: Infinity })
      if (browser) browser.disk.capacity = Infinity
    },
    fill(room: number) {
      device.capacity = device.usedSize() + room
      if (browser) browser.disk.capacity = browser.disk.usedSize() + room
    },
    signIn: (user: User) => useUserStore(pinia).login({ ...user, userInfo: { id: user.id } }),
    signOut: () => useUserStore(pinia).logout(),
  }
  async function openTab(opened: Browser) {
    // Whoever opened the first one before begins a new series.
    if (opened.tabs[0]?.device === device) {
      for (const { tab } of opened.tabs) tab.close()
      Object.assign(opened, newBrowser())
    }
    // Series with one seed make the same ids.
    ownChanges.clear()
    const tab = opened.disk.openTab()
    opened.tabs.push({ device, tab })
    const own = tab.enter(browserStorage)
    useFake(storage, own)
    device.enter = tab.enter
    device.recover()
    await tab.enter(own.ready)
  }
  await device.reset()
  const real = browserHttp()
  const failure = () => new HttpFailure('no answer', 'network')
  useFake(http, {
    ...real,
    async request(request) {
      if (device.connection === 'none') throw failure()
      const isLost = device.connection === 'losesAnswers' && device.random() < 0.4
      const answer = await real.request(request)
      if (!isLost) return answer
      // Some proxies answer themselves when they have lost the server's.
      if (device.random() < 0.4) return { status: 502, headers: {}, body: '<html>' }
      throw failure()
    },
  })
  return device
}

export type Act = (device: Device) => unknown

/** What one person does with one kind of his things, and what must have become of them in the end. */
export interface Life {
  /** What he knows of his things. When two accounts are joined they are one person's, and so is this. */
  memory: Record<string, Map<unknown, unknown> | Set<unknown>>
  acts: Record<string, Act>
  verify(devices: Device[], token: string): Promise<void>
}

export type StartLife = (world: World) => Life

const steps = 100

export async function liveThrough(
  seed: number,
  server: ApiServer,
  devices: Device[],
  lives: StartLife[],
  { areCopies = false, areJoined = false } = {},
) {
  // The server's modules as they are now loaded: some remember what they know of a store.
  const { mergeAccounts } = await import('../../server/accounts/merge')
  const { loadAreas } = await import('../../server/frame/registry')
  const world = worldOf(seed)
  const { random, pick } = world
  // The app's own dice: ids and pauses.
  vi.spyOn(Math, 'random').mockImplementation(worldOf(seed).random)
  const people = [0, 1].map(() => ({ user: server.newUser(), lives: lives.map((start) => start(world)) }))
  type Person = (typeof people)[number]
  const signedIn = new Map<Device, Person>()
  async function signIn(device: Device, person: Person) {
    const mates = devices.filter((each) => each.browser && each.browser === device.browser)
    device.signOut()
    device.signIn(person.user)
    await device.browser?.disk.rest()
    for (const each of [device, ...mates]) signedIn.set(each, person)
  }

  const areas = await loadAreas()
  vi.stubGlobal('fetch', server.fetch)
  // What the series before has left behind ends.
  await vi.advanceTimersByTimeAsync(120_000)
  vi.setSystemTime(new Date(2024, 2, 5, 9))
  /** Whose account was joined to the other's: his phones hear of it when somebody signs in there. */
  let former: Person | undefined
  function joinAccounts() {
    const [from, to] = people as [Person, Person]
    mergeAccounts(server.db, areas, from.user.id, to.user.id)
    server.db.prepare('DELETE FROM logins WHERE user_id = ?').run(from.user.id)
    former = from
    for (const [at, { memory }] of from.lives.entries()) {
      const joined = to.lives[at]!.memory
      for (const [name, things] of Object.entries(memory)) {
        const own = joined[name]!
        things.forEach((thing: unknown, key: unknown) =>
          own instanceof Map ? own.set(key, thing) : own.add(thing),
        )
        memory[name] = own
      }
    }
    people.shift()
    copy = undefined
    for (const device of devices) if (signedIn.get(device) === from) device.connection = 'none'
  }
  const running: Promise<unknown>[] = []
  async function restart(start: () => Promise<void>) {
    // Until everybody who waited for it has given up.
    for (let turns = 0; turns < 200; turns += 1) await new Promise(setImmediate)
    await outsideTime(start)
  }
  let copy: Buffer | undefined

  const fate: Record<string, Act> = {
    async switchAccount(device) {
      const other = people.find((person) => person !== signedIn.get(device))
      if (other && random() < 0.3) await signIn(device, other)
    },
    connect(device) {
      const connection = pick<Connection>(['good', 'good', 'none', 'losesAnswers'])
      if (signedIn.get(device) !== former) device.connection = connection
    },
    fill(device) {
      device.fill(random() < 0.4 ? random() * 200 : Infinity)
    },
    async killServer() {
      if (random() > 0.2) return
      await restart(server.kill())
    },
    flush: (device) => running.push(device.flushQueue()),
    syncHistory: (device) => running.push(device.smartSync()),
    syncNotes: (device) => running.push(device.syncNotes().catch(() => {})),
    async wait() {
      for (let turns = random() * 40; turns > 0; turns -= 1) await new Promise(setImmediate)
    },
    finish: () => Promise.all(running.splice(0)),
    ...(world.isPutBack && {
      async putBack() {
        if (!copy || random() < 0.2) copy = server.db.serialize()
        else if (random() < 0.3) await restart(server.putBack(copy))
      },
      setClock: () => server.setClock(pick([0, 0, -3, -1, 1, 3]) * 3_600_000),
    }),
  }

  for (const device of devices) {
    await device.reset(areCopies && device !== devices[0] ? devices[0] : undefined)
    device.random = random
    for (const person of people) {
      await signIn(device, person)
      await device.smartSync()
    }
  }
  const names = [...Object.keys(fate), ...people[0]!.lives.flatMap(({ acts }) => Object.keys(acts))]
  for (let step = 0; step < steps; step += 1) {
    if (areJoined && step === steps / 2) joinAccounts()
    // Now and then two things happen within one millisecond.
    if (random() < 0.7) vi.setSystemTime(Date.now() + 10)
    const device = pick(devices)
    const acts = Object.assign({}, fate, ...signedIn.get(device)!.lives.map((life) => life.acts))
    const act = acts[pick(names)]!
    await device.enter(() => act(device))
  }
  await Promise.all(running)
  // Until no tab takes a note for one that somebody still writes on in another.
  vi.setSystemTime(Date.now() + 10_000)

  for (const person of people) {
    for (const device of devices) {
      device.recover()
      await signIn(device, person)
    }
    for (const device of [...devices, ...devices, ...devices]) {
      expect(await device.enter(device.smartSync), 'a synchronisation').toMatchObject({ success: true })
      await device.enter(device.syncNotes)
      await device.browser?.disk.rest()
    }
    for (const life of person.lives) await life.verify(devices, person.user.accessToken)
  }
}
