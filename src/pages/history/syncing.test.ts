import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { smartSync } from '@/services/records/history-sync-service'
import { openPage } from '../../../tests/support/open-page'
import { signInAs } from '../../../tests/support/device'
import History from './history.vue'

test('that something isn’t synchronised is said until it is, also when the app tries by itself', async () => {
  useFake(storage, memoryStorage())
  signInAs(1)
  const page = { records: {}, deleted: {}, hasMore: false, revision: 1 }
  let isUp = false
  useFake(
    http,
    scriptedHttp(() => (isUp ? { body: { code: 0, data: page } } : { status: 500 })),
  )
  const { wrapper, run } = openPage(History)
  await flushPromises()
  await expect.poll(() => wrapper.text()).toContain('记录同步未完成')
  isUp = true
  await smartSync()
  await flushPromises()
  expect(wrapper.text()).not.toContain('记录同步未完成')
  run('onUnload')
})
