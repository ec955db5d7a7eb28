import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { pendingCaseSaveKey } from '@/utils/cases/case-flow'
import { writeCases } from '@/utils/cases/case-registry'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { safeGet } from '@/utils/storage/safe-storage'
import { compute as calendar } from '../../../server/compute/calendar'
import { compute as qiazhi } from '../../../server/compute/qiazhi'
import { compute as tiangang } from '../../../server/compute/tiangang'
import { compute as xunwu } from '../../../server/compute/xunwu'
import type { Call, Compute } from '../../../server/frame/call'
import { openPage } from '../../../tests/support/open-page'
import { actions } from './actions'

const types: Record<string, Compute> = { calendar, qiazhi, tiangang, xunwu }

const page = defineComponent({
  mixins: [actions],
  onLoad({ tab, ts, historyView }) {
    if (ts) this.onCastAt({ year: 2024, month: 3, day: 20, hour: 11, minute: Number(ts) })
    this.openTab((tab as 'minggong') ?? 'minggong', !historyView)
    void this.castPalm()
  },
  render: () => null,
})
const open = (query = {}) => openPage<InstanceType<typeof page>>(page, query).vm

const settled = (isDone: () => unknown) => vi.waitFor(() => expect(isDone()).toBeTruthy())
const titles = (tab: string) => getHistoryRecords(`${tab}History`).map(({ displayTitle }) => displayTitle)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 0, 5, 9, 30) })
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => ({
      body: {
        success: true,
        data: await types[url.split('/').at(-1)!]!(body as Record<string, unknown>, {} as Call),
      },
    })),
  )
})
afterEach(() => vi.useRealTimers())

test('the first cast is recorded, and what the clock casts later isn’t', async () => {
  const vm = open()
  await settled(() => vm.result)
  await settled(() => titles('minggong').length)
  const record = vm.historyRecordId
  expect(record).not.toBe('')

  vi.setSystemTime(new Date(2026, 0, 5, 9, 31))
  vm.autoTimeRefresh()
  expect(vm.result).not.toBeNull()
  await settled(() => vm.currentDisplay.endsWith('09:31'))
  await vm.$nextTick()
  expect(titles('minggong')).toHaveLength(1)
  // What is written from now on belongs to another cast.
  expect(vm.historyRecordId).toBe('')
  vm.onMatterInput('面试')
  expect(getHistoryRecords('minggongHistory').map(({ matter }) => matter)).toEqual(['面试', undefined])

  // A question stays with its minute, until the user casts again.
  vm.castAgain()
  expect(vm.matterInputs.minggong).toBe('面试')
  vi.setSystemTime(new Date(2026, 0, 5, 9, 40))
  vm.castAgain()
  await settled(() => vm.currentDisplay.endsWith('09:40'))
  await settled(() => titles('minggong').length === 3)
  expect(vm.matterInputs.minggong).toBe('命宫占')
})

test('a minute that ends while somebody types takes nothing from him', async () => {
  const vm = open()
  await settled(() => vm.historyRecordId)
  vi.setSystemTime(new Date(2026, 0, 5, 9, 31))
  vm.autoTimeRefresh()
  await vm.$nextTick()
  vm.onMatterInput('面')
  await new Promise((done) => setTimeout(done, 100))
  expect([vm.currentDisplay, vm.matterInputs.minggong]).toEqual(['2026年1月5日 09:30', '面'])
})

test('a tab that is opened again and again in one minute is one cast, with a case of its own', async () => {
  const vm = open()
  await settled(() => vm.historyRecordId)
  vm.savedCaseId = 7
  for (const tab of ['tiangang', 'minggong', 'tiangang']) {
    vm.onTab(tab)
    await vm.$nextTick()
    await settled(() => tab === 'minggong' || vm.tiangangChart)
    await vm.$nextTick()
  }
  expect(titles('tiangang')).toHaveLength(1)
  expect([vm.savedCaseId, vm.historyStorageKey]).toEqual([null, 'tiangangHistory'])
  vm.onTab('minggong')
  expect([vm.savedCaseId, vm.historyStorageKey]).toEqual([7, 'minggongHistory'])
})

test('the case of one tab isn’t edited from another one', async () => {
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  const vm = open()
  await settled(() => vm.historyRecordId)
  vm.onSaveCase()
  const pending = () => safeGet<{ savedCaseId: unknown; baseData: object }>(pendingCaseSaveKey)!
  writeCases('qiazhiCaseList', [{ ...pending().baseData, id: 7, matter: '面试' }])
  vm.onSaveCase()
  expect(pending().savedCaseId).toBe(7)
  vm.onTab('xiaoliuren')
  vm.onSaveCase()
  expect(pending()).toMatchObject({ savedCaseId: null, caseDraft: { matter: '小六壬' } })
})

test('a saved cast opens with its own moment in every tab and records nothing', async () => {
  // 天罡 changed from 亥 to 子 at 11:06 on that day.
  const vm = open({ tab: 'tiangang', ts: '5', historyView: '1' })
  await settled(() => vm.tiangangChart)
  expect(vm.tiangangChart!.tiangangResult).toBe('亥')
  // The 2nd month, 11th day and 午 hour: counted by hand.
  expect(vm.xlrPaipan).toMatchObject({ monthGong: '留连', dayGong: '空亡', hourGong: '空亡' })
  expect(titles('tiangang')).toEqual([])
  // A link tells it without a picture too.
  expect(vm.shareState()).toMatchObject({ 时间: '2024年3月20日 11:05 二月十一', 天罡: '亥' })
  vm.onTab('xiaoliuren')
  expect(vm.shareState()).toMatchObject({ 课式: '留连 · 空亡 · 空亡' })
})

test('the thing that was looked for is kept with the cast', async () => {
  const vm = open({ tab: 'xunwu' })
  await settled(() => vm.xunwuChart)
  const keys = vm.xunwuChart!.objectOptions.findIndex(({ label }) => label === '钥匙')
  vm.onObject(keys)
  await settled(() => titles('xunwu')[0] === '寻钥匙')
  expect(titles('xunwu')).toHaveLength(1)
})
