import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import CityPicker from './city-picker.vue'

async function search(text: string) {
  const picker = mount(CityPicker, { global: { stubs: { teleport: true, Teleport: true } } })
  picker.vm.onOpen()
  await flushPromises()
  // The table of counties is a file of its own.
  await expect.poll(() => picker.vm.counties.length).toBeGreaterThan(2000)
  picker.vm.search = text
  return picker
}

// Points from an atlas: by the sun 敦煌 is a quarter of an hour behind 酒泉, to which it belongs.
test.each([
  ['昆山', '苏州（昆山）', 121],
  ['江苏省昆山市', '苏州（昆山）', 121],
  ['敦煌', '酒泉（敦煌）', 94.7],
  ['杭州市', '杭州', 120.2],
  ['广东省佛山市', '佛山', 113.1],
  ['吉林', '吉林', 126.6],
  ['北京朝阳', '北京（朝阳）', 116.4],
  ['襄樊', '襄阳', 112.1],
  ['四川省万县市', '重庆（万州）', 108.4],
  ['崇文区', '北京（东城）', 116.4],
])('"%s" finds %s', async (typed, name, longitude) => {
  const [found] = (await search(typed)).vm.matches
  expect(found!.name).toBe(name)
  expect(Math.abs(found!.longitude - longitude)).toBeLessThan(0.15)
})

test('no two places have one name, and nonsense finds nothing', async () => {
  const names = (await search('县')).vm.matches.map((place) => place.province + place.name)
  expect(new Set(names).size).toBe(names.length)
  expect((await search('乌有之乡')).vm.matches).toEqual([])
})

test('a place west of Greenwich says so', () => {
  const picker = mount(CityPicker, { props: { value: { name: '纽约', longitude: -74.01 } } })
  expect(picker.text()).toContain('纽约 (74.01°W)')
})
