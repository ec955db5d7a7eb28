import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { apiClient } from '@/services/api/cloud-adapter'
import { useUserStore } from '@/stores/user'
import { safeSet } from '@/utils/storage/safe-storage'
import CreatorCenterPage from './creator-center.vue'
import type { withdrawal } from './withdrawal'

const toast = vi.fn()
/** By action. A missing one fails, as without a network. */
let answers: Record<string, unknown>
const book = { id: 3, title: '奇门入门', price: 900, status: 'approved', sales_count: 3, earnings: 20.79 }
const post = { id: 8, title: '测事业', status: 'pending' }

beforeEach(() => {
  setActivePinia(createPinia())
  toast.mockReset()
  useFake(feedback, { toast })
  vi.spyOn(apiClient, 'callFunction').mockImplementation(async ({ data }) => {
    const answer = answers[data!.action!]
    const isThere = answer !== undefined
    return { result: { code: isThere ? 0 : -1, success: isThere, msg: '', data: answer ?? {} } }
  })
})
afterEach(() => vi.restoreAllMocks())

async function open() {
  const opened = openPage<InstanceType<typeof withdrawal>>(CreatorCenterPage)
  await flushPromises()
  return opened
}

test('works show what their buyers paid, and stay when half of them can’t be had', async () => {
  answers = {
    getMyPosts: { list: [{ ...post, created_at: '2027-03-01T08:00:00+08:00' }] },
    getMyBooks: { list: [{ ...book, created_at: '2027-03-02T08:00:00+08:00' }] },
  }
  const { wrapper, run } = await open()
  expect(wrapper.text()).toMatch(/收益暂时无法读取.*奇门入门\+¥20\.79.*已上架.*测事业.*待审核/)
  answers = { getMyPosts: { list: [{ ...post, status: 'published' }] } }
  run('onShow')
  await flushPromises()
  expect(wrapper.text()).toMatch(/部分作品未能更新.*奇门入门.*测事业.*已发布/)
})

const wishes = [
  ['9.99', '最低提现10元'],
  ['', '最低提现10元'],
  ['70.01', '可提现金额不足'],
] as const

test('two taps send one withdrawal of what is free, to the fen', async () => {
  answers = { getMyStats: { totalEarned: 100.1, pendingAmount: 69.3, withdrawnAmount: 30.1 }, withdraw: {} }
  const { vm } = await open()
  for (const [typed, words] of wishes) {
    vm.withdrawAmount = typed
    await vm.confirmWithdraw()
    expect(toast).toHaveBeenLastCalledWith(words)
  }
  vm.withdrawAmount = '70'
  await Promise.all([vm.confirmWithdraw(), vm.confirmWithdraw()])
  const sent = vi
    .mocked(apiClient.callFunction)
    .mock.calls.filter(([{ data }]) => data?.action === 'withdraw')
  expect(sent).toEqual([[{ name: 'commission', data: { action: 'withdraw', data: { amount: 70 } } }]])
})

test.each([
  ['without a phone he binds one first', '', [false, true]],
  ['with a phone he says how much', '13800138000', [true, false]],
])('an author asks for his money: %s', async (_, phone, opened) => {
  answers = { getMyStats: { totalEarned: 100, pendingAmount: 0, withdrawnAmount: 0 } }
  safeSet('access_token', 'token')
  useUserStore().setUserInfo({ phone })
  const { wrapper, vm } = await open()
  await wrapper
    .findAll('button')
    .find((each) => each.text() === '提现')!
    .trigger('click')
  expect([vm.showWithdraw, vm.showBindPhone]).toEqual(opened)
})
