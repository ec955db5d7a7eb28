// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test, vi, onTestFinished } from 'vitest'
import type { ServerNote } from '@contracts/records/notes'
import { joinTexts } from '@/host/joins'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { http } from '@/host/http'
import { network } from '@/host/network'
import { ownChanges } from '@/host/own-changes'
import { runtime } from '@/host/runtime'
import { storage } from '@/host/storage'
import { findCaseByNoteId, saveCaseNoteLinks } from '@/utils/cases/case-note-links'
import {
  deleteNote,
  eraseNotes,
  getNote,
  listLiveNotes,
  listTrashedNotes,
  loadNotesState,
  notesStateKey,
  purgeNote,
  saveNote,
  toggleNotePinned,
} from '@/utils/notes/notes-store'
import { safeSet } from '@/utils/storage/safe-storage'
import { mergeAccounts } from '../../../server/accounts/merge'
import { userInfo } from '../../../server/accounts/users'
import { loadAreas } from '../../../server/frame/registry'
import { startApiServer, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { exportNotesPdf } from './notes-export'
import { importLocalNotes } from './notes-import'
import { installNotesSyncTriggers, notesSyncStatusText, resetNotesSync, syncNotes } from './notes-sync'

let server: ApiServer
const asked = vi.fn(async () => ({ confirm: true, cancel: false }))

beforeAll(async () => {
  server = await startApiServer()
  useFake(feedback, { modal: asked })
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
afterAll(() => server.close())
beforeEach(() => {
  asked.mockClear()
  openDeviceAt(server.url)
  resetNotesSync()
})

type User = ReturnType<ApiServer['newUser']>

function signIn(user: User | null) {
  resetNotesSync()
  safeSet('access_token', user?.accessToken ?? '')
  safeSet('userInfo', user ? userInfo(server.db, user.id) : {})
}

const notesOf = async (user: User) => (await server.as(user.accessToken).get('/notes/changes')).data.notes
const texts = () => listLiveNotes().map(({ content }) => content)

test('a note of last week that finds a network today is still of last week', async () => {
  const user = server.newUser()
  signIn(user)
  const written = Date.now() - 7 * 86_400_000
  vi.useFakeTimers({ toFake: ['Date'], now: written })
  const { id } = saveNote({ content: '梦见白马' })!
  vi.useRealTimers()
  await syncNotes()
  expect(getNote(id)).toMatchObject({ createdAt: written, updatedAt: written, version: 1 })
  expect(await notesOf(user)).toMatchObject([{ createdAt: written, updatedAt: written }])
})

test('what is written while a synchronisation runs has gone up when it ends', async () => {
  const user = server.newUser()
  signIn(user)
  const { request } = http
  const undo = useFake(http, {
    async request(asked) {
      const answer = await request(asked)
      if (asked.url.includes('/changes') && !texts().length) saveNote({ content: '刚想到的' })
      return answer
    },
  })
  const [one, other] = [syncNotes(), syncNotes()]
  expect(other).toBe(one)
  expect((await one).pending).toEqual([])
  undo()
  expect(await notesOf(user)).toHaveLength(1)
})

test('a network that comes back while the lost one still fails brings what others wrote', async () => {
  const user = server.newUser()
  signIn(user)
  let comeBack = () => {}
  const undo = useFake(network, {
    onChange(listen) {
      comeBack = () => listen({ isConnected: true, networkType: 'wifi' })
      return () => {}
    },
  })
  installNotesSyncTriggers()
  undo()
  let lose: (() => void) | undefined
  const repair = useFake(http, {
    request: () => new Promise((_, fail) => (lose = () => fail(new Error('断网')))),
  })
  const failing = syncNotes()
  await vi.waitUntil(() => lose)
  repair()
  await server
    .as(user.accessToken)
    .post('/notes/mutations', { mutationId: 'm', id: 'tea', action: 'save', content: '茶室' })
  comeBack()
  lose!()
  await expect(failing).rejects.toThrow()
  await vi.waitFor(() => expect(texts()).toEqual(['茶室']))
})

test('an account that is left while the server answers gets nothing written', async () => {
  const [first, second] = [server.newUser(), server.newUser()]
  signIn(first)
  saveNote({ content: '甲' })
  const run = syncNotes()
  await vi.waitUntil(() => loadNotesState(String(first.id)).pending[0]?.sent, { interval: 1 })
  signIn(second)
  await expect(run).rejects.toThrow('账号已切换')
  expect(loadNotesState(String(first.id))).toMatchObject({ error: '', pending: [{ sent: true }] })
  expect((await syncNotes()).notes).toEqual([])
  signIn(first)
  await syncNotes()
  expect(await notesOf(first)).toMatchObject([{ content: '甲', version: 1 }])
})

test('a run that waits for another tab is not taken over by the next account', async () => {
  let giveTurn = () => {}
  const turn = new Promise<void>((done) => (giveTurn = done))
  const request = (_name: string, _options: object, work: () => unknown) => turn.then(work)
  vi.stubGlobal('navigator', { locks: { request } })
  signIn(server.newUser())
  const run = syncNotes()
  signIn(server.newUser())
  giveTurn()
  await expect(run).rejects.toThrow('账号已切换')
  vi.unstubAllGlobals()
})

test('pinning on one device and deleting on another both count; an unseen text survives its deletion', async () => {
  const user = server.newUser()
  signIn(user)
  const [pinned, edited] = ['甲', '乙'].map((content) => saveNote({ content })!.id)
  await syncNotes()
  const elsewhere = (id: string, change: object) =>
    server
      .as(user.accessToken)
      .post('/notes/mutations', { mutationId: `m${id}`, id, baseVersion: 1, ...change })
  await elsewhere(pinned!, { action: 'pin', pinned: true })
  await elsewhere(edited!, { action: 'save', content: '乙，已应验' })
  deleteNote(pinned!)
  deleteNote(edited!)
  await syncNotes()
  expect(texts()).toEqual(['乙，已应验'])
  expect(listTrashedNotes()).toMatchObject([{ content: '甲', pinned: true }])
})

const tabs: [what: string, other: (id: string) => void, texts: string[]][] = [
  ['writes in it as well', (id) => saveNote({ id, content: '东边' }), ['西边', '东边']],
  ['deletes it', (id) => deleteNote(id), ['西边']],
  ['deletes it for good', (id) => deleteNote(id) && purgeNote(id), ['西边']],
]
test.each(tabs)('what is written in a note lives on where another tab %s', async (_what, other, left) => {
  const user = server.newUser()
  signIn(user)
  const { id } = saveNote({ content: '哪边？' })!
  await syncNotes()
  const key = notesStateKey(String(user.id))
  const base = storage.get(key)!
  other(id)
  const theirs = storage.get(key)!
  ownChanges.clear()
  storage.set(key, base)
  saveNote({ id, content: '西边' })
  storage.set(key, joinTexts(key, base, theirs, storage.get(key)!)!)
  // The other tab was closed before it had sent anything: this one waits a little for it.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 6000 })
  onTestFinished(() => void vi.useRealTimers())
  await syncNotes()
  expect(texts().sort()).toEqual(left.sort())
  const sent = (await notesOf(user)).filter(({ purged }: ServerNote) => !purged)
  expect(sent.map(({ content }: ServerNote) => content).sort()).toEqual(left.sort())
})

test('a note that is deleted for good stays so where another tab pinned it without knowing of its first sending', async () => {
  const user = server.newUser()
  signIn(user)
  const { id } = saveNote({ content: '甲' })!
  const key = notesStateKey(String(user.id))
  const unsent = storage.get(key)!
  toggleNotePinned(id)
  const pinned = storage.get(key)!
  storage.set(key, unsent)
  await syncNotes()
  const sent = storage.get(key)!
  deleteNote(id)
  storage.set(key, joinTexts(key, sent, joinTexts(key, unsent, sent, pinned), storage.get(key)!)!)
  expect(texts()).toEqual([])
  purgeNote(id)
  await syncNotes()
  expect(texts()).toEqual([])
})

test('a new note that is deleted for good stays so where another tab had just sent it', async () => {
  const user = server.newUser()
  signIn(user)
  const { id } = saveNote({ content: '甲' })!
  const key = notesStateKey(String(user.id))
  const unsent = storage.get(key)!
  await syncNotes()
  const sent = storage.get(key)!
  storage.set(key, unsent)
  deleteNote(id)
  purgeNote(id)
  storage.set(key, joinTexts(key, unsent, sent, storage.get(key)!)!)
  await syncNotes()
  expect(texts()).toEqual([])
})

const firstSendings: [when: string, send: () => unknown][] = [
  ['had just been written', () => {}],
  ['was on the server', syncNotes],
]
test.each(firstSendings)(
  'a text written and deleted stays in the trash where another tab deletes its note for good that %s',
  async (_when, send) => {
    const user = server.newUser()
    signIn(user)
    const { id } = saveNote({ content: '哪边？' })!
    await send()
    const key = notesStateKey(String(user.id))
    const base = storage.get(key)!
    deleteNote(id)
    purgeNote(id)
    const theirs = storage.get(key)!
    ownChanges.clear()
    storage.set(key, base)
    saveNote({ id, content: '西边' })
    deleteNote(id)
    storage.set(key, joinTexts(key, base, theirs, storage.get(key)!)!)
    await syncNotes()
    expect(texts()).toEqual([])
    expect(listTrashedNotes()).toMatchObject([{ content: '西边' }])
  },
)

test('the guest’s notes go to the first account that takes them, and to nobody else', async () => {
  const [first, second] = [server.newUser(), server.newUser()]
  safeSet('inspiration_notes', [{ id: 'old', content: '旧版备忘', createdAt: 5, updatedAt: 5 }])
  const { id: noteId } = saveNote({ content: '游客备忘' })!
  signIn(first)
  saveCaseNoteLinks({ 'qimenCaseList:7': { noteId, lastMirrored: '游客备忘' } })
  asked.mockResolvedValueOnce({ confirm: false, cancel: true })
  expect(await importLocalNotes()).toBe(false)
  expect(await importLocalNotes()).toBe(true)
  expect(await importLocalNotes()).toBe(true)
  expect(asked).toHaveBeenCalledTimes(2)
  const imported = listLiveNotes().find(({ content }) => content === '游客备忘')!
  expect(findCaseByNoteId(imported.id)?.caseId).toBe('7')
  expect(await notesOf(first)).toMatchObject([{ content: '游客备忘' }, { content: '旧版备忘', createdAt: 5 }])

  signIn(second)
  expect(await importLocalNotes()).toBe(true)
  expect((await syncNotes()).notes).toEqual([])
  signIn(null)
  expect(texts()).toEqual([])
  expect(notesSyncStatusText()).toBe('本机备忘 · 登录同步')

  // The first account is deleted, and taken off the device.
  saveNote({ content: '后来的备忘' })
  eraseNotes(String(first.id))
  expect(texts()).toEqual(['后来的备忘'])
  signIn(second)
  asked.mockResolvedValueOnce({ confirm: true, cancel: false })
  expect(await importLocalNotes()).toBe(true)
  expect(texts()).toEqual(['后来的备忘'])
})

test('joined accounts bring their notes along, also what a device had not sent yet', async () => {
  const [old, user] = [server.newUser(), server.newUser()]
  signIn(user)
  saveNote({ content: '新账号的备忘' })
  await syncNotes()
  signIn(old)
  const { id } = saveNote({ content: '旧账号的备忘' })!
  await syncNotes()
  saveNote({ id, content: '旧账号的备忘，已修改' })
  saveNote({ content: '从未上传' })
  toggleNotePinned(id)
  mergeAccounts(server.db, await loadAreas(), old.id, user.id)
  signIn(user)
  await syncNotes()
  expect(texts()).toEqual(['旧账号的备忘，已修改', '从未上传', '新账号的备忘'])
  expect(await notesOf(user)).toHaveLength(3)
})

test('a note that came with a joined account still follows what other devices write into it', async () => {
  const [old, user] = [server.newUser(), server.newUser()]
  signIn(old)
  const { id } = saveNote({ content: '甲' })!
  // The old account has counted more changes than the new one ever will in this test.
  for (let times = 0; times < 6; times += 1) {
    toggleNotePinned(id)
    await syncNotes()
  }
  toggleNotePinned(id)
  mergeAccounts(server.db, await loadAreas(), old.id, user.id)
  signIn(user)
  await syncNotes()
  const { version } = getNote(id)!
  const change = { mutationId: 'm', id, action: 'save', content: '甲，已应验', baseVersion: version }
  await server.as(user.accessToken).post('/notes/mutations', change)
  await syncNotes()
  expect(texts()).toEqual(['甲，已应验'])
})

test('what the server won’t have is given up, and the reason shown', async () => {
  signIn(server.newUser())
  const { id } = saveNote({ content: '甲' })!
  const { notes } = await syncNotes()
  deleteNote(id)
  const { request } = http
  const data = { blocked: true, current: notes[0] }
  const undo = useFake(http, {
    request: async (sent) =>
      sent.method === 'POST'
        ? { status: 409, headers: {}, body: { code: 409, msg: '处理中，不能删除', data } }
        : request(sent),
  })
  await expect(syncNotes()).rejects.toThrow('处理中，不能删除')
  undo()
  expect([texts(), notesSyncStatusText()]).toEqual([['甲'], '处理中，不能删除'])
  await syncNotes()
  expect(notesSyncStatusText()).toBe('已同步')
})

test('a text that still has to be compared holds up the export of all notes, and of its own', async () => {
  const download = vi.fn((_: Blob) => 'saved' as const)
  useFake(runtime, { isWebPage: () => true, userAgent: () => 'Android' })
  useFake(files, { canDownloadBlob: () => true, download })
  signIn(server.newUser())
  const { id } = saveNote({ content: '甲' })!
  const copy = saveNote({ id, content: '乙', expectedContent: '丙' })!
  await expect(exportNotesPdf({ talk: 0 })).rejects.toThrow('请先处理同步或冲突副本再导出')
  await expect(exportNotesPdf({ talk: 0, noteId: copy.id })).rejects.toThrow('冲突副本')
  expect(await exportNotesPdf({ talk: 0, noteId: id })).toMatchObject({ delivered: 'downloaded' })
  deleteNote(copy.id)
  expect(await exportNotesPdf({ talk: 0 })).toMatchObject({ delivered: 'downloaded' })
  expect(await download.mock.lastCall![0].slice(0, 5).text()).toBe('%PDF-')
})
