import { mount } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { newLoginNeeded } from '@contracts/account/account'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { openDeviceAt, signInAs } from '../../../../tests/support/device'
import FirstPasswordPanel from './first-password-panel.vue'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {} })
})

const refusals = [
  ['stays open after a refusal that another password may mend', 400, undefined],
  ['makes way for the login that is needed first', newLoginNeeded, [[]]],
] as const
for (const [name, code, closed] of refusals)
  test(`the dialog for a first password ${name}`, async () => {
    useFake(http, scriptedHttp({ status: 400, body: { code, success: false, msg: '没有保存' } }))
    const panel = mount(FirstPasswordPanel, { props: { show: true } })
    Object.assign(panel.vm, { newPwd: 'horse 9 staple', confirmPwd: 'horse 9 staple' })
    await panel.vm.submitSetPassword()
    expect(panel.emitted('close')).toEqual(closed)
  })
