import { assumedTimeOf } from '@contracts/records/assumed-time'
import { beforeEach, expect, test, vi } from 'vitest'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { getHistoryRecords, saveHistoryRecord } from '@/utils/records/history-storage'
import { shenshuAnswer, shenshuVerdicts } from '../../../tests/support/no-rule-answers.ts'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import { noInputs, paramsOf } from './inputs'
import ShenshuResultPage from './shenshu-result.vue'
import ShenshuPage from './shenshu.vue'

const refusal = { success: false, code: 404, error: '生肖神数算法完善中，暂未开放' }

let asked: { url: string; body: { params?: object; options?: object } }[]
let hasRule: boolean
const toast = vi.fn()
const opened = vi.spyOn(pages, 'open')
const records = () => getHistoryRecords('shenshuHistory')

beforeEach(() => {
  asked = []
  hasRule = true
  toast.mockReset()
  opened.mockReset()
  useFake(storage, memoryStorage())
  useFake(feedback, { toast, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.includes('/shenshu/'))
        return { body: { success: true, data: await calendar(body as never, {} as never) } }
      asked.push({ url, body: body as object })
      const data = url.endsWith('/qigua') ? shenshuAnswer : shenshuVerdicts
      return { body: hasRule ? { success: true, data } : refusal }
    }),
  )
})

const openForm = (query = {}) => openPage<InstanceType<typeof ShenshuPage>>(ShenshuPage, query).vm

const inputs = [
  ['baoshu', { nums: ['3', '', '15', '７'] }, { numbers: [3, 7] }],
  ['baoshu', {}, ['报入数字', '请至少报1个数(1-12)']],
  ['huanjing', { observations: ['', '0', ''] }, { observations: [0] }],
  ['huanjing', {}, ['物象数', '请输入至少一个物象数']],
  ['dishi', { fromDir: 2 }, ['坐向', '请选择来向和坐向']],
  ['zhuzhai', { menPos: 5 }, { menPos: 5, zhuPos: 0, zaoPos: 0 }],
  ['shijian', {}, { hour: 23, minute: 5 }],
] as const
for (const [method, typed, sent] of inputs)
  test(`${method} with ${JSON.stringify(typed)} sends ${JSON.stringify(sent)}`, () => {
    const now = { year: 2027, month: 1, day: 1, hour: 23, minute: 5 }
    expect(paramsOf(method, { ...noInputs(), ...structuredClone(typed) } as never, now)).toEqual(sent)
  })

test('a birth in January counts to the lunar year before, now and when its record is cast again', async () => {
  const form = openForm()
  form.matter = '问财'
  const birth = { birthYear: 1990, birthMonth: 1, birthDay: 15, birthHour: 8, birthMinute: 0 }
  form.onMemberSelected(picked({ ...birth, name: '林女士', calendarType: 'lunar' }))
  await form.doQiGua()
  // The 19th of the twelfth month of 己巳.
  const params = { yearZhi: '巳', lunarMonth: 12, lunarDay: 19, hour: 5 }
  expect(records()).toMatchObject([{ matter: '问财', gender: 2, method: 'renshi', params, birthYear: 1990 }])

  const again = openForm({ recentId: String(records()[0]!.id), recentKey: 'shenshuHistory' })
  await again.doQiGua()
  expect(asked.map(({ body }) => body.params)).toEqual([params, params])
  // His hour is as well known as it was.
  expect(assumedTimeOf(records()[0]!)).toBeUndefined()

  const { searchParams } = new URL(opened.mock.lastCall![0], location.href)
  const { vm, wrapper } = openPage<InstanceType<typeof ShenshuResultPage>>(ShenshuResultPage, {
    data: encodeURIComponent(searchParams.get('data')!),
  })
  await vi.waitFor(() => expect(wrapper.text()).toContain('样例：断语三。'))
  expect(wrapper.findAll('.verdicts li')).toHaveLength(2)
  expect(asked.at(-1)!.body.options).toEqual({ gender: 2, category: 'all', birthYear: 1990 })
  expect(vm.historyRecordId).toBe(String(records()[0]!.id))
})

test('an earlier cast brings its own inputs alone', () => {
  saveHistoryRecord('shenshuHistory', {
    id: 7,
    method: 'zhuzhai',
    params: { menPos: 3, zhuPos: 0, zaoPos: 0 },
  })
  const form = openForm()
  form.form.zaoPos = 9
  form.openRecord({ ...records()[0]!, storageKey: 'shenshuHistory' })
  expect([form.activeMethod, form.form.menPos, form.form.zaoPos]).toEqual(['zhuzhai', 3, 0])
})

test('what the server refuses is told once, neither kept nor opened', async () => {
  hasRule = false
  const form = openForm()
  form.form.nums = ['3', '7', '', '']
  await form.doQiGua()
  expect(toast.mock.calls).toEqual([[refusal.error]])
  expect([records(), opened.mock.calls, form.loading]).toEqual([[], [], false])
})

for (const data of ['', '{"guaResult":', '{"guaResult":{"xiantian":"3"}}'])
  test(`an address with ${data || 'nothing'} shows no chart and leads back`, () => {
    const leave = vi.spyOn(pages, 'backAfter').mockReset()
    const { wrapper } = openPage(ShenshuResultPage, { data: encodeURIComponent(data) })
    expect([wrapper.text(), leave.mock.calls.length, asked]).toEqual(['暂无数据', 1, []])
  })
