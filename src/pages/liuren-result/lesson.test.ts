import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { storeResultParams } from '@/utils/charts/result-params'
import { liurenParamsKey } from '@/utils/methods/liuren-cast'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { stepping } from './stepping'

const page = defineComponent({
  mixins: [stepping],
  onLoad(query) {
    if (this.readCast(query)) void this.doPaipan(this.moment)
  },
  render: () => null,
})

interface Asked {
  date: number[]
  matter: string
}

const lesson = (more: object = {}): ScriptedAnswer => ({
  body: { success: true, data: { sizhu: { dayGan: '甲' }, ...more } },
})

function serve(answer: (asked: Asked) => ScriptedAnswer | Promise<ScriptedAnswer>) {
  const server = scriptedHttp(({ body }: HttpRequest) => answer(body as Asked))
  useFake(http, server)
  return () => server.sent.map(({ body }) => (body as Asked).date[3])
}

const ten = { year: '2026', month: '6', day: '29', hour: '10', minute: '0' }

const open = (query: Record<string, string> = ten) => openPage<InstanceType<typeof page>>(page, query).vm

const casts = () => safeGet<{ id: number; matter: string }[]>('liurenRecords') ?? []

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
})

test('a step that fails leaves lesson and hour as they are, and typing doesn’t try it again', async () => {
  const hours = serve(({ date }) =>
    date[3] === 10 ? lesson() : { status: 400, body: { success: false, msg: '超出范围' } },
  )
  const vm = open()
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  vm.nextHour()
  await vi.waitFor(() => expect(vm.askError).toBe('超出范围'))
  expect([vm.hasChart, vm.hour]).toEqual([true, 10])
  await vm.onMatterInput('求财')
  await vi.waitFor(() => expect(vm.isAsking).toBe(false))
  expect(hours()).toEqual([10, 12, 10])
  expect(vm.hour).toBe(10)
})

test('a reading that the next hour doesn’t have goes with the hour before', async () => {
  serve(({ date }) => lesson(date[3] === 10 ? { jieShuo: { keYi: '宜动' } } : {}))
  const vm = open()
  await vi.waitFor(() => expect(vm.jieShuo?.keYi).toBe('宜动'))
  vm.nextHour()
  await vi.waitFor(() => expect(vm.hour).toBe(12))
  expect(vm.jieShuo).toBeNull()
})

const params = 'year=2026&month=6&day=29&hour=10&minute=0'
const kept = [
  [
    'of a version that knew no settings',
    { params: `${params}&matter=%E6%B1%82%E8%B4%A2`, matter: '求财' },
    1,
  ],
  ['by another school', { params: `${params}&guirenQiufa=jianniuyang`, matter: '求财' }, 2],
  ['about something else', { params, matter: '' }, 2],
  ['that has its moment in fields', { year: 2026, month: 6, day: 29, hour: 10, matter: '求财' }, 1],
] as const
for (const [name, record, count] of kept)
  test(`beside a cast ${name} stand ${count} casts in all`, async () => {
    safeSet('liurenRecords', [{ id: 7, ...record }])
    serve(() => lesson())
    const vm = open({ ...ten, matter: encodeURIComponent('求财') })
    await vi.waitFor(() => expect(vm.historyRecordId).not.toBe(''))
    expect(casts()).toHaveLength(count)
    expect(vm.historyRecordId === '7').toBe(count === 1)
  })

test('a cast that was deleted on another device doesn’t come back when its page is loaded anew', async () => {
  serve(() => lesson())
  const vm = open({ paramsKey: storeResultParams(liurenParamsKey, { ...ten, historyRecordId: 7 }) })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  vm.nextHour()
  await vi.waitFor(() => expect(vm.hour).toBe(12))
  expect(casts()).toEqual([])
})

test('a cast by the sun says how far the sundial was from the clock', async () => {
  const asked: unknown[] = []
  serve((request) => {
    asked.push((request as { sunAhead?: number }).sunAhead)
    return lesson()
  })
  const trueSolarInfo = { city: '乌鲁木齐', longitude: 87.6, timeDiff: -137 }
  const vm = open({ paramsKey: storeResultParams(liurenParamsKey, { ...ten, trueSolarInfo }) })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  expect(asked).toEqual([-137])
})
