import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { timestampOf } from '@/utils/dates/birth-clock'
import { pause } from '@/utils/pause'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { serveQimen } from '../../../tests/support/qimen-server'
import QimenShipanCard from './qimen-shipan-card.vue'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
})

test('the card follows its page from hour to hour, however late the answers come', async () => {
  // The earlier the hour, the later its answer.
  serveQimen(({ hour }) => (hour ? 100 - 5 * Number(hour) : 0))
  const at = (hour: number) => timestampOf([2006, 5, 23, hour, 45])
  const card = mount(QimenShipanCard, { props: { timestamp: at(5) } })
  await card.setProps({ timestamp: at(17) })
  await card.setProps({ timestamp: at(19) })
  await vi.waitFor(() => expect(card.text()).toContain('19:45'))
  // Printed for this moment: 阳遁七局, 值符 天芮, 值使 死门.
  expect(card.text().replace(/\s+/g, ' ')).toMatch(/阳遁7局 .*符：芮 使：死/)
  await pause(100)
  expect(card.text()).toContain('19:45')
})
