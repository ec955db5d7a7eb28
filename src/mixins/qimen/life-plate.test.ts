import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { getHistoryRecords, removeHistoryRecords } from '@/utils/records/history-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { readQimenCast } from './cast'
import { lifePlate } from './life-plate'
import { luckCycles } from './luck-cycles'
import { mainBoard } from './page'

const page = defineComponent({
  mixins: [...mainBoard, lifePlate, luckCycles],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render: () => null,
})

async function open() {
  const { vm } = openPage<InstanceType<typeof page>>(page, { year: '2026', month: '6', day: '29', hour: '9' })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return vm
}

const birth = {
  year: 2024,
  month: 2,
  day: 4,
  hour: 16,
  sunAhead: 0,
  gender: '女',
  memberName: '小满',
} as const

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
})

// 立春 came at 16:27.
const minutes = [
  [20, '癸卯乙丑'],
  [35, '甲辰丙寅'],
] as const
test.each(minutes)('a birth at 16:%i has its own year and month', async (minute, pillars) => {
  const vm = await open()
  await vm.onMingpanCast({ ...birth, minute })
  const { yearGan, yearZhi, monthGan, monthZhi } = vm.mingpanData!.chartInfo
  expect(yearGan + yearZhi + monthGan + monthZhi).toBe(pillars)
  expect(getHistoryRecords('mingpanHistory')).toMatchObject([{ name: '小满', hour: 16, minute }])
  await vi.waitFor(() => expect(vm.mingpanDayunList.length).toBeGreaterThan(9))
})

test('a plate that reopens with its chart doesn’t bring back the record that was deleted', async () => {
  const vm = await open()
  await vm.onMingpanCast({ ...birth, minute: 35 })
  removeHistoryRecords('mingpanHistory', () => true)
  vm.closeMingpan()
  vm.reopenMingpan()
  await vi.waitFor(() => expect(vm.mingpanData?.name).toBe('小满'))
  expect(getHistoryRecords('mingpanHistory')).toEqual([])
})

test('a birth that can’t be cast leaves the form open, with all that was entered', async () => {
  const vm = await open()
  vm.doMingpan()
  useFake(http, scriptedHttp({ status: 400, body: { success: false, msg: '超出范围' } }))
  await vm.onMingpanCast({ ...birth, minute: 35 })
  expect([vm.showMingpan, vm.showMingpanModal, vm.mingpanForm.memberName]).toEqual([false, true, '小满'])
  expect(getHistoryRecords('mingpanHistory')).toEqual([])
})
