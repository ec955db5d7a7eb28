import { ziweiPalace } from '@contracts/ziwei/chart'
import { buildZiweiLifeBook } from '@contracts/ziwei/life-book'
import { beforeEach, expect, test } from 'vitest'
import { memoryStorage } from '@/host/fakes'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt } from '../../../tests/support/device'
import { hourBranchOf, hourIndexOfClock, ziweiPanData } from './ziwei'
import { pruneZiweiPayloads } from './ziwei-payloads'

beforeEach(() => openDeviceAt('http://localhost', memoryStorage()))

test('the double hours follow the clock, and the last hour before midnight is 子', () => {
  expect([23, 0, 1, 2, 12, 22].map(hourIndexOfClock)).toEqual([0, 0, 1, 1, 6, 11])
  expect([0, 6, 11, 12, -1, 1.5].map(hourBranchOf)).toEqual(['子', '午', '亥', '子', '子', '子'])
})

test('what the AI gets of a life book is its judgements, not whose they are', () => {
  const palaces = [ziweiPalace({ name: '命宫', isSoulPalace: true, majorStars: [{ name: '紫微' }] })]
  const person = { clientName: '林清越', sex: '女', birthDate: '1990-05-12', hourZhi: '未', palaces }
  const chart = { ...person, center: null, horoscope: null, calculationProfile: null }
  const told = JSON.stringify(ziweiPanData(chart, buildZiweiLifeBook(person)).mingshu)
  expect(told).toContain('命宫　主星：紫微')
  expect(told).not.toContain('林清越')
})

test('making room takes the oldest charts that nobody names, and leaves three books', () => {
  const payloads = [1, 2, 3, 4, 5, 6, 7].map((at) => `v3_ziwei_result_${at}`)
  const books = [1, 2, 3, 4].map((at) => `ziwei_result_mingshu_${at}`)
  const others = ['ziwei_result_8', 'ziwei_result_9', 'v3_ziwei_result_1a']
  for (const key of [...payloads, ...books, ...others]) safeSet(key, { key })
  safeSet('ziwei_history', [{ id: 8 }, { id: 20, resultKey: 'v3_ziwei_result_2' }])
  pruneZiweiPayloads({ keepUnsaved: 3, protect: ['v3_ziwei_result_1'] })
  const gone = [...payloads, ...books, ...others].filter((key) => !safeGet(key))
  expect(gone).toEqual([
    'v3_ziwei_result_3',
    'v3_ziwei_result_4',
    'v3_ziwei_result_5',
    'ziwei_result_mingshu_1',
  ])
})
