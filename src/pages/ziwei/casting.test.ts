import { beforeEach, expect, test, vi } from 'vitest'
import type { MinuteDate } from '@contracts/calendar'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readPayloadByKey } from '@/utils/charts/result-params'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { safeGet } from '@/utils/storage/safe-storage'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute as ziwei } from '../../../server/compute/ziwei-view.ts'
import { ziweiView } from '../../../server/methods/ziwei/view.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { casting } from './casting'

const page = defineComponent({ mixins: [casting], render: () => null })

const open = vi.spyOn(pages, 'open').mockImplementation(() => {})

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  open.mockClear()
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      const compute = url.includes('ziwei-view') ? ziwei : calendar
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
})

const form = () => openPage<InstanceType<typeof page>>(page).vm

const at = (year: number, month: number, day: number, hour: number, minute = 0): MinuteDate => ({
  year,
  month,
  day,
  hour,
  minute,
})

type Form = ReturnType<typeof form>

const births: [string, (vm: Form) => void, string][] = [
  ['an hour before midnight', (vm) => vm.setMoment(at(2024, 4, 7, 23, 30), ''), '2024-04-08'],
  [
    'the same one, counted to its day',
    (vm) => {
      vm.setMoment(at(2024, 4, 7, 23, 30), '')
      vm.earlyLateZi = true
    },
    '2024-04-07',
  ],
  [
    'a midnight in the far west, by the sun',
    (vm) => {
      vm.setMoment(at(2024, 4, 8, 0, 30), '')
      vm.fillBirthForm({ timeOption: 'true' })
      vm.onCityPicked({ name: '乌鲁木齐', longitude: 87.6, latitude: 43.8 })
    },
    '2024-04-07',
  ],
  [
    'a day of a leap month',
    (vm) => {
      const day = { lunarYear: 2023, lunarMonth: 2, lunarDay: 20, isLeapMonth: true }
      const lunar = { ...day, lunarMonthCn: '闰二月', lunarDayCn: '二十' }
      const moment = at(2023, 4, 10, 9)
      const texts = { dateStr: '2023-04-10', timeStr: '09:00', displayText: '农历2023年闰二月二十' }
      vm.onMomentPicked({ ...moment, ...texts, isDateAlone: false, calendarType: 'lunar', lunar })
    },
    '2023-04-10',
  ],
]
test.each(births)('the record of %s casts the chart that was opened', async (_, fill, birthDate) => {
  const vm = form()
  fill(vm)
  await vm.startPaiPan()
  const [record] = getHistoryRecords(vm.historyList[0]!.storageKey)
  expect(record).toMatchObject({ birthDate })
  const [url] = open.mock.lastCall!
  const query = new URLSearchParams(url.split('?')[1])
  const opened = readPayloadByKey(query.get('key')!)!.iztro as JsonRecord
  const again = ziweiView(record!.originalInput as JsonRecord)
  expect(again.palaces).toEqual(opened.palaces)
  expect(query.get('historyRecordId')).toBe(String(record!.id))
  // The next charts on this device may push the payload out: then the address has the birth.
  expect(JSON.parse(query.get('data')!).input).toEqual(record!.originalInput)
})

test('twins and schools have records of their own, and a chart that is cast again has one', async () => {
  const vm = form()
  vm.setMoment(at(1990, 5, 12, 8, 30), '')
  const cast = async (customerName: string, algorithm: Form['algorithm'] = 'default') => {
    vm.fillBirthForm({ customerName })
    vm.algorithm = algorithm
    await vm.startPaiPan()
    vm.isCasting = false
  }
  await cast('小满')
  await cast('小雪')
  await cast('小雪', 'zhongzhou')
  await cast('小满')
  expect(vm.historyList.map(({ clientName }) => clientName).sort()).toEqual(['小雪', '小雪', '小满'].sort())
})

test('a deleted chart leaves the device with its record', async () => {
  const vm = form()
  vm.setMoment(at(1990, 5, 12, 8, 30), '')
  await vm.startPaiPan()
  const key = new URLSearchParams(open.mock.lastCall![0].split('?')[1]).get('key')!
  useFake(feedback, { toast: () => {}, modal: async () => ({ confirm: true, cancel: false }) })
  await vm.deleteRecord(vm.historyList[0]!)
  await vi.waitFor(() => expect(safeGet(key)).toBeFalsy())
})

test('nothing is cast by the sun without a place', async () => {
  const vm = form()
  vm.fillBirthForm({ timeOption: 'true' })
  await vm.startPaiPan()
  expect([open.mock.calls.length, vm.historyList, vm.placeError]).toEqual([0, [], '真太阳时需先选择出生城市'])
})

test('the sun over Tokyo is read from Tokyo’s clock', async () => {
  const vm = form()
  vm.setMoment(at(1988, 7, 15, 11, 20), '')
  vm.onCityPicked({ name: '东京', longitude: 139.7, latitude: 35.7 })
  vm.fillBirthForm({ timeOption: 'true' })
  await vm.startPaiPan()
  const born = { birthHour: 11, birthMinute: 20, zoneAhead: 60, longitude: 139.7 }
  expect(vm.historyList[0]!.originalInput).toMatchObject(born)
})
