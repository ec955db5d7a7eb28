import { beforeEach, expect, test, vi } from 'vitest'
import type { MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readQimenCast } from '@/mixins/qimen/cast'
import { traditionalParamsKey } from '@/utils/methods/qimen-cast'
import { saveHistoryRecord } from '@/utils/records/history-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import { serveQimen } from '../../../tests/support/qimen-server'
import { casting } from './casting'

const page = defineComponent({ mixins: [casting], render: () => null })
type Form = InstanceType<typeof page>

const open = vi.spyOn(pages, 'open').mockImplementation(() => {})

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  serveQimen()
  open.mockClear()
})

/** What the result page reads from the address that was opened last. */
const openedCast = () => {
  const query = Object.fromEntries(new URLSearchParams(open.mock.lastCall![0].split('?')[1]))
  const { historyStorageKey: list, historyRecordId: id } = query
  return { ...readQimenCast(query, traditionalParamsKey)!, list, id }
}

const nine: MinuteDate = { year: 2026, month: 9, day: 4, hour: 9, minute: 5 }

const casts: [Partial<Form>, Partial<ReturnType<typeof openedCast>>][] = [
  [
    { panMethod: 'feipan', feiGongMode: '阴阳皆顺', qiJu: 'chaibu', gender: 'female', birthYearText: '1990' },
    {
      panType: 'feipan',
      feiGongMode: '阴阳皆顺',
      qiJu: 'chaibu',
      gender: '女',
      birthYear: 1990,
      list: 'qimenChuantongHistory',
      consultMode: '远测',
    },
  ],
  [
    { panMethod: 'zhuanpan', qiJu: 'custom', customJu: '阳遁三局', jiGong: 'yangGenYinKun', anGan: 'dipan' },
    { panType: 'zhuanpan', qiJu: 'custom', customJu: '阳遁三局', jiGong: 'yangGenYinKun', anGan: 'dipan' },
  ],
  [
    { panMethod: 'maoshan', jiGong: 'yangGenYinKun', birthYearText: '1990' },
    // Its form doesn't ask for the birth year.
    { schoolType: 'maoshan', jiGong: 'yangGenYinKun', birthYear: null, list: 'maoshanQimenHistory' },
  ],
  [{ panMethod: 'mingfa' }, { schoolType: 'mingfa', panType: 'feipan', list: 'mingfaQimenHistory' }],
]
test.each(casts)('a cast opens as it was made, and so does its record: %o', async (form, cast) => {
  const { vm } = openPage<Form>(page)
  await vm.loadQimenInputMeta()
  vm.onCastAt(nine)
  await vm.doPaipan()
  vm.isCasting = false
  Object.assign(vm, form)
  await vm.doPaipan()
  const fresh = openedCast()
  expect(fresh).toMatchObject({ ...nine, ...cast })
  vm.openRecord(
    vm.historyList.find(({ id, storageKey }) => String(id) === fresh.id && storageKey === fresh.list)!,
  )
  expect(openedCast()).toEqual(fresh)
})

test('a typed 年命 waits for its pillar instead of missing on the board', async () => {
  // Its answers are in nobody's memory yet.
  openDeviceAt('http://elsewhere.localhost')
  signInAs(1)
  const offline = scriptedHttp(async () => ({ status: 503, body: { success: false, msg: '请稍后再试' } }))
  useFake(http, offline)
  const { vm } = openPage<Form>(page)
  await vm.loadQimenInputMeta()
  vm.birthYearText = '1990'
  const modal = vi.fn(async () => ({ confirm: false, cancel: true }))
  useFake(feedback, { modal, toast: () => {}, hideLoading: () => {} })
  await vm.doPaipan()
  expect([modal.mock.calls.length, vm.isCasting, vm.historyList.length]).toEqual([1, false, 0])
  modal.mockImplementation(async () => {
    serveQimen()
    return { confirm: true, cancel: false }
  })
  await vm.doPaipan()
  expect(openedCast()).toMatchObject({ birthYear: 1990, birthYearGanzhi: '庚午' })
})

test('a ju that was taken back leaves that of the moment', async () => {
  const { vm } = openPage<Form>(page)
  vm.onQiJu('custom')
  await vm.doPaipan()
  expect(open).not.toHaveBeenCalled()
  vm.onCustomJu('')
  await vm.doPaipan()
  expect(openedCast()).toMatchObject({ qiJu: 'zhirun', customJu: '' })
})

test('by the sun, nothing is cast without a city', async () => {
  const { vm } = openPage<Form>(page)
  vm.castBySun(true)
  await vm.doPaipan()
  expect([open.mock.calls.length, vm.historyList.length, vm.castCityAsked]).toEqual([0, 0, 1])
})

