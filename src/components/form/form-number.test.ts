import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import FormNumber from './form-number.vue'

const typed = [
  ['a number', '42', {}, 42],
  ['full-width digits of a Chinese keyboard', '４２', {}, 42],
  ['a Chinese full stop for the point', '116。4', { decimals: 2 }, 116.4],
  ['more than the largest', '999', { max: 120 }, 120],
  ['less than the smallest', '-200', { min: -180 }, -180],
  ['what the page itself refuses', '-1', { min: 0, free: true }, -1],
  ['a fraction, where the page refuses it', '9.5', { free: true }, 9.5],
  ['the unit as well', '12.5°', { decimals: 1, unit: '°' }, 12.5],
  ['words', 'abc', {}, null],
  ['nothing', '', {}, null],
] as const
for (const [name, text, props, value] of typed)
  test(`a number field after typing ${name}`, async () => {
    const wrapper = mount(FormNumber, {
      props: {
        modelValue: 7,
        ...props,
        'onUpdate:modelValue': (modelValue) => wrapper.setProps({ modelValue }),
      },
    })
    const field = wrapper.find('input')
    await field.setValue(text)
    await field.trigger('blur')
    expect(wrapper.props('modelValue')).toBe(value)
    expect(field.element.value).toBe(value === null ? '' : String(value))
  })
