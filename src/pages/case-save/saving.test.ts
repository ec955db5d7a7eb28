import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { quotaError } from '@/host/browser/storage'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { captureSession } from '@/utils/storage/safe-storage'
import { readCases } from '@/utils/cases/case-registry'
import { findCaseReminder, registerMirrorNotes } from '@/utils/cases/case-note-links'
import { getCaseReminders, markRemindersRead } from '@/utils/cases/case-reminders'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { saveCase, type CaseToSave } from './saving'

let device: ReturnType<typeof openDeviceAt>

beforeEach(() => {
  device = openDeviceAt('http://localhost')
  signInAs(1)
  useFake(http, scriptedHttp({ body: {} }))
})

const given = (): CaseToSave => ({
  storageKey: 'qimenCaseList',
  tool: 'qimen',
  typeName: '',
  baseData: {},
  requestId: '',
  savedCaseId: null,
  reminder: null,
  reminderId: '',
  session: captureSession(),
  words: { matter: '问财', judgment: '', feedback: '' },
})

test('a case has one reminder, which is changed and taken off with it', () => {
  const save = (savedCaseId: number | null, reminder: { date: string; time: string } | null) => {
    const reminderId = (savedCaseId && findCaseReminder('qimenCaseList', savedCaseId)?.id) || ''
    const { record } = saveCase({ ...given(), savedCaseId, reminder, reminderId })!
    return Number(record.id)
  }
  const march = { date: '2999-03-05', time: '09:00' }
  const id = save(null, march)
  const told = () => getCaseReminders(id).map(({ triggerDate, isRead }) => [triggerDate, isRead])
  markRemindersRead([getCaseReminders(id)[0]!.id])
  save(id, march)
  expect(told()).toEqual([['2999-03-05', true]])
  save(id, { ...march, date: '2999-04-05' })
  expect(told()).toEqual([['2999-04-05', false]])
  save(id, null)
  expect(told()).toEqual([])
})

const answers = [
  { what: 'a case that the server refuses', status: 400, msg: '账号里的案例已满', told: 1 },
  { what: 'one that only waits for a better moment', status: 503, msg: '服务正在更新', told: 0 },
]
for (const { what, status, msg, told } of answers)
  test(`${what} stays on the phone, which says so ${told ? 'once' : 'not at all'}`, async () => {
    const toast = vi.fn()
    useFake(feedback, { toast })
    const network = scriptedHttp({ status, body: { code: status, msg } })
    useFake(http, network)
    saveCase(given())
    await vi.waitFor(() => expect(network.sent).toHaveLength(1))
    await new Promise((done) => setTimeout(done, 20))
    expect(toast.mock.calls).toEqual(
      told ? [[expect.objectContaining({ title: expect.stringContaining(msg) })]] : [],
    )
    expect(readCases('qimenCaseList')).toHaveLength(1)
  })

test('a full phone says what becomes of the case’s note, and saving again writes what was forgotten', () => {
  const notes: string[] = []
  const saveNote = ({ content }: { content: string }) => (notes.push(content), { id: 'n1' })
  const store = {
    getNote: () => null,
    hasHadNote: () => false,
    listLiveNotes: () => [],
    deleteNote: () => true,
    saveNote,
  }
  registerMirrorNotes({ ...store, saveNote: () => null })
  expect(saveCase(given())!.note).toBe('later')

  const undo = useFake(storage, {
    ...device,
    set(name, text) {
      if (name.endsWith('case_note_links')) throw quotaError()
      device.set(name, text)
    },
  })
  const { note, record } = saveCase(given())!
  expect(note).toBe('never')
  undo()
  registerMirrorNotes(store)
  expect(saveCase({ ...given(), savedCaseId: record.id })!.note).toBe('kept')
  expect(notes).toContain('【案例】\n事项：问财')
})
