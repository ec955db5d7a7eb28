import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { keepFormOfPage } from '@/utils/account/form-over-login'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import MemberEdit from './member-edit.vue'
import { formOf } from './member-form'

test.each([
  [true, null],
  [undefined, { hour: 12, minute: 0 }],
])('noon in a form that waited on the phone (taken for an hour nobody told: %s)', (isTimeAssumed, clock) => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(
    http,
    scriptedHttp(() => new Promise(() => {})),
  )
  const page = { route: 'member', options: {} } as OpenPage
  vi.spyOn(pages, 'of').mockReturnValue(page)
  const date = { year: 1988, month: 7, day: 3 }
  const born = { date, clock: { hour: 12, minute: 0 }, calendar: 'solar', place: '' }
  keepFormOfPage(page, '1', { form: { ...formOf(), name: '周舟', born }, isTimeAssumed })
  const { vm } = openPage<InstanceType<typeof MemberEdit>>(MemberEdit)
  expect(vm.form).toMatchObject({ name: '周舟', born: { date, clock } })
})
