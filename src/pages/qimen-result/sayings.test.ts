import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { readQimenCast } from '@/mixins/qimen/cast'
import { qimenPage } from '@/mixins/qimen/page'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { sayings } from './sayings'

const page = defineComponent({
  mixins: [qimenPage, sayings],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render: () => null,
})

test('what doors say of thieves and lawsuits stands below a question, never below a life', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const { sent } = serveQimen()
  for (const panMode of ['命盘', '时盘']) {
    const { vm } = openPage<InstanceType<typeof page>>(page, { year: '2023', month: '8', day: '26', panMode })
    await vi.waitFor(() => expect(vm.hasChart).toBe(true))
  }
  const asked = () => sent.filter(({ url }) => url.endsWith('qimen-keying-duanyu'))
  await vi.waitFor(() => expect(asked()).not.toEqual([]))
  expect(asked()).toHaveLength(1)
})
