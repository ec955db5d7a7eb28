import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { supportNeeded } from '@contracts/account/account'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import BindPhoneSheet from './bind-phone-sheet.vue'

test('the customer service is offered where it alone can help, until something else is typed', async () => {
  setActivePinia(createPinia())
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {} })
  const refusal = (code: number, msg: string) => ({ status: 400, body: { code, success: false, msg } })
  useFake(http, scriptedHttp(refusal(400, '验证码不对'), refusal(supportNeeded, '这个账号已有手机号')))
  const { vm } = mount(BindPhoneSheet, { props: { visible: true }, attachTo: document.body })
  Object.assign(vm, { phone: '13800138000', code: '123456' })
  const isOffered = () => document.body.textContent.includes('联系客服')
  await vm.submit()
  expect([vm.errorMessage, isOffered()]).toEqual(['验证码不对', false])
  await vm.submit()
  expect([vm.errorMessage, isOffered()]).toEqual(['这个账号已有手机号', true])
  vm.phone = '13800138001'
  await vm.$nextTick()
  await vm.$nextTick()
  expect(isOffered()).toBe(false)
})
