import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pause } from '@/utils/pause'
import { buildRecordResultUrl } from '@/utils/charts/record-reopen'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { readQimenCast } from './cast'
import { chart } from './chart'
import { record as question } from './record'

const page = defineComponent({
  mixins: [question, chart],
  onLoad(query) {
    const cast = readQimenCast(query)!
    void this.beginCast(cast)
    this.findFirstRecord(cast.historyRecordId)
  },
  render: () => null,
})

const nine = { year: '2026', month: '6', day: '29', hour: '9', minute: '5' }

async function open(query: Record<string, string> = {}) {
  const { vm, run } = openPage<InstanceType<typeof page>>(page, { ...nine, ...query })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return { vm, run }
}

const casts = () => safeGet<{ matter: string; hour: number; gender: string }[]>('qimenHistory')!
const record = { year: 2026, month: 6, day: 29, hour: 9, minute: 5, panMode: '时盘', gender: '乾造' }

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
})

test('ten quick steps end on the tenth hour, however late the answers come', async () => {
  // The earlier the hour, the later its answer.
  serveQimen(({ hour }) => (hour ? 60 - 2 * Number(hour) : 0))
  const { vm } = await open()
  for (let step = 0; step < 10; step += 1) vm.onNextJu()
  await vi.waitFor(() => expect([vm.currentDay, vm.currentHour]).toEqual([30, 5]))
  await pause(80)
  expect([vm.currentDay, vm.currentHour, vm.chartInfo.hourZhi]).toEqual([30, 5, '卯'])
})

// 夏至 began at 16:24, when sundials in 乌鲁木齐 showed 14:13.
test('a cast by the sun opens from its record with the ju of its moment, and so does the hour before', async () => {
  const sun = { city: '乌鲁木齐市', longitude: 87.6, timeDiff: -131 }
  const kept = { ...record, type: 'qimen', day: 21, hour: 14, minute: 20, trueSolarInfo: sun }
  const address = new URLSearchParams(buildRecordResultUrl(kept)!.split('?')[1])
  const { vm } = await open(Object.fromEntries(address))
  expect(vm.chartInfo.yinYangDun).toBe('阴遁')
  vm.onPrevJu()
  await vi.waitFor(() => expect(vm.chartInfo.yinYangDun).toBe('阳遁'))
})

test('a step that fails leaves moment and board as they were', async () => {
  const { vm } = await open()
  useFake(http, scriptedHttp({ status: 400, body: { success: false, msg: '超出范围' } }))
  vm.onNextDay()
  await vi.waitFor(() => expect(vm.isChartFailed).toBe(true))
  expect([vm.currentDay, vm.chartInfo.hourZhi]).toEqual([29, '巳'])
  serveQimen()
  vm.retryPaipan()
  await vi.waitFor(() => expect(vm.currentDay).toBe(30))
})

test('what the page’s hide interrupts is cast with its next show', async () => {
  serveQimen(() => 20)
  const { vm, run } = await open()
  vm.onNextJu()
  run('onHide')
  await pause(60)
  expect(vm.currentHour).toBe(9)
  run('onShow')
  await vi.waitFor(() => expect(vm.currentHour).toBe(11))
})

test('words reach the record of the chart under which they were typed', async () => {
  safeSet('qimenHistory', [
    { ...record, id: 1, matter: '求职' },
    { ...record, id: 2, hour: 11, matter: '搬家', gender: '坤造' },
  ])
  const { vm } = await open({ matter: '求职' })
  expect(vm.historyRecordId).toBe('1')
  vm.onMatterInput('求职可成否')
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(11))
  expect([vm.matter, vm.gender, vm.historyRecordId]).toEqual(['搬家', '女', '2'])
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(13))
  expect([vm.matter, vm.gender, vm.historyRecordId]).toEqual(['求职可成否', '男', ''])
  vm.onMatterInput('何时可成')
  await pause(520)
  // An hour of its own, asked about by the same person.
  expect(casts().map(({ matter, hour, gender }) => [matter, hour, gender])).toEqual([
    ['何时可成', 13, '乾造'],
    ['搬家', 11, '坤造'],
    ['求职可成否', 9, '乾造'],
  ])
  vm.onPrevJu()
  await vi.waitFor(() => expect([vm.currentHour, vm.matter]).toEqual([11, '搬家']))
  vm.onNextJu()
  await vi.waitFor(() => expect([vm.currentHour, vm.matter]).toEqual([13, '何时可成']))
})

test('two questions of one minute keep their own records', async () => {
  safeSet('qimenHistory', [
    { ...record, id: 1, matter: '求职' },
    { ...record, id: 2, matter: '婚姻' },
  ])
  const { vm } = await open({ matter: '婚姻', historyRecordId: '2' })
  vm.onMatterInput('婚姻何时')
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(11))
  vm.onPrevJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(9))
  expect([vm.matter, vm.historyRecordId]).toEqual(['婚姻何时', '2'])
  expect(casts().map(({ matter }) => matter)).toEqual(['求职', '婚姻何时'])
})
