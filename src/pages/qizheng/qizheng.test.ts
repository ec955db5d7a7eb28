import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { readQizhengRequest } from '@contracts/qizheng'
import { memoryStorage } from '@/host/fakes'
import { pages } from '@/host/pages'
import { computeApi } from '@/services/api/compute-api'
import { safeGet } from '@/utils/storage/safe-storage'
import { castQizheng } from '../../../server/methods/qizheng/chart'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import Qizheng from './qizheng.vue'

const client = {
  date: '1990-06-15',
  time: '12:00',
  place: { latitude: 23.0215, longitude: 113.1214, timezone: 'Asia/Shanghai', placeLabel: '佛山' },
}

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
})

const open = () => openPage<InstanceType<typeof Qizheng>>(Qizheng)

/** Answers when it is told to. */
function server() {
  const answers: (() => void)[] = []
  vi.spyOn(computeApi, 'requestOnce').mockImplementation(
    (_type, input) =>
      new Promise((done) => {
        answers.push(() =>
          done(castQizheng(readQizhengRequest(input), { year: 2026, month: 6, day: 1 }) as never),
        )
      }),
  )
  return { answer: () => (answers.shift()!(), flushPromises()) }
}

test('a chart goes with the birth that it was cast for, and a late one never comes', async () => {
  const { answer } = server()
  const { vm, wrapper } = open()
  Object.assign(vm, client)
  await flushPromises()
  void vm.submit()
  await answer()
  expect(wrapper.text()).toContain('命宫 午宫 · 鹑火')
  // The AI page gets where everything stands, and the date of this very chart.
  expect(vm.getAiPanData()).toMatchObject({ dateStr: '1990-06-15 12:00', title: '七政四余 · 命宫午宫' })
  expect(JSON.stringify(vm.getAiPanData())).toContain('太阴：子宫，妻妾，危宿10.8度')

  vm.gender = 'female'
  await flushPromises()
  expect([vm.chart, vm.getAiPanData()]).toEqual([null, null])

  void vm.submit()
  vm.date = '1991-06-15'
  await answer()
  expect([vm.chart, vm.loading]).toEqual([null, false])
})

test('a client who was entered is seen by no other account, and is there again later', async () => {
  const { answer } = server()
  const { vm, run } = open()
  const birth = { ...client, gender: 'female', timeHint: '国庆没有记录出生时辰' }
  Object.assign(vm, birth)
  await flushPromises()
  void vm.submit()
  await answer()
  expect(vm.getAiPanData()).toMatchObject({ assumedTime: client.time })
  // Phones that know no other word find it here.
  expect(safeGet('qizheng_last_input')).toMatchObject({ gender: '女' })

  signInAs(2)
  run('onShow')
  await flushPromises()
  expect([vm.date, vm.timeHint, vm.place, vm.chart]).toEqual(['', '', null, null])
  expect(open().vm.date).toBe('')
  signInAs(1)
  const again = open().vm
  expect(again).toMatchObject(birth)
  // Noon stands for an hour that nobody told, and is nobody’s.
  expect(again.typedPerson.clock).toBeNull()
})

test('says what is missing, one thing after the other', async () => {
  const { vm, wrapper } = open()
  await vm.submit()
  await flushPromises()
  expect(wrapper.text()).toContain('请先选择出生日期与时辰')
  vm.date = client.date
  await flushPromises()
  expect(wrapper.text()).not.toContain('请先')
  await vm.submit()
  await flushPromises()
  expect(wrapper.text()).toContain('请先选择出生地点')
})

test('the birth that a guest has cast is there after his login, and with nobody else', async () => {
  openDeviceAt('http://localhost', memoryStorage())
  const { answer } = server()
  const { vm } = open()
  Object.assign(vm, client)
  await flushPromises()
  void vm.submit()
  await answer()
  signInAs(2)
  expect(open().vm).toMatchObject(client)
  signInAs(3)
  expect(open().vm.date).toBe('')
})
