import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/geomancy.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { finishTyping, getHistoryRecords, saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import GeomancyResult from './geomancy-result.vue'

const address = {
  method: 'random',
  seed: 'abc',
  topicKey: 'love',
  castDate: '2024-03-05',
  castTime: '08%3A05',
}
let change: (answer: Record<string, unknown>) => void

const open = (query: Record<string, string>) =>
  openPage<InstanceType<typeof GeomancyResult>>(GeomancyResult, query)

beforeEach(() => {
  change = () => {}
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => {
      if (!url.endsWith('/geomancy')) return { status: 404, body: { success: false, msg: '' } }
      try {
        const data = JSON.parse(JSON.stringify(await compute(body as never, {} as never)))
        change(data)
        return { body: { success: true, data } }
      } catch (error) {
        return { status: 400, body: { success: false, msg: (error as Error).message } }
      }
    }),
  )
})

test('an edited question goes to the AI chat and into the record, which opens with it', async () => {
  const record = {
    id: 7,
    matter: '他会来吗',
    method: 'random',
    seed: 'abc',
    castDate: '2024-03-05',
    castTime: '08:05',
  }
  saveHistoryRecord('geomancy_history', record)
  const { vm } = open({ ...address, matter: encodeURIComponent('他会来吗') })
  await vi.waitFor(() => expect(vm.result?.meta.matter).toBe('他会来吗'))
  vm.onMatterInput('他几时来')
  await vm.retryRemoteResult()
  expect(vm.getAiPanData()).toMatchObject({ matter: '他几时来', topic: '感情' })
  finishTyping('geomancy_history')
  expect(getHistoryRecords('geomancy_history')).toMatchObject([{ id: 7, matter: '他几时来' }])
  const reference = { historyRecordId: '7', historyStorageKey: 'geomancy_history' }
  const again = open({ ...address, matter: encodeURIComponent('他会来吗'), ...reference }).vm
  await vi.waitFor(() => expect(again.result?.meta.matter).toBe('他几时来'))
})

test('half a chart isn’t shown, and the retry brings the whole one', async () => {
  change = (answer) => (answer.houses as unknown[]).pop()
  const { vm, wrapper } = open(address)
  await vi.waitFor(() => expect(wrapper.text()).toContain('排盘结果不完整'))
  change = () => {}
  await vm.retryRemoteResult()
  // The first mother, the judge, and the house of love.
  for (const words of ['少女', '裁决 获得', '主位 7宫·伴侣与对手']) expect(wrapper.text()).toContain(words)
})

test('an address that makes no chart offers the way back, no retry', async () => {
  const { wrapper } = open({ method: 'manual', motherKeys: 'via,,puer' })
  await vi.waitFor(() => expect(wrapper.text()).toContain('四母须为四个地占图形'))
  expect(wrapper.text()).not.toContain('重试')
})
