import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { picked } from '../../../tests/support/picked'
import { finding } from './finding'

const Page = defineComponent({ mixins: [finding], render: () => null })

afterEach(() => vi.useRealTimers())

test.each([
  ['next month', { year: 2023, month: 12 }, ['2023-12', '2024-01']],
  ['a month after the usual three', { year: 2024, month: 8 }, ['2024-08', '2024-10']],
  ['a month of long ago', { year: 1990, month: 11 }, ['1990-11', '1991-01']],
])('a day of %s opens months that can be searched', (_name, month, range) => {
  vi.useFakeTimers({ now: new Date(2023, 10, 10, 12) })
  const page = mount(Page).vm
  page.searchFrom(month)
  expect([page.startMonth, page.endMonth]).toEqual(range)
})

test('more than twelve months are refused before the server is asked', async () => {
  const said: string[] = []
  useFake(feedback, { toast: (text: string) => void said.push(text) })
  const page = mount(Page).vm
  Object.assign(page, { selectedEvent: '搬家', startMonth: '2027-02', endMonth: '2028-02' })
  await page.doSearch()
  expect(said).toEqual(['一次最多查询12个月'])
  page.onEndMonthChange({ year: 2028, month: 1 })
  expect(page.isTooLong()).toBe(false)
})

test('somebody born half an hour before midnight is searched for with the pillar of his day', () => {
  const page = mount(Page).vm
  const born = { gender: 1 as const, birthYear: 1995, birthMonth: 5, birthDay: 6, birthMinute: 30 }
  page.onMemberSelected(picked({ ...born, birthHour: 23 }))
  expect(page.searchParams().person).toEqual({ year: 1995, month: 5, day: 7, hour: 0, gender: 1 })
  expect([page.birthDateText, page.pickerTime]).toEqual(['1995年5月6日 23:30', '23:30'])
})
