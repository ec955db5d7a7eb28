import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { apiClient } from '@/services/api/cloud-adapter'
import { safeSet } from '@/utils/storage/safe-storage'
import BookDetailPage from './book-detail.vue'

const toast = vi.fn()
const asked = vi.fn()
/** As the server has it now. */
let price: number
let isOnline: boolean
let offers: unknown[]
let funds: { balance: number; refunding: number }
/** The server has sold it, and its answer gets lost. */
let losesAnswer: boolean
let isPurchased: boolean

beforeEach(() => {
  price = 9.9
  isOnline = true
  offers = []
  funds = { balance: 50, refunding: 0 }
  losesAnswer = isPurchased = false
  toast.mockReset()
  asked.mockReset()
  safeSet('access_token', 'token')
  useFake(feedback, {
    toast,
    modal: async ({ content }) => (asked(content), { confirm: true, cancel: false }),
  })
  vi.spyOn(apiClient, 'callFunction').mockImplementation(async ({ data }) => {
    const answer = (code: number, msg = '', found: object = {}) => ({
      result: { code, success: code === 0, msg, data: found },
    })
    if (!isOnline) return answer(-1, '网络请求失败')
    if (data!.action === 'getMemberInfo') return answer(0, '', funds)
    if (data!.action === 'getDetail') return answer(0, '', { id: 7, title: '滴天髓讲义', price, isPurchased })
    const offered = (data!.data as { price: number }).price
    offers.push(offered)
    isPurchased = offered >= price
    if (losesAnswer) return answer(-1, '网络请求失败')
    return offered < price
      ? answer(1, '价格已变动，请刷新后重试')
      : answer(0, '', { downloadUrl: 'https://files.example/7' })
  })
})
afterEach(() => vi.restoreAllMocks())

async function open() {
  const { wrapper, run } = openPage(BookDetailPage, { id: '7' })
  await flushPromises()
  const buy = async () => {
    await wrapper
      .findAll('button')
      .find((each) => each.text().includes('立即购买'))!
      .trigger('click')
    await flushPromises()
  }
  return { wrapper, run, buy }
}

test('a book costs what its page showed: a price that rose meanwhile is refused, and shown', async () => {
  const { wrapper, buy } = await open()
  price = 990
  await buy()
  expect(asked).toHaveBeenLastCalledWith(
    '确认购买《滴天髓讲义》吗？\n价格 ¥9.9，从余额支付\n可用余额 ¥50.00\n付费后不支持退款',
  )
  expect(offers).toEqual([9.9])
  expect(toast).toHaveBeenLastCalledWith('价格已变动，请刷新后重试')
  expect(wrapper.text()).toContain('立即购买 ¥990')
})

test('whoever has too little is told what is free, and led to his balance', async () => {
  funds = { balance: 50, refunding: 45 }
  const openPageAt = vi.spyOn(pages, 'open').mockReturnValue()
  const { buy } = await open()
  await buy()
  expect(asked.mock.calls).toEqual([['余额不足，可用 ¥5.00，另有 ¥45.00 正在退回']])
  expect(openPageAt).toHaveBeenCalledWith('/pages/wallet/wallet')
  expect(offers).toEqual([])
})

test('a book whose answer got lost is bought all the same, and nothing else is said', async () => {
  losesAnswer = true
  const { wrapper, buy } = await open()
  await buy()
  expect(toast.mock.calls).toEqual([[{ title: '购买成功', icon: 'success' }]])
  expect(wrapper.text()).toContain('查看下载信息')
})

test('whoever has left the page is asked nothing more', async () => {
  const { run, buy } = await open()
  const bought = buy()
  run('onUnload')
  await bought
  expect(asked).not.toHaveBeenCalled()
  expect(offers).toEqual([])
})

test('a guest logs in before anything is asked or sent', async () => {
  safeSet('access_token', '')
  const switchTab = vi.spyOn(pages, 'switchTab').mockReturnValue()
  const { buy } = await open()
  await buy()
  expect(toast).toHaveBeenLastCalledWith('请先登录')
  await vi.waitFor(() => expect(switchTab).toHaveBeenCalledWith('/pages/profile/profile'))
  expect(asked).not.toHaveBeenCalled()
  expect(offers).toEqual([])
})

test('without a network the book stands, and nothing is called gone', async () => {
  const { wrapper, run } = await open()
  isOnline = false
  run('onShow')
  await flushPromises()
  expect(wrapper.text()).toContain('滴天髓讲义')
  expect((await open()).wrapper.text()).toMatch(/加载失败(?!.*下架)/)
})
