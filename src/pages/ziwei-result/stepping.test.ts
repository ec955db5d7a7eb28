import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http, type HttpRequest } from '@/host/http'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { ziweiHistoryKey, ziweiRecordOf } from '@/utils/methods/ziwei-payloads'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { safeSet } from '@/utils/storage/safe-storage'
import { compute } from '../../../server/compute/ziwei-view.ts'
import { ziweiView } from '../../../server/methods/ziwei/view.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { board } from './board'
import { stepping } from './stepping'

const page = defineComponent({
  mixins: [board, stepping],
  onLoad() {
    void this.retryChart()
  },
  render: () => null,
})

const birth = { birthDate: '1977-06-20', birthHour: 4, sex: 1, horoscopeDate: '2026-05-05' }
const view = ziweiView(birth)
const person = { clientName: '林清越', sex: '男', birthDate: '1977-06-20', hourZhi: '寅' }

let isDown = false
const asked = () => server.sent.map(({ body }) => (body as { mode?: string }).mode ?? 'cast')
let server: ReturnType<typeof scriptedHttp>

beforeEach(() => {
  vi.setSystemTime('2026-05-05T12:00:00+08:00')
  openDeviceAt('http://localhost')
  signInAs(1)
  isDown = false
  server = scriptedHttp(async ({ body }: HttpRequest): Promise<ScriptedAnswer> => {
    if (isDown) return { status: 500, body: {} }
    return { body: { success: true, data: await compute(body as never, {} as never) } }
  })
  useFake(http, server)
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
})

const open = (query: Record<string, string>) => openPage<InstanceType<typeof page>>(page, query).vm

const soulOf = ({ palaces }: InstanceType<typeof page>) =>
  palaces.find(({ isSoulPalace }) => isSoulPalace)?.majorStars.map(({ name }) => name)

const payloads = [
  ['whole', { ...person, iztro: view }, []],
  ['a bare chart', view, []],
  ['without what is drawn by now', { ...person, iztro: { ...view, display: undefined } }, ['saved']],
  ['only the birth, as a record carries it', { ...person, input: view.input.originalInput }, ['cast']],
  ['only day and hour, of an old record', person, ['cast']],
] as const
test.each(payloads)('a chart opens from a payload that is %s', async (_, payload, requests) => {
  safeSet('ziwei_result_7', payload)
  // An older version saved the same chart without the mark.
  const vm = open({ key: 'v3_ziwei_result_7' })
  await vi.waitFor(() => expect(soulOf(vm)).toEqual(['紫微', '天相']))
  expect([vm.clientName || '林清越', vm.sex, vm.birthDate, vm.hourZhi]).toEqual(Object.values(person))
  expect(asked()).toEqual(requests)
})

test('hours are stepped from the one on the page, one tap at a time, and a failure leaves the chart', async () => {
  safeSet('ziwei_result_7', { ...person, iztro: view })
  const vm = open({ key: 'ziwei_result_7' })
  await vi.waitFor(() => expect(vm.hourZhi).toBe('寅'))
  void vm.shiftHour(1)
  await vm.shiftHour(1)
  await vi.waitFor(() => expect(vm.hourZhi).toBe('卯'))
  await vm.shiftHour(1)
  expect([vm.hourZhi, asked().length]).toEqual(['辰', 2])
  // The day for which decades are read stays.
  expect(vm.chartSnapshot?.input.horoscopeDate).toBe('2026-05-05')

  isDown = true
  await vm.shiftHour(1)
  expect([vm.hourZhi, vm.chartLoading, vm.palaces.length]).toEqual(['辰', false, 12])
})

test('each hour has its own record, with its chat and its case', async () => {
  const record = (id: number, shift: number, chat: string) => {
    const { input, config } = ziweiView({ ...birth, birthTimeShiftHours: shift })
    const { birthDate, hourZhi, hourIndex, originalInput } = input
    const rules = { strategyKey: JSON.stringify(config), originalInput }
    return { ...person, id, birthDate, hourZhi, hourIndex, ...rules, aiChatHistory: [chat] }
  }
  // Of twins in one hour none can be meant by the chart alone.
  const twin = { ...record(3, 0, '妹妹'), clientName: '林清音' }
  safeSet('ziwei_history', [record(1, 0, '寅时'), record(2, 2, '卯时'), twin])
  safeSet('ziweiCaseList', [{ id: 9, historyRecordId: 1, judgment: '准' }])
  safeSet('ziwei_result_7', { ...person, iztro: view })
  const vm = open({ key: 'ziwei_result_7' })
  const own = () => [vm.historyRecordId, vm.savedCaseId, vm.aiChatHistory]
  await vi.waitFor(() => expect(own()).toEqual(['1', 9, ['寅时']]))
  await vm.shiftHour(1)
  expect(own()).toEqual(['2', null, ['卯时']])
  await vm.shiftHour(1)
  expect(own()).toEqual(['', null, []])
  await vm.shiftHour(-1)
  await vm.shiftHour(-1)
  expect(own()).toEqual(['1', 9, ['寅时']])
})

