import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { readAstrologyChartRequest, readAstrologyCompareRequest } from '@contracts/astrology'
import { castChart } from '../../../server/methods/astrology/cast.ts'
import { comparePeople } from '../../../server/methods/astrology/compare.ts'
import DatetimePickerModal, { type DateTimePick } from '@/components/moments/datetime-picker-modal.vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http, HttpFailure, type HttpRequest } from '@/host/http'
import { birthOfTexts } from '@/utils/people/birth'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import { takeChart } from '../ai-chat/intake'
import Astrology from './astrology.vue'
import { dayText, placeAt, starMomentOf } from './births'

// The folder's own reader takes the address of a file, and in a browser's environment there is none.
vi.mock('../../../server/frame/modules.ts', () => ({
  loadModules: async () =>
    Object.entries(import.meta.glob('../../../server/methods/astrology/types/*.ts', { eager: true })).map(
      ([path, module]) => [/([\w-]+)\.ts$/.exec(path)![1], module],
    ),
}))

type Page = InstanceType<typeof Astrology>

const yes: ScriptedAnswer = { body: { code: 0, data: { astrology: true } } }
const offline = new HttpFailure('no answer', 'network')

/** What the server says about the page itself, and whether its charts come. */
let visibility: ScriptedAnswer
let isOnline: boolean
/** Answers wait here while somebody holds them back. */
let held: (() => void)[] | null

async function answer({ url, body }: HttpRequest): Promise<ScriptedAnswer> {
  if (url.endsWith('tool-visibility')) return visibility
  if (!isOnline) return offline
  if (held) await new Promise<void>((done) => held!.push(done))
  if (url.endsWith('/time')) return { body: { code: 0, data: { ambiguous: false } } }
  const data = url.endsWith('/compare')
    ? comparePeople(readAstrologyCompareRequest(body))
    : castChart(readAstrologyChartRequest(body))
  return { body: { code: 0, data: JSON.parse(JSON.stringify(data)) } }
}

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  useFake(http, scriptedHttp(answer))
  visibility = yes
  isOnline = true
  held = null
})

const open = () => openPage<Page>(Astrology)
const shownDates = ({ stars }: Page) => stars?.layers.map(({ chart }) => chart.moment.date)
const beijing = { placeLabel: '北京市', latitude: 39.9, longitude: 116.4, timezone: 'Asia/Shanghai' }
const born = (date: string, time = '08:30') => starMomentOf(date, time, beijing)
const on = (date: string, time = '') => {
  const { clock, ...day } = birthOfTexts(date, time)
  return clock ? { ...day, clock } : day
}

/** Somebody in the user's groups, born on the day of his id. */
const pick = (id: number, name: string, birthHour: number | null) =>
  picked({
    id,
    name,
    birthYear: 1962,
    birthMonth: 11,
    birthDay: id,
    birthHour,
    birthMinute: birthHour && 0,
    birthPlace: '北京市',
  })

async function openWithPair() {
  const page = open()
  await vi.waitFor(() => expect(page.vm.loading).toBe(false))
  page.vm.onBirth(born('1985-03-12'))
  page.vm.setCompareMode(true)
  const [, second] = page.vm.participants
  page.vm.onParticipant({ ...second!, ...born('1990-07-01'), name: '李思雨' })
  await vi.waitFor(() => expect(shownDates(page.vm)).toEqual(['1985-03-12', '1990-07-01']))
  return page
}

test('once open, the page outlives a lost network and a broken gateway; only a clear no closes it', async () => {
  const { vm, wrapper } = await openWithPair()
  for (const trouble of [offline, { status: 502, body: 'Bad' }]) {
    visibility = trouble
    await vm.checkVisibility()
    expect(wrapper.text()).toContain('李思雨')
  }
  visibility = { body: { code: 0, data: { astrology: false } } }
  await vm.checkVisibility()
  expect(wrapper.text()).toBe('星盘暂未开放，请稍后再来。重新加载')
})

test('of three people a couple is told by their roles, and the others are what was chosen', async () => {
  const { vm } = await openWithPair()
  expect(vm.relations).toEqual(['couple'])
  vm.setRelation('friend')
  expect(vm.relations).toEqual(['friend'])
  vm.addParticipant()
  const [first, second, third] = vm.participants
  vm.onParticipant({ ...first!, role: 'self' })
  vm.onParticipant({ ...second!, role: '妻子' })
  vm.onParticipant({ ...third!, ...born('1988-02-03'), name: '阿丘' })
  vm.setRelation('work')
  await vi.waitFor(() => expect(vm.compared?.pairs).toHaveLength(3))
  expect(vm.compared!.pairs.map(({ relation }) => relation)).toEqual(['couple', 'work', 'work'])
})

