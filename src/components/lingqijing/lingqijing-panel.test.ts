import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/lingqijing.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { mergePageHooks } from '@/page-hooks'
import { getHistoryRecords } from '@/utils/records/history-storage'
import LingqijingPanel from './lingqijing-panel.vue'

interface Asked {
  mode: string
  seed?: string
}

let asked: Asked[]
let isDown: boolean

const openPanel = () => mount(LingqijingPanel, { global: { plugins: [mergePageHooks] } }).vm
const records = () => getHistoryRecords('lingqijing_history')

beforeEach(() => {
  asked = []
  isDown = false
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      asked.push(body as Asked)
      if (isDown) return { status: 400, body: { success: false, msg: '起局失败' } }
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  useFake(feedback, {
    toast: () => {},
    hideLoading: () => {},
    modal: async () => ({ confirm: false }) as never,
  })
  vi.spyOn(pages, 'open')
    .mockReset()
    .mockImplementation(() => {})
})

test('each question is a throw of its own, also the same one from the same form', async () => {
  const vm = openPanel()
  vm.matter = '  能不能出手 '
  await vm.startDivination()
  vm.isCasting = false
  await vm.startDivination()
  const [first, second] = asked
  expect(first!.seed).toMatch(/^LQJ-[0-9a-z]+-[0-9a-z]{6}$/)
  expect(second!.seed).not.toBe(first!.seed)
  expect(records().map(({ seed, matter }) => [seed, matter])).toEqual([
    [second!.seed, '能不能出手'],
    [first!.seed, '能不能出手'],
  ])
})

test('only a failed throw is repeated with its seed, and another question never gets it', async () => {
  const vm = openPanel()
  vm.matter = '问工作'
  await vm.$nextTick()
  isDown = true
  await vm.startDivination()
  expect([records().length, vm.isCasting]).toEqual([0, false])
  isDown = false
  await vm.startDivination()
  vm.isCasting = false
  isDown = true
  await vm.startDivination()
  vm.matter = '问婚事'
  await vm.$nextTick()
  isDown = false
  await vm.startDivination()
  const [failed, repeated, lost, other] = asked.map(({ seed }) => seed)
  expect(repeated).toBe(failed)
  expect(new Set([repeated, lost, other]).size).toBe(3)
})

test('pieces that the user counted himself are kept as counts', async () => {
  const vm = openPanel()
  Object.assign(vm, { method: 'manual', manualUpper: 3, manualMiddle: 2, manualLower: 0 })
  await vm.startDivination()
  expect(asked).toEqual([{ mode: 'manual', upper: 3, middle: 2, lower: 0 }])
  expect(records()[0]).toMatchObject({
    method: 'manual',
    seed: '',
    upper: 3,
    middle: 2,
    lower: 0,
    patternCode: '320',
  })
})

test('a panel that is gone opens nothing any more', async () => {
  const panel = mount(LingqijingPanel, { global: { plugins: [mergePageHooks] } })
  const isCast = panel.vm.startDivination()
  panel.unmount()
  await isCast
  expect(pages.open).not.toHaveBeenCalled()
})
