import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { readQimenCast } from '@/mixins/qimen/cast'
import { qimenPage } from '@/mixins/qimen/page'
import { isSnapshotExcluded } from '@/utils/sharing/snapshot-types'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import SidePlates from './side-plates.vue'

const page = defineComponent({
  mixins: [qimenPage],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render() {
    return h('main', h(SidePlates, { page: this }))
  },
})

test('the picture of a question has the boards of other clients, and nothing by which to know them', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
  const { wrapper, vm } = openPage<InstanceType<typeof page>>(page, { year: '2026', month: '6', day: '29' })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  const birth = { year: 1981, month: 7, day: 7, hour: 6, minute: 30, sunAhead: 0 }
  await vm.onMingpanCast({ ...birth, gender: '男', memberName: '孙小明' })
  vm.onHecanSelectCase({ id: 5, year: 2026, month: 6, day: 1, hour: 10, minute: 5, matter: '赵小满离婚' })
  await vi.waitFor(() => expect(vm.hecanPanData && vm.mingpanLuck).toBeTruthy())
  await vm.$nextTick()
  const text = () => wrapper.element.textContent!.replace(/\s/g, '')
  // 1981 was a year of 辛酉; its luck cycles name the years of a life.
  const secrets = ['孙小明', '赵小满离婚', '1981年7月', '2026年6月', '辛酉', '1991']
  expect(secrets.filter((words) => !text().includes(words))).toEqual([])
  const boards = wrapper.findAll('.palace-head').length
  for (const { element } of wrapper.findAll('*')) if (isSnapshotExcluded(element)) element.remove()
  expect(secrets.filter((words) => text().includes(words))).toEqual([])
  expect([boards, wrapper.element.querySelectorAll('.palace-head').length]).toEqual([18, 18])
})
