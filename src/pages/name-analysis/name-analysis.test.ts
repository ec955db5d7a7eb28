import { beforeEach, expect, test, vi } from 'vitest'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute } from '../../../server/compute/nameAnalysis.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import NameAnalysisPage from './name-analysis.vue'

let sent: Record<string, unknown>[]
let toasts: unknown[]
/** Analyses wait here until a test lets them go. */
let held: (() => void)[] | null

beforeEach(() => {
  sent = []
  toasts = []
  held = null
  useFake(storage, memoryStorage())
  vi.spyOn(pages, 'prepare').mockReturnValue()
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      const isAnalysis = url.endsWith('nameAnalysis')
      if (isAnalysis) sent.push(body as never)
      if (isAnalysis && held) await new Promise<void>((done) => held!.push(done))
      const data = await (isAnalysis ? compute : calendar)(body as never, {} as never)
      return { body: { success: true, data } }
    }),
  )
  useFake(feedback, { toast: (told: unknown) => void toasts.push(told) } as never)
})

const open = (query: Record<string, string>) =>
  openPage<InstanceType<typeof NameAnalysisPage>>(NameAnalysisPage, query).vm

const girl = { name: '李静', timestamp: '0', birthClock: '1988-07-01 12:30', gender: 'female' }

test('a girl from the pages of 取名 is analysed as one, at the hour that they corrected', async () => {
  const vm = open(girl)
  await vi.waitFor(() => expect(vm.result).not.toBeNull())
  // In the summers of 1986 to 1991 clocks were an hour ahead: 12:30 stands already without it.
  expect(sent[0]).toMatchObject({ gender: 'female', yearZhi: '辰', basic: { timeZhi: '午' }, birthMonth: 7 })
  expect(vm.getAiPanData()).toMatchObject({ name: '李静', gender: '女' })
})

test.each([
  // 立春 of 2024 was at 16:27.
  ['2024-02-04 16:20', '卯'],
  ['2024-02-04 16:40', '辰'],
])('the animal of %s goes by the minute', async (birthClock, yearZhi) => {
  const vm = open({ ...girl, birthClock })
  await vi.waitFor(() => expect(vm.result).not.toBeNull())
  expect(sent[0]!.yearZhi).toBe(yearZhi)
})

test('what was said of one name never stands under another', async () => {
  held = []
  const vm = open({ ...girl, name: '李宁' })
  await vi.waitFor(() => expect(held).toHaveLength(1))
  vm.fullName = '李安'
  const second = vm.startAnalysis()
  await vi.waitFor(() => expect(held).toHaveLength(2))
  held[1]!()
  await second
  held[0]!()
  await new Promise((done) => setTimeout(done, 20))
  expect([vm.asked!.name, vm.result!.sound!.charDetails[1]!.char]).toEqual(['李安', '安'])
  vm.gender = 'male'
  expect([vm.result, vm.getAiPanData()]).toEqual([null, null])
})

test('what is missing is asked for', async () => {
  const vm = open({ name: '李静' })
  await vm.startAnalysis()
  vm.fullName = 'Li 静'
  await vm.startAnalysis()
  expect(toasts).toEqual(['请选择出生时间', '请输入2-6个中文姓名'])
  expect(sent).toEqual([])
})

test('a person with a foreign name brings the birth alone', () => {
  const vm = open({ name: '李静' })
  const member = { name: 'Anna', birthYear: 1990, birthMonth: 5, birthDay: 6, birthHour: 8 }
  vm.onPersonPicked(picked({ ...member, birthMinute: 5 }))
  expect([vm.fullName, vm.gender, vm.birthTime]).toEqual([
    '李静',
    'female',
    expect.stringContaining('1990年5月6日'),
  ])
  expect(toasts.at(-1)).toMatchObject({ title: expect.stringContaining('英文字母') })
})
