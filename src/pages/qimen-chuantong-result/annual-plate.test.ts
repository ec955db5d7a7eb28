import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { readQimenCast } from '@/mixins/qimen/cast'
import { lifePlate } from '@/mixins/qimen/life-plate'
import { mainBoard } from '@/mixins/qimen/page'
import { traditionalParamsKey } from '@/utils/methods/qimen-cast'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { annualPlate } from './annual-plate'

const page = defineComponent({ mixins: [...mainBoard, lifePlate, annualPlate], render: () => null })

let said: unknown[]

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  said = []
  useFake(feedback, { toast: (words) => void said.push(words), hideLoading: () => {} })
})

/** All else is the server's own answer. */
function answerAnnual(answer: { status: number; body: object }) {
  const server = serveQimen()
  const request: typeof server.request = (asked) =>
    asked.url.endsWith('qimen-nianju') ? Promise.resolve({ headers: {}, ...answer }) : server.request(asked)
  useFake(http, { ...server, request })
}

async function openChart() {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const moment = { year: '2026', month: '9', day: '4', hour: '9', minute: '5', panType: 'feipan' }
  void vm.beginCast(readQimenCast(moment, traditionalParamsKey)!)
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return vm
}

const moment = { year: 1990, month: 5, day: 6, hour: 7, minute: 0, sunAhead: 0 }
const birth = { ...moment, gender: '女', memberName: '小满' } as const

test('流年局 asks whose year it is, and shows the chart that the server names with the gods of that year', async () => {
  const at = { year: 1990, month: 5, day: 9, hour: 7, minute: 0 }
  const data = { at, gods: { 1: '符' }, targetYear: 2026, age: 37, facts: [{ role: '年干', stem: '丙' }] }
  answerAnnual({ status: 200, body: { success: true, data } })
  const vm = await openChart()
  vm.doLiunian()
  await vi.waitFor(() => expect(vm.showMingpanModal).toBe(true))
  expect(said).toEqual(['先录入命主出生时间'])
  await vm.onMingpanCast({ ...birth })
  await vi.waitFor(() => expect(vm.showLiunian).toBe(true))
  expect(vm.liunianData).toMatchObject({ moment: at, name: '小满', targetYear: 2026 })
  expect(vm.liunianData!.palaces.find(({ id }) => id === 1)!.god).toBe('符')
  expect(vm.liunianData!.chartInfo.panType).toBe('飞盘')
})

test('where the server can’t cast it, nobody has to enter a birth to learn that', async () => {
  answerAnnual({ status: 400, body: { success: false, msg: '暂不能排盘' } })
  const vm = await openChart()
  vm.doLiunian()
  await vi.waitFor(() => expect(said).toEqual(['暂不能排盘']))
  expect([vm.showMingpanModal, vm.showLiunian]).toEqual([false, false])
})
