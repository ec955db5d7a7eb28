import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import RegionPicker from './region-picker.vue'

const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
const shown = () => find('[role=spinbutton]').map((column) => column.getAttribute('aria-valuetext'))
const turn = (label: string) =>
  find(`[aria-label=${label}]`)[0]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }))

async function open(place: object) {
  const picker = mount(RegionPicker, { props: { visible: true, ...place }, attachTo: document.body })
  await vi.waitFor(() => expect(shown()).toHaveLength(3))
  return picker
}

afterEach(() => (document.body.innerHTML = ''))

test('it opens at the place on record, however its names were written', async () => {
  await open({ province: '广东', city: '广州市', district: '天河' })
  expect(shown()).toEqual(['广东省', '广州市', '天河区'])
})

test('it is open before its tables have come: later it could lie above another page', async () => {
  mount(RegionPicker, { props: { visible: true }, attachTo: document.body })
  expect(find('[role=dialog]')).toHaveLength(1)
  expect(find('.sheet-confirm:disabled')).toHaveLength(1)
})

test('another province begins with its first city, also when the wheel still rolls at 确定', async () => {
  const picker = await open({ province: '河北省', city: '唐山市', district: '迁西县' })
  turn('区县')
  turn('省')
  find('.sheet-confirm')[0]!.click()
  expect(picker.emitted('confirm')![0]![0]).toMatchObject({
    province: '山西省',
    city: '太原市',
    district: '小店区',
    longitude: expect.closeTo(112.57, 1),
  })
})
