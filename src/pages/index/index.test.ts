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

test('whoever has no cast on a new phone reads whether the account has none, or whether they only have not come', async () => {
  const { wrapper, run } = openPage(Home)
  const words = async () => {
    await flushPromises()
    return wrapper.get('.home-none').text()
  }
  const none = await words()
  events.emit('first-records', { isFetching: false, hasFailed: true })
  expect(await words()).toContain('还没取到')
  events.emit('auth:cleared')
  expect(await words()).toBe(none)
  run('onUnload')
})
