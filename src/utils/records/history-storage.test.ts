import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import {
  createMatterUpdater,
  dedupeHistoryByTime,
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  removeHistoryRecords,
  saveHistoryRecord,
  updateHistoryRecord,
  type HistoryRecord,
} from './history-storage'
import { registerHistorySync } from './history-sync-hook'
import { listOpenDeletions } from './open-deletions'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { getCaseReminders } from '@/utils/cases/case-reminders'
import { listCases } from '@/utils/cases/case-registry'
import { listLiveNotes, notesStateKey, saveNote } from '@/utils/notes/notes-store'

const sync = { queueSyncRecord: vi.fn(), onRecordsDeleted: vi.fn() }

const stored = (key: string) => safeGet<HistoryRecord[]>(key, [])
const idsIn = (key: string) => getHistoryRecords(key).map(({ id }) => id)
const isRecord = (id: number) => (record: HistoryRecord) => record.id === id

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  registerHistorySync(sync)
  vi.clearAllMocks()
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 9) })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const sameChart = { dedupeBy: ['timestamp', 'gender', 'sect'] }
const chart = { timestamp: 631152000000, gender: 1, sect: 2 }

test('casting a birth chart again renews its record and keeps what the user had written', () => {
  const chat = [{ role: 'user', content: '事业如何' }]
  safeSet('baziHistory', [
    { ...chart, id: 7, name: '王女士', aiChatHistory: chat, hasCase: true, createTime: '2024-01-01 08:00' },
    { id: 8, createTime: '2024-02-01 08:00' },
  ])
  expect(
    saveHistoryRecord(
      'baziHistory',
      { ...chart, id: 9, name: ' ', createTime: '2024-03-05 09:00' },
      50,
      sameChart,
    ),
  ).toBe(true)
  expect(idsIn('baziHistory')).toEqual([7, 8])
  expect(stored('baziHistory')[0]).toMatchObject({ name: '王女士', aiChatHistory: chat, hasCase: true })
})

test('no cast is dropped or stored under an id that another has', () => {
  safeSet('baziHistory', [{ id: 9, timestamp: 1 }])
  saveHistoryRecord('baziHistory', { ...chart, id: 9, createTime: '2024-03-05 09:00' }, 50, sameChart)
  expect(idsIn('baziHistory')).toEqual([Date.now(), 9])
  for (let id = 100; id < 200; id += 1) saveHistoryRecord('baziHistory', { id }, 50)
  expect(stored('baziHistory')).toHaveLength(102)
})

const twins = [
  { id: 1, name: '兄' },
  { id: 2, name: '弟' },
]
const sameBirth = [
  ['that two phones cast renews the newer record', [twins[0], { id: 3, name: '兄' }], '兄', 3],
  ['of one twin renews his record', twins, '兄', 1],
  ['of a third person of that minute stands alone', twins, '友', 9],
  ['without a name takes neither twin’s record', twins, '', 9],
  ['that was unnamed gets its name', [{ id: 1, name: '' }], '兄', 1],
] as const
test.each(sameBirth)('a birth %s', (_what, records, name, id) => {
  safeSet(
    'baziHistory',
    records.map((record) => ({ ...chart, ...record })),
  )
  expect(keepHistoryRecord('baziHistory', { ...chart, id: 9, name }, sameChart.dedupeBy)!.id).toBe(id)
  expect(stored('baziHistory')).toHaveLength(records.length + (id === 9 ? 1 : 0))
})

test('a record that is saved once more under its id stands in the list once, with its chat', () => {
  safeSet('sukuyoHistory', [{ id: 5, name: '昴宿', aiChatHistory: ['x'] }, { id: 6 }])
  saveHistoryRecord('sukuyoHistory', {
    id: 5,
    name: '昴宿',
    aiChatHistory: [],
    createTime: '2024-03-05 09:00',
  })
  expect(idsIn('sukuyoHistory')).toEqual([5, 6])
  expect(stored('sukuyoHistory')[0]!.aiChatHistory).toEqual(['x'])
})

test('a deleted record is gone on the device, noted for the server, and lives again when it is saved again', () => {
  for (const id of [1, 2, 3]) saveHistoryRecord('meihuaHistory', { id })
  const removed = removeHistoryRecords('meihuaHistory', ({ id }) => id !== 2)
  expect(removed!.map(({ id }) => id).sort()).toEqual([1, 3])
  expect(idsIn('meihuaHistory')).toEqual([2])
  expect(listOpenDeletions().meihua!.sort()).toEqual(['1', '3'])
  expect(sync.onRecordsDeleted).toHaveBeenCalledExactlyOnceWith('meihua', expect.arrayContaining(['1', '3']))
  saveHistoryRecord('meihuaHistory', { id: 3 })
  expect(listOpenDeletions().meihua).toEqual(['1'])
  signInAs(2)
  expect(listOpenDeletions()).toEqual({})
})

