import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { keepFormOfPage } from '@/utils/account/form-over-login'
import type { DateTimePick } from '@/utils/dates/date-time-pick'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import PersonalSettings from './personal-settings.vue'
import { saveBodyOf } from './profile-form'

beforeEach(() => {
  setActivePinia(createPinia())
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(
    http,
    scriptedHttp(() => new Promise(() => {})),
  )
})

const pick = (day: number, hour: number, minute: number, isDateAlone = false) =>
  ({ year: 1990, month: 5, day, hour, minute, isDateAlone }) as DateTimePick

test('one’s own birth is saved as it was told, and an hour that nobody knows stays unknown', () => {
  const { vm } = openPage<InstanceType<typeof PersonalSettings>>(PersonalSettings)
  vm.onDateConfirm(pick(6, 23, 30))
  const born = { birth_year: 1990, birth_month: 5, birth_day: 6 }
  expect(saveBodyOf(vm.changes)).toMatchObject({ ...born, birth_hour_num: 23, birth_minute: 30 })

  vm.onHourUnknown(true)
  expect(saveBodyOf(vm.changes)).toMatchObject({ ...born, birth_hour_num: null, birth_minute: null })
  vm.onDateConfirm(pick(7, 12, 0, true))
  expect(saveBodyOf(vm.changes)).toMatchObject({ ...born, birth_day: 7, birth_hour_num: null })

  // Whoever takes 时辰不详 back has the hour that he told, also when it isn't saved yet.
  vm.onHourUnknown(false)
  expect(saveBodyOf(vm.changes)).toMatchObject({ birth_day: 7, birth_hour_num: 23, birth_minute: 30 })
})

test('whoever never told the hour of his birth is asked for it when he takes 时辰不详 back', () => {
  const { vm } = openPage<InstanceType<typeof PersonalSettings>>(PersonalSettings)
  vm.onDateConfirm(pick(7, 12, 0, true))
  vm.onHourUnknown(false)
  expect(vm.showBirthSheet).toBe(true)
  expect(vm.born.clock).toBeNull()
  vm.onDateConfirm(pick(7, 8, 5))
  expect(saveBodyOf(vm.changes)).toMatchObject({ birth_hour_num: 8, birth_minute: 5 })
})

test('whoever has been logged out meanwhile is led to log in, whatever the server calls it', async () => {
  const toast = vi.fn()
  useFake(feedback, { toast })
  const { vm } = openPage<InstanceType<typeof PersonalSettings>>(PersonalSettings)
  useFake(http, scriptedHttp({ status: 401, body: { code: 401, success: false, msg: '请先登录' } }))
  vm.change({ avatar: 'avatar-02' })
  await vm.saveProfile()
  expect(toast.mock.calls.flat()).toEqual(['登录已失效，请重新登录'])
})

test('noon that an older version took for an hour nobody told isn’t saved as the hour', () => {
  const page = { route: 'settings', options: {} } as OpenPage
  vi.spyOn(pages, 'of').mockReturnValue(page)
  const changes = { name: '周舟', birthYear: 1990, birthMonth: 5, birthDay: 6, birthHour: 12, birthMinute: 0 }
  keepFormOfPage(page, '1', { changes, isTimeAssumed: true })
  const { vm } = openPage<InstanceType<typeof PersonalSettings>>(PersonalSettings)
  const saved = { nick_name: '周舟', birth_day: 6, birth_hour_num: null, birth_minute: null }
  expect(saveBodyOf(vm.changes)).toMatchObject(saved)
})
