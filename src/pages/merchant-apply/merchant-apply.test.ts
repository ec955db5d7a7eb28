import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openPage } from '../../../tests/support/open-page'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { apiClient } from '@/services/api/cloud-adapter'
import { safeSet } from '@/utils/storage/safe-storage'
import MerchantApplyPage from './merchant-apply.vue'

const toast = vi.fn()
const modal = vi.fn()
let status = ''
/** What the server does with an application, and whether its answer arrives. */
let isHeard = true
let application: object | undefined
const applications: unknown[] = []

beforeEach(() => {
  toast.mockReset()
  modal.mockReset().mockResolvedValue({ confirm: true, cancel: false })
  useFake(feedback, { toast, modal, showLoading() {}, hideLoading() {} })
  safeSet('access_token', 'token')
  Object.assign(applications, { length: 0 })
  status = ''
  isHeard = true
  application = undefined
  vi.spyOn(apiClient, 'callFunction').mockImplementation(async ({ data }) => {
    const isApplication = data!.action === 'apply'
    if (isApplication) {
      applications.push(data!.data)
      // Another phone of his has applied already.
      if (status === 'pending') return { result: { code: 400, success: false, msg: '正在审核中', data: {} } }
      status = 'pending'
    }
    const isThere = !isApplication || isHeard
    return { result: { code: isThere ? 0 : -1, success: isThere, msg: '', data: { status, application } } }
  })
})
afterEach(() => vi.restoreAllMocks())

async function fillIn() {
  const { vm } = openPage<InstanceType<typeof MerchantApplyPage>>(MerchantApplyPage)
  await flushPromises()
  Object.assign(vm.form, {
    shopName: ' 云溪阁 ',
    contactName: '王小明',
    contactPhone: '13800138000',
    category: 'book',
    categoryName: '书籍资料',
  })
  vm.agreed = true
  return vm
}

test('a picked licence is still there after a reload, and goes with the application', async () => {
  const upload = vi.spyOn(apiClient, 'uploadPicture').mockResolvedValue({ msg: '图片格式不支持' })
  const page = await fillIn()
  await page.onLicense(['blob:licence'])
  expect([toast.mock.lastCall, page.form.licenseImage]).toEqual([['图片格式不支持'], ''])
  upload.mockResolvedValue({ url: '/api/uploads/a.png' })
  await page.onLicense(['blob:licence'])
  await flushPromises()
  const { vm: again } = openPage<InstanceType<typeof MerchantApplyPage>>(MerchantApplyPage)
  await flushPromises()
  again.agreed = true
  await again.submitApply()
  expect(applications).toMatchObject([
    { shopName: '云溪阁', category: 'book', licenseImage: '/api/uploads/a.png' },
  ])
})

test('two taps apply once, and a lost answer is no failure', async () => {
  isHeard = false
  const page = await fillIn()
  await Promise.all([page.submitApply(), page.submitApply()])
  expect(applications).toHaveLength(1)
  expect(toast).not.toHaveBeenCalled()
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ title: '提交成功' }))
})

test('a refusal is no success, and loses nothing that was typed', async () => {
  const page = await fillIn()
  status = 'pending'
  await page.submitApply()
  expect(toast).toHaveBeenCalledWith('正在审核中')
  expect(modal).not.toHaveBeenCalled()
  expect(page.form.shopName).toBe(' 云溪阁 ')
  // After a reload too.
  status = ''
  const { vm } = openPage<InstanceType<typeof MerchantApplyPage>>(MerchantApplyPage)
  expect(vm.form).toMatchObject({ shopName: ' 云溪阁 ', categoryName: '书籍资料' })
  vm.onWorkGivenUp()
})

test('whoever was refused finds his application filled in, with its licence', async () => {
  status = 'rejected'
  application = {
    auditReason: '执照不清楚',
    form: { shopName: '云溪阁', contactName: '王小明', contactPhone: '13800138000', category: 'book' },
    licenseImage: '/api/uploads/a.png',
  }
  const upload = vi.spyOn(apiClient, 'uploadPicture')
  const { vm } = openPage<InstanceType<typeof MerchantApplyPage>>(MerchantApplyPage)
  await flushPromises()
  vm.agreed = true
  await vm.submitApply()
  expect(applications).toMatchObject([{ shopName: '云溪阁', licenseImage: '/api/uploads/a.png' }])
  expect(upload).not.toHaveBeenCalled()
})
