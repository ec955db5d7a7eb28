import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import type { KeyValueStorage } from '@/host/storage'
import { openDeviceAt } from '../../../tests/support/device'
import {
  bumpAccountEpoch,
  captureSession,
  eraseAccountData,
  guestClaimKey,
  legacyClaimKey,
  listAccountScopedKeys,
  mergeStoredValues,
  safeGet,
  safeRemove,
  safeSet,
} from './safe-storage'

let device: KeyValueStorage

const openDevice = (capacity?: number) => {
  device = openDeviceAt('http://localhost', memoryStorage(capacity))
}

function signIn(id: number) {
  bumpAccountEpoch()
  safeSet('access_token', 'a.b.c')
  safeSet('userInfo', { id })
}

beforeEach(() => {
  openDevice()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

const places = [
  ['a history list', 'baziHistory', 'account_data_v1:42:baziHistory'],
  ['a case list', 'tieban_cases', 'account_data_v1:42:tieban_cases'],
  ['a chart cache', 'pp_cache_index', 'account_data_v1:42:pp_cache_index'],
  ['a result', 'fortune_result_cache_v2', 'account_data_v1:42:fortune_result_cache_v2'],
  ['the shopping cart', 'cart', 'account_data_v1:42:cart'],
  ['an address', 'crowdfunding_address', 'account_data_v1:42:crowdfunding_address'],
  ['the calendar cache', 'calendar-results-v2', 'calendar-results-v2'],
  ['a setting', 'selectedTheme', 'selectedTheme'],
  ['the device', 'device_id', 'device_id'],
] as const
for (const [what, key, place] of places)
  test(`${what} is stored where older versions look for it`, () => {
    signIn(42)
    expect(safeSet(key, ['x'])).toBe(true)
    expect(device.get(place)).toBe('["x"]')
  })

test('two accounts and the guest never see each other’s data', () => {
  safeSet('baziHistory', ['guest'])
  signIn(1)
  expect(safeGet('baziHistory')).toBeUndefined()
  safeSet('baziHistory', ['first'])
  const firstSession = captureSession()
  signIn(2)
  expect(safeGet('baziHistory')).toBeUndefined()
  expect(listAccountScopedKeys()).toEqual([])
  // An answer that the first account had asked for.
  expect(safeSet('baziHistory', ['late'], { session: firstSession })).toBe(false)
  expect(safeGet('account_data_v1:1:baziHistory')).toBeUndefined()
  signIn(1)
  expect(safeGet('baziHistory')).toEqual(['first'])
  expect(safeSet('baziHistory', ['late'], { session: firstSession })).toBe(false)
})

test('a full store gives up caches, other people’s first, and never a list', () => {
  const chart = 'x'.repeat(1000)
  openDevice(5000)
  signIn(1)
  safeSet('baziHistory', ['first'])
  safeSet('pp_cache_old', chart)
  signIn(2)
  safeSet('pp_cache_index', ['own'])
  safeSet('pp_cache_own', chart)
  safeSet('calendar-results-v2', chart)
  expect(safeSet('liuyaoHistory', 'y'.repeat(3000))).toBe(true)
  expect(safeGet('calendar-results-v2')).toBeUndefined()
  expect(safeGet('pp_cache_own')).toBe(chart)
  expect(safeSet('qimenHistory', 'z'.repeat(4000))).toBe(false)
  expect(safeGet('liuyaoHistory')).toHaveLength(3000)
  expect(safeGet('pp_cache_index')).toEqual(['own'])
  signIn(1)
  expect(safeGet('baziHistory')).toEqual(['first'])
})

test('lists from before the login are read until the account has its own, and stay away once removed', () => {
  device.set('baziHistory', JSON.stringify([{ id: 1 }]))
  safeSet('baziHistory', [{ id: 1, note: 'x' }, { id: 2 }])
  for (const key of [legacyClaimKey, guestClaimKey])
    safeSet(key, { owner: '42', aliases: ['baziHistory'], importedKeys: [], complete: true })
  signIn(42)
  expect(safeGet('baziHistory')).toEqual([{ id: 1, note: 'x' }, { id: 2 }])
  signIn(43)
  expect(safeGet('baziHistory')).toBeUndefined()
  signIn(42)
  expect(safeRemove('baziHistory')).toBe(true)
  expect(safeGet('baziHistory')).toBeUndefined()
})

test('what a deleted account left goes, also the lists that it had claimed, and nothing of anybody else', () => {
  device.set('baziHistory', '["old"]')
  safeSet('baziHistory', ['guest'])
  safeSet('liuyaoHistory', ['guest'])
  safeSet('tarotHistory', [{ id: 1 }])
  safeSet('qimenHistory', [{ id: 1 }, { id: 2 }])
  safeSet(guestClaimKey, {
    owner: '4',
    aliases: ['baziHistory'],
    // Merged into lists of the account's own.
    importedKeys: ['baziHistory', 'tarotHistory', 'qimenHistory'],
    taken: { tarotHistory: ['1'], qimenHistory: ['1'] },
    complete: true,
  })
  signIn(42)
  safeSet('liuyaoHistory', ['other'])
  signIn(4)
  safeSet('liuyaoHistory', ['own'])
  eraseAccountData('4')
  expect(safeGet('baziHistory')).toBeUndefined()
  expect(safeGet('liuyaoHistory')).toBeUndefined()
  expect(device.get('baziHistory')).toBe('["old"]')
  signIn(42)
  expect(safeGet('liuyaoHistory')).toEqual(['other'])
  safeRemove('access_token')
  expect(safeGet('liuyaoHistory')).toEqual(['guest'])
  expect([safeGet('tarotHistory'), safeGet('qimenHistory')]).toEqual([undefined, [{ id: 2 }]])
})

test('of two copies the existing one wins, and nothing is lost', () => {
  expect(mergeStoredValues({ a: 1, b: { c: 1 } }, { a: 2, b: { d: 2 }, e: 3 })).toEqual({
    a: 1,
    b: { c: 1, d: 2 },
    e: 3,
  })
})

test('a value may have 100 KB as JSON text, unless its caller allows more', () => {
  const text = 'x'.repeat(102_400 - 2)
  expect(safeSet('note', text)).toBe(true)
  expect(safeSet('note', `${text}x`)).toBe(false)
  expect(safeSet('note', `${text}x`, { maxSize: 200_000 })).toBe(true)
})
