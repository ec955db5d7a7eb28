import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http, HttpFailure } from '@/host/http'
import { pages } from '@/host/pages'
import { pendingCaseSaveKey } from '@/utils/cases/case-flow'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import { tiebanCaseKey, tiebanHistoryKey, tiebanResultUrl } from '@/utils/methods/tieban'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import { getHistoryRecords, removeHistoryRecords, updateHistoryRecord } from '@/utils/records/history-storage'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { compute } from '../../../server/compute/tieban-view.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import TiebanResultPage from './tieban-result.vue'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(
    http,
    scriptedHttp(async ({ body }) => {
      try {
        return { body: { success: true, data: await compute(body as never, {} as never) } }
      } catch (error) {
        return { status: 400, body: { success: false, msg: (error as Error).message } }
      }
    }),
  )
})

const openAt = (url: string) =>
  openPage<InstanceType<typeof TiebanResultPage>>(
    TiebanResultPage,
    Object.fromEntries(new URL(url, location.href).searchParams),
  )

async function open(subject: string) {
  const page = openAt(
    tiebanResultUrl({
      subject,
      gender: '女',
      birthTime: '1988-07-01 11:30',
      queryTime: '',
      timeOption: 'beijing',
      cityName: '北京',
      cityLongitude: null,
      dstNoAdjust: false,
    }),
  )
  await vi.waitFor(() => expect(page.vm.historyRecordId).not.toBe(''))
  return page
}

test('twins have records of their own, and a chart that is cast again keeps its record and its date', async () => {
  const first = await open('林清越')
  updateHistoryRecord(tiebanHistoryKey, () => true, { createTime: '2020-01-01 08:00' })
  await open('林清音')
  const again = await open('林清越')
  expect(again.vm.historyRecordId).toBe(first.vm.historyRecordId)
  expect(getHistoryRecords(tiebanHistoryKey)).toMatchObject([
    { subject: '林清音', hexName: '风水涣' },
    { subject: '林清越', createTime: '2020-01-01 08:00' },
  ])
})

test('what was written about a chart is still there when its cast was deleted and it is cast again', async () => {
  const { vm } = await open('林清越')
  const saved = { id: 5, judgment: '少年离家', historyRecordId: vm.historyRecordId, ...vm.describeCast() }
  safeSet(tiebanCaseKey, [saved])
  removeHistoryRecords(tiebanHistoryKey, () => true)
  const twin = await open('林清音')
  const again = await open('林清越')
  expect([twin.vm.savedCaseId, again.vm.savedCaseId]).toEqual([null, 5])
  vi.spyOn(pages, 'open').mockReturnValue()
  again.vm.onSaveCase()
  expect(safeGet(pendingCaseSaveKey)).toMatchObject({ savedCaseId: 5, caseDraft: { judgment: '少年离家' } })
})

test('a chart of today opens from its record without a network too', async () => {
  await open('林清越')
  useFake(http, scriptedHttp(new HttpFailure('no connection', 'network')))
  const [record] = getHistoryRecords(tiebanHistoryKey)
  const { vm } = openAt(buildRecordReopenUrl(asSavedRecord(historyEntryOfKey(tiebanHistoryKey)!, record!))!)
  await vi.waitFor(() => expect(vm.result?.subject).toBe('林清越'), 10_000)
})

test('whoever signs in next sees no birth of the person before, and gets no record of it', async () => {
  const { vm, run, wrapper } = await open('林清越')
  signInAs(2)
  run('onShow')
  await vi.waitFor(() => expect(vm.isResultRefused).toBe(true))
  expect(wrapper.text()).not.toMatch(/林清越|1988/)
  expect(getHistoryRecords(tiebanHistoryKey)).toEqual([])
})
