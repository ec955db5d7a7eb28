import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { picked } from '../../../tests/support/picked'
import { summerTimeDone } from '@/services/dates/date-normalize'
import ZiweiHepan from './ziwei-hepan.vue'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(feedback, { toast: () => {} })
  serveQimen()
})

test('a birth by a summer clock says so until the next person is picked', async () => {
  const { vm } = openPage<InstanceType<typeof ZiweiHepan>>(ZiweiHepan)
  const born = (birthYear: number) =>
    picked({
      name: '阿丘',
      gender: 1,
      birthYear,
      birthMonth: 7,
      birthDay: 2,
      birthHour: 9,
      birthMinute: 5,
    })
  vm.onMemberSelected(born(1988))
  await vi.waitFor(() => expect(vm.birthHint).toBe(summerTimeDone(60)))
  expect(vm.selectedMoment).toMatchObject({ hour: 8, minute: 5 })
  // Among his people he has the clock of that day.
  await vi.waitFor(() => expect(vm.typedPerson.clock).toEqual({ hour: 9, minute: 5 }))
  vm.onMemberSelected(born(1995))
  expect(vm.birthHint).toBe('')
  expect(vm.typedPerson).toMatchObject({ date: { year: 1995 }, clock: { hour: 9, minute: 5 } })
})

test('a friend is compared as one, until somebody says otherwise or the next person comes', async () => {
  const a = { name: '林', gender: '女', solarDate: '1990-06-15', timeIndex: 6 }
  const { vm, wrapper } = openPage<InstanceType<typeof ZiweiHepan>>(ZiweiHepan, { a: JSON.stringify(a) })
  const born = { birthYear: 1991, birthMonth: 3, birthDay: 4, birthHour: 9, birthMinute: 20 }
  const pick = async (role: string) => {
    vm.onMember(picked({ ...born, name: '周宁', role }))
    await vm.memberRead()
  }
  await pick('朋友')
  expect(vm.request?.relation).toBe('friend')
  await wrapper
    .findAll('[role=radio]')
    .find((button) => button.text() === '同事合伙')!
    .trigger('click')
  expect(vm.request?.relation).toBe('work')
  await pick('丈夫')
  expect(vm.request?.relation).toBe('couple')
})
