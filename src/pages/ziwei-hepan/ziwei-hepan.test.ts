import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { picked } from '../../../tests/support/picked'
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
  await vi.waitFor(() => expect(vm.birthHint).toContain('夏令时'))
  expect(vm.selectedMoment).toMatchObject({ hour: 8, minute: 5 })
  // Among his people he has the clock of that day.
  await vi.waitFor(() => expect(vm.typedPerson.clock).toEqual({ hour: 9, minute: 5 }))
  vm.onMemberSelected(born(1995))
  expect(vm.birthHint).toBe('')
  expect(vm.typedPerson).toMatchObject({ date: { year: 1995 }, clock: { hour: 9, minute: 5 } })
})
