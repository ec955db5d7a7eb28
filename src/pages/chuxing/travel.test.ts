import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute } from '../../../server/compute/calendar.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { openPage } from '../../../tests/support/open-page'
import { travel } from './travel'

const page = defineComponent({ mixins: [travel], render: () => null })

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, {} as never) },
    })),
  )
})

test('a chosen double hour stays while a refresh is under way and on another day, each with its own case', async () => {
  const { vm, run } = openPage<InstanceType<typeof page>>(page)
  await vi.waitFor(() => expect(vm.shichenList).toHaveLength(12))
  const other = vm.currentShichen === '酉' ? 3 : 9
  const { zhi } = vm.shichenList[other]!
  vm.savedCaseId = 5
  vm.autoTimeRefresh()
  vm.showDetail(other)
  await vm.onCalendarSelect({ year: 2024, month: 2, day: 10 })
  expect([vm.currentShichen, vm.currentResult.zhi, vm.selectedDate]).toEqual([zhi, zhi, '2024年2月10日'])
  expect(vm.savedCaseId).toBeNull()
  expect(vm.getAiPanData().dateStr).toBe(`2024年2月10日 ${zhi}时`)
  run('onUnload')
})

test('a day that is chosen late in the evening is judged by its own hours', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 1, 8, 23, 30) })
  const { vm, run } = openPage<InstanceType<typeof page>>(page)
  await vi.waitFor(() => expect(vm.shichenList).toHaveLength(12))
  vm.showDetail(4)
  // 辰 is still to come: tomorrow morning.
  expect(vm.dateStr).toBe('2024年2月9日 辰时')
  await vm.onCalendarSelect({ year: 2024, month: 2, day: 10 })
  // New Year's Day of 2024 was a 甲辰 day.
  expect([vm.selectedDate, vm.ganzhiDay, vm.currentShichen]).toEqual(['2024年2月10日', '甲辰', '辰'])
  run('onUnload')
  vi.useRealTimers()
})