test('somebody else who signs in sees nothing of the chart', async () => {
  safeSet('ziwei_result_7', { ...person, iztro: view })
  const { vm, run } = openPage<InstanceType<typeof page>>(page, { key: 'ziwei_result_7' })
  await vi.waitFor(() => expect(vm.palaces.length).toBe(12))
  signInAs(2)
  run('onShow')
  expect([vm.clientName, vm.palaces, vm.chartSnapshot]).toEqual(['', [], null])
  await vm.retryChart()
  expect(vm.chartError).toBe('账号已切换，请返回重新选择命盘')
})

test('a chart that was kept on an earlier day is read for today, but for a phone without a network', async () => {
  const kept = ziweiView({ ...birth, horoscopeDate: '2021-05-05' })
  const running = ({ chartSnapshot, currentDecadalIdx }: InstanceType<typeof page>) =>
    chartSnapshot?.display.timelineData.decadals[currentDecadalIdx]?.range
  safeSet('ziwei_result_7', { ...person, iztro: kept })
  const online = open({ key: 'ziwei_result_7' })
  await vi.waitFor(() => expect(running(online)).toBe('46-55'))
  isDown = true
  vi.setSystemTime('2026-05-06T12:00:00+08:00')
  const offline = open({ key: 'ziwei_result_7' })
  await vi.waitFor(() => expect(running(offline)).toBe('36-45'))
})

const decades = [
  ['of a child on the palace of its age', '1980-05-05', '', '壬寅'],
  ['of a man of 50 on his decade', '2026-05-05', '46-55', '壬子'],
] as const
test.each(decades)('the board opens %s', async (_, horoscopeDate, range, pillar) => {
  vi.setSystemTime(`${horoscopeDate}T12:00:00+08:00`)
  safeSet('ziwei_result_7', { ...person, iztro: ziweiView({ ...birth, horoscopeDate }) })
  const vm = open({ key: 'ziwei_result_7' })
  await vi.waitFor(() => expect(vm.palaces.length).toBe(12))
  const shown = vm.chartSnapshot!.display.timelineData.decadals[vm.currentDecadalIdx]!
  expect([shown.range, shown.stem + shown.branch]).toEqual([range, pillar])
})

test('an hour that was found has a record once it is asked about, and hours that are tried have none', async () => {
  const first = { ...ziweiRecordOf({ ...person, iztro: view } as never, '1977年6月20日 04时00分'), id: 7 }
  safeSet(ziweiHistoryKey, [first])
  safeSet('v3_ziwei_result_7', { ...person, iztro: view })
  const vm = open({ key: 'v3_ziwei_result_7' })
  await vi.waitFor(() => expect(vm.historyRecordId).toBe('7'))
  await vm.shiftHour(1)
  await vm.shiftHour(1)
  const hours = () => getHistoryRecords(ziweiHistoryKey).map(({ hourZhi, birthTime }) => [hourZhi, birthTime])
  expect(hours()).toEqual([['寅', '1977年6月20日 04时00分']])
  vm.recordHour()
  vm.recordHour()
  expect(hours()).toEqual([
    ['辰', '1977年6月20日 08时00分'],
    ['寅', '1977年6月20日 04时00分'],
  ])
  const [found] = getHistoryRecords(ziweiHistoryKey)
  expect(vm.historyRecordId).toBe(String(found!.id))
  // It opens again with that hour.
  const query = new URLSearchParams(buildRecordReopenUrl({ ...found, type: 'ziwei' })!.split('?')[1])
  const again = open({ key: '', data: query.get('data')! })
  await vi.waitFor(() => expect(again.hourZhi).toBe('辰'))
  await vm.shiftHour(-1)
  await vm.shiftHour(-1)
  expect(vm.historyRecordId).toBe('7')
})

test('with 早晚子时 every step reaches the next chart, that before midnight too', async () => {
  const late = ziweiView({ ...birth, birthHour: 22, birthMinute: 17, dayDivide: 'current' })
  safeSet('ziwei_result_7', { ...person, iztro: late })
  const vm = open({ key: 'ziwei_result_7' })
  const seen: unknown[] = []
  await vi.waitFor(() => expect(vm.hourZhi).toBe('亥'))
  for (const step of [1, 1, 1, -1, -1, -1] as const) {
    await vm.shiftHour(step)
    seen.push(vm.chartSnapshot!.input.timeIndex)
  }
  expect(seen).toEqual([12, 0, 1, 0, 12, 11])
})
