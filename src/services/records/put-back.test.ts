// @vitest-environment node
import { writeFileSync, rmSync } from 'node:fs'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { newDevice, type Device } from '../../../tests/support/two-devices'

let server: ApiServer
let phones: [Device, Device]

beforeAll(async () => {
  server = await startApiServer()
  vi.stubGlobal('fetch', server.fetch)
  phones = [await newDevice(), await newDevice()]
}, 60_000)
afterAll(() => server.close())

async function synchronise(...devices: Device[]) {
  for (const device of devices) {
    expect(await device.smartSync()).toMatchObject({ success: true })
    await device.syncNotes()
  }
}

/** As an operator does it who has lost his disk. */
async function putBack(copy: Buffer) {
  const file = server.db.name
  const restart = server.kill()
  for (const end of ['-wal', '-shm']) rmSync(file + end, { force: true })
  writeFileSync(file, copy)
  await restart()
}

const cast = ({ history }: Device, id: number, matter: string) =>
  history.saveHistoryRecord('qimenHistory', { id, matter, createTime: id })

const matters = ({ history }: Device) =>
  history
    .getHistoryRecords('qimenHistory')
    .map(({ matter }) => matter)
    .toSorted()

const texts = ({ notes }: Device) =>
  notes
    .listLiveNotes()
    .map(({ content }) => content)
    .toSorted()

test('what was written after the copy, from which the server was put back, is on every phone in the end', async () => {
  const user = server.newUser()
  const [one, other] = phones
  for (const phone of phones) phone.signIn(user)
  cast(one, 1, 'old')
  cast(one, 5, 'thrown away')
  const note = one.notes.saveNote({ content: 'old' })!
  one.notes.saveNote({ content: 'thrown away' })
  await synchronise(one, other)
  const copy = server.db.serialize()

  cast(one, 2, 'fetched by the other')
  one.notes.saveNote({ id: note.id, content: 'old, and more', expectedContent: 'old' })
  one.notes.deleteNote(one.notes.listLiveNotes().find(({ content }) => content === 'thrown away')!.id)
  one.history.removeHistoryRecords('qimenHistory', ({ id }) => id === 5)
  one.history.updateHistoryRecord('qimenHistory', ({ id }) => id === 1, { matter: 'old, and more' })
  await synchronise(one, other)
  cast(one, 3, 'only sent')
  await one.flushQueue()
  await putBack(copy)

  // Phones send before they ask.
  cast(other, 4, 'since then')
  other.history.updateHistoryRecord('qimenHistory', ({ id }) => id === 2, { feedback: 'come true' })
  other.notes.saveNote({ content: 'since then' })
  await synchronise(other, one, other)
  for (const phone of phones) {
    expect(matters(phone)).toEqual(['fetched by the other', 'old, and more', 'only sent', 'since then'])
    expect(texts(phone)).toEqual(['old, and more', 'since then'])
    expect(phone.notes.hasOpenConflict(phone.notes.loadNotesState())).toBe(false)
  }
})

test('a server that started with its clock ahead, and then at the right time, has lost nothing', async () => {
  const user = server.newUser()
  const restart = async () => server.kill()()
  server.passTime(3_600_000)
  await restart()
  const [ahead] = phones
  ahead.signIn(server.newUser())
  cast(ahead, 1, 'in the wrong hour')
  await synchronise(ahead)
  server.passTime(-3_600_000)
  await restart()

  for (const phone of phones) phone.signIn(user)
  const [one, other] = phones
  const asked = vi.spyOn(globalThis, 'fetch')
  for (const matter of ['first', 'second']) {
    cast(one, Date.now(), matter)
    one.notes.saveNote({ content: matter })
    await synchronise(one, other)
  }
  expect(matters(other)).toEqual(['first', 'second'])
  expect(texts(other)).toEqual(['first', 'second'])
  expect(asked.mock.calls.length).toBeLessThan(40)
})
