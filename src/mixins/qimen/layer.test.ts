import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { pause } from '@/utils/pause'
import { openDeviceAt } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { qimenJobRunnerMixin } from './jobs'
import { qimenLayer } from './layer'

const base = defineComponent({ data: () => ({ isOn: false, hour: 9 }) })

const page = defineComponent({
  mixins: [
    base,
    qimenJobRunnerMixin,
    qimenLayer({
      name: 'told',
      type: 'qimen-calendar',
      request: ({ isOn, hour }: { isOn: boolean; hour: number }) => (isOn ? { hour } : null),
      read: (answer) => (answer as { hour: number }).hour,
      empty: () => 0,
    }),
  ],
  render: () => null,
})

const open = () => openPage<InstanceType<typeof page>>(page)

/** Answers the hour that it was asked for, the earlier ones later. */
const serve = () =>
  useFake(
    http,
    scriptedHttp(async ({ body }: HttpRequest) => {
      const { hour } = body as { hour: number }
      await pause(60 - 3 * hour)
      return { body: { success: true, data: { hour } } }
    }),
  )

beforeEach(() => {
  openDeviceAt('http://localhost')
  serve()
})

test('a layer follows the chart, and shows nothing of a former one', async () => {
  const { vm } = open()
  vm.isOn = true
  await vi.waitFor(() => expect(vm.told).toBe(9))
  for (const hour of [11, 13, 15]) {
    vm.hour = hour
    await vm.$nextTick()
    expect(vm.told).toBe(0)
  }
  await pause(80)
  expect(vm.told).toBe(15)
  vm.isOn = false
  await vm.$nextTick()
  expect(vm.told).toBe(0)
})

test('what failed is asked again by a tap', async () => {
  useFake(http, scriptedHttp({ status: 400, body: { success: false, msg: '' } }))
  const { vm } = open()
  vm.hour = 17
  vm.isOn = true
  await vi.waitFor(() => expect(vm.guishenError).toBe(true))
  serve()
  await vm.retryGuishen()
  expect([vm.told, vm.guishenError]).toEqual([17, false])
})
