import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent } from 'vue'
import { picked, type Told } from '../../../tests/support/picked'
import { hourSent } from './birth-hour'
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
  expect(hourSent({ hour, minute: 30 })).toBe(sent)
})

const born = { birthYear: 1990, birthMonth: 3, birthDay: 5, birthHour: 8, birthMinute: 5 }
const member = (more: Told) => picked({ ...born, ...more })

test('a member brings all of his birth, and nothing of the member before stays', () => {
  const { vm } = mount(defineComponent({ mixins: [person], render: () => null }))
  vm.onMemberSelected(member({}))
  expect([vm.gender, vm.birthDateText]).toEqual(['female', '1990年3月5日 08:05'])

  vm.onMemberSelected(member({ birthDay: 6, birthHour: null, birthMinute: null }))
  expect(vm.birthDateText).toBe('1990年3月6日')
  // Noon stands for an unknown hour.
  expect([hourSent(vm.born.clock), vm.birthClock]).toEqual([12, null])

  vm.onMemberSelected(member({ gender: 1, birthYear: null }))
  expect([vm.gender, vm.hasPerson, vm.birthDateText]).toEqual(['male', false, ''])
})
