import { expect, test, vi } from 'vitest'
import { fakeDisk } from '../../../tests/support/fake-disk'
import { worldOf } from '../../../tests/support/world'
import { events } from '../events'
import { members, registerJoins, rows } from '../joins'
import type { Unsaved } from '../storage'
import { browserStorage } from './storage'

type Disk = ReturnType<typeof fakeDisk>

registerJoins((key) => (key === 'casts' ? rows(members()) : undefined))

async function openTab(disk: Disk) {
  const { enter, close } = disk.openTab()
  const storage = enter(browserStorage)
  await enter(storage.ready)
  return {
    close,
    read: (key: string) => enter(() => storage.get(key)),
    /** False when it was refused: then nothing is called saved. */
    write(key: string, text: string): boolean {
      try {
        enter(() => storage.set(key, text))
        return true
      } catch {
        return false
      }
    },
  }
}

/** What people hear of. */
function listen() {
  const heard: Unsaved[] = []
  events.off('storage:unsaved')
  events.on('storage:unsaved', (unsaved: Unsaved) => heard.push(unsaved))
  return heard
}

const faults: [name: string, set: (disk: Disk) => void][] = [
  ['that can’t end a transaction by hand', (disk) => (disk.hasCommit = false)],
  ['whose first request for the database stays without an answer', (disk) => (disk.silences = 1)],
  ['whose database refuses for a while', (disk) => (disk.refusals = 2)],
]
test.each(faults)('a phone %s keeps what is written', async (_name, set) => {
  const disk = fakeDisk()
  disk.rows.set('notes', '[{"id":1}]')
  set(disk)
  const tab = await openTab(disk)
  tab.write('case', '"written"')
  await vi.waitFor(() => expect(disk.rows.get('case')).toBe('"written"'), 5000)
  expect(tab.read('notes')).toBe('[{"id":1}]')
})

test('what is written while an iPhone has cut the connection waits for the next one, and people hear of it', async () => {
  const disk = fakeDisk()
  const tab = await openTab(disk)
  const heard = listen()
  disk.cut()
  disk.refusals = 1
  tab.write('note', '"one"')
  tab.write('case', '"two"')
  await vi.waitFor(
    () => expect(Object.fromEntries(disk.rows)).toEqual({ note: '"one"', case: '"two"' }),
    5000,
  )
  await disk.rest()
  expect(heard).toEqual([
    { keys: ['note', 'case'], cause: 'cut' },
    { keys: [], cause: 'full' },
  ])
})

test('a long text is kept where there is room for one more copy, and not for two', async () => {
  const disk = fakeDisk()
  disk.rows.set('casts', JSON.stringify('a'.repeat(1000)))
  disk.capacity = 2300
  const [tab, other] = [await openTab(disk), await openTab(disk)]
  const heard = listen()
  const text = JSON.stringify('b'.repeat(1100))
  tab.write('casts', text)
  await disk.rest()
  expect([...disk.rows]).toEqual([['casts', text]])
  expect(other.read('casts')).toBe(text)
  expect(heard).toEqual([])
})

test('another tab learns what the server has of the casts no sooner than the casts themselves', async () => {
  const disk = fakeDisk()
  const tab = await openTab(disk)
  await openTab(disk)
  const known = ':record_sync_state'
  disk.capacity = 60
  tab.write('casts', JSON.stringify('a'.repeat(200)))
  tab.write(known, '{}')
  await disk.rest()
  expect(disk.rows.has(known)).toBe(false)
  disk.capacity = Infinity
  await vi.waitFor(() => expect([...disk.rows.keys()].sort()).toEqual([known, 'casts']), 5000)
})

// SEEDS=1000 npm test … tries more series, SEED=17 repeats one.
const { SEED, SEEDS = SEED ? 1 : 50 } = process.env
const seeds = Array.from({ length: Number(SEEDS) }, (_, at) => Number(SEED ?? 1) + at)

interface Cast {
  id: string
  matter: string
}

test.each(seeds)('tabs that write one list lose nothing of each other, series %i', async (seed) => {
  const { random, pick, newText } = worldOf(seed)
  const disk = fakeDisk()
  let tabs = [await openTab(disk), await openTab(disk)]
  const listIn = (tab: (typeof tabs)[number]): Cast[] => JSON.parse(tab.read('casts') ?? '[]')
  /** By id, what stands there or whatever somebody wrote who had seen it. */
  const last = new Map<string, Set<string>>()
  const removed = new Set<string>()
  /** While no other tab could be writing in them. */
  const gone = new Set<string>()

  function remove(tab: (typeof tabs)[number]): string {
    const list = listIn(tab)
    if (!list.length) return ''
    const { id } = pick(list)
    if (!tab.write('casts', JSON.stringify(list.filter((each) => each.id !== id)))) return ''
    removed.add(id)
    return id
  }

  /** There is room again, and each tab notices with its next write. */
  async function recover() {
    disk.capacity = Infinity
    for (const tab of [...tabs, ...tabs]) {
      tab.write('attempt', newText('attempt'))
      await disk.rest()
    }
  }

  const acts: Record<string, (tab: (typeof tabs)[number]) => unknown> = {
    add(tab) {
      const cast = { id: newText('cast'), matter: newText('matter') }
      if (tab.write('casts', JSON.stringify([cast, ...listIn(tab)])))
        last.set(cast.id, new Set([cast.matter]))
    },
    edit(tab) {
      const list = listIn(tab)
      if (!list.length) return
      const cast = pick(list)
      const seen = cast.matter
      cast.matter = newText('matter')
      if (!tab.write('casts', JSON.stringify(list))) return
      last.get(cast.id)!.delete(seen)
      last.get(cast.id)!.add(cast.matter)
      removed.delete(cast.id)
    },
    remove,
    async removeAlone(tab) {
      await recover()
      gone.add(remove(tab))
      await disk.rest()
    },
    async wait() {
      for (let turns = random() * 12; turns > 0; turns -= 1) await new Promise(setImmediate)
    },
    rest: disk.rest,
    fill() {
      if (random() < 0.3) disk.capacity = (disk.rows.get('casts')?.length ?? 0) + random() * 200
    },
    cut() {
      if (random() < 0.3) disk.cut()
    },
    recover,
    /** Whoever closes it before the phone has room again was told. */
    async close(tab) {
      if (random() < 0.7) return
      await recover()
      if (random() < 0.7) acts.add!(tab)
      tab.close()
      tabs = [...tabs.filter((each) => each !== tab), await openTab(disk)]
    },
  }
  for (let step = 0; step < 60; step += 1) await acts[pick(Object.keys(acts))]!(pick(tabs))
  await recover()
  tabs.push(await openTab(disk))
  await disk.rest()

  const stored: Cast[] = JSON.parse(disk.rows.get('casts') ?? '[]')
  for (const tab of tabs) expect(listIn(tab)).toEqual(stored)
  expect([...disk.rows.keys()].filter((key) => key.startsWith('beside'))).toEqual([])
  expect(new Set(stored.map(({ id }) => id)).size).toBe(stored.length)
  for (const [id, matters] of last) {
    const cast = stored.find((each) => each.id === id)
    if (cast) expect([...matters], `${id} has an old text`).toContain(cast.matter)
    else expect(removed, `${id} is gone`).toContain(id)
    if (cast) expect(gone, `${id} is back`).not.toContain(id)
  }
})
