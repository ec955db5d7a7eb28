import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { captureSession } from '@/utils/storage/safe-storage'
import { findCaseReminder } from '@/utils/cases/case-note-links'
import { getCaseReminders, markRemindersRead } from '@/utils/cases/case-reminders'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { saveCase } from './saving'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(http, scriptedHttp({ body: {} }))
})

test('a case has one reminder, which is changed and taken off with it', () => {
  const save = (savedCaseId: number | null, reminder: { date: string; time: string } | null) => {
    const reminderId = (savedCaseId && findCaseReminder('qimenCaseList', savedCaseId)?.id) || ''
    const { record } = saveCase({
      storageKey: 'qimenCaseList',
      tool: 'qimen',
      typeName: '',
      baseData: {},
      requestId: '',
      savedCaseId,
      reminder,
      reminderId,
      session: captureSession(),
      words: { matter: '问财', judgment: '', feedback: '' },
    })!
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
