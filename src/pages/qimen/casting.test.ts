import { noteOf } from '@/utils/people/birth'
import { beforeEach, expect, test, vi } from 'vitest'
import type { MinuteDate } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readResultParams } from '@/utils/charts/result-params'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import { casting } from './casting'

const page = defineComponent({ mixins: [casting], render: () => null })

const open = vi.spyOn(pages, 'open').mockImplementation(() => {})

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => ({
      // Nobody waits here for the board.
      body: {
        success: true,
        data: url.endsWith('/calendar') ? await calendar(body as never, {} as never) : {},
      },
    })),
  )
})

const at = (year: number, month: number, day: number, hour: number, minute = 0): MinuteDate => ({
  year,
  month,
  day,
  hour,
  minute,
})

type Form = InstanceType<typeof page>

/** Casts what the form says, and answers what the board is opened with. */
async function cast(vm: Form, changes: Partial<Form> = {}): Promise<JsonRecord> {
  Object.assign(vm, changes)
  await vm.doPaipan()
  vm.isCasting = false
  const query = new URLSearchParams(open.mock.lastCall![0].split('?')[1])
  const params = readResultParams('qimen_result_params', query.get('paramsKey')!)!
  return { ...params, id: query.get('historyRecordId') }
}

const casts = () => getHistoryRecords('qimenHistory')

test('clients who ask within one minute have records of their own, each with all that was cast', async () => {
  const { vm } = openPage<Form>(page)
  vm.onCastAt(at(2026, 6, 29, 9, 5))
  const opened = [
    await cast(vm, { matter: '求财', gender: 'male', consultMode: '面测' }),
    await cast(vm, { matter: '婚姻', gender: 'female', consultMode: '远测' }),
    await cast(vm, { customJu: '阳遁七局' }),
    await cast(vm, { customJu: '', panMode: '刻盘' }),
  ]
  expect(casts()).toHaveLength(4)
  for (const { id, matter, gender, customJu, panMode, consultMode } of opened) {
    const record = casts().find((each) => String(each.id) === id)
    expect(record).toMatchObject({ matter, gender, customJu, panMode, consultMode })
  }
  expect(
    opened.map(({ gender, customJu, panMode, consultMode }) => [gender, customJu, panMode, consultMode]),
  ).toEqual([
    ['乾造', '', '时盘', '面测'],
    ['坤造', '', '时盘', '远测'],
    ['坤造', '阳遁七局', '时盘', '远测'],
    ['坤造', '', '刻盘', '远测'],
  ])
})

test('a typed question fills the cast that waited for it, and the next client’s untyped one joins it not', async () => {
  const { vm } = openPage<Form>(page)
  vm.onCastAt(at(2026, 6, 29, 9, 5))
  const { id } = await cast(vm)
  expect(await cast(vm, { matter: '求财' })).toMatchObject({ id })
  const next = await cast(vm, { matter: '' })
  expect(next).toMatchObject({ matter: '' })
  expect(next.id).not.toBe(id)
  expect(await cast(vm, { matter: '求财' })).toMatchObject({ id })
  expect(await cast(vm, { matter: '婚姻' })).toMatchObject({ id: next.id })
  expect(casts()).toHaveLength(2)
})

// The clocks of that summer were an hour ahead.
const summerNoon = at(1988, 7, 1, 12, 30)

test('only a birth is put back to standard time', async () => {
  const { vm } = openPage<Form>(page)
  vm.onCastAt(summerNoon)
  expect(await cast(vm)).toMatchObject({ hour: 12 })
  expect(await cast(vm, { panMode: '命盘' })).toMatchObject({ hour: 11, minute: 30 })
  await vi.waitFor(() => expect(vm.summerAhead).toBe(60))
  expect(await cast(vm, { dstNoAdjust: true })).toMatchObject({ hour: 12 })
})

const member = {
  birthYear: 1992,
  birthMonth: 5,
  birthDay: 1,
  birthHour: 8,
  birthMinute: 30,
}

test('a person from the groups is cast for his birth, and a question after it for now', async () => {
  const { vm } = openPage<Form>(page)
  vm.onMemberSelected(picked(member))
  const birth = { panMode: '命盘', matter: '小满', gender: '坤造', year: 1992, hour: 8, minute: 30 }
  expect(await cast(vm)).toMatchObject(birth)
  vm.onPanModeChange('时盘')
  expect(await cast(vm)).toMatchObject({ panMode: '时盘', year: new Date().getFullYear() })
})

test('a person born in Hong Kong keeps the hour of a clock that no summer moved', async () => {
  const { vm } = openPage<Form>(page)
  const summer = { birthYear: 1988, birthMonth: 7, birthDay: 1, birthHour: 12 }
  await vm.onMemberSelected(picked({ ...member, ...summer, birthPlace: '香港特别行政区 香港' }))
  expect(await cast(vm)).toMatchObject({ hour: 12, minute: 30 })
  await vm.onMemberSelected(picked({ ...member, ...summer, birthPlace: '广东省 广州市' }))
  expect(await cast(vm)).toMatchObject({ hour: 11, minute: 30 })
})

test('a person without a birth date isn’t cast for the birth, nor by the sun, of the one picked before him', async () => {
  const { vm } = openPage<Form>(page)
  vm.onMemberSelected(picked({ ...member, birthPlace: '新疆 乌鲁木齐' }))
  await vi.waitFor(() => expect(vm.castCity?.name).toBe('乌鲁木齐'))
  const dateless = picked({ ...member, name: '阿丘', birthYear: null })
  vm.onMemberSelected(dateless)
  expect([vm.castAt.year, vm.castCity]).toEqual([new Date().getFullYear(), null])
  expect(vm.birthHint).toBe(noteOf(dateless))
})
