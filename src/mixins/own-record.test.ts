import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { pages, type OpenPage } from '@/host/pages'
import { removeHistoryRecords } from '@/utils/records/history-storage'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../tests/support/device'
import { openPage } from '../../tests/support/open-page'
import { ownRecord } from './own-record'

interface Cast {
  hour: number
}

const page = defineComponent({
  mixins: [ownRecord<Cast>({ key: 'jinkueHistory', isOwn: (page, { hour }) => hour === page.hour })],
  data: () => ({ hour: 8 }),
  render: () => null,
})

function openAt(options: Record<string, string> = {}) {
  vi.spyOn(pages, 'of').mockReturnValue({ options } as unknown as OpenPage)
  const { vm, run } = openPage<InstanceType<typeof page>>(page)
  return Object.assign(vm, { hide: () => run('onHide') })
}

const matters = () => safeGet<{ matter?: string }[]>('jinkueHistory')!.map(({ matter }) => matter)

beforeEach(() => {
  vi.useFakeTimers()
  openDeviceAt('http://localhost')
  signInAs(1)
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the next hour has a record, a case and a chat of its own; what was typed before stays with the hour before', () => {
  safeSet('jinkueHistory', [
    { id: 1, hour: 8, aiChatHistory: ['八点'] },
    { id: 2, hour: 8, aiChatHistory: ['八点又一课'] },
    { id: 3, hour: 10, aiChatHistory: ['十点'] },
  ])
  safeSet('jinkueCaseList', [{ id: 50, historyRecordId: 2, matter: '' }])
  const options = { historyStorageKey: 'jinkueHistory', historyRecordId: '2' }
  const vm = openAt(options)
  expect([vm.savedCaseId, vm.aiChatHistory]).toEqual([50, ['八点又一课']])
  vm.keepWords('求财')
  vm.hour = 10
  vm.leaveRecord()
  expect([vm.savedCaseId, vm.aiChatHistory, options.historyRecordId]).toEqual([null, ['十点'], ''])
  vm.keepWords('求官')
  vi.runAllTimers()
  expect(matters()).toEqual([undefined, '求财', '求官'])
})

test('what was typed is kept when the app goes out of sight in the same moment', () => {
  safeSet('jinkueHistory', [{ id: 1, hour: 8 }])
  const vm = openAt()
  vm.keepWords('求财')
  vm.hide()
  expect(matters()).toEqual(['求财'])
})

test('what is typed on the chart of a case goes into the case once its record was deleted', () => {
  safeSet('jinkueHistory', [{ id: 1, hour: 8, aiChatHistory: ['何时离婚？'] }])
  safeSet('jinkueCaseList', [{ id: 50, historyRecordId: 1 }])
  removeHistoryRecords('jinkueHistory', () => true)
  const vm = openAt({ historyStorageKey: 'jinkueHistory', historyRecordId: '1' })
  expect([vm.savedCaseId, vm.aiChatHistory]).toEqual([50, []])
  vm.keepWords('求财')
  vi.runAllTimers()
  expect(safeGet('jinkueCaseList')).toMatchObject([
    { cast: { type: 'jinkue', record: { hour: 8, matter: '求财' } } },
  ])
  expect(matters()).toEqual([])
})

test('a chart that two records fit belongs to neither', () => {
  safeSet('jinkueHistory', [
    { id: 1, hour: 8 },
    { id: 2, hour: 8 },
  ])
  const vm = openAt()
  expect(vm.findOwnRecord()).toBeUndefined()
  vm.keepWords('求财')
  vi.runAllTimers()
  expect(matters()).toEqual([undefined, undefined])
})

test('words typed after somebody else signed in reach no record of his', () => {
  safeSet('jinkueHistory', [{ id: 1, hour: 8, aiChatHistory: ['甲'] }])
  const vm = openAt()
  expect(vm.findOwnRecord()?.id).toBe(1)
  signInAs(2)
  safeSet('jinkueHistory', [{ id: 1, hour: 8 }])
  vm.keepWords('甲的事')
  vi.runAllTimers()
  expect(matters()).toEqual([undefined])
  expect(vm.findOwnRecord()).toBeUndefined()
})

test('who signs in while the page is open sees nothing of what was said before', () => {
  safeSet('jinkueHistory', [{ id: 1, hour: 8, aiChatHistory: ['何时离婚？'] }])
  vi.spyOn(pages, 'of').mockReturnValue({ options: {} } as unknown as OpenPage)
  const { vm, run } = openPage<InstanceType<typeof page>>(page)
  vm.findOwnRecord()
  run('onShow')
  expect(vm.aiChatHistory).toEqual(['何时离婚？'])
  signInAs(2)
  run('onShow')
  expect(vm.aiChatHistory).toEqual([])
})
