import type { VipReportForm } from '@contracts/life-report'
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { keepDraft } from '@/utils/storage/form-drafts'
import { captureSession, safeSet } from '@/utils/storage/safe-storage'
import { compute } from '../../../server/compute/calendar.ts'
import { picked, type Told } from '../../../tests/support/picked'
import { reportDraft } from './report-form'
import VipBirthForm from './vip-birth-form.vue'

let toasts: unknown[] = []
beforeEach(() => {
  toasts = []
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: (text) => void toasts.push(text), hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, {} as never) },
    })),
  )
  safeSet('access_token', 'a')
})

const member: Told = {
  name: '周晓岚',
  birthYear: 1990,
  birthMonth: 5,
  birthDay: 6,
  birthHour: 23,
  birthMinute: 30,
  calendarType: 'lunar',
  birthPlace: '成都市',
}

async function sentFor(changes: Told): Promise<VipReportForm | undefined> {
  const form = mount(VipBirthForm)
  form.vm.lifeContext = { debt: 'pressure' }
  form.vm.onMemberSelected(picked({ ...member, ...changes }))
  await vi.waitFor(() => expect(form.vm.calendarLoading).toBe(false))
  form.vm.submit()
  return form.emitted<[VipReportForm]>('submit')?.[0]?.[0]
}

const hours: [hour: number | null, minute: number | null, hourIdx: number][] = [
  [23, 30, 1],
  [0, 10, 1],
  [1, 0, 2],
  [22, 59, 12],
  [null, null, 0],
]
test.each(hours)(
  'a birth at %s:%s is sent by the clock, and as double hour %s',
  async (hour, minute, hourIdx) =>
    expect(await sentFor({ birthHour: hour, birthMinute: minute })).toMatchObject({ hour, minute, hourIdx }),
)

test('a person brings his place, and leaves nothing of the one before', async () => {
  const sent = await sentFor({})
  expect(sent).toMatchObject({ name: '周晓岚', gender: 'female', city: '成都市', lifeContext: {} })
  expect(await sentFor({ birthDay: null })).toBeUndefined()
  expect(toasts).toEqual(expect.arrayContaining(['该成员未填出生日期，请手动选择', '请选择出生时间']))
})

// Its summers were others than those of a 东区 elsewhere.
test('a district goes along with its city', async () =>
  expect(await sentFor({ birthPlace: '香港东区' })).toMatchObject({ city: '香港东区', longitude: 114.23 }))

test('the switch for summer time shows where clocks were ahead', async () => {
  const summer = {
    birthYear: 1988,
    birthMonth: 7,
    birthDay: 1,
    birthHour: 9,
    birthMinute: 20,
    birthPlace: '',
  }
  const { vm } = mount(VipBirthForm)
  vm.onMemberSelected(picked({ ...member, ...summer }))
  await vi.waitFor(() => expect(vm.summerAhead).toBe(60))
  vm.isStandardTime = true
  // His people keep what the clock showed.
  expect(vm.typedPerson).toMatchObject({ clock: { hour: 10, minute: 20 }, clockIs: 'shown' })
  vm.onCity({ name: '香港', longitude: 114.17, latitude: 22.28 })
  await vi.waitFor(() => expect(vm.summerAhead).toBe(0))
})

test('a birth that an older version kept on the phone still stands in the form', () => {
  const older = {
    name: '周晓岚',
    gender: 'female',
    date: { year: 1988, month: 7, day: 1 },
    time: { hour: 9, minute: 20 },
    unknownTime: false,
    birthSelected: true,
    dateDisplay: '公历 1988-07-01',
    calendarType: 'solar',
    summerAhead: 60,
    dstNoAdjust: true,
    city: null,
    place: '李家村',
    lifeContext: { debt: 'pressure' },
  }
  keepDraft(reportDraft, captureSession().account, { start: '', form: older })
  const form = mount(VipBirthForm)
  form.vm.submit()
  expect(form.emitted<[VipReportForm]>('submit')?.[0]?.[0]).toMatchObject({
    name: '周晓岚',
    year: 1988,
    hour: 9,
    minute: 20,
    city: '李家村',
    dstNoAdjust: true,
    lifeContext: { debt: 'pressure' },
  })
})
