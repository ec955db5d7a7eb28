import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readResultParams } from '@/utils/charts/result-params'
import { loadFortuneProfile, saveFortuneProfile } from '@/utils/methods/fortune-profile'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { picked } from '../../../tests/support/picked'
import { serveQimen } from '../../../tests/support/qimen-server'
import FortuneCard from './fortune-card.vue'
import FortuneForm from './fortune-form.vue'

const client = { name: '老周', gender: 1 as const, role: '客户', birthYear: 1960, birthMonth: 5, birthDay: 6 }

test.each([
  ['', undefined],
  ['美国纽约', -780],
])(
  'the 命盘 of a summer birth in "%s" is cast for standard time, as on its own page',
  async (birthPlace, sunAhead) => {
    openDeviceAt('http://localhost')
    signInAs(1)
    serveQimen()
    const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
    const told = { birthDate: '1988-07-01', birthTime: '13:10', birthPlace }
    saveFortuneProfile({ name: '小满', gender: '女', ...told })
    await shallowMount(FortuneCard).vm.goToYinpanQimen()
    const query = new URLSearchParams(open.mock.lastCall![0].split('?')[1])
    const params = readResultParams('qimen_result_params', query.get('paramsKey')!)!
    expect(params.sunAhead).toBe(sunAhead)
    expect(params).toMatchObject({
      year: 1988,
      month: 7,
      day: 1,
      hour: 12,
      minute: 10,
      panMode: '命盘',
    })
  },
)

test('a look at a client’s day leaves the user’s own name and birth alone, here and in his account', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const server = scriptedHttp({ status: 503 })
  useFake(http, server)
  saveFortuneProfile({ name: '小满', gender: '女', birthDate: '1988-07-01', birthTime: '13:10' })
  const card = shallowMount(FortuneCard)
  const { vm } = card
  vm.onMemberSelected(picked({ ...client, birthHour: 8, birthMinute: 30 }))
  expect(vm.displayName).toBe('老周')
  const sentOf = (name: string) =>
    server.sent.filter(({ body }) => JSON.stringify(body)?.includes(name)).map(({ method }) => method)
  await vi.waitFor(() => expect(sentOf('老周')).toContain('POST'))
  // Without a birth date he is asked for one first.
  vm.onMemberSelected(picked({ ...client, birthYear: null, birthHour: null }))
  await vm.$nextTick()
  const birth = { name: '老周', gender: '男', birthDate: '1961-05-06', birthTime: '' }
  card.findComponent(FortuneForm).vm.$emit('save', birth, card.findComponent(FortuneForm).props('isOther'))
  expect([vm.displayName, loadFortuneProfile()?.name]).toEqual(['老周', '小满'])
  expect(sentOf('老周')).not.toContain('PUT')
  vm.refreshLocalProfile()
  expect(vm.displayName).toBe('小满')
})

test('whoever is picked in the form of a new account is only looked at', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const server = scriptedHttp({ status: 503 })
  useFake(http, server)
  const card = shallowMount(FortuneCard, { global: { stubs: { FortuneForm: false } } })
  await vi.waitFor(() => expect(card.findComponent(FortuneForm).exists()).toBe(true))
  const form = card.findComponent(FortuneForm)
  form.vm.onMemberSelected(picked({ ...client, birthHour: 8, birthMinute: 30 }))
  form.vm.saveProfile()
  expect([card.vm.displayName, loadFortuneProfile()]).toEqual(['老周', null])
  await card.vm.$nextTick()
  await card.vm.editProfile()
  expect(card.findComponent(FortuneForm).vm.form.name).toBe('')
  expect(server.sent.filter(({ method }) => method === 'PUT')).toEqual([])
})