test('whoever asks next in the same minute doesn’t get the question of the client before him', async () => {
  const { vm } = openPage<Form>(page)
  vm.onCastAt(nine)
  await vm.doPaipan()
  const [first] = vm.historyList
  // Typed on the board.
  saveHistoryRecord('qimenChuantongHistory', { ...first, matter: '求财' })
  vm.isCasting = false
  await vm.doPaipan()
  expect(openedCast().matter).toBe('')
  expect(openedCast().id).not.toBe(String(first!.id))
})

test.each(['maoshan', 'mingfa'] as const)('a woman who was picked stays one by %s', async (panMethod) => {
  const { vm } = openPage<Form>(page)
  const birth = { birthYear: 1992, birthMonth: 5, birthDay: 1, birthHour: 8, birthMinute: 30 }
  vm.onMemberSelected(picked({ ...birth }))
  vm.panMethod = panMethod
  await vm.doPaipan()
  // Her luck cycles open with the chart and run by her sex.
  expect(openedCast()).toMatchObject({ fromGroup: true, gender: '女' })
})

test('a question after that of a person is no birth of his, and has no birth year once it is emptied', async () => {
  const { vm } = openPage<Form>(page)
  const birth = { birthYear: 1992, birthMonth: 5, birthDay: 1, birthHour: 8, birthMinute: 30 }
  vm.onMemberSelected(picked({ ...birth }))
  await vm.doPaipan()
  vm.isCasting = false
  expect(openedCast()).toMatchObject({ fromGroup: true, year: 1992, birthYear: 1992 })
  vm.onCastAt(nine)
  vm.birthYearText = ''
  await vm.doPaipan()
  expect(openedCast()).toMatchObject({ fromGroup: false, year: 2026, birthYear: null })
})

// 立春 of 1985 came on 4 February; the clocks of the summer of 1988 were an hour ahead.
test.each([
  [{ birthYear: 1985, birthMonth: 1, birthDay: 15, birthHour: 10 }, '1984', '1985年1月15日 10时30分'],
  [{ birthYear: 1988, birthMonth: 7, birthDay: 2, birthHour: 0 }, '1988', '1988年7月1日 23时30分'],
])('a birth has the year and the hour of the person’s other charts: %o', async (birth, year, moment) => {
  const { vm } = openPage<Form>(page)
  vm.onMemberSelected(picked({ birthMinute: 30, ...birth }))
  await vi.waitFor(() => expect([vm.birthYearText, vm.castAtText]).toEqual([year, moment]))
  expect(vm.fromGroup).toBe(true)
})

test('the 年命 of who was picked stays when he asks about now, but not for the next one', async () => {
  const { vm } = openPage<Form>(page)
  const birth = { birthYear: 1992, birthMonth: 5, birthDay: 1, birthHour: 8, birthMinute: 30 }
  vm.onMemberSelected(picked({ ...birth }))
  vm.castNow()
  expect(vm.birthYear).toBe(1992)
  vm.onMemberSelected(picked({ name: '阿丘', gender: 1 }))
  expect(vm.birthYear).toBeNull()
})

test('of a person who was picked before nothing stays under the next one’s name', async () => {
  const { vm } = openPage<Form>(page)
  const birth = { birthYear: 1992, birthMonth: 5, birthDay: 1, birthHour: null, birthMinute: null }
  vm.onMemberSelected(picked(birth))
  expect([vm.fromGroup, vm.isHourAssumed]).toEqual([true, true])
  vm.onMemberSelected(picked({ name: '阿丘', gender: 1 }))
  await vm.doPaipan()
  const now = { year: new Date().getFullYear(), birthYear: null }
  expect(openedCast()).toMatchObject({ matter: '阿丘', fromGroup: false, ...now })
})

test.each([
  ['taigong', 'tgInputError'],
  ['feigong', 'fgInputError'],
] as const)(
  'a method whose rule is lacking (%s) says so when it is picked, and leaves no record',
  async (panMethod, error) => {
    const refusal = '暂不能排盘'
    useFake(
      http,
      scriptedHttp(async () => ({ status: 400, body: { success: false, msg: refusal } })),
    )
    const { vm } = openPage<Form>(page)
    vm.panMethod = panMethod
    await vi.waitFor(() => expect(vm[error]).toBe(refusal))
    await vm.doPaipan()
    expect([vm[error], vm.historyList.length, open.mock.calls.length]).toEqual([refusal, 0, 0])
    // The button works again.
    expect(vm.isCasting).toBe(false)
  },
)
