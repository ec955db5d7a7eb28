import { beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import { pages } from '@/host/pages'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { bornOfSukuyo, nobody, sukuyoPersonOf } from '@/components/sukuyo/people'
import Sukuyo from './sukuyo.vue'

beforeEach(() => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
})

test('a client who was typed in is seen by nobody else on this phone, and is there again later', () => {
  const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  const { vm, run } = openPage<InstanceType<typeof Sukuyo>>(Sukuyo)
  const client = { name: ' 林&一 ', date: '1990-05-06' }
  vm.person = bornOfSukuyo(client)
  vm.submit()
  const [, query] = open.mock.calls[0]![0].split('?')
  expect(Object.fromEntries(new URLSearchParams(query))).toEqual({ ...client, name: '林&一', save: '1' })

  signInAs(2)
  run('onShow')
  expect(vm.person).toEqual(nobody())
  signInAs(1)
  run('onShow')
  expect(sukuyoPersonOf(vm.person)).toEqual({ ...client, name: '林&一' })
})
