import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { beforeEach, expect, test } from 'vitest'
import CalendarStatus from '@/components/moments/calendar-status.vue'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { network, type NetworkChange } from '@/host/network'
import { initNetworkGuard } from '@/services/api/network-guard'
import { awaitCalendarRequest, beginCalendarRequest, calendarRequestMixin } from './calendar-request'

interface Call {
  year: number
  done: (months: string[]) => void
  fail: (error: Error) => void
}

let calls: Call[]

const fetchMonths = (year: number) => new Promise<string[]>((done, fail) => calls.push({ year, done, fail }))

const settled = () => new Promise((done) => setTimeout(done))

/** A page that shows the months of a lunar year and follows its wheel. */
const LunarYear = defineComponent({
  components: { CalendarStatus },
  mixins: [calendarRequestMixin],
  data: () => ({ months: [] as string[], showMingpanDatePicker: true }),
  methods: {
    onYear(year: number) {
      return this.calendarTask('year', async (wait) => {
        this.months = await wait(fetchMonths(year))
      })
    },
    onPickerYear(year: number) {
      return this.calendarPickerTask('mp', async (ticket) => {
        this.months = await this.calendarPickerWait(ticket, fetchMonths(year))
      })
    },
  },
  template: `
    <CalendarStatus :loading="calendarLoading" :error="calendarError" @retry="retryCalendar" />
    <p v-for="month in months">{{ month }}</p>`,
})

beforeEach(() => {
  calls = []
  useFake(feedback, { hideLoading: () => {} })
})

test('of a quickly turned wheel only the last year shows', async () => {
  const page = mount(LunarYear)
  const tasks = [2022, 2023, 2024].map((year) => page.vm.onYear(year))
  await page.vm.$nextTick()
  expect(page.text()).toBe('日期资料加载中…')
  calls[2]!.done(['甲辰正月'])
  calls[1]!.fail(new Error('排盘请求超时，请稍后重试'))
  calls[0]!.done(['壬寅正月'])
  await Promise.all(tasks)
  expect(page.text()).toBe('甲辰正月')
})

test('a failure offers to try the same again', async () => {
  const page = mount(LunarYear)
  const task = page.vm.onYear(2024)
  calls[0]!.fail(new Error('当前网络不可用，请连接网络后重试'))
  await task
  expect(page.text()).toBe('当前网络不可用，请连接网络 · 点击重试')
  await page.get('button').trigger('click')
  expect(page.text()).toBe('日期资料加载中…')
  calls[1]!.done(['甲辰正月'])
  await settled()
  expect(calls[1]!.year).toBe(2024)
  expect(page.text()).toBe('甲辰正月')
})

test('what failed without a connection is asked again when it is back', async () => {
  let change = (_: NetworkChange) => {}
  useFake(network, {
    type: () => 'wifi',
    watchServer: () => {},
    onChange(listener) {
      change = listener
      return () => {}
    },
  })
  useFake(feedback, { hideLoading: () => {}, toast: () => {} })
  initNetworkGuard()
  const page = mount(LunarYear)
  change({ isConnected: false, networkType: 'none' })
  const task = page.vm.onYear(2024)
  calls[0]!.fail(new Error('当前网络不可用，请连接网络后重试'))
  await task
  change({ isConnected: true, networkType: 'wifi' })
  await page.vm.$nextTick()
  calls[1]!.done(['甲辰正月'])
  await settled()
  expect(page.text()).toBe('甲辰正月')
})

test('what a closed picker or a closed page was waiting for is dropped', async () => {
  const page = mount(LunarYear)
  const picking = page.vm.onPickerYear(2023)
  expect(page.vm.calendarPickerBusy('mp')).toBe(true)
  page.vm.showMingpanDatePicker = false
  calls[0]!.done(['癸卯正月'])
  await picking
  expect(page.vm.calendarPickerBusy('mp')).toBe(false)
  expect(page.text()).toBe('')

  const task = page.vm.onYear(2024)
  page.unmount()
  calls[1]!.fail(new Error('网络连接失败，请检查网络后重试'))
  await task
  expect(page.vm.calendarError).toBe('')
})

test('a ticket ends the wait of an older one of its key, and of no other', async () => {
  const { vm } = mount(LunarYear)
  const older = beginCalendarRequest(vm, 'day')
  const other = beginCalendarRequest(vm, 'month')
  beginCalendarRequest(vm, 'day')
  await expect(awaitCalendarRequest(vm, older, Promise.resolve(1))).rejects.toThrow('superseded')
  expect(await awaitCalendarRequest(vm, other, Promise.resolve(1))).toBe(1)
})
