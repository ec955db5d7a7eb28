// @vitest-environment node
import { expect, test } from 'vitest'
import { momentOf } from './record-moment'

// 春节 of 2024, as almanacs print it: 甲辰年 丙寅月 甲辰日. Its lunch hour is 庚午, and after 23:00 begins 乙巳.
const noon = '甲辰 丙寅 甲辰 庚午'
const parts = { year: 2024, month: 2, day: 10, hour: 12, minute: 5 }
const clock = '2024-02-10 12:05'
const sun = { trueSolarInfo: { city: '喀什', longitude: 76, timeDiff: -176 } }

const records: [type: string, record: object, clock: string, pillars: string][] = [
  ['qimen', { ...parts, dateStr: '2024年2月10日 12时' }, clock, noon],
  ['liuyao', { rawData: { dateInfo: parts } }, clock, noon],
  ['liuyao', { rawData: { monthGanZhi: '丙寅', dayGanZhi: '甲辰' } }, '', '丙寅 甲辰'],
  ['liuren', { params: 'year=2024&month=2&day=10&hour=12&minute=5&m=y' }, clock, noon],
  ['meihua', { castClock: clock, timestamp: 1, upperGua: 3 }, clock, noon],
  ['jinkue', { timestamp: Date.UTC(2024, 1, 10, 4, 5), difen: '申' }, clock, noon],
  ['lingqijing', { castDate: '2024-02-10', castTime: '12:05' }, clock, noon],
  ['quming', { birthClock: clock }, clock, noon],
  ['quming', { birthClock: '2024-02-10 12:00', assumedTime: '12:00' }, '2024-02-10', '甲辰 丙寅 甲辰'],
  ['bazi', { birthClock: '2024-02-10 23:30', sect: 1 }, '2024-02-10 23:30', '甲辰 丙寅 乙巳 丙子'],
  ['bazi', { birthClock: '2024-02-10 23:30', sect: 2 }, '2024-02-10 23:30', '甲辰 丙寅 甲辰 丙子'],
  // 立春 was at 16:27 in Beijing, when a sundial in Kashgar showed half past one.
  ['meihua', { castClock: '2024-02-04 14:00', ...sun }, '2024-02-04 14:00', '甲辰 丙寅 戊戌 己未'],
]

for (const [type, record, when, pillars] of records)
  test(`a record of ${type} tells ${when || 'no clock'} and ${pillars}`, () => {
    expect(momentOf(type, { id: 1, ...record })).toMatchObject({ clock: when, pillars })
  })

test.each([{}, { castClock: '2024-02-31 12:00' }, { year: 0, month: 0, day: 0, hour: 0 }])(
  'without a moment that exists there is none: %o',
  (record) => expect(momentOf('qimen', record)).toBeNull(),
)
