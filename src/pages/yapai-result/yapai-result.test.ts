import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/yapai.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import { finishTyping, getHistoryRecords, saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import YapaiResult from './yapai-result.vue'

const historyKey = 'yapai_history'
const record = {
  id: 7,
  time: '2024-03-05 08:05',
  question: '问货',
  matter: '问货',
  codes: [5, 3, 1],
  levels: ['上上', '中平', '下下'],
  kaishus: [13, 9, 0],
}
let isDown: boolean

const open = (query: Record<string, string>) => openPage<InstanceType<typeof YapaiResult>>(YapaiResult, query)
/** The address by which lists open the record. */
const address = () => {
  const url = buildRecordReopenUrl(asSavedRecord(historyEntryOfKey(historyKey)!, record))!
  return Object.fromEntries(
    url
      .split('?')[1]!
      .split('&')
      .map((pair) => pair.split('=') as [string, string]),
  )
}

beforeEach(() => {
  isDown = false
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.endsWith('/yapai')) return { status: 404, body: { success: false, msg: '' } }
      if (isDown) return { status: 429, body: { success: false, msg: '请求太多，请稍后重试' } }
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    }),
  )
})

test('an old cast wears its own date, also when its record is gone', async () => {
  const moment = { year: 2024, month: 3, day: 5, hour: 8, minute: 5 }
  expect(open(address()).vm.paipanTime).toEqual(moment)
  saveHistoryRecord(historyKey, record)
  const { vm, wrapper } = open(address())
  expect(vm.paipanTime).toEqual(moment)
  await vi.waitFor(() => expect(vm.result?.name).toBe('上上·中平·下下'))
  expect(wrapper.text()).toContain('13开')
  // Numbers turn no dominoes.
  expect(wrapper.text()).not.toContain('0开')
})

test('a question that is corrected there comes back with the record', () => {
  saveHistoryRecord(historyKey, record)
  open(address()).vm.onQuestionInput('南边的货几时到')
  finishTyping(historyKey)
  expect(getHistoryRecords(historyKey)[0]).toMatchObject({
    question: '南边的货几时到',
    matter: '南边的货几时到',
  })
  expect(open(address()).vm.question).toBe('南边的货几时到')
})

test('without its texts the figure stays, and the retry brings them', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 500 })
  isDown = true
  const { vm, wrapper } = open(address())
  await vi.waitFor(() => expect(wrapper.text()).toContain('请求太多'), 10_000)
  expect(wrapper.text()).toContain('中平')
  isDown = false
  await vm.retryRemoteResult()
  expect(wrapper.text()).toContain('结局不利')
  vi.useRealTimers()
})

test('an address that lacks a draw shows no figure', () => {
  const leave = vi.spyOn(pages, 'backAfter').mockImplementation(() => {})
  const { wrapper } = open({ c1: '3', c2: '0', c3: '3' })
  expect([wrapper.text(), leave.mock.calls.length]).toEqual(['', 1])
})
