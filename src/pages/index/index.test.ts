import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { events } from '@/host/events'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { saveHistoryRecord, updateHistoryRecord } from '@/utils/records/history-storage'
import { openPage } from '../../../tests/support/open-page'
import Home from './index.vue'

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(http, scriptedHttp({ status: 503 }))
})

test('a recent cast opens by the id that the server gave it after the upload', async () => {
  const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
  saveHistoryRecord('liuyao_history', { id: 1_700_000_000_000, occupy: '求财' })
  const { wrapper, run } = openPage(Home)
  await flushPromises()
  updateHistoryRecord('liuyao_history', () => true, { id: 42 })
  events.emit('history-records-remapped')
  await flushPromises()
  await wrapper.get('.recent-row').trigger('click')
  await vi.waitFor(() => expect(open.mock.lastCall?.[0]).toContain('historyId=42&'))
  run('onUnload')
})
