import { asRecord, text } from '@contracts/read'
import { defineComponent } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http } from '@/host/http'
import { openDeviceAt, signInAs } from '../../tests/support/device'
import { openPage } from '../../tests/support/open-page'
import { makeRemoteResultMixin } from './remote-result'

const readSign = (answer: unknown) => text(asRecord(answer), 'sign')

/** A page for the sign that was drawn. */
const Sign = defineComponent({
  mixins: [makeRemoteResultMixin('sukuyo', ({ seed }) => ({ action: 'draw', seed }), readSign)],
  render: () => null,
})

let asked: unknown[]
let answers: ((answer: ScriptedAnswer) => void)[]
const found = (sign?: string): ScriptedAnswer => ({ body: { success: true, data: { sign } } })
const settled = () => new Promise((done) => setTimeout(done))

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  asked = []
  answers = []
  useFake(
    http,
    scriptedHttp(({ body }) => {
      asked.push(body)
      return new Promise((answer) => answers.push(answer))
    }),
  )
})

const open = () => openPage<InstanceType<typeof Sign>>(Sign, { seed: 'abc' })

test('the page shows the answer to what its address asks, and only the newest', async () => {
  const { vm } = open()
  expect([asked, vm.resultLoading]).toEqual([[{ action: 'draw', seed: 'abc' }], true])
  void vm.retryRemoteResult()
  answers[1]!(found('大通'))
  await vi.waitFor(() => expect(vm.result).toBe('大通'))
  answers[0]!(found('渐泰'))
  await settled()
  expect([vm.result, vm.resultLoading, vm.resultError]).toEqual(['大通', false, ''])
})

test('half an answer can be asked for again, a refusal stands', async () => {
  const { vm } = open()
  answers[0]!(found())
  await vi.waitFor(() => expect(vm.resultError).toBe('结果数据不完整，请重试'))
  expect(vm.isResultRefused).toBe(false)
  void vm.retryRemoteResult()
  expect(vm.resultError).toBe('')
  answers[1]!({ status: 400, body: { success: false, msg: '此法算法完善中，暂未开放' } })
  await vi.waitFor(() => expect(vm.resultError).toBe('此法算法完善中，暂未开放'))
  expect(vm.isResultRefused).toBe(true)
})

test('whoever signs in behind the page gets an answer of his own', async () => {
  const { vm, run } = open()
  answers[0]!(found('大通'))
  await vi.waitFor(() => expect(vm.result).toBe('大通'))
  signInAs(2)
  run('onShow')
  expect(vm.result).toBeNull()
  answers[1]!(found('渐泰'))
  await vi.waitFor(() => expect(vm.result).toBe('渐泰'))
})
