import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { newDay } from './new-day'

afterEach(() => void vi.useRealTimers())

test('a page that stays open overnight hears of its new day once', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 3, 23, 58) })
  const heard: string[] = []
  const page = mount(
    defineComponent({
      mixins: [newDay],
      methods: { onNewDay: (before: string) => void heard.push(before) },
      render: () => null,
    }),
  ).vm
  page.startAutoTimeRefresh()
  vi.advanceTimersByTime(60_000)
  expect([page.today, heard]).toEqual(['2027-01-03', []])
  vi.advanceTimersByTime(10 * 60_000)
  expect([page.today, heard]).toEqual(['2027-01-04', ['2027-01-03']])
})
