import { beforeEach, expect, test } from 'vitest'
import { openDeviceAt } from '../../../tests/support/device'
import { historyRegistry } from '@/utils/records/history-registry'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { readResultParams } from './result-params'
import { buildRecordResultUrl, buildRecordReopenUrl } from './record-reopen'
import { recentRecordsAcrossTools } from '@/utils/records/saved-records'

beforeEach(() => void openDeviceAt('http://localhost'))

const noon = +new Date(2024, 2, 5, 12)

test.each<[what: string, record: HistoryRecord, url: string | null]>([
  [
    'a birth at the first moment of 1970',
    { type: 'bazi', timestamp: 0, gender: 1, dstAdjusted: true },
    'bazi-result/bazi-result?timestamp=0&gender=1&dst=1&unknownHour=0',
  ],
  ['jinkue without a moment', { type: 'jinkue', timestamp: 0, difen: '子' }, null],
  [
    'trigrams under their old names',
    { type: 'meihua', timestamp: noon, shangGua: 3, xiaGua: 8, dongYao: 2 },
    `meihua-result/meihua-result?timestamp=${noon}&dongYao=2&upperGua=3&lowerGua=8`,
  ],
  [
    'a quick reading with only its date',
    { type: 'xiaoliuren', dateStr: '2024年3月5日12时' },
    `qiazhi/qiazhi?tab=xiaoliuren&ts=${noon}&historyView=1`,
  ],
  ['a day that does not exist', { type: 'xiaoliuren', dateStr: '2024年2月30日12时' }, null],
  [
    'one of the methods on a shared page',
    { type: 'divination', id: 5, recordType: '玄关秘锁-问财' },
    'divination/divination?recentId=5&recentKey=divination_history&type=xuanguan',
  ],
  [
    'a personality test of another kind',
    { type: 'personality', id: 5, testType: 'bigfive' },
    'personality/personality?recentId=5&recentKey=personalityHistory',
  ],
  ['an incomplete cast', { type: 'yuzhishu', first: 9, second: 1, line: 1 }, null],
  ['a tool that no longer exists', { type: 'constructor' }, null],
])('%s', (_, record, url) => expect(buildRecordResultUrl(record)).toBe(url && `/pages/${url}`))

test('a life plate that was cast by traditional rules reopens by them', () => {
  const rules = { panType: 'feipan', schoolType: '', jiGong: 'kun', anGan: 'dipan', qiJu: 'chaibu' }
  const birth = { year: 1990, month: 1, day: 2, hour: 3, minute: 5, name: '王女士' }
  const url = buildRecordReopenUrl({ ...birth, ...rules, type: 'mingpan', id: 9 })!
  expect(url).toContain('/pages/qimen-chuantong-result/qimen-chuantong-result?')
  const key = new URLSearchParams(url.split('?')[1]).get('paramsKey')!
  expect(readResultParams('qimen_chuantong_result_params', key)).toMatchObject({ ...birth, ...rules })
})

test('a Qimen chart is reopened with everything that made it, and tells the page its record', () => {
  const params = { year: 1990, month: 1, day: 2, hour: 3, name: '王女士', feiGongMode: '阴阳皆顺' }
  const record = { ...params, type: 'mingpan', id: 9 }
  const [path, query] = buildRecordReopenUrl(record)!.split('?')
  const { paramsKey, ...reference } = Object.fromEntries(new URLSearchParams(query))
  expect(path).toBe('/pages/qimen-result/qimen-result')
  expect(reference).toEqual({ historyRecordId: '9', historyStorageKey: 'mingpanHistory' })
  expect(readResultParams('qimen_result_params', paramsKey!)).toEqual({
    ...params,
    minute: 0,
    panMode: '命盘',
  })
  expect(buildRecordReopenUrl({ ...record, hour: '' })).toBeNull()
})

test('a 铁板神数 chart whose 刻 was settled keeps it', () => {
  const params = { birthTime: '1988-07-01 11:30', queryTime: '2024-03-05 08:00', dingkeKeIndexOverride: '3' }
  const chart = { ...params, timeOption: 'early', familyFacts: { fatherBranch: '午' } }
  const { searchParams } = new URL(
    buildRecordResultUrl({ ...chart, type: 'tieban', hexName: '风水涣' })!,
    location.href,
  )
  expect(readResultParams('tieban_result_params', searchParams.get('paramsKey')!)).toEqual(chart)
})

test('the newest casts of all tools come first, without mere looks and also one that was cast again under its first id', () => {
  const lists: Record<string, HistoryRecord[]> = {
    baziHistory: [{ id: noon - 9e9, createTime: '2024-03-05 12:02', name: '王女士' }],
    meihuaHistory: [{ id: noon + 30_000, createTime: '2024-03-05 12:00', type: '时间起卦' }, { id: 12 }],
    liuyao_history: [{ id: noon + 40_000, createTime: '2024-03-05 12:00', occupy: '问财' }],
    minggongHistory: [
      { id: noon + 8e6, openedAt: '1709611201234', result: '子' },
      { id: noon + 20_000, openedAt: '1709611201235', result: '丑', matter: '面试' },
    ],
    // Taken over today from another account.
    qimenHistory: [{ id: noon + 9e6, createTime: '2020-01-01 08:00', _accountMergeOrigin: { oldId: '3' } }],
  }
  const recent = recentRecordsAcrossTools(historyRegistry, (key) => lists[key] ?? [], 5)
  expect(recent.map(({ type, title }) => [type, title])).toEqual([
    ['bazi', '王女士'],
    ['liuyao', '问财'],
    ['meihua', '梅花易数'],
    ['minggong', '丑'],
    ['qimen', '阴盘奇门'],
  ])
})