test('typed births are there again after the page was left, but not for another account', async () => {
  const { run, wrapper } = await openWithPair()
  run('onUnload')
  wrapper.unmount()
  const again = open()
  expect(again.vm.participants.map(dayText)).toEqual(['1985-03-12', '1990-07-01'])
  signInAs(2)
  again.run('onShow')
  expect([again.vm.participants, again.vm.isExample]).toEqual([[], true])
  await vi.waitFor(() => expect(shownDates(again.vm)).toEqual(['1990-06-15']))
  again.run('onUnload')
  signInAs(1)
  expect(open().vm.participants).toEqual([])
})

test('another birth takes the chart away at once, and a late answer never stands below it', async () => {
  const { vm } = open()
  await vi.waitFor(() => expect(vm.stars).not.toBeNull())
  held = []
  vm.onBirth(born('1985-03-12'))
  await flushPromises()
  expect([vm.stars, vm.getAiPanData()]).toEqual([null, null])
  vm.onBirth(born('2001-12-24'))
  await flushPromises()
  const [first, ...rest] = held.splice(0)
  for (const release of rest) release()
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['2001-12-24']))
  first!()
  await flushPromises()
  expect(shownDates(vm)).toEqual(['2001-12-24'])
})

test('the second of two equal hours is forgotten with the date', async () => {
  const { vm, wrapper } = open()
  await vi.waitFor(() => expect(vm.enabled).toBe(true))
  vm.onBirth({ ...born('1989-09-17', '01:30'), occurrence: 'later' })
  await flushPromises()
  const pick = { year: 1988, month: 9, day: 11, hour: 1, minute: 30, isDateAlone: false }
  wrapper.getComponent(DatetimePickerModal).vm.$emit('confirm', pick as DateTimePick)
  expect(vm.birth).toMatchObject({ ...on('1988-09-11'), occurrence: 'earlier' })
})

test.each([
  [true, false, '12:00'],
  [false, true, undefined],
])('a date typed alone: %s, so houses are read: %s', async (isDateAlone, areRead, assumedTime) => {
  const { vm, wrapper } = open()
  vm.onBirth(born('1989-09-17', '01:30'))
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['1989-09-17']))
  const pick = { year: 1988, month: 9, day: 12, hour: 12, minute: 0, isDateAlone }
  wrapper.getComponent(DatetimePickerModal).vm.$emit('confirm', pick as DateTimePick)
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['1988-09-12']))
  expect(/第\d+宫/.test(JSON.stringify(vm.stars!.layers[0]!.chart.interpretation))).toBe(areRead)
  expect(vm.getAiPanData()!.assumedTime).toBe(assumedTime)
})

test('a step past midnight keeps the wheel until the next one is there', async () => {
  const { vm } = open()
  vm.onBirth(born('1985-03-12', '23:30'))
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['1985-03-12']))
  held = []
  vm.stepAstrologyHour(1)
  await flushPromises()
  expect([vm.isCasting, shownDates(vm)]).toEqual([true, ['1985-03-12']])
  for (const release of held.splice(0)) release()
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['1985-03-13']))
})

// The sun comes back to where it stood on 12 March each March.
test('steps lead from one return to the next, also when tapped faster than they come', async () => {
  const { vm } = open()
  vm.onBirth(born('1985-03-12'))
  vm.onChartType('solar-return')
  vm.onTarget({ ...vm.target, ...on('2027-01-02', '12:00') })
  const years = () => shownDates(vm)?.map((date) => date.slice(0, 7))
  await vi.waitFor(() => expect(years()).toEqual(['2027-03']))
  vm.onStep(1)
  await vi.waitFor(() => expect(years()).toEqual(['2028-03']))
  vm.onStep(-1)
  await flushPromises()
  vm.onStep(-1)
  await vi.waitFor(() => expect(years()).toEqual(['2026-03']))
})

test('a cast that failed says so, and comes when the page is shown again', async () => {
  isOnline = false
  const { vm, run } = open()
  await vi.waitFor(() => expect(vm.castError).toBe('网络连接失败，请重试。'))
  isOnline = true
  run('onShow')
  await vi.waitFor(() => expect(vm.stars).not.toBeNull())
})

// At noon in Beijing it is eleven in the evening before in New York.
test('a chart of the present stands where the person was born, until a place is chosen', async () => {
  vi.useFakeTimers({ now: new Date('2027-01-02T12:00+08:00'), toFake: ['Date'] })
  const { vm } = open()
  vm.onChartType('solar-return')
  const newYork = { placeLabel: '纽约', latitude: 40.7, longitude: -74, timezone: 'America/New_York' }
  vm.onBirth(starMomentOf('1985-03-12', '08:30', newYork))
  expect(vm.target).toMatchObject({ ...on('2027-01-01', '23:00'), site: newYork })
  vm.onTarget({ ...vm.target, ...on('2028-05-01', '08:00') })
  vm.onBirth(born('1985-03-12'))
  expect(vm.target).toMatchObject({ ...on('2028-05-01', '08:00'), site: beijing })
  vm.onTarget({ ...vm.target, ...placeAt(newYork) })
  vm.onBirth(born('1990-07-01'))
  expect(vm.target.site).toEqual(newYork)
  vi.useRealTimers()
})

