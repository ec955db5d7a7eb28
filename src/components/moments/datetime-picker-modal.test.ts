import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/calendar.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import DatetimePickerModal, { type DateTimePick } from './datetime-picker-modal.vue'

/** The server's calendar. An answer waits for what `delay` gives for its request. */
let delay: (request: HttpRequest) => Promise<void> | void

beforeEach(() => {
  delay = () => {}
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async (request) => {
      await delay(request)
      return { body: { success: true, data: await compute(request.body as never, {} as never) } }
    }),
  )
})

afterEach(() => {
  vi.useRealTimers()
  document.body.innerHTML = ''
})

type Props = InstanceType<typeof DatetimePickerModal>['$props']

async function open(props: Props) {
  const picker = mount(DatetimePickerModal, { props: { ...props, show: true }, attachTo: document.body })
  const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
  await flushPromises()
  return {
    picker,
    /** What stands under the band. */
    shown: () => find('[role=spinbutton]').map((column) => column.getAttribute('aria-valuetext')),
    /** Turns a column by one row and leaves it rolling. */
    turn: (label: string, key = 'ArrowDown') =>
      find(`[role=spinbutton][aria-label=${label}]`)[0]!.dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true }),
      ),
    async tap(text: string) {
      find('button')
        .find((button) => button.textContent.includes(text))!
        .click()
      await flushPromises()
    },
    picks: () => (picker.emitted('confirm') ?? []).map(([pick]) => pick as DateTimePick),
  }
}

test('what stands under the band when 确定 is tapped counts, also while a column rolls', async () => {
  const { turn, tap, picks } = await open({ date: '2024-01-31', time: '8:05' })
  turn('月')
  await tap('确定')
  expect(picks()).toEqual([
    {
      year: 2024,
      month: 2,
      day: 29,
      hour: 8,
      minute: 5,
      dateStr: '2024-02-29',
      timeStr: '08:05',
      isDateAlone: false,
      displayText: '2024年2月29日 08时05分',
      calendarType: 'solar',
      lunar: null,
    },
  ])
})

test('user and page are told when the time beside a typed date was not chosen', async () => {
  const { turn, tap, picks } = await open({ date: '2024-01-31', time: '16:43' })
  const field = document.querySelector<HTMLInputElement>('[aria-label=输入日期]')!
  field.value = '19900506'
  field.dispatchEvent(new Event('input'))
  await flushPromises()
  expect(document.querySelector('.typed-date [role=status]')?.textContent).toContain('12:00')
  await tap('确定')
  turn('时')
  await tap('确定')
  expect(picks().map(({ dateStr, timeStr, isDateAlone }) => [dateStr, timeStr, isDateAlone])).toEqual([
    ['1990-05-06', '12:00', true],
    ['1990-05-06', '13:00', false],
  ])
})

test('typed digits name the ordinary month, and whoever was born in its leap twin is told so', async () => {
  const { turn, tap, picks, shown } = await open({ date: '2024-01-31', calendar: 'lunar' })
  const field = document.querySelector<HTMLInputElement>('[aria-label=输入日期]')!
  field.value = '199508151200'
  field.dispatchEvent(new Event('input'))
  await flushPromises()
  expect(shown().slice(0, 3)).toEqual(['1995年', '八月', '十五'])
  expect(document.querySelector('.typed-date [role=status]')?.textContent).toContain('闰八月')
  turn('月')
  await tap('确定')
  expect(picks()).toMatchObject([{ dateStr: '1995-10-09' }])
})

test('a lunar choice is handed back as its solar date', async () => {
  const { turn, tap, picks, shown } = await open({ date: '2023-03-06', showTime: false })
  await tap('农历')
  expect(shown()).toEqual(['2023年', '二月', '十五'])
  turn('月')
  await tap('确定')
  expect(picks()[0]).toMatchObject({
    dateStr: '2023-04-05',
    timeStr: '00:00',
    displayText: '农历2023年闰二月十五（公历2023年4月5日）',
    calendarType: 'lunar',
    lunar: { lunarYear: 2023, lunarMonth: 2, lunarDay: 15, isLeapMonth: true },
  })
})

test('an answer that comes after the picker was closed changes nothing in its next opening', async () => {
  const answers: (() => void)[] = []
  delay = () => new Promise((done) => answers.push(done))
  const { picker, shown } = await open({ date: '1961-10-03', showTime: false, calendar: 'lunar' })
  expect(shown()).toEqual([])
  await picker.setProps({ show: false })
  await picker.setProps({ show: true, date: '2024-03-05', calendar: 'solar' })
  for (const answer of answers) answer()
  await flushPromises()
  expect(shown()).toEqual(['2024年', '3月', '5日'])
})

test('without an answer the old date stays, and a tap tries the turn again', async () => {
  vi.useFakeTimers()
  const { turn, shown, tap } = await open({ date: '1995-09-09', showTime: false, calendar: 'lunar' })
  const before = shown()
  delay = () => Promise.reject(new Error('offline'))
  turn('年')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(shown()).toEqual(before)
  delay = () => {}
  await tap('点击重试')
  await vi.advanceTimersByTimeAsync(200)
  expect(shown()).toEqual(['1996年', '八月', '十五'])
})

test('whoever has no network can still choose a solar date', async () => {
  vi.useFakeTimers()
  delay = () => Promise.reject(new Error('offline'))
  const { shown, tap } = await open({ date: '1957-05-01', showTime: false, calendar: 'lunar' })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(shown()).toEqual([])
  await tap('公历')
  expect(shown()).toEqual(['1957年', '5月', '1日'])
})

test('each opening begins with the date that the page gives', async () => {
  const { picker, turn, tap, shown, picks } = await open({ date: '1990-06-15', time: '12:00' })
  await tap('农历')
  turn('日')
  await picker.setProps({ show: false })
  await picker.setProps({ show: true, calendar: 'solar' })
  await flushPromises()
  expect(shown()).toEqual(['1990年', '6月', '15日', '12时', '0分'])
  expect(picks()).toEqual([])
})

test('a date that the offered years lack becomes the nearest one', async () => {
  const { tap, picks } = await open({ date: '2024-02-29', yearEnd: 2023 })
  await tap('确定')
  expect(picks()[0]!.dateStr).toBe('2023-02-28')
})
