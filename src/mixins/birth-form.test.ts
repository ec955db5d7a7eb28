import { noteOf } from '@/utils/people/birth'
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { birthFormUrl, readLinkedBirth } from '@/utils/people/linked-birth'
import { compute } from '../../server/compute/calendar.ts'
import { openPage } from '../../tests/support/open-page'
import { picked, type Told } from '../../tests/support/picked'
import { birthForm, type BirthFormOptions } from './birth-form'

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, {} as never) },
    })),
  )
})

function open(options: BirthFormOptions) {
  const page = defineComponent({ mixins: [birthForm(options)], render: () => null })
  return openPage<InstanceType<typeof page>>(page).vm
}

const summerNoon = { year: 1990, month: 7, day: 1, hour: 12, minute: 0 }

const summers = [
  ['convert', 11],
  ['hint', 12],
] as const
test.each(summers)('a summer clock under "%s"', async (summerTime, hour) => {
  const vm = open({ summerTime })
  vm.setMoment(summerNoon, '')
  expect(await vm.findBirthMoment()).toMatchObject({ hour, ahead: 60, dstAdjusted: hour === 11 })
})

test('a summer clock of Hong Kong was never ahead', async () => {
  const vm = open({ summerTime: 'convert' })
  vm.setMoment(summerNoon, '')
  vm.onCityPicked({ name: '香港', longitude: 114.17, latitude: 22.28 })
  expect(await vm.findBirthMoment()).toMatchObject({ hour: 12, ahead: 0 })
  vm.onCityPicked({ name: '广州', longitude: 113.27, latitude: 23.13 })
  expect(await vm.findBirthMoment()).toMatchObject({ hour: 11, dstAdjusted: true })
})

test('the sun’s time needs a city, and takes its longitude', async () => {
  const vm = open({ summerTime: 'hint' })
  vm.setMoment(summerNoon, '')
  vm.fillBirthForm({ timeOption: 'true' })
  expect(await vm.findBirthMoment()).toBeNull()
  vm.onCityPicked({ name: '乌鲁木齐', longitude: 87.6, latitude: 43.8 })
  // 32.4° west of the clock's meridian, and four minutes for the season.
  expect(await vm.findBirthMoment()).toMatchObject({ hour: 9, minute: 47 })
})

test.each([
  ['beijing', '农历1995年四月初八'],
  ['early', '农历1995年四月初七'],
] as const)(
  'half an hour before midnight the form shows the lunar day that "%s" casts',
  async (timeOption, day) => {
    const vm = open({ summerTime: 'convert' })
    vm.setMoment({ year: 1995, month: 5, day: 6, hour: 23, minute: 30 }, '')
    vm.fillBirthForm({ timeOption })
    await vi.waitFor(() => expect(vm.shownLunarDate).toBe(day))
  },
)

const person = (known: Told) => picked({ name: '国庆', gender: 1, ...known })

test('a person without an hour is born at noon, and the form says so', async () => {
  const vm = open({ summerTime: 'convert' })
  vm.setMoment({ ...summerNoon, hour: 8, minute: 30 }, '')
  const birth = { birthYear: 1949, birthMonth: 10, birthDay: 1, birthHour: null, birthMinute: null }
  vm.onMemberSelected(person(birth))
  await flushPromises()
  expect(vm.selectedMoment).toMatchObject({ year: 1949, hour: 12, minute: 0 })
  expect(vm.birthHint).toBe(noteOf(person(birth)))
  expect(vm.typedPerson).toMatchObject({ name: '国庆', clock: null })
})

// 11:20 on the clock of that summer was 10:20: 巳, not 午.
const summerBirth = { birthYear: 1988, birthMonth: 7, birthDay: 15, birthHour: 11, birthMinute: 20 }
test.each([
  ['convert', '浙江 杭州', 11, 10],
  ['hint', '浙江 杭州', 10, 10],
  ['hint', '台北', 11, 11],
] as const)('born in a summer and picked under "%s" in %s', async (summerTime, birthPlace, shown, cast) => {
  const vm = open({ summerTime })
  vm.onMemberSelected(person({ ...summerBirth, birthPlace }))
  expect(await vm.findBirthMoment()).toMatchObject({ hour: cast, minute: 20 })
  expect(vm.selectedMoment.hour).toBe(shown)
  await vi.waitFor(() => expect(vm.shownMoment?.hour).toBe(cast))
  // Among his people he has the clock of that day.
  expect(vm.typedPerson.clock).toEqual({ hour: 11, minute: 20 })
})

