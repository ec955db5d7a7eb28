import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute as display } from '../../../server/compute/liuyao-display.ts'
import { compute as shensha } from '../../../server/compute/liuyao-shensha.ts'
import { compute as liuyao } from '../../../server/compute/liuyao.ts'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { momentOf, stepping, wayOf } from './stepping'

const lines = { yaoList: ['⚊', '--', '--', '--', '--', '--'], yaoMark: ['', '', '', '', '×', ''] }
const kept = { yaoData: { ...lines, yaoList: ['—', '--', '--', '--', '--', '--'] } }
const nums = { num1: 7, num2: 1, num3: 6 }

test.each([
  ['the moment decides a cast by time anew', { originalMethod: 'time' }, { method: 'time', nums: null }],
  ['numbers stay', { originalMethod: 'manual', originalNums: nums }, { method: 'manual', nums: [7, 1, 6] }],
  ['lost numbers leave the lines', { originalMethod: 'manual', originalNums: { num1: 7 } }, kept],
  ['coins aren’t thrown again', { originalMethod: 'yao' }, kept],
])('in another hour %s', (_, cast, way) => expect(wayOf({ ...lines, ...cast })).toEqual(way))

test('an old cast has its minute beside the date', () => {
  const dateInfo = { year: 2024, month: 2, day: 4, hour: 16 }
  expect(momentOf({ dateInfo, currentMinute: '28' })).toMatchObject({ ...dateInfo, minute: 28 })
  expect(momentOf({ dateInfo: { year: 2024, month: 2 } })).toBeNull()
})

test('what is typed while the next hour is on its way stays', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const page = defineComponent({ mixins: [stepping], render: () => null })
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const computes = { calendar, liuyao, 'liuyao-display': display, 'liuyao-shensha': shensha }
  const server = scriptedHttp(async ({ url, body }) => {
    const type = url.split('/').at(-1) as keyof typeof computes
    if (type === 'liuyao-display' && vm.hasChart) vm.occupy = '求财，何时到手'
    return { body: { success: true, data: await computes[type](body as never, {} as never) } }
  })
  useFake(http, server)
  const dateInfo = { year: 2024, month: 4, day: 21, hour: 9, minute: 30 }
  await vm.initData({ ...lines, dateInfo, dayGanZhi: '乙卯', occupy: '求财' })
  expect(vm.occupy).toBe('求财')
  await vm.shiftHour(1)
  expect([vm.hourGanZhi, vm.occupy]).toEqual(['壬午', '求财，何时到手'])
  await vi.waitFor(() => expect(vm.liuyaoShenshaExt).not.toBeNull())
})
