// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { outsideTime, startOwnTime } from '../../../tests/support/own-time'
import { newBrowser, newDevice, type Browser } from '../../../tests/support/two-devices'

let server: ApiServer
let phones: Awaited<ReturnType<typeof newPhone>>[]
let endTime: () => void

/** One that synchronises without being asked. */
async function newPhone(browser?: Browser) {
  const device = await newDevice(browser)
  const { resumeHistoryAutoSync } = await import('./history-auto-sync')
  const { installNotesSyncTriggers } = await import('@/services/notes/notes-sync')
  /** As whenever the app comes to the front. */
  const open = () =>
    device.enter(() => {
      resumeHistoryAutoSync()
      installNotesSyncTriggers()
      void device.syncNotes()
    })
  return Object.assign(device, { open })
}

beforeAll(async () => {
  endTime = startOwnTime()
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  server = await startApiServer()
  const browser = newBrowser()
  phones = [await newPhone(), await newPhone(browser), await newPhone(browser)]
}, 60_000)
afterAll(async () => {
  endTime()
  await server.close()
})

const pass = (seconds: number) => new Promise((done) => setTimeout(done, seconds * 1000))

test('once nobody writes, phones and tabs ask for little, also after a restored copy and a clock that was ahead', async () => {
  const asked = vi.fn(server.fetch)
  vi.stubGlobal('fetch', asked)
  const user = server.newUser()
  // The other tab is signed in with the first.
  for (const phone of phones.slice(0, 2)) phone.enter(() => phone.signIn(user))
  await pass(1)
  for (const phone of phones) phone.open()
  const write = (text: string) => {
    for (const [at, { enter, history, notes }] of phones.entries())
      enter(() => {
        const id = Date.now() + at
        history.saveHistoryRecord('qimenHistory', { id, matter: text, createTime: id })
        notes.saveNote({ content: text })
      })
  }

  write('first')
  await pass(20)
  const copy = server.db.serialize()
  for (const ahead of [3, 0]) {
    server.setClock(ahead * 3_600_000)
    await outsideTime(server.kill())
    write(`${ahead} hours ahead`)
    await pass(20)
  }
  await outsideTime(server.putBack(copy))
  write('since then')
  await pass(120)

  asked.mockClear()
  for (const phone of phones) phone.open()
  await pass(60)
  expect(asked.mock.calls.length).toBeGreaterThan(0)
  // Ten each, of which coming back to the app takes three.
  expect(asked.mock.calls.length).toBeLessThanOrEqual(30)
  // Some came before others had told the server again what it had lost.
  await pass(20)
  for (const phone of phones) phone.open()
  await pass(20)
  for (const { history, notes } of phones) {
    expect(history.getHistoryRecords('qimenHistory')).toHaveLength(12)
    expect(notes.listLiveNotes()).toHaveLength(12)
  }
}, 120_000)

test('after a restored copy the next cast brings along what was lost, without anybody coming back to the app', async () => {
  vi.stubGlobal('fetch', server.fetch)
  const user = server.newUser()
  const [phone] = phones
  phone!.signIn(user)
  phone!.open()
  const cast = (matter: string) =>
    phone!.history.saveHistoryRecord('qimenHistory', { id: Date.now(), matter, createTime: Date.now() })
  const kept = async () => {
    const { data } = await server.as(user.accessToken).get('/paipan/history-sync')
    return (data.records.qimen ?? []).map(({ matter }: { matter: string }) => matter).toSorted()
  }
  cast('before')
  await pass(20)
  const copy = server.db.serialize()
  cast('lost')
  await pass(20)
  expect(await kept()).toEqual(['before', 'lost'])
  await outsideTime(server.putBack(copy))
  cast('since then')
  await pass(10)
  expect(await kept()).toEqual(['before', 'lost', 'since then'])
}, 60_000)
