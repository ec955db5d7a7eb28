import { beforeEach, expect, test } from 'vitest'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import {
  buildCaseNoteText,
  findCaseByNoteId,
  listDueReminderNoteIds,
  mirrorCaseToNote,
  mirrorWaitingCases,
  registerMirrorNotes,
  unlinkCaseNote,
  unwrittenCaseNote,
} from './case-note-links'
import { safeSet } from '@/utils/storage/safe-storage'
import type { CaseRecord } from './case-registry'
import { addCaseReminder, getCaseReminders, markRemindersRead } from './case-reminders'

interface Note {
  id: string
  content: string
  deleted?: boolean
}

let notes: Note[]

const live = (id: string) => notes.find((note) => note.id === id && !note.deleted) ?? null

/** The notes store as it behaves towards its callers. */
const store = {
  getNote: live,
  hasHadNote: (id: string) => notes.some((note) => note.id === id),
  listLiveNotes: () => notes.filter(({ deleted }) => !deleted),
  saveNote({ id, content, expectedContent }: { id?: string; content: string; expectedContent?: string }) {
    const note = id ? live(id) : null
    if (id && !note) return null
    if (note && (note.content === expectedContent || note.content === content)) {
      note.content = content
      return note
    }
    notes.unshift({ id: `note_${notes.length}`, content })
    return notes[0]!
  },
  deleteNote(id: string) {
    const note = live(id)
    if (note) note.deleted = true
    return note !== null
  },
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  notes = []
  registerMirrorNotes(store)
})

const mirror = (id: number, words: Partial<CaseRecord>, storageKey = 'qimenCaseList') =>
  mirrorCaseToNote({ storageKey, caseData: { id, ...words } })?.id

test('a case keeps one note, and what the user wrote there himself is never overwritten or brought back', () => {
  const first = mirror(1, { matter: '问财' })
  expect(mirror(1, { matter: '问财' })).toBe(first)
  expect(mirror(1, { matter: '问财', feedback: '已成' })).toBe(first)
  expect(notes).toHaveLength(1)
  live(first!)!.content = '我自己的话'
  const copy = mirror(1, { matter: '问财', feedback: '未成' })
  expect(notes.map(({ content }) => content)).toEqual(['【案例】\n事项：问财\n反馈：未成', '我自己的话'])
  expect(findCaseByNoteId(copy!)).toEqual({ storageKey: 'qimenCaseList', caseId: '1' })
  store.deleteNote(copy!)
  expect(mirror(1, { matter: '再问' })).toBeUndefined()
  expect(notes).toHaveLength(2)
})

test('what the user adds below the case’s words stays there when the case is edited', () => {
  const note = live(mirror(1, { matter: '问财' })!)!
  const outcome = '\n3月：成了，回款八万'
  note.content += outcome
  expect(mirror(1, { matter: '问财', feedback: '已成' })).toBe(note.id)
  expect(mirror(1, { matter: '问财运' })).toBe(note.id)
  expect(notes).toEqual([{ id: note.id, content: `【案例】\n事项：问财运${outcome}` }])
  // Both must fit: what the case says gives way.
  mirror(1, { matter: '问财', feedback: '成'.repeat(20_480) })
  expect(note.content).toHaveLength(20_480)
  expect(note.content.endsWith(`…（已截断）${outcome}`)).toBe(true)
})

test('a case that is edited before its note has come from the guest is written there later', () => {
  safeSet('qimenCaseList', [{ id: 1, matter: '问财', feedback: '已成' }])
  safeSet('case_note_links', {
    'qimenCaseList:1': { noteId: 'of_guest', lastMirrored: '【案例】\n事项：问财' },
  })
  expect(mirror(1, { matter: '问财', feedback: '已成' })).toBeUndefined()
  // Nothing to say to the user: the phone isn't full.
  expect(unwrittenCaseNote('qimenCaseList', 1)).toBe('unwanted')
  notes = [{ id: 'of_guest', content: '【案例】\n事项：问财' }]
  mirrorWaitingCases()
  expect(notes).toEqual([{ id: 'of_guest', content: '【案例】\n事项：问财\n反馈：已成' }])
})

