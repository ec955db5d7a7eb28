import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { compute as calendar } from '../../../server/compute/calendar'
import { compute as names } from '../../../server/compute/naming'
import type { Call } from '../../../server/frame/call'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { naming } from './naming'

const page = defineComponent({
  mixins: [naming],
  onLoad() {
    Object.assign(this, { surname: '王', birthClock: '1990-05-06 08:30' })
    void this.loadNames()
  },
  render: () => null,
})

test('a retry after the first request failed brings the names too', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  let isDown = true
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (isDown) return { status: 500, body: {} }
      const compute = url.endsWith('calendar') ? calendar : names
      const data: unknown = await compute(body as never, {} as Call)
      return { body: { success: true, data: JSON.parse(JSON.stringify(data)) as unknown } }
    }),
  )
  const { vm } = openPage<InstanceType<typeof page>>(page)
  await vi.waitFor(() => expect(vm.calendarError).not.toBe(''))
  isDown = false
  vm.retryCalendar()
  await vi.waitFor(() => expect(vm.nameList.length).toBeGreaterThan(10))
  expect(vm.loading).toBe(false)
})
