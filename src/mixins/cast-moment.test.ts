import { beforeEach, afterEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { openPage } from '../../tests/support/open-page'
import { picked } from '../../tests/support/picked'
import { castMoment } from './cast-moment'

const page = defineComponent({ mixins: [castMoment], render: () => null })

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 31, 23, 59, 58) }))
afterEach(() => void vi.useRealTimers())

test('a question is cast for this very minute, or for the moment that was chosen', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  expect(vm.castAtText).toBe('2024年5月31日 23时59分')
  vi.setSystemTime(new Date(2024, 5, 1, 0, 0, 1))
  expect(await vm.findCastMoment()).toMatchObject({ month: 6, day: 1, hour: 0, minute: 0 })
  vm.onCastAt({ year: 2020, month: 2, day: 29, hour: 8, minute: 5 })
  expect(await vm.findCastMoment()).toMatchObject({ year: 2020, day: 29, minute: 5 })
  vm.castNow()
  expect(vm.castAt).toMatchObject({ year: 2024, hour: 0 })
})

test('the sun’s time isn’t guessed without a city', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  vm.castBySun(true)
  expect(await vm.findCastMoment()).toBeNull()
  expect(vm.castCityAsked).toBe(1)
})

test('a person without a birth date isn’t cast for the birth of the one picked before him', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const birth = { birthYear: 1992, birthMonth: 5, birthDay: 1, birthHour: 8, birthMinute: 30 }
  vm.onCastBirthOf(picked({ name: '小满', ...birth }))
  expect([vm.castAt.year, vm.castAtNote]).toEqual([1992, expect.stringContaining('小满')])
  vm.onCastBirthOf(picked({ name: '阿丘' }))
  expect([vm.castAt.year, vm.castAtNote]).toEqual([2024, ''])
  // A moment that was chosen by hand is the question's own.
  vm.onCastAt({ year: 2020, month: 2, day: 29, hour: 8, minute: 5 })
  vm.onCastBirthOf(picked({ name: '阿丘' }))
  expect(vm.castAt.year).toBe(2020)
})
