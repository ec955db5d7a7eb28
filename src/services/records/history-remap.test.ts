import { beforeEach, expect, test, vi } from 'vitest'
import { events } from '@/host/events'
import { memoryStorage } from '@/host/fakes'
import { pages, type OpenPage } from '@/host/pages'
import type { KeyValueStorage } from '@/host/storage'
import { captureSession, safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { applyRecordMappings } from './history-remap'

const record = { id: 'old', matter: '问财' }
const sent = [{ type: 'qimen', id: 'old', data: record }]
const mapping = { kind: 'history' as const, type: 'qimen', oldId: 'old', newId: '42' }

const reading = { startedAt: 5, question: '能成吗？', requestId: 'r' }

const before = {
  qimenHistory: [record, { id: 1 }],
  qimenCaseList: [{ id: 5, historyRecordId: 'old' }],
  qimenAiChatMap: { 'record:old': { history: [1] } },
  aiInflightTasks: { 'qimen|qimenHistory:old': reading, 'qimen|qimenHistory:older': reading },
  record_source_mappings_v2: { 7: [{ kind: 'history', type: 'qimen', oldId: 3, newId: 'old' }] },
}
const after = {
  qimenHistory: [{ id: 42, matter: '问财' }, { id: 1 }],
  qimenCaseList: [{ id: 5, historyRecordId: 42 }],
  qimenAiChatMap: { 'record:42': { history: [1] } },
  aiInflightTasks: { 'qimen|qimenHistory:42': reading, 'qimen|qimenHistory:older': reading },
  record_source_mappings_v2: { 7: [{ kind: 'history', type: 'qimen', oldId: 3, newId: '42' }] },
}
const stored = () => Object.fromEntries(Object.keys(before).map((key) => [key, safeGet(key)]))

let device: KeyValueStorage
let page: Pick<OpenPage, 'options' | 'vm'>
beforeEach(() => {
  device = openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  for (const [key, value] of Object.entries(before)) safeSet(key, value)
  page = { options: { historyStorageKey: 'qimenHistory', historyRecordId: 'old' }, vm: null }
  vi.spyOn(pages, 'stack').mockReturnValue([page as OpenPage])
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

test('a new id reaches the case, the chat, joined accounts and the open page', () => {
  const heard = vi.fn()
  events.once('history-records-remapped', heard)
  expect(applyRecordMappings([mapping], sent, captureSession())).toMatchObject({ success: true })
  expect(stored()).toEqual(after)
  expect(page.options.historyRecordId).toBe('42')
  expect(heard.mock.lastCall![0].records).toMatchObject([{ oldId: 'old', newId: '42', detached: false }])
})

test('a case in a list that several methods share follows its cast too', () => {
  safeSet('minggongHistory', [record])
  safeSet('qiazhiCaseList', [
    { id: 1, historyRecordId: 'old' },
    { id: 2, historyRecordId: 3 },
  ])
  const type = 'minggong'
  applyRecordMappings([{ ...mapping, type }], [{ ...sent[0]!, type }], captureSession())
  expect(safeGet('qiazhiCaseList')).toMatchObject([{ historyRecordId: 42 }, { historyRecordId: 3 }])
})

test('on a full device all keep the old id, or none', () => {
  const set = device.set.bind(device)
  let left = 3
  vi.spyOn(device, 'set').mockImplementation((key, text) => {
    left -= 1
    if (left === 0) throw new DOMException('full', 'QuotaExceededError')
    set(key, text)
  })
  expect(applyRecordMappings([mapping], sent, captureSession())).toEqual({
    success: false,
    reason: 'storage_failed',
    remapped: [],
  })
  expect(stored()).toEqual(before)
  expect(page.options.historyRecordId).toBe('old')
})

test('a record that was deleted elsewhere goes but for what its case needs, unless somebody has worked on it since', () => {
  const deletion = { ...mapping, newId: 'old', deleted: true }
  safeSet('qimenHistory', [{ ...record, feedback: '已应验' }])
  applyRecordMappings([deletion], sent, captureSession())
  expect(safeGet('qimenHistory')).toHaveLength(1)
  safeSet('qimenHistory', [record])
  applyRecordMappings([deletion], sent, captureSession())
  expect(safeGet('qimenHistory')).toEqual([])
  expect(safeGet('qimenCaseList')).toEqual([
    { id: 5, historyRecordId: 'old', cast: { type: 'qimen', record } },
  ])
  expect(page.options.historyRecordId).toBe('detached:old')
})
