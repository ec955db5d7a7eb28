import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { DateTimePick } from '@/components/moments/datetime-picker-modal.vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { emptyMingpanForm, keepMingpanRecord, type MingpanForm } from '@/utils/methods/qimen-births'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { serveQimen } from '../../../tests/support/qimen-server'
import { picked } from '../../../tests/support/picked'
import LifePlateDialog from './life-plate-dialog.vue'

const modal = vi.fn(async () => ({ confirm: true, cancel: false }))

let dialog: ReturnType<typeof mount<typeof LifePlateDialog>>

const tap = (words: string) =>
  [...document.querySelectorAll('button')].find((each) => each.textContent.includes(words))!.click()

/** The births that were handed over to be cast, once there are so many. */
async function castBirths(count: number): Promise<MingpanForm[]> {
  await vi.waitFor(() => expect(dialog.emitted('cast') ?? []).toHaveLength(count))
  return (dialog.emitted('cast') as [MingpanForm][]).map(([form]) => form)
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
  useFake(feedback, { toast: () => {}, hideLoading: () => {}, modal })
  dialog = mount(LifePlateDialog, {
    props: { show: true, form: emptyMingpanForm() },
    attachTo: document.body,
  })
})
afterEach(() => dialog.unmount())

const summer = { year: 1988, month: 7, day: 1, hour: 11, minute: 20 }

test('a summer clock loses its hour when it is entered, and never again', async () => {
  dialog.vm.onPick({ ...summer, displayText: '', calendarType: 'solar' } as DateTimePick)
  tap('开始排盘')
  const [entered] = await castBirths(1)
  expect(entered).toMatchObject({ ...summer, hour: 10 })

  keepMingpanRecord(entered!, '1988年7月01日 10时20分')
  tap('排盘记录')
  await dialog.vm.$nextTick()
  tap('未命名')
  await dialog.vm.onCast()
  for (const again of (await castBirths(3)).slice(1)) expect(again).toEqual(entered)
})

test('a birth by the sun stays one until another moment is chosen', async () => {
  const bySun: MingpanForm = {
    ...summer,
    year: 2024,
    sunAhead: -143,
    zoneAhead: 0,
    gender: '女',
    memberName: '阿西',
  }
  await dialog.setProps({ show: false })
  await dialog.setProps({ show: true, form: bySun })
  await dialog.vm.onCast()
  dialog.vm.onPick({ ...summer, year: 2025, displayText: '', calendarType: 'solar' } as DateTimePick)
  await dialog.vm.onCast()
  expect(await castBirths(2)).toEqual([bySun, { ...bySun, year: 2025, sunAhead: 0 }])
})

test('a person born before all lists of years keeps his year', async () => {
  const born = { birthYear: 1898, birthMonth: 3, birthDay: 5, birthHour: 0, birthMinute: 35 }
  dialog.vm.onMember(picked({ name: '周先生', gender: 1, ...born }))
  tap('开始排盘')
  const [form] = await castBirths(1)
  expect(form).toEqual({
    year: 1898,
    month: 3,
    day: 5,
    hour: 0,
    minute: 35,
    sunAhead: 0,
    zoneAhead: 0,
    gender: '男',
    memberName: '周先生',
  })
})

test('nobody is cast for the present by mistake', () => {
  tap('开始排盘')
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ content: '请先选择出生日期' }))
  expect(dialog.emitted('cast')).toBeUndefined()
})
