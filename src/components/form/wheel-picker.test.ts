import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import WheelPicker from './wheel-picker.vue'

const range = (count: number) => Array.from({ length: count }, (_, index) => String(index + 1))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function picker(modelValue = [0, 30]) {
  const wrapper = mount(WheelPicker, { props: { modelValue, columns: [range(12), range(31)] } })
  const [months, days] = wrapper.findAll('[role=spinbutton]')
  return { wrapper, months: months!, days: days!, changes: () => wrapper.emitted('change') ?? [] }
}

test('a turned column brings one event with all indexes, when it has come to rest', async () => {
  const { months, changes } = picker()
  await months.trigger('keydown', { key: 'ArrowDown' })
  await months.trigger('keydown', { key: 'ArrowDown' })
  expect(changes()).toEqual([])
  vi.runAllTimers()
  expect(changes()).toEqual([[[2, 30]]])
})

test('what the page sets moves the columns and comes back as no event', async () => {
  const { wrapper, days, changes } = picker()
  // February: the last day goes, and the page moves the day with it.
  await wrapper.setProps({ modelValue: [1, 27], columns: [range(12), range(28)] })
  vi.runAllTimers()
  expect(days.attributes('aria-valuetext')).toBe('28')
  expect(changes()).toEqual([])
})

test('settling answers where the roll would have ended, and tells it once', async () => {
  const { wrapper, months, changes } = picker()
  await months.trigger('keydown', { key: 'End' })
  expect((wrapper.vm as unknown as { settle(): number[] }).settle()).toEqual([11, 30])
  vi.runAllTimers()
  expect(changes()).toEqual([[[11, 30]]])
})

test('settling never answers a row that is gone', async () => {
  const { wrapper } = picker()
  await wrapper.setProps({ columns: [range(12), range(28)] })
  expect((wrapper.vm as unknown as { settle(): number[] }).settle()).toEqual([0, 27])
})

test('a slow notch of a mouse wheel turns one row, however little the mouse reports for it', async () => {
  const { months, changes } = picker()
  for (let notch = 0; notch < 3; notch++) {
    const turned = new WheelEvent('wheel', { deltaY: 53 })
    months.element.dispatchEvent(Object.defineProperty(turned, 'timeStamp', { value: notch * 400 }))
    vi.advanceTimersByTime(400)
  }
  expect(changes()).toHaveLength(3)
})

test('disabled columns stay where they are', async () => {
  const { wrapper, months, changes } = picker()
  await wrapper.setProps({ disabled: true })
  await months.trigger('keydown', { key: 'End' })
  await months.trigger('wheel', { deltaY: 300 })
  vi.runAllTimers()
  expect(changes()).toEqual([])
})
