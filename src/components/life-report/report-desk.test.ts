import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import ReportDesk from './report-desk.vue'

test('somebody with many clients finds his oldest report again, and it stays while he reads', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const all = Array.from({ length: 12 }, (_, at) => ({ id: 12 - at, title: `客户${12 - at}` }))
  const answer = ({ url }: { url: string }) => {
    const page = Number(/page=(\d+)/.exec(url)?.[1])
    return { body: { code: 0, msg: '', data: { list: all.slice((page - 1) * 10, page * 10), total: 12 } } }
  }
  useFake(http, scriptedHttp(answer))
  const desk = mount(ReportDesk)
  await flushPromises()
  const titles = () => desk.text().match(/客户\d+/g)
  const older = () => desk.findAll('button').find((button) => button.text() === '更早的报告')
  expect(titles()).toHaveLength(10)
  await older()!.trigger('click')
  await flushPromises()
  await desk.vm.loadVipRecords()
  expect(titles()).toEqual(all.map(({ title }) => title))
  expect(older()).toBeUndefined()
})
