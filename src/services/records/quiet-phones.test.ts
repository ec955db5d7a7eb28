// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { outsideTime, startOwnTime } from '../../../tests/support/own-time'
import { newDevice } from '../../../tests/support/two-devices'

let server: ApiServer
let phones: Awaited<ReturnType<typeof newPhone>>[]
let endTime: () => void

/** One that synchronises without being asked. */
async function newPhone() {
  const device = await newDevice()
  const { resumeHistoryAutoSync } = await import('./history-auto-sync')
  const { installNotesSyncTriggers } = await import('@/services/notes/notes-sync')
  /** As whenever the app comes to the front. */
  function open() {
    resumeHistoryAutoSync()
    installNotesSyncTriggers()
    void device.syncNotes()
  }
  return Object.assign(device, { open })
}

beforeAll(async () => {
  endTime = startOwnTime()
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  server = await startApiServer()
  phones = [await newPhone(), await newPhone()]
}, 60_000)
afterAll(async () => {
  endTime()
  await server.close()
})

const pass = (seconds: number) => new Promise((done) => setTimeout(done, seconds * 1000))

test('once nobody writes, phones ask for little, also after a restored copy and a clock that was ahead', async () => {
  const asked = vi.fn(server.fetch)
  vi.stubGlobal('fetch', asked)
  const user = server.newUser()
  for (const phone of phones) {
    phone.signIn(user)
    phone.open()
  }
  const write = (text: string) => {
    for (const [at, { history, notes }] of phones.entries()) {
      const id = Date.now() + at
      history.saveHistoryRecord('qimenHistory', { id, matter: text, createTime: id })
      notes.saveNote({ content: text })
    }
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
  expect(asked.mock.calls.length).toBeLessThanOrEqual(20)
  for (const { history, notes } of phones) {
    expect(history.getHistoryRecords('qimenHistory')).toHaveLength(8)
    expect(notes.listLiveNotes()).toHaveLength(8)
  }
}, 120_000)
