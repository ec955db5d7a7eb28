import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { openPage } from '../../tests/support/open-page'
import { oneCast } from './one-cast'

const Form = defineComponent({ mixins: [oneCast], render: () => null })
const openForm = () => openPage<InstanceType<typeof Form>>(Form)
const toast = vi.fn()

beforeEach(() => {
  toast.mockReset()
  useFake(feedback, { toast })
})

test('a second tap casts nothing until the chart has covered the form, or couldn’t open', async () => {
  const { vm } = openForm()
  const cast = vi.fn(async () => true)
  await Promise.all([vm.castOnce(cast), vm.castOnce(cast)])
  await vm.castOnce(cast)
  expect([cast.mock.calls.length, vm.isCasting]).toEqual([1, true])
  vm.isCasting = false
  await vm.castOnce(async () => false)
  expect(vm.isCasting).toBe(false)
})

test('a failure is told and can be tried again, but not by a cast that a newer one has overtaken', async () => {
  const { vm } = openForm()
  let fail = (_: Error) => {}
  const late = vm.castOnce(() => new Promise((_, reject) => (fail = reject)))
  vm.isCasting = false
  const newer = vm.castOnce(() => new Promise(() => {}))
  fail(new Error('起局失败'))
  await late
  expect([vm.isCasting, toast.mock.calls]).toEqual([true, []])
  vm.isCasting = false
  await vm.castOnce(() => Promise.reject(new Error('起局失败')))
  expect([vm.isCasting, toast.mock.calls]).toEqual([false, [['起局失败']]])
  void newer
})
