import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/yuzhishu.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import YuzhishuResult from './yuzhishu-result.vue'

let asked: unknown[]
let isCut: boolean

const open = (query: Record<string, string>) =>
  openPage<InstanceType<typeof YuzhishuResult>>(YuzhishuResult, query)

beforeEach(() => {
  asked = []
  isCut = false
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.endsWith('/yuzhishu')) return { status: 404, body: { success: false, msg: '' } }
      asked.push(body)
      const answer = (await compute(body as never, {} as never)) as { chartRows: unknown[] }
      return { body: { success: true, data: isCut ? { ...answer, chartRows: [] } : answer } }
    }),
  )
})

test('a record is shown as it was kept, whatever else the address says', async () => {
  const kept = { first: 6, second: 4, line: 2, method: 'random', matter: '问婚事' }
  saveHistoryRecord('yuzhishu_history', { id: 7, ...kept, dateStr: '2024-03-05 08:05' })
  const { vm, wrapper } = open({ first: '1', second: '1', line: '1', historyId: '7' })
  await vi.waitFor(() => expect(wrapper.text()).toContain('水雷屯'))
  expect(vm.getAiPanData()).toMatchObject({ matter: '问婚事', method: 'random', dateStr: '2024-03-05 08:05' })
  expect(vm.historyRecordId).toBe('7')
})

test('half a cast asks for nothing and shows the way back', async () => {
  for (const query of [{ first: '1', second: '1', line: '7' }, { first: '09', second: '1', line: '1' }, {}]) {
    const { wrapper } = open(query as Record<string, string>)
    await vi.waitFor(() => expect(wrapper.text()).toContain('起卦参数不完整'))
    expect(wrapper.find('button').text()).toBe('返回')
  }
  expect(asked).toEqual([])
})

test('a reading without its lines can be asked for again', async () => {
  isCut = true
  const { vm, wrapper } = open({ first: '3', second: '6', line: '2' })
  await vi.waitFor(() => expect(wrapper.text()).toContain('卦辞数据未就绪'))
  isCut = false
  await vm.retryRemoteResult()
  expect(wrapper.text()).toContain('火水未济')
})