test('a note that a full phone refused is written when there is room, with all that the case says by then', () => {
  const refused = { ...store, saveNote: () => null }
  const write = (feedback: string) => safeSet('qimenCaseList', [{ id: 1, matter: '问财', feedback }])
  const reminder = { date: '2024-03-05' }
  const text = (feedback: string) => `【案例】\n事项：问财\n反馈：${feedback}\n提醒：2024年3月5日`
  for (const feedback of ['未知', '已成']) {
    registerMirrorNotes(refused)
    write(feedback)
    mirrorCaseToNote({ storageKey: 'qimenCaseList', caseData: { id: 1, matter: '问财', feedback }, reminder })
    mirrorWaitingCases()
    expect(unwrittenCaseNote('qimenCaseList', 1)).toBe('later')
    registerMirrorNotes(store)
    mirrorWaitingCases()
    mirrorWaitingCases()
    expect(notes.map(({ content }) => content)).toEqual([text(feedback)])
  }
})

test('a note of an older version, whose dates were written otherwise, is found again and goes on', () => {
  notes = [{ id: 'old', content: '【六爻】2024年3月05日 8时05分\n事项：问财' }]
  const cast = { typeName: '六爻', dateStr: '2024年3月05日 8时05分' }
  expect(mirror(1, { ...cast, matter: '问财' })).toBe('old')
  expect(mirror(1, { ...cast, matter: '问财运' })).toBe('old')
  expect(notes).toEqual([{ id: 'old', content: '【六爻】2024年3月5日 08:05\n事项：问财运' }])
})

test('deleting a case leaves alone the notes and reminders of others, also those with the same id or text', () => {
  const remind = (caseType: string) =>
    addCaseReminder({ caseId: 7, caseType, triggerDate: '2024-03-05', title: '问财' })
  const [own, other] = [mirror(7, { matter: '问财' }), mirror(7, { matter: '问财' }, 'baziCaseList')]
  expect(own).not.toBe(other)
  remind('qimen')
  remind('case')
  expect(listDueReminderNoteIds().sort()).toEqual([own, other].sort())
  remind('bazi')
  expect(unlinkCaseNote('qimenCaseList', '7')).toEqual({ noteId: own, remindersRemoved: 2 })
  expect(notes.filter(({ deleted }) => !deleted).map(({ id }) => id)).toEqual([other])
  expect(getCaseReminders(7).map(({ caseType }) => caseType)).toEqual(['bazi'])
})

test('links hold out for years of cases', () => {
  // More than 100 KB in all, as some hundred ordinary cases have.
  const judgment = '断'.repeat(20_000)
  for (let id = 1; id <= 10; id += 1) mirror(id, { matter: `${id}`, judgment })
  mirror(10, { matter: '改', judgment })
  expect(notes).toHaveLength(10)
})

test('a reminder that still waits never makes room for others', () => {
  const remind = (caseId: number) => addCaseReminder({ caseId, triggerDate: '2999-03-05', title: '问财' })
  const first = remind(1) || undefined
  for (let caseId = 2; caseId <= 200; caseId += 1) remind(caseId)
  markRemindersRead([getCaseReminders(2)[0]!.id])
  remind(201)
  expect(getCaseReminders(1)).toEqual([first])
  expect(getCaseReminders(2)).toEqual([])
  remind(202)
  expect(getCaseReminders(1)).toEqual([first])
})

test('a text that is too long for a note loses the end of its feedback before any of its judgement', () => {
  const long = (name: string) => ({ matter: '问财', judgment: '断'.repeat(100), [name]: '字'.repeat(20_480) })
  const text = buildCaseNoteText(long('feedback'))
  expect(text).toHaveLength(20_480)
  expect(text).toContain('断'.repeat(100))
  expect(text.endsWith('字…（已截断）')).toBe(true)
  expect(buildCaseNoteText({ ...long('judgment'), feedback: '成' })).not.toContain('反馈')
})
