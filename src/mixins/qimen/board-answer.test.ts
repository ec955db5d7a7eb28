import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { boardAnswer } from './board-answer'
import { readQimenCast } from './cast'
import { mainBoard } from './page'

const page = defineComponent({
  mixins: [...mainBoard, boardAnswer],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render: () => null,
})

let server: ReturnType<typeof serveQimen>

const timesAsked = () => server.sent.filter(({ url }) => url.endsWith('-detail')).length

async function open(more = {}) {
  const { vm } = openPage<InstanceType<typeof page>>(page, {
    year: '2027',
    month: '1',
    day: '5',
    hour: '15',
    minute: '20',
    matter: '手机丢了能找回吗',
    ...more,
  })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  return vm
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  server = serveQimen()
})

test('a board comes with its answer, and another hour with its own', async () => {
  const vm = await open()
  await vi.waitFor(() => expect(vm.boardAnswer?.verdict).toMatch(/找/))
  expect(vm.answerMarks).toEqual({ 6: '你', 3: '物' })
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(17))
  // Never the former board's answer beside this one.
  expect(vm.answerMarks).not.toEqual({ 6: '你', 3: '物' })
  await vi.waitFor(() => expect(vm.boardAnswer).not.toBeNull())
})

test('a changed question is asked once it is written, and without one there is no answer', async () => {
  const vm = await open()
  await vi.waitFor(() => expect(vm.boardAnswer).not.toBeNull())
  const before = timesAsked()
  for (const matter of ['面', '面试', '面试能过吗']) {
    vm.onMatterInput(matter)
    await vm.$nextTick()
  }
  await vi.waitFor(() => expect(vm.boardAnswer?.kind).toBe('工作'))
  expect(timesAsked()).toBe(before + 1)
  vm.onMatterInput('')
  await vm.$nextTick()
  expect([vm.boardAnswer, vm.isAnswerable]).toEqual([null, false])
})

test('the plate of a life answers nothing', async () => {
  const vm = await open({ panMode: '命盘' })
  await vm.$nextTick()
  expect([vm.boardAnswer, vm.isAnswerable, timesAsked()]).toEqual([null, false, 0])
})
