import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { pages } from '@/host/pages'
import AppButton from './app-button.vue'
import BottomSheet from './bottom-sheet.vue'

test('the back key closes the sheet that was opened last, and the focus returns to where it was', async () => {
  const opener = document.body.appendChild(document.createElement('button'))
  opener.focus()
  const sheet = (title: string) => {
    const wrapper = mount(BottomSheet, {
      props: { title, show: false, 'onUpdate:show': (show) => wrapper.setProps({ show }) },
      attachTo: document.body,
    })
    return wrapper
  }
  const [first, second] = [sheet('first'), sheet('second')]
  await first.setProps({ show: true })
  await second.setProps({ show: true })
  pages.pressBack()
  await nextTick()
  expect([first.props('show'), second.props('show')]).toEqual([true, false])
  pages.pressBack()
  await nextTick()
  expect(first.props('show')).toBe(false)
  expect(document.activeElement).toBe(opener)
  expect(opener.inert).toBeFalsy()
})

test('a second tap on the confirm button, while the sheet slides away, chooses nothing', async () => {
  const sheet = mount(BottomSheet, {
    props: { show: true, confirmText: '确定', onConfirm: () => sheet.setProps({ show: false }) },
    attachTo: document.body,
  })
  const button = document.querySelector<HTMLElement>('.sheet-confirm')!
  button.click()
  await nextTick()
  button.click()
  expect(sheet.emitted('confirm')).toHaveLength(1)
})

test('Enter confirms a sheet, but in a field and on a button it keeps its own meaning', () => {
  const sheet = mount(BottomSheet, {
    props: { show: true, confirmText: '确定' },
    slots: { default: '<input><div tabindex="0" class="wheel"></div>' },
    attachTo: document.body,
  })
  const press = (where: string) =>
    [...document.querySelectorAll(where)]
      .at(-1)!
      .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  press('.sheet-body input')
  press('.sheet-confirm')
  expect(sheet.emitted('confirm')).toBeUndefined()
  press('.sheet-body .wheel')
  expect(sheet.emitted('confirm')).toHaveLength(1)
})

test('a double tap is one tap, and a busy button takes none', async () => {
  const wrapper = mount(AppButton)
  await wrapper.trigger('click')
  await wrapper.trigger('click')
  expect(wrapper.emitted('click')).toHaveLength(1)
  const busy = mount(AppButton, { props: { busy: true } })
  await busy.trigger('click')
  expect(busy.emitted('click')).toBeUndefined()
})
