// @vitest-environment node
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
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
  await server.putBack(copy)()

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

describe.each(['phone', 'tablet'])('put back from a copy, and the %s comes first', (first) => {
  test('what the phone changed and deleted since stays so, though the tablet has it as it was', async () => {
    const user = server.newUser()
    const [phone, tablet] = phones
    for (const each of phones) each.signIn(user)
    cast(phone, 1, 'old')
    await synchronise(phone, tablet)
    const copy = server.db.serialize()
    for (const [id, matter] of ['first words', 'thrown away', 'only here'].entries())
      cast(phone, id + 2, matter)
    await synchronise(phone, tablet)
    phone.history.updateHistoryRecord('qimenHistory', ({ id }) => id === 1, { matter: 'old, and more' })
    phone.history.updateHistoryRecord('qimenHistory', ({ id }) => id === 2, { matter: 'last words' })
    phone.history.removeHistoryRecords('qimenHistory', ({ id }) => id === 3)
    await synchronise(phone)
    await server.putBack(copy)()

    const order = first === 'phone' ? [phone, tablet] : [tablet, phone]
    await synchronise(...order, ...order)
    for (const each of phones) expect(matters(each)).toEqual(['last words', 'old, and more', 'only here'])
  })
})

test.each(['phone', 'tablet'])(
  'words replaced on a tablet stay so, though their phone had never heard that the server had them, and the %s comes first',
  async (first) => {
    const user = server.newUser()
    const [phone, tablet] = phones
    for (const each of phones) each.signIn(user)
    const write = ({ history }: Device, matter: string) =>
      history.updateHistoryRecord('qimenHistory', ({ id }) => id === 1, { matter })
    cast(phone, 1, 'old')
    await synchronise(phone, tablet)
    const copy = server.db.serialize()
    write(phone, 'replaced')
    Object.assign(phone, { connection: 'losesAnswers', random: () => 0 })
    await phone.smartSync()
    phone.recover()
    await synchronise(tablet)
    write(tablet, 'last words')
    await server.putBack(copy)()
    const order = first === 'phone' ? [phone, tablet] : [tablet, phone]
    await synchronise(...order, ...order)
    for (const each of phones) expect(matters(each)).toEqual(['last words'])
  },
)

test('of a note that two phones changed, both texts stay when the one that had not sent its own comes first', async () => {
  const user = server.newUser()
  const [one, other] = phones
  for (const phone of phones) phone.signIn(user)
  const { id } = one.notes.saveNote({ content: 'old' })!
  await synchronise(one, other)
  const copy = server.db.serialize()
  one.notes.saveNote({ id, content: 'sent', expectedContent: 'old' })
  await synchronise(one)
  other.notes.saveNote({ id, content: 'not sent yet', expectedContent: 'old' })
  await server.putBack(copy)()
  await synchronise(other, one, other)
  for (const phone of phones) expect(texts(phone)).toEqual(['not sent yet', 'sent'])
})

test('a pinned note stays pinned, and may be deleted, though another phone tells a server of it first that was put back', async () => {
  const user = server.newUser()
  const [one, other] = phones
  for (const phone of phones) phone.signIn(user)
  const copy = server.db.serialize()
  const [pinned, deleted] = ['pinned', 'deleted'].map((content) => one.notes.saveNote({ content })!)
  await synchronise(one, other)
  await server.putBack(copy)()
  for (const { id } of [pinned!, deleted!]) one.notes.toggleNotePinned(id)
  other.notes.deleteNote(deleted!.id)
  await synchronise(other, one, other)
  for (const phone of phones)
    expect(phone.notes.listLiveNotes()).toMatchObject([{ content: 'pinned', pinned: true }])
})

