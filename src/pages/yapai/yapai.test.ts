import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/yapai.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import Yapai from './yapai.vue'

let asked: string[]
let toasts: unknown[]
let isDown: boolean

const open = () => openPage<InstanceType<typeof Yapai>>(Yapai)
const records = () => getHistoryRecords('yapai_history')

beforeEach(() => {
  asked = []
  toasts = []
  isDown = false
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.endsWith('/yapai')) return { status: 404, body: { success: false, msg: '' } }
      asked.push((body as { action: string }).action)
      if (isDown) return { status: 400, body: { success: false, msg: '牌局已散' } }
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
  useFake(feedback, {
    toast: (text: unknown) => void toasts.push(text),
    hideLoading: () => {},
    modal: async () => ({ confirm: false }) as never,
  })
  vi.spyOn(pages, 'open').mockImplementation(() => {})
})

async function castThree(vm: ReturnType<typeof open>['vm']) {
  await vm.startDominoDivine()
  for (let draw = 1; draw < 3; draw += 1) await vm.confirmRound()
  await vm.confirmRound()
}

test('three draws make one record, and the next question begins with a first draw', async () => {
  const { vm, run } = open()
  vi.mocked(pages.open).mockImplementation(() => run('onHide'))
  await vm.startDominoDivine()
  expect([asked.length, toasts]).toEqual([0, ['请先输入所问事项']])
  vm.question = ' 货能到吗 '
  await vm.$nextTick()
  await castThree(vm)
  // A second tap while the page opens.
  vm.saveAndGoToResult()
  expect(asked).toEqual(['shuffle', 'shuffle', 'shuffle'])
  expect(records()).toHaveLength(1)
  expect(records()[0]).toMatchObject({ question: '货能到吗', matter: '货能到吗' })
  run('onShow')
  expect([vm.round, vm.isComplete, vm.question]).toEqual([1, false, ' 货能到吗 '])
  await castThree(vm)
  expect(asked).toHaveLength(6)
})

test.each([
  ['a typo mended after two draws keeps both', '问工作', false, 2],
  ['another question begins with a first draw', '问婚事', true, 1],
])('%s, once the user has said which it is', async (_, question, confirm, draws) => {
  const ask = vi.fn(async () => ({ confirm, cancel: !confirm }))
  useFake(feedback, { modal: ask })
  const { vm } = open()
  vm.question = '问工做'
  await vm.startDominoDivine()
  await vm.confirmRound()
  vm.showTilesModal = false
  vm.question = question
  await vm.$nextTick()
  expect(vm.drawn).toBe(2)
  await vm.startDominoDivine()
  expect([ask.mock.calls.length, vm.drawn]).toEqual([1, draws])
})

test('a draw that failed can be drawn again, and the ones before it stay', async () => {
  const { vm } = open()
  vm.question = '问工作'
  await vm.$nextTick()
  await vm.startDominoDivine()
  const [first] = vm.results
  isDown = true
  await vm.confirmRound()
  expect([vm.round, vm.showTilesModal, vm.results[1]!.code]).toEqual([2, false, 0])
  isDown = false
  await vm.startDominoDivine()
  expect([vm.showTilesModal, vm.results[0], vm.results[1]!.code > 0]).toEqual([true, first, true])
})

test('numbers that nobody said make no figure', async () => {
  const { vm } = open()
  Object.assign(vm, { question: '问工作', method: 'flex1', flexInput1: 15 })
  await vm.$nextTick()
  await vm.calculateFlex1()
  expect([asked, toasts]).toEqual([[], ['请报出三个数字']])
  Object.assign(vm, { flexInput2: 149, flexInput3: 4773 })
  await vm.$nextTick()
  await vm.calculateFlex1()
  expect(vm.results.map(({ level }) => level)).toEqual(['下下', '中下', '中平'])
  vm.flexInput3 = 4774
  await vm.$nextTick()
  expect(vm.isComplete).toBe(false)
})
