import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import {
  clearNoteConflict,
  deleteNote,
  formatNoteTime,
  getNote,
  listLiveNotes,
  listTrashedNotes,
  loadNotesState,
  noteTitleParts,
  purgeNote,
  restoreNote,
  saveNote,
  saveNotesState,
  toggleNotePinned,
} from './notes-store'

const now = new Date('2024-03-05T08:05:00+08:00').getTime()
const dayMs = 24 * 60 * 60_000

beforeEach(() => {
  vi.useFakeTimers({ now })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  openDeviceAt('http://localhost')
  signInAs(1)
})
afterEach(() => vi.useRealTimers())

const write = (content: string) => saveNote({ content })!.id
const waiting = () => loadNotesState().pending.map(({ action, content }) => content ?? action)

test('the server needs to hear only the last of several changes of one kind', () => {
  const id = write('甲')
  saveNote({ id, content: '乙' })
  saveNote({ id, content: '乙' })
  expect(waiting()).toEqual(['乙'])
  toggleNotePinned(id)
  saveNote({ id, content: '丙' })
  expect(waiting()).toEqual(['乙', 'pin', '丙'])
  // What may have arrived already is never replaced.
  const state = loadNotesState()
  state.pending.at(-1)!.sent = true
  saveNotesState(state)
  saveNote({ id, content: '丁' })
  expect(waiting()).toEqual(['乙', 'pin', '丙', '丁'])
})

test('a text that was changed elsewhere stays, and the new one becomes a note that the writer goes on with', () => {
  const id = write('甲')
  saveNote({ id, content: '来自别处' })
  const copy = saveNote({ id, content: '甲乙', expectedContent: '甲' })!
  expect(copy).toMatchObject({ content: '甲乙', conflict: true, version: 0 })
  expect(listLiveNotes().map(({ content }) => content)).toEqual(['甲乙', '来自别处'])
  // The editor still names the first note when the copy was made behind its back.
  expect(saveNote({ id, content: '甲乙丙', expectedContent: '甲乙' })?.id).toBe(copy.id)
  expect(saveNote({ id, content: '来自别处', expectedContent: '戊' })?.id).toBe(id)
  expect(listLiveNotes()).toHaveLength(2)
  clearNoteConflict(copy.id)
  expect(getNote(copy.id)).not.toHaveProperty('conflict')
})

test('a note holds 20,480 characters, and only one that exists may be empty', () => {
  const id = write('字'.repeat(20_480))
  expect(saveNote({ id, content: '字'.repeat(20_481) })).toBeNull()
  expect(saveNote({ content: ' \n' })).toBeNull()
  expect(saveNote({ id, content: '' })?.content).toBe('')
})

test('a deleted note can be restored for thirty days, and deleted for good at any time', () => {
  const [first, second] = [write('甲'), write('乙')]
  expect(purgeNote(first)).toBe(false)
  deleteNote(first)
  vi.setSystemTime(now + dayMs)
  deleteNote(second)
  expect(listTrashedNotes().map(({ id }) => id)).toEqual([second, first])
  expect(saveNote({ id: first, content: '改' })).toBeNull()
  vi.setSystemTime(now + 30 * dayMs)
  expect([restoreNote(first), restoreNote(second)]).toEqual([false, true])
  expect(purgeNote(first)).toBe(true)
  expect(listTrashedNotes()).toEqual([])
  expect(JSON.stringify(loadNotesState().notes)).not.toContain('甲')
})

test('pinned notes come first, the others by the last change of their text', () => {
  const ids = ['甲', '乙', '丙'].map((content, hour) => {
    vi.setSystemTime(now + hour)
    return write(content)
  })
  vi.setSystemTime(now + 10)
  toggleNotePinned(ids[0]!)
  toggleNotePinned(ids[1]!)
  toggleNotePinned(ids[1]!)
  expect(listLiveNotes().map(({ content }) => content)).toEqual(['甲', '丙', '乙'])
})

test('a full store refuses a change and keeps what it had', () => {
  const device = memoryStorage(2000)
  openDeviceAt('http://localhost', device)
  signInAs(1)
  const id = write('甲')
  expect(saveNote({ id, content: '字'.repeat(2000) })).toBeNull()
  expect(getNote(id)?.content).toBe('甲')
})

test.each([
  ['  今日问卜\n见一白马，奔于野  ', '今日问卜 见一白马，', '奔于野'],
  [' \n', '新备忘', ''],
])('%j is called %s', (content, title, preview) => {
  expect(noteTitleParts(content)).toEqual({ title, preview })
})

test.each([
  ['2024-03-05T00:00', '00:00'],
  ['2024-03-04T23:59', '昨天'],
  ['2024-03-03T23:59', '3月3日'],
  ['2023-12-31T12:00', '2023年12月31日'],
])('at eight in the morning of March 5th, %s is %s', (time, shown) => {
  expect(formatNoteTime(new Date(time).getTime())).toBe(shown)
})
