import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { failure } from '@/services/shop/pay-steps'
import { onePurchase } from './one-purchase'

test.each([
  ['nobody hears of a failure who has bought', -1, true, ['购买成功']],
  ['whoever hasn’t bought learns why', -1, false, ['网络请求失败']],
  ['whoever stopped hears nothing', -2, false, []],
])('after a lost answer the page looks first: %s', async (_, code, isBought, said) => {
  const toasts: unknown[] = []
  useFake(feedback, { toast: (text) => void toasts.push(typeof text === 'string' ? text : text.title) })
  const reload = vi.fn(async () => {
    expect(toasts).toEqual([])
  })
  const page = defineComponent({
    mixins: [onePurchase],
    methods: { reloadAfterPurchase: reload, hasBought: () => reload.mock.calls.length > 0 && isBought },
    render: () => null,
  })
  await mount(page).vm.purchase(() => Promise.reject(failure(code, '网络请求失败')), '购买成功')
  await flushPromises()
  expect(toasts).toEqual(said)
})