test('a year of forty casts a day leaves room for the next, and who has none left hears so', () => {
  const toast = vi.fn()
  useFake(feedback, { toast })
  const year = Array.from({ length: 365 * 40 }, (_, at) => ({ id: at + 1, rawData: '爻'.repeat(1400) }))
  safeSet('liuyao_history', year, { maxSize: Infinity })
  expect(saveHistoryRecord('liuyao_history', { id: 99_999 })).toBe(true)
  expect(toast).not.toHaveBeenCalled()

  openDeviceAt('http://localhost', memoryStorage(300))
  signInAs(1)
  useFake(feedback, { toast })
  expect(saveHistoryRecord('liuyao_history', { id: 1, occupy: '问财' })).toBe(true)
  expect(updateHistoryRecord('liuyao_history', isRecord(1), { occupy: '问'.repeat(300) })).toBe(false)
  expect(toast).toHaveBeenCalledOnce()
})

test('a device that is too full to note a deletion deletes nothing', () => {
  const device = memoryStorage(1000)
  openDeviceAt('http://localhost', device)
  signInAs(1)
  safeSet('meihuaHistory', [{ id: 1 }, { id: 2 }])
  vi.spyOn(device, 'set')
    .mockImplementationOnce(device.set)
    .mockImplementationOnce(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
  expect(removeHistoryRecords('meihuaHistory', isRecord(1))).toBeNull()
  expect(stored('meihuaHistory')).toEqual([{ id: 1 }, { id: 2 }])
  expect(sync.onRecordsDeleted).not.toHaveBeenCalled()
})

test('of the casts of one moment those with content stay, else the newest, and the others are deleted', () => {
  const nine = { year: 2024, month: 3, day: 5, hour: 9 }
  safeSet('qimenHistory', [
    { ...nine, id: 1 },
    { ...nine, id: 2, matter: '问财' },
    { ...nine, id: 3, minute: 0 },
    { ...nine, id: 4, hour: 10 },
    { ...nine, id: 5, hour: 10 },
    { ...nine, id: 6, hour: 11 },
  ])
  expect(dedupeHistoryByTime('qimenHistory')).toEqual([1, 3, 4])
  expect(stored('qimenHistory').map(({ id }) => id)).toEqual([2, 5, 6])
  expect(listOpenDeletions().qimen).toEqual(['1', '3', '4'])
})

test('what is typed into a chart reaches that chart’s record, and never another account’s', () => {
  safeSet('liuyao_history', [{ id: 1 }, { id: 2 }])
  const typeInto = (id: number) => createMatterUpdater('liuyao_history', isRecord(id), 'occupy')
  const first = typeInto(1)
  first('问')
  first('问财')
  typeInto(2)('问病')
  vi.runAllTimers()
  expect(stored('liuyao_history')).toEqual([
    { id: 1, occupy: '问财' },
    { id: 2, occupy: '问病' },
  ])
  expect(sync.queueSyncRecord).toHaveBeenCalledTimes(2)
  first('问婚')
  signInAs(2)
  safeSet('liuyao_history', [{ id: 1 }])
  vi.runAllTimers()
  expect(stored('liuyao_history')).toEqual([{ id: 1 }])
})

test('an update that could mean two records changes none when told so', () => {
  safeSet('liuyao_history', [{ id: 1 }, { id: 2 }])
  expect(updateHistoryRecord('liuyao_history', () => true, { occupy: 'x' }, { requireUnique: true })).toBe(
    false,
  )
  expect(stored('liuyao_history')).toEqual([{ id: 1 }, { id: 2 }])
})

test('a new id is none that the server is about to give to another cast', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1_700_000_000_000 })
  onTestFinished(() => void vi.useRealTimers())
  expect(freeId([{ id: '1700000000000_59813' }, { id: 1_700_000_000_001 }])).toBe(1_700_000_000_002)
})

test('one row that is nothing costs nobody the others of its list', () => {
  const rows = (row: object) => [null, 'x', row]
  safeSet('baziHistory', rows({ id: 7, name: '王女士' }))
  safeSet('baziCaseList', rows({ id: 8, matter: '问财' }))
  safeSet('case_reminders', rows({ id: 'r', caseId: 8 }))
  safeSet(notesStateKey('1'), { notes: rows({ id: 'n', content: '梦见白马' }), pending: [null] })
  expect(saveHistoryRecord('baziHistory', { id: 9, name: '李先生' })).toBe(true)
  expect(idsIn('baziHistory').toSorted()).toEqual([7, 9])
  expect(listCases('bazi').map(({ id }) => id)).toEqual([8])
  expect(getCaseReminders(8)).toHaveLength(1)
  expect(saveNote({ content: '又一条' })).not.toBeNull()
  expect(listLiveNotes()).toHaveLength(2)
})