// 乌鲁木齐, two hours behind the clock; a summer whose hour is off already; and the hour before midnight.
test.each([
  [
    { year: 1990, month: 7, day: 1, hour: 9, minute: 47, sunAhead: -133 },
    { name: '乌鲁木齐', longitude: 87.6 },
  ],
  [{ year: 1988, month: 7, day: 15, hour: 10, minute: 20, sunAhead: 0 }, null],
  [
    { year: 1988, month: 7, day: 15, hour: 11, minute: 33, sunAhead: 73 },
    { name: '东京', longitude: 139.7 },
  ],
  [{ year: 1995, month: 5, day: 6, hour: 23, minute: 30, sunAhead: 0 }, null],
])('another method casts the birth of a chart for the same time: %j', async (clock, city) => {
  const birth = {
    name: '王芳',
    gender: 'female' as const,
    role: '妻子',
    city,
    isDayUntilMidnight: false,
    assumedTime: undefined,
  }
  const query = Object.fromEntries(
    new URLSearchParams(birthFormUrl('ziwei/ziwei', { ...birth, clock }).split('?')[1]),
  )
  const { year, month, day, hour, minute } = clock
  for (const summerTime of ['convert', 'hint'] as const) {
    const vm = open({ summerTime })
    vm.takeLinkedBirth(readLinkedBirth(query)!)
    expect(await vm.findBirthMoment()).toMatchObject({ year, month, day, hour, minute })
    expect([vm.customerName, vm.gender, vm.role]).toEqual(['王芳', 'female', '妻子'])
  }
})

test('of a person who was picked before nothing stays under the next one’s name, what was chosen by hand does', async () => {
  const vm = open({ summerTime: 'convert' })
  const unknown = picked({ name: '阿丘', gender: 1 })
  const born = { birthYear: 1986, birthMonth: 12, birthDay: 1, birthHour: 1, birthMinute: 20 }
  const known = picked({ ...born, birthPlace: '新疆 乌鲁木齐' })

  vm.onMemberSelected(known)
  await vm.memberRead()
  expect([vm.selectedMoment.year, vm.selectedCity?.name]).toEqual([1986, '乌鲁木齐'])
  vm.onMemberSelected(unknown)
  expect([vm.selectedMoment.year, vm.selectedCity]).toEqual([new Date().getFullYear(), null])

  vm.onMemberSelected(known)
  vm.setMoment(summerNoon, '1990年7月1日')
  vm.onMemberSelected(unknown)
  expect([vm.selectedMoment, vm.birthTime]).toEqual([summerNoon, '1990年7月1日'])
})

test('an hour that is chosen for somebody without one is known from then on', async () => {
  const vm = open({ summerTime: 'convert' })
  const birth = { birthYear: 1949, birthMonth: 10, birthDay: 1, birthHour: null, birthMinute: null }
  vm.onMemberSelected(person(birth))
  expect([vm.assumedTime, vm.hourNote]).toEqual(['12:00', noteOf(person(birth))])
  const at = { year: 1949, month: 10, day: 1, hour: 8, minute: 30, dateStr: '1949-10-01', timeStr: '08:30' }
  const pick = { ...at, displayText: '1949年10月1日 08:30', calendarType: 'solar' as const, lunar: null }
  vm.onMomentPicked({ ...pick, isDateAlone: false })
  expect([vm.assumedTime, vm.hourNote, vm.birthHint]).toEqual([undefined, '', ''])
  expect(vm.typedPerson.clock).toEqual({ hour: 8, minute: 30 })
  // Only another date was typed: nobody told the hour of that day.
  vm.onMomentPicked({ ...pick, day: 2, hour: 12, minute: 0, timeStr: '12:00', isDateAlone: true })
  expect([vm.assumedTime, vm.typedPerson.clock]).toEqual(['12:00', null])
})
