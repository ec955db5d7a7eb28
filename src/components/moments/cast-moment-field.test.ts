import { mount } from '@vue/test-utils'
import { defineComponent } from 'vue'
import { expect, test } from 'vitest'
import { castMoment } from '@/mixins/cast-moment'
import { openPage } from '../../../tests/support/open-page'
import CastMomentField from './cast-moment-field.vue'
import DatetimePickerModal from './datetime-picker-modal.vue'

const page = defineComponent({ mixins: [castMoment], render: () => null })

test('who takes a moment from the lunar calendar can check it there', async () => {
  const { vm } = openPage<InstanceType<typeof page>>(page)
  const field = mount(CastMomentField, { props: { page: vm } })
  const pick = {
    year: 1991,
    month: 7,
    day: 12,
    hour: 12,
    minute: 30,
    displayText: '农历1991年六月初一 12时30分（公历1991年7月12日）',
  }
  field.getComponent(DatetimePickerModal).vm.$emit('confirm', pick as never)
  await field.vm.$nextTick()
  expect(field.text()).toContain('农历1991年六月初一 12:30')
  // The birth of a member, on the same form.
  vm.onCastAt({ year: 1990, month: 2, day: 4, hour: 9, minute: 55 }, '小满的出生时间')
  await field.vm.$nextTick()
  expect(field.text()).toContain('1990年2月4日 09:55')
  expect(field.text()).toContain('小满的出生时间')
  vm.castNow()
  await field.vm.$nextTick()
  expect(field.text()).not.toContain('小满')
})
