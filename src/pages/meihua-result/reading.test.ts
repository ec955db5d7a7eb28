import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute } from '../../../server/compute/meihua-result.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { saveHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import { readCast } from './cast'
import { reading } from './reading'

const page = defineComponent({ mixins: [reading], render: () => null })

const homeZone = process.env.TZ
beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(
    http,
    scriptedHttp(async ({ body }) => ({
      body: { success: true, data: await compute(body as never, {} as never) },
    })),
  )
})
afterEach(() => void (process.env.TZ = homeZone))

test('a cast opens abroad with the pillars and the question that it had at home', async () => {
  const record = {
    id: 7,
    matter: '何时回国',
    timestamp: new Date('2023-06-22T23:35+08:00').getTime(),
    castClock: '2023-06-22 23:35',
    upperGua: 7,
    lowerGua: 8,
    dongYao: 4,
  }
  saveHistoryRecord('meihuaHistory', record)
  process.env.TZ = 'America/New_York'
  const url = buildRecordReopenUrl({ ...record, type: 'meihua' })!
  const query = Object.fromEntries(new URLSearchParams(url.split('?')[1]))
  const { vm } = openPage<InstanceType<typeof page>>(page, query)
  vm.setCast(readCast(query)!)
  await vm.calculateAll()
  // 22 June was 辛亥; after 23:00 the next day has begun.
  await vi.waitFor(() => expect([vm.dayGZ, vm.hourGZ]).toEqual(['壬子', '庚子']))
  expect([vm.historyRecordId, vm.matter]).toEqual(['7', '何时回国'])
})
