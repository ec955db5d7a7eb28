import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { serveQimen } from '../../../tests/support/qimen-server'
import { readQimenCast } from './cast'
import { mainBoard } from './page'
import { palaceReading } from './palace-reading'

const page = defineComponent({
  mixins: [...mainBoard, palaceReading],
  onLoad(query) {
    void this.beginCast(readQimenCast(query)!)
  },
  render: () => null,
})

let server: ReturnType<typeof serveQimen>

const readings = () => server.sent.filter(({ url }) => url.endsWith('qimen-main-detail')).length

async function open(more = {}) {
  const opened = openPage<InstanceType<typeof page>>(page, {
    year: '2006',
    month: '5',
    day: '23',
    hour: '19',
    minute: '45',
    matter: '求财',
    ...more,
  })
  await vi.waitFor(() => expect(opened.vm.hasChart).toBe(true))
  return opened
}

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  server = serveQimen()
})

test('a palace is read at the first tap, and all others of the board with it', async () => {
  const { vm } = await open()
  await vi.waitFor(() => expect(readings()).toBe(1))
  vm.onPalaceTap({ id: 9 })
  await vi.waitFor(() => expect(vm.selectedPalaceInfo?.star?.name).toBe('芮'))
  vm.onClosePalaceModal()
  vm.onPalaceTap({ id: 2 })
  await vi.waitFor(() => expect(vm.selectedPalaceInfo?.matter?.items[0]?.name).toBe('财'))
  expect(readings()).toBe(1)
})

test('a chart that was cast as a 命盘 is read as a life', async () => {
  const { vm } = await open({ panMode: '命盘' })
  vm.onPalaceTap({ id: 2 })
  await vi.waitFor(() => expect(vm.selectedPalaceInfo?.minggongXiangyi?.group).toBeTruthy())
})

test('a reading closes with its chart, and the centre has none', async () => {
  const { vm, run } = await open()
  vm.onPalaceTap({ id: 5 })
  vm.onMingpanPalaceTap({ id: 9 })
  expect(vm.showPalaceModal).toBe(false)
  vm.onPalaceTap({ id: 9 })
  vm.onNextJu()
  await vi.waitFor(() => expect(vm.currentHour).toBe(21))
  expect([vm.showPalaceModal, vm.selectedPalaceInfo]).toEqual([false, null])
  vm.onPalaceTap({ id: 9 })
  run('onHide')
  expect(vm.showPalaceModal).toBe(false)
})

test('the AI page gets each palace with its own reading', async () => {
  const { vm } = await open()
  const palaces = (await vm.prepareAiPalaceDetails())!
  expect(palaces.map(({ id, interpretation }) => [id, interpretation.palace.id])).toEqual(
    [4, 9, 2, 3, 5, 7, 8, 1, 6].map((id) => [id, id]),
  )
})