test('where nobody can tell whose words are the older ones both stay, but a cast has one chart', async () => {
  const user = server.newUser()
  const [phone, tablet] = phones
  for (const each of phones) each.signIn(user)
  const copy = server.db.serialize()
  const chart = { ju: 3, year: 2026, month: 12, day: 31, castKey: 'one hour' }
  phone.history.saveHistoryRecord('qimenHistory', { id: 1, createTime: 1, matter: 'first', ...chart })
  await synchronise(phone, tablet)
  const change = ({ history }: Device, patch: Record<string, string>) =>
    history.updateHistoryRecord('qimenHistory', ({ id }) => id === 1, patch)
  change(phone, { matter: 'second', castKey: 'another' })
  await synchronise(phone)
  change(tablet, { feedback: 'come true' })
  await server.putBack(copy)()
  await synchronise(tablet, phone, tablet)
  for (const { history } of phones) {
    const [kept] = history.getHistoryRecords('qimenHistory')
    expect(String(kept!.matter).split('\n').toSorted()).toEqual(['first', 'second'])
    expect(kept).toMatchObject({
      feedback: 'come true',
      castKey: expect.stringMatching(/^(one hour|another)$/),
    })
  }
})

test('a deleted cast stays so, though its own phone had never heard that the server had it', async () => {
  const user = server.newUser()
  const [phone, other] = phones
  for (const each of phones) each.signIn(user)
  const copy = server.db.serialize()
  cast(phone, 1, 'thrown away')
  Object.assign(phone, { connection: 'losesAnswers', random: () => 0 })
  await phone.smartSync()
  phone.recover()
  await synchronise(other)
  other.history.removeHistoryRecords('qimenHistory', () => true)
  await server.putBack(copy)()
  await synchronise(other, phone, other)
  for (const each of phones) expect(matters(each)).toEqual([])
})

test('a phone whose older app took the server that was put back for its own sends what that lacks', async () => {
  const [phone, other] = phones
  const user = server.newUser()
  for (const each of phones) each.signIn(user)
  cast(phone, 1, 'old')
  await synchronise(phone)
  const copy = server.db.serialize()
  const kept = server.db.prepare('SELECT max(revision) FROM history_records').pluck().get()
  cast(phone, 2, 'since then')
  await synchronise(phone)
  await server.putBack(copy)()
  const key = phone.kept.keys().find((name) => name.endsWith(`${user.id}:record_sync_state`))!
  const { records } = JSON.parse(phone.kept.get(key)!)
  const olderRecords = Object.entries(records.qimen as object).map(([id, synced]) => [id, synced.slice(0, 2)])
  phone.kept.set(
    key,
    JSON.stringify({ revision: kept, records: { qimen: Object.fromEntries(olderRecords) } }),
  )
  await synchronise(phone, other)
  expect(matters(other)).toEqual(['old', 'since then'])
})

test('a server that started with its clock ahead, and then at the right time, has lost nothing', async () => {
  const user = server.newUser()
  const restart = async () => server.kill()()
  server.setClock(3_600_000)
  await restart()
  const [ahead] = phones
  ahead.signIn(server.newUser())
  cast(ahead, 1, 'in the wrong hour')
  await synchronise(ahead)
  server.setClock(0)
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

test.each(['phone', 'tablet'])(
  'put back twice, with its clock an hour ahead before, the server keeps the newer words, and the %s comes first',
  async (first) => {
    const user = server.newUser()
    const [phone, tablet] = phones
    for (const each of phones) each.signIn(user)
    const copy = server.db.serialize()
    server.setClock(3_600_000)
    cast(phone, 1, 'first')
    Object.assign(phone, { connection: 'losesAnswers', random: () => 0 })
    await phone.smartSync()
    phone.recover()
    await synchronise(tablet)
    server.setClock(0)
    await server.putBack(copy)()
    phone.history.updateHistoryRecord('qimenHistory', ({ id }) => id === 1, { matter: 'second' })
    await synchronise(phone)
    await server.putBack(copy)()
    const order = first === 'phone' ? [phone, tablet] : [tablet, phone]
    await synchronise(...order, ...order)
    for (const each of phones) expect(matters(each)).toEqual([expect.stringContaining('second')])
  },
)
