import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent } from 'vue'
import { picked, type Told } from '../../../tests/support/picked'
import { entryOfHour, hourSent } from './birth-hour'
import { person } from './person'

test.each([
  [23, 0],
  [0, 0],
  [1, 2],
  [11, 12],
  [12, 12],
  [13, 14],
  [22, 22],
])('a birth at %i o’clock is searched with as %i', (hour, sent) => {
  expect(hourSent(entryOfHour(hour))).toBe(sent)
})

const born = { birthYear: 1990, birthMonth: 3, birthDay: 5, birthHour: 8, birthMinute: 5 }
const member = (more: Told) => picked({ ...born, ...more })

test('a member brings all of his birth, and nothing of the member before stays', () => {
  const { vm } = mount(defineComponent({ mixins: [person], render: () => null }))
  vm.onMemberSelected(member({}))
  expect(vm.$data).toMatchObject({
    birthDate: '1990-03-05',
    birthDateText: '1990年3月5日 08:05',
    gender: 'female',
  })
  expect(hourSent(vm.birthHourIndex)).toBe(8)

  vm.onMemberSelected(member({ birthDay: 6, birthHour: null, birthMinute: null }))
  expect(vm.birthDateText).toBe('1990年3月6日')
  // Noon stands for an unknown hour.
  expect([hourSent(vm.birthHourIndex), vm.birthMinute]).toEqual([12, 0])

  vm.onMemberSelected(member({ gender: 1, birthYear: null }))
  expect([vm.gender, vm.birthDate, vm.birthDateText]).toEqual(['male', '', ''])
})
