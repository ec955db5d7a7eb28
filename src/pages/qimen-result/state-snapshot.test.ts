import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { readQimenCast } from '@/mixins/qimen/cast'
import { qimenPage } from '@/mixins/qimen/page'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { keepState, readKeptState } from './kept-states'
import { stateSnapshot } from './state-snapshot'

const page = defineComponent({
  mixins: [qimenPage, stateSnapshot],
  onLoad(query) {
    const cast = readQimenCast(query)!
    const chartReady = this.beginCast(cast)
    this.findFirstRecord(cast.historyRecordId)
    void this.restoreStateSnapshot(cast.snapshotKey, chartReady)
  },
  render: () => null,
})

const nine = { year: '2026', month: '6', day: '29', hour: '9', minute: '5' }

async function open(query: Record<string, string> = {}) {
  const opened = openPage<InstanceType<typeof page>>(page, { ...nine, ...query })
  await vi.waitFor(() => expect(opened.vm.hasChart).toBe(true))
  return opened
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
})

test('what was open on a chart opens with it again, until all of it was closed', async () => {
  const first = await open()
  first.vm.onToggleShierMinggong()
  first.run('onHide')
  const second = await open()
  await vi.waitFor(() => expect(second.vm.boardRings.map(({ name }) => name)).toEqual(['命宫']))
  expect(Object.keys(second.vm.boardRings[0]!.marks)).toHaveLength(12)
  second.vm.onToggleShierMinggong()
  second.run('onHide')
  expect((await open()).vm.showShierMinggong).toBe(false)
})

test('a chart opens as it was laid out, though another hour was looked at last', async () => {
  const { vm, run } = await open()
  vm.onToggleShierMinggong()
  await vm.$nextTick()
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(11))
  vm.onToggleShierMinggong()
  run('onUnload')
  expect((await open()).vm.showShierMinggong).toBe(true)
  expect((await open({ hour: '11' })).vm.showShierMinggong).toBe(false)
})

test('two questions of one minute don’t open each other’s layers', async () => {
  const record = { year: 2026, month: 6, day: 29, hour: 9, minute: 5, panMode: '时盘' }
  safeSet('qimenHistory', [
    { ...record, id: 1, matter: '求职' },
    { ...record, id: 2, matter: '婚姻' },
  ])
  const first = await open({ historyRecordId: '1' })
  first.vm.onToggleLiurenGuishen()
  first.run('onHide')
  expect((await open({ historyRecordId: '2' })).vm.showLiurenGuishen).toBe(false)
  expect((await open({ historyRecordId: '1' })).vm.showLiurenGuishen).toBe(true)
})

test('a life plate opens again also when its chart comes on the second try', async () => {
  const birth = { year: 1984, month: 2, day: 5, hour: 9, minute: 0, gender: '女', memberName: '小满' }
  keepState('qimenSnapshot_2026_6_29_9_5', { showMingpan: true, mingpanForm: birth })
  useFake(http, scriptedHttp({ status: 400, body: { success: false, msg: '超出范围' } }))
  const { vm } = openPage<InstanceType<typeof page>>(page, nine)
  await vi.waitFor(() => expect(vm.isChartFailed).toBe(true))
  serveQimen()
  vm.retryPaipan()
  await vi.waitFor(() => expect(vm.mingpanData?.name).toBe('小满'))
})

test('a hundred states are kept, none of a deleted record, and none that was refused', () => {
  for (let at = 0; at <= 100; at += 1) keepState(`qimenSnapshot_${at}`, { showChangSheng: true })
  expect([0, 1, 100].map((at) => readKeptState(`qimenSnapshot_${at}`) !== null)).toEqual([false, true, true])
  safeSet('qimenHistory', [{ id: 1, snapshotKey: 'qimenSnapshot_own' }])
  keepState('qimenSnapshot_own', { showChangSheng: true }, 'qimenHistory')
  safeSet('qimenHistory', [])
  keepState('qimenSnapshot_other', { showChangSheng: true })
  expect(readKeptState('qimenSnapshot_own')).toBeNull()
  expect(keepState('qimenSnapshot_large', { mingpanForm: 'x'.repeat(600_000) })).toBe(false)
  expect(safeGet('qimenSnapshot_index')).not.toContainEqual({ key: 'qimenSnapshot_large', list: '' })
})

test('panels stand in the order in which they were opened, also when the chart opens again', async () => {
  const { vm, run } = await open()
  vm.onSxDegreeInput('180')
  for (const tap of [vm.onSxConfirm, vm.doYanGua, vm.doShiPanToggle, vm.doYanGua, vm.doYanGua]) {
    tap()
    await vm.$nextTick()
  }
  expect(vm.panelOrder).toEqual(['sxpan', 'shipan', 'yangua'])
  run('onHide')
  const again = await open()
  await vi.waitFor(() => expect(again.vm.showShiPan).toBe(true))
  expect(again.vm.panelOrder).toEqual(['sxpan', 'shipan', 'yangua'])
})
