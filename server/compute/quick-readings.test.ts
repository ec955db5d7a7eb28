// @vitest-environment node
import { expect, test } from 'vitest'
import { readTiangangChart } from '../../contracts/tiangang'
import { homeReadings } from '../calendar/readings'
import { tiangang } from '../calendar/quick-formulas'
import type { Call, Compute } from '../frame/call'
import { compute as qiazhi } from './qiazhi'
import { compute as tiangangChart } from './tiangang'
import { compute as xunwu } from './xunwu'
import { compute as yizhan } from './yizhan'

const ask = (compute: Compute, input: object) =>
  compute(input as Record<string, unknown>, {} as Call) as Record<string, unknown>

test.each([
  ['巳', '丑', '子'],
  ['巳', '辰', '卯'],
  ['申', '午', '寅'],
])('with the general %s at %s 天罡 falls on %s, as printed in 六壬大全', (general, hour, place) =>
  expect(tiangang(general, hour)).toBe(place),
)

const moment = (year: number, month: number, day: number, hour: number, minute: number) => ({
  year,
  month,
  day,
  hour,
  minute,
})

// 春分 of 2024 came on March 20 at 11:06. The general changes then: from 亥 to 戌.
test.each([
  [moment(2024, 3, 20, 11, 5), '亥'],
  [moment(2024, 3, 20, 11, 7), '子'],
])('天罡 changes in the minute of the solar term', (date, place) => {
  const request = { action: 'chart', dateParts: { ...date, minute: undefined }, date }
  expect(readTiangangChart(ask(tiangangChart, request)).tiangangResult).toBe(place)
  expect(readTiangangChart(ask(tiangangChart, { ...request, variant: 'qiazhi' })).tiangangResult).toBe(place)
})

// 命宫, 小六壬 and 天罡, counted on the fingers with a printed calendar.
test.each([
  ['before the term', moment(2024, 3, 20, 11, 5), '申 空亡 亥'],
  ['after the term', moment(2024, 3, 20, 11, 7), '申 空亡 子'],
  ['before the day changes', moment(2024, 2, 9, 22, 59), '巳 赤口 卯'],
  ['on New Year’s Day from 23:00 on', moment(2024, 2, 9, 23, 0), '卯 大安 辰'],
  ['before 立春', moment(2024, 2, 4, 16, 26), '申 留连 子'],
  ['after 立春', moment(2024, 2, 4, 16, 28), '申 留连 子'],
  ['in the second half of a leap month', moment(2023, 4, 15, 0, 30), '寅 留连 午'],
])('a moment reads the same on every page: %s', (_name, date, counted) => {
  const home = homeReadings({ date })
  const six = ask(qiazhi, { action: 'xiaoliuren', date })
  const lost = ask(xunwu, { action: 'chart', table: 'qiazhi', date })
  expect([home.minggongDizhi, home.xiaoliurenLuogong, home.tiangangResult].join(' ')).toBe(counted)
  expect(ask(qiazhi, { action: 'minggong', date }).minggong).toBe(home.minggongDizhi)
  expect(six.bodyPalaceName).toBe(home.xiaoliurenLuogong)
  expect(ask(yizhan, { action: 'xiaoliuren', date }).paipan).toMatchObject({
    gongwei: home.xiaoliurenLuogong,
  })
  expect(ask(tiangangChart, { date }).tiangangResult).toBe(home.tiangangResult)
  expect(lost).toMatchObject({ tiangangResult: home.tiangangResult, liurenTiangangBase: home.tiangangResult })
})

// Between New Year and 立春 the year's pillar, which the page sends too, is that of another year than the lunar month.
test.each([
  ['after New Year, before 立春', moment(2025, 1, 30, 12, 0), '子'],
  ['after 立春, before New Year', moment(2024, 2, 5, 12, 0), '酉'],
])('四时占 counts from the lunar year: %s', (_name, date, place) =>
  expect(ask(qiazhi, { action: 'sishi', date, gender: 'male', yearBranch: '辰' }).minggong).toBe(place),
)

test('a thing beyond the list counts as its last one, and an unknown method is refused', () => {
  const date = moment(2024, 3, 20, 11, 5)
  const last = ask(xunwu, { action: 'chart', table: 'xunwu', date, objectIndex: 999 })
  expect(JSON.stringify(last.zoushiRows)).toContain('帐幕')
  expect(() => ask(qiazhi, { action: 'toString', date })).toThrow('占法')
})
