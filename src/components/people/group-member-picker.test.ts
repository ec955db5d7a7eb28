import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pages, type NavigationOptions } from '@/host/pages'
import { apiClient, type ApiResult } from '@/services/api/cloud-adapter'
import { clearPickerCache } from '@/services/people/people'
import { signInAs } from '../../../tests/support/device'
import GroupMemberPicker from './group-member-picker.vue'

const born = { birth_year: 1990, birth_month: 5, birth_day: 6 }
const member = (id: number, name: string) => ({ id, group_id: 1, name, gender: 2, ...born })
const family = { groups: [{ id: 1, name: '家人' }], members: [member(5, '母亲'), member(6, '女儿')] }

const answer = (data: unknown): ApiResult => ({ result: { code: 0, success: true, msg: '', data } })
const failure: ApiResult = { result: { code: -1, success: false, msg: '网络请求失败', data: {} } }

const callFunction = vi.spyOn(apiClient, 'callFunction')
const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
const sheet = () => document.body.textContent
const tap = (words: string) =>
  [...document.querySelectorAll('button')].find((each) => each.textContent.includes(words))!.click()

let picker: ReturnType<typeof mount<typeof GroupMemberPicker>>

beforeEach(() => {
  signInAs(1)
  clearPickerCache()
  vi.clearAllMocks()
  picker = mount(GroupMemberPicker, { attachTo: document.body })
})
afterEach(() => picker.unmount())

async function reopen() {
  await picker.setProps({ show: false })
  await picker.setProps({ show: true })
}

test('the people of the last time are there at once, but never another account’s', async () => {
  callFunction.mockResolvedValueOnce(answer(family))
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('母亲'))
  callFunction.mockReturnValue(new Promise(() => {}))
  await reopen()
  expect(sheet()).toContain('母亲')
  signInAs(2)
  await reopen()
  expect(sheet()).not.toContain('母亲')
})

test('a failed load says so, keeps what was known and makes no group', async () => {
  callFunction.mockResolvedValue(failure)
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('网络请求失败'))
  tap('新建成员')
  expect(callFunction.mock.calls.map(([{ data }]) => data!.action)).toEqual(['getPickerData'])
  callFunction.mockResolvedValue(answer(family))
  tap('重试')
  await vi.waitFor(() => expect(sheet()).toContain('母亲'))
  callFunction.mockResolvedValue(failure)
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('网络请求失败'))
  expect(sheet()).toContain('母亲')
})

test('somebody who was added from the picker is selected when he has been saved', async () => {
  callFunction.mockResolvedValue(answer(family))
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('母亲'))
  tap('新建成员')
  await vi.waitFor(() => expect(open).toHaveBeenCalled())
  const [url, { events }] = open.mock.calls[0] as [string, Required<NavigationOptions>]
  expect(url).toBe('/pages/group/member-edit?groupId=1&groupName=%E5%AE%B6%E4%BA%BA')
  expect(picker.emitted('close')).toHaveLength(1)
  await picker.setProps({ show: false })
  callFunction.mockResolvedValue(answer({ ...family, members: [...family.members, member(7, '外孙')] }))
  events.onMemberCreated!({ id: 7 } as never)
  await vi.waitFor(() => expect(picker.emitted('select')).toMatchObject([[{ id: 7, name: '外孙' }]]))
})

test('whoever stands in the form is taken over anew when he was corrected, nobody else', async () => {
  callFunction.mockResolvedValue(answer(family))
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('母亲'))
  tap('母亲')
  document.querySelectorAll<HTMLElement>('[aria-label*=编辑]')[0]!.click()
  const [, { events }] = open.mock.lastCall as [string, Required<NavigationOptions>]
  clearPickerCache()
  callFunction.mockResolvedValue(
    answer({ ...family, members: [{ ...member(5, '母亲'), birth_year: 1961 }, member(6, '女儿')] }),
  )
  events.onMemberChanged!({ id: 6 } as never)
  events.onMemberChanged!({ id: 5 } as never)
  await vi.waitFor(() =>
    expect(picker.emitted('select')).toMatchObject([
      [{ date: { year: 1990 } }],
      [{ id: 5, date: { year: 1961 } }],
    ]),
  )
})

test('several are ticked in their order, from two up to the limit, and stay ticked while one of them is edited', async () => {
  callFunction.mockResolvedValue(answer({ ...family, members: [...family.members, member(7, '外孙')] }))
  await picker.setProps({ most: 2, ticked: [7, 99] })
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('已选 1 / 2 人'))
  tap('使用这1人')
  expect(picker.emitted('choose')).toBeUndefined()
  for (const name of ['母亲', '女儿']) tap(name)
  await vi.waitFor(() => expect(sheet()).toContain('已选 2 / 2 人'))
  document.querySelector<HTMLElement>('[aria-label=编辑母亲]')!.click()
  await reopen()
  await vi.waitFor(() => expect(sheet()).toContain('使用这2人'))
  tap('使用这2人')
  expect(picker.emitted('choose')).toMatchObject([[[{ name: '外孙' }, { name: '母亲' }]]])
})