test('who is compared first is the person of the form; the example is nobody', async () => {
  const { vm } = open()
  vm.setCompareMode(true)
  expect(vm.participants.map(({ name, date }) => [name, date])).toEqual([
    ['', null],
    ['', null],
  ])
  const other = open().vm
  await other.onMemberSelected(pick(30, '王建国', 4))
  other.setCompareMode(true)
  expect(other.participants[0]).toMatchObject({ name: '王建国', ...on('1962-11-30', '04:00') })
})

test('who is picked is there at once; his place may come late and takes nothing that was typed meanwhile', async () => {
  const { vm } = open()
  const picked = vm.onMemberSelected(pick(3, '王建国', 4))
  expect(vm.birth).toMatchObject({ name: '王建国', ...on('1962-11-03') })
  vm.onBirth(born('1985-03-12'))
  await picked
  expect(vm.birth).toMatchObject(born('1985-03-12'))

  vm.setCompareMode(true)
  const { id } = vm.participants[1]!
  const filled = vm.fillParticipant(id, pick(4, '陈晨', 5))
  vm.onParticipant({ ...vm.participants[1]!, name: '晨晨' })
  await filled
  expect(vm.participants[1]).toMatchObject({
    name: '晨晨',
    ...on('1962-11-04'),
    site: { placeLabel: '北京市' },
  })
})

test('people from the groups take the places of all; only a typed birth that would be lost is asked for', async () => {
  const { vm } = await openWithPair()
  const ask = vi.fn<typeof feedback.modal>().mockResolvedValue({ confirm: false, cancel: true })
  useFake(feedback, { modal: ask })
  const names = () => vm.participants.map(({ name }) => name)
  const before = names()
  await vm.importParticipants([pick(3, '王建国', 4), pick(4, '陈晨', 5)])
  expect(names()).toEqual(before)
  expect(ask.mock.lastCall![0].content).toBe('李思雨的出生资料会一并清除。')
  ask.mockResolvedValue({ confirm: true, cancel: false })
  await vm.importParticipants([pick(3, '王建国', 4), pick(4, '陈晨', 5)])
  await vi.waitFor(() => expect(shownDates(vm)).toEqual(['1962-11-03', '1962-11-04']))
  expect(vm.openLine).toBe('')
  ask.mockClear()
  await vm.importParticipants([pick(3, '王建国', 4), pick(5, '周远', null), pick(4, '陈晨', 5)])
  expect(ask).not.toHaveBeenCalled()
  // Whose hour isn't known is asked for it.
  expect([vm.openLine, vm.openParticipant]).toEqual(['members', vm.participants[1]!.id])
})

test('the AI page gets the chart in words, without names or the births of others', async () => {
  const { vm } = await openWithPair()
  vm.addParticipant({ ...born('1971-02-03'), name: '陈晨', role: '' })
  await vi.waitFor(() => expect(vm.compared?.participants).toHaveLength(3))
  const told = vm.getAiPanData()!
  expect(told).toMatchObject({ title: '合盘', dateStr: '3 人合盘' })
  const text = JSON.stringify(told)
  // The sun of 12 March stands in the fish, that of 1 July in the crab.
  expect(text).toMatch(/太阳 双鱼 21°.*太阳 巨蟹 8°/)
  expect(text).not.toMatch(/李思雨|1971/)
  vm.onChartType('firdaria')
  await vi.waitFor(() => expect(vm.getAiPanData()).toMatchObject({ title: '法达' }))
  expect(JSON.stringify(vm.getAiPanData())).toContain('现行')
  vm.onChartType('transit')
  await vi.waitFor(() => expect(vm.getAiPanData()).toMatchObject({ title: '行运盘' }))
  expect(JSON.stringify(vm.getAiPanData())).toMatch(/内圈：本命盘.*外圈：行运盘/)
  vm.onChartType('sky')
  await vi.waitFor(() => expect(vm.getAiPanData()).toMatchObject({ title: '天象盘' }))
  expect(JSON.stringify(vm.getAiPanData())).not.toContain('1985')
})

test('two clients who ask about the sky of one minute have a talk each', async () => {
  const { vm } = open()
  await vi.waitFor(() => expect(vm.enabled).toBe(true))
  const talks = []
  for (const name of ['张先生', '', '张先生']) {
    vm.setBirth({ ...born('1985-03-12'), name, role: '' })
    await vi.waitFor(() => expect([vm.stars !== null, vm.shownName]).toEqual([true, name]))
    talks.push(takeChart({ vm, options: {} } as never, 'astrology')!.enteredKey)
  }
  expect([talks[0] === talks[1], talks[0] === talks[2]]).toEqual([false, true])
})
