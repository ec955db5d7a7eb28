import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { FortuneBirth } from '@/utils/methods/fortune-profile'
import DatetimePickerModal, { type DateTimePick } from '@/components/moments/datetime-picker-modal.vue'
import FormSwitch from '@/components/form/form-switch.vue'
import { picked } from '../../../tests/support/picked'
import FortuneForm from './fortune-form.vue'

const nobody: FortuneBirth = { name: '周舟', gender: '男', birthDate: '', birthTime: '' }

const open = (birth: Partial<FortuneBirth> = {}) => {
  const form = mount(FortuneForm, { props: { birth: { ...nobody, ...birth } } })
  const sheet = form.getComponent(DatetimePickerModal)
  return {
    pick: (isDateAlone: boolean) =>
      sheet.vm.$emit('confirm', {
        dateStr: '1988-07-03',
        displayText: '1988年7月3日 12:00',
        hour: 12,
        minute: 0,
        isDateAlone,
      } as DateTimePick),
    choose: (name: string) =>
      form.vm.onMemberSelected(picked({ name, birthYear: 1950, birthMonth: 2, birthDay: 1 })),
    knowHour: () => form.getComponent(FormSwitch).vm.$emit('update:modelValue', false),
    isAsked: () => sheet.props('show') && sheet.props('showTime'),
    saved() {
      form.vm.saveProfile()
      return form.emitted<[FortuneBirth]>('save')!.at(-1)![0]
    },
  }
}

test.each([
  ['an hour that nobody told isn’t kept as noon', '', true, ''],
  ['noon that somebody chose is', '', false, '12:00'],
  ['another date leaves the hour that is known', '23:45', true, '23:45'],
])('%s', (_, birthTime, isDateAlone, kept) => {
  const form = open(birthTime ? { birthDate: '1990-01-02', birthTime } : {})
  form.pick(isDateAlone)
  expect(form.saved()).toMatchObject({ birthDate: '1988-07-03', birthTime: kept })
})

test('whoever knows the hour after all is asked for it, and gets nobody else’s', async () => {
  const form = open({ birthDate: '1990-01-02', birthTime: '23:45' })
  form.choose('王妈妈')
  await Promise.resolve()
  form.knowHour()
  await Promise.resolve()
  expect(form.isAsked()).toBe(true)
  expect(form.saved()).toMatchObject({ name: '王妈妈', birthTime: '' })
})
