import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/calendar.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import InlineMonthCalendar from './inline-month-calendar.vue'

let holdBack: Promise<void> | undefined

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-03-15T12:00:00+08:00'), toFake: ['Date'] })
  holdBack = undefined
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      await holdBack
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
})

afterEach(() => void vi.useRealTimers())

async function open(value: string) {
  const calendar = mount(InlineMonthCalendar, { props: { value } })
  await flushPromises()
  return {
    calendar,
    day: (text: string) => calendar.get(`[aria-label^="${text}"]`),
    tap: (label: string) => calendar.get(`[aria-label=${label}]`).trigger('click'),
    month: () => calendar.emitted('month-change')!.at(-1),
  }
}

test('a tap on a day picks it; the page decides what is marked', async () => {
  const { calendar, day, month } = await open('2024-02-10')
  expect(month()).toEqual([{ year: 2024, month: 2 }])
  expect(day('2024年2月10日').attributes('aria-label')).toBe('2024年2月10日 春节 甲辰日 放假')
  expect(calendar.findAll('[aria-pressed=true]')).toHaveLength(1)
  await day('2024年2月29日').trigger('click')
  expect(calendar.emitted('select')).toEqual([[{ year: 2024, month: 2, day: 29 }]])
  expect(day('2024年2月29日').attributes('aria-pressed')).toBe('false')
})

test.each([
  ['without a day the present month shows', '', { year: 2024, month: 3 }],
  ['a year outside the calendar changes nothing', '1900-12-31', { year: 2024, month: 3 }],
  ['a month is enough', '1901-01', { year: 1901, month: 1 }],
])('%s', async (_name, value, shown) => {
  expect((await open(value)).month()).toEqual([shown])
})

test('one can page within the calendar only, and the last month wins', async () => {
  const { calendar, tap, month, day } = await open('2100-10-01')
  let release = () => {}
  holdBack = new Promise((done) => (release = done))
  await tap('下个月')
  await tap('下个月')
  expect(month()).toEqual([{ year: 2100, month: 12 }])
  expect(calendar.get('[aria-label=下个月]').attributes('disabled')).toBeDefined()
  // Its numbers are there at once, the rest comes later, and until then nothing can be picked.
  await day('2100年12月31日').trigger('click')
  expect(calendar.emitted('select')).toBeUndefined()
  release()
  await flushPromises()
  expect(day('2100年12月31日').text()).toContain('丁未')
})
