import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { pendingCaseSaveKey, type PendingCaseSave } from '@/utils/cases/case-flow'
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
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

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
  // Nobody has lost anything yet.
  expect([vm.xunwuChart!.zoushiRows, titles('xunwu')]).toEqual([[], []])
  const keys = vm.xunwuChart!.objectOptions.findIndex(({ label }) => label === '钥匙')
  vm.onObject(keys)
  await settled(() => titles('xunwu')[0] === '寻钥匙')
  expect(titles('xunwu')).toHaveLength(1)
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  vm.onSaveCase()
  const { caseDraft } = safeGet<PendingCaseSave>(pendingCaseSaveKey)!
  expect(caseDraft!.matter).toBe('寻钥匙')
  // Which way, and whether it turns up.
  expect(caseDraft!.judgment).toMatch(/^钥匙在正?.+方，.+；.+。$/)
})

test('the record by which a tab was opened isn’t taken for that of another tab', async () => {
  const address = { options: { historyStorageKey: 'xunwuHistory', historyRecordId: '7' } }
  vi.spyOn(pages, 'of').mockReturnValue(address as never)
  const vm = open({ tab: 'xunwu', ts: '5', historyView: '1' })
  await settled(() => vm.xunwuChart)
  expect(vm.historyRecordId).toBe('7')
  vm.aiChatHistory = [{ content: '钥匙在哪里？' }]
  vm.savedCaseId = 8
  vm.onTab('minggong')
  expect([vm.savedCaseId, vm.aiChatHistory]).toEqual([null, []])
  expect(titles('minggong')).toHaveLength(1)
  vm.onTab('xunwu')
  expect([vm.historyRecordId, vm.savedCaseId]).toEqual(['7', 8])
})

test('a question is kept when another tab is opened right after its last character', async () => {
  const vm = open()
  await settled(() => vm.historyRecordId)
  vm.onMatterInput('面')
  vm.onMatterInput('面试')
  vm.onTab('xiaoliuren')
  expect(getHistoryRecords('minggongHistory')[0]!.matter).toBe('面试')
})

test('a plate that is cast again is recorded with what it says now', async () => {
  const vm = open({ tab: 'tiangang' })
  await settled(() => titles('tiangang').length)
  vi.setSystemTime(new Date(2026, 0, 5, 11, 30))
  vm.castAgain()
  await settled(() => titles('tiangang').length === 2)
  await settled(() => !vm.tiangangLoading)
  expect(titles('tiangang')[0]).toBe(`天罡${vm.tiangangChart!.tiangangResult}`)
})

test('two questions of one minute are two casts', async () => {
  const ask = async (question: string) => {
    const { vm, run } = openPage<InstanceType<typeof page>>(page)
    await settled(() => vm.historyRecordId)
    vm.onMatterInput(question)
    run('onUnload')
  }
  await ask('能签约吗')
  await ask('他会来吗')
  expect(getHistoryRecords('minggongHistory').map(({ matter }) => matter)).toEqual(['他会来吗', '能签约吗'])
})

test('whoever returns to a moment finds in each tab what he asked there', async () => {
  const first = open({ ts: '5' })
  first.onTab('xiaoliuren')
  await settled(() => titles('xiaoliuren').length)
  first.onMatterInput('他会来吗')
  first.onTab('minggong')
  const again = open({ ts: '5', historyView: '1' })
  again.onTab('xiaoliuren')
  await settled(() => again.historyRecordId)
  expect(again.matterInputs.xiaoliuren).toBe('他会来吗')
  expect(titles('xiaoliuren')).toHaveLength(1)
})

test('a reload finds its question, and the next client of the same minute doesn’t', async () => {
  const visit = async (ts: number) => {
    vi.spyOn(pages, 'of').mockReturnValue({ options: { ts: String(ts) } } as never)
    const vm = open({ ts: '5' })
    await settled(() => vm.historyRecordId)
    return vm
  }
  const at = +new Date(2024, 2, 20, 11, 5)
  const asked = await visit(at + 1234)
  asked.onMatterInput('他会来吗')
  asked.onTab('tiangang')
  expect((await visit(at + 1234)).matterInputs.minggong).toBe('他会来吗')
  expect((await visit(at + 9876)).matterInputs.minggong).toBe('命宫占')
  expect((await visit(at)).matterInputs.minggong).toBe('命宫占')
})

test('a question that is typed after its cast was deleted is kept', async () => {
  const modal = () => Promise.resolve({ confirm: true, cancel: false })
  useFake(feedback, { toast: () => {}, modal })
  const vm = open()
  await settled(() => vm.historyRecordId)
  const { historyList, deleteRecord } = vm.tabRecords
  expect(await deleteRecord(historyList[0]!, '排盘记录')).toBe(true)
  expect(titles('minggong')).toEqual([])
  vm.onMatterInput('面试')
  expect(getHistoryRecords('minggongHistory').map(({ matter }) => matter)).toEqual(['面试'])
})
