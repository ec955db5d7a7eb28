import { beforeEach, expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { qimenPage } from '@/mixins/qimen/page'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import MountainDialog from './mountain-dialog.vue'

const page = defineComponent({
  mixins: [qimenPage],
  render() {
    return h(MountainDialog, { page: this })
  },
})

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  serveQimen()
})

test('a building has the year to which the wheel still rolls', async () => {
  const { wrapper, vm } = openPage<InstanceType<typeof page>>(page)
  vm.onOpenSxModal()
  vm.onSxDegreeInput('165')
  await vm.$nextTick()
  const wheel = document.querySelector<HTMLElement>('[role=spinbutton]')!
  wheel.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown' }))
  ;[...document.querySelectorAll('button')].find((each) => each.textContent.includes('确定排盘'))!.click()
  expect(vm.sxBuilding).toEqual({ degree: 165, buildYear: 2015 })
  wrapper.unmount()
})
