import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { memoryStorage } from '@/host/fakes'
import { storage } from '@/host/storage'
import { apiClient } from '@/services/api/cloud-adapter'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import ProductForm from './components/product-form.vue'
import MerchantProductsPage from './merchant-products.vue'

const toast = vi.fn()
const stored = () =>
  safeGet<{ id: string; image: string; price: number; sales: number }[]>('merchant_products', [])

beforeEach(() => {
  toast.mockReset()
  useFake(storage, memoryStorage())
  useFake(feedback, { toast, modal: async () => ({ confirm: true, cancel: false }) })
})
afterEach(() => vi.restoreAllMocks())

async function open(query = {}) {
  const { wrapper } = openPage(MerchantProductsPage, query)
  await flushPromises()
  const form = wrapper.getComponent(ProductForm).vm
  return {
    wrapper,
    form,
    async save(fields: Partial<typeof form.form>) {
      Object.assign(form.form, fields)
      await form.onSave()
      await flushPromises()
    },
  }
}

test('a product keeps the address of its picture, and nothing is stored while the server has none', async () => {
  const upload = vi.spyOn(apiClient, 'uploadPicture').mockResolvedValue({ msg: '图片格式不支持' })
  const { save, form } = await open({ action: 'add' })
  await save({ name: '罗盘', price: '268.5', images: ['blob:picked'] })
  expect(toast).toHaveBeenLastCalledWith('图片格式不支持')
  expect(stored()).toEqual([])
  expect(form.form.name).toBe('罗盘')

  upload.mockResolvedValue({ url: '/api/uploads/a.png' })
  await save({})
  expect(stored()).toMatchObject([{ name: '罗盘', price: 268.5, image: '/api/uploads/a.png', sales: 0 }])
})

test('a full device takes no product, and the page says so and keeps the form', async () => {
  const { save, wrapper } = await open({ action: 'add' })
  useFake(storage, memoryStorage(0))
  await save({ name: '罗盘', price: '1' })
  expect(toast).toHaveBeenCalledTimes(1)
  expect(toast).toHaveBeenCalledWith('保存失败，设备空间可能不足')
  expect(wrapper.getComponent(ProductForm).props('show')).toBe(true)
})

const badPrices = ['', '1.2.3', '9.999', '-1']
test('a price is money', async () => {
  const { save } = await open({ action: 'add' })
  for (const price of badPrices) {
    await save({ name: '罗盘', price })
    expect(toast, price).toHaveBeenLastCalledWith('请输入正确的价格')
  }
  expect(stored()).toEqual([])
})

test('the example of older versions goes, and a product of the same id stays', async () => {
  const example = { id: 'p3', name: '八字入门教程', sales: 156 }
  safeSet('merchant_products', [example, { id: 'p4', name: '铜钱' }])
  await open()
  expect(stored().map(({ id }) => id)).toEqual(['p4'])
  safeSet('merchant_products', [{ ...example, sales: 157 }])
  await open()
  expect(stored()).toHaveLength(1)
})
