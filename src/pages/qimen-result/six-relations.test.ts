import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import SidePlates from '@/components/qimen/side-plates.vue'
import { readQimenCast } from '@/mixins/qimen/cast'
import { qimenPage } from '@/mixins/qimen/page'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { sixRelations } from './six-relations'

const page = defineComponent({
  mixins: [qimenPage, sixRelations],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render() {
    return h(SidePlates, { page: this })
  },
})

test('who was born on a day of 甲 finds himself on his life plate', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
  const { wrapper, vm } = openPage<InstanceType<typeof page>>(page, { year: '2026', month: '6', day: '29' })
  await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  // Two days after the 壬子 of a printed chart.
  const noon = { year: 2006, month: 5, day: 25, hour: 12, minute: 0, sunAhead: 0 }
  await vm.onMingpanCast({ ...noon, gender: '女', memberName: '' })
  vm.doMingpanLiuqin()
  vm.onLiuqinConfirm()
  await vi.waitFor(() => expect(vm.mingpanRelations).not.toBeNull())
  const chief = wrapper.findAll('.plate-ming .palace-head').find((head) => head.text().startsWith('符'))!
  expect(chief.find('.relation').text()).toBe('我')
  // On the question's board they are his as well, and go with his plate.
  expect(vm.mainRelations).not.toBeNull()
  vm.closeMingpan()
  await vi.waitFor(() => expect(vm.mainRelations).toBeNull())
})
