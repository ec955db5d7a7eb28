import { expect, test } from 'vitest'
import { captureSession } from '@/utils/storage/safe-storage'
import { readSyncState, rememberDeletion, writeSyncState, type SyncState } from './history-sync-state'

test('a list of thousands that somebody clears is remembered at once, and forgotten after months', () => {
  const day = 86_400_000
  const state: SyncState = { revision: 1000 * day, records: {} }
  const began = performance.now()
  for (let id = 1000 * day; id < 1000 * day + 5000; id += 1)
    rememberDeletion(state, { type: 'bazi', id, revision: 1000 * day })
  expect(performance.now() - began).toBeLessThan(1000)
  rememberDeletion(state, { type: 'bazi', id: 7, revision: 1100 * day })
  writeSyncState({ ...state, revision: 1100 * day }, captureSession())
  expect(readSyncState().deleted).toEqual({ bazi: { 7: 1100 * day } })
})
