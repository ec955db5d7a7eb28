// @vitest-environment node
import { expect, test } from 'vitest'
import { readTuting } from '../../contracts/tuting'
import type { Call } from '../frame/call'
import { codeOf } from '../methods/tuting/codes'
import { compute } from './tuting'

const ask = async (birthDate: string, queryDate: string) =>
  readTuting(await compute({ birthDate, queryDate: `${queryDate}T12:00:00`, surname: '' }, {} as Call))

test('the first pillars have the codes that manuals print', () => {
  const codesOf = (pillar: string) => (['year', 'month', 'day'] as const).map((kind) => codeOf(kind, pillar))
  expect([codesOf('甲子'), codesOf('乙丑')]).toEqual([
    [20, 18, 18],
    [21, 16, 19],
  ])
})

test('a year worked out by hand with an almanac', async () => {
  // Born at the Mid-Autumn festival of 2000. In 2024, 甲辰, it fell on 17 September, 癸酉 甲申, in a month of 30 days.
  const { calculation, calcBasis, entry, currentMonthReading } = await ask(
    '2000-09-12T08:00:00',
    '2024-06-01',
  )
  expect(calcBasis).toEqual({ lunarMonthSize: 30, monthGanzhi: '癸酉', dayGanzhi: '甲申' })
  expect(calculation).toEqual({
    nominalAge: 25,
    yearCode: 22,
    monthCode: 11,
    dayCode: 19,
    upperRaw: 47,
    upperIndex: 7,
    middleRaw: 41,
    middleIndex: 5,
    lowerRaw: 34,
    lowerIndex: 1,
  })
  expect(entry).toMatchObject({ title: '蛊之大畜', heading: '751', targetHexNumber: 26 })
  expect(currentMonthReading?.label).toBe('四月 己巳')
})

// By the printed calendar: the lunar birthday, and the age in the lunar year 2024.
const births = [
  ['in January, before New Year', '1990-01-15T12:00:00', '农历1989年腊月十九', 36],
  ['on the last evening of a lunar year', '2024-02-09T22:59:00', '农历2023年腊月三十', 2],
  ['an hour before midnight, when the next day has begun', '2024-02-09T23:00:00', '农历2024年正月初一', 1],
  ['right after midnight', '2024-02-10T00:10:00', '农历2024年正月初一', 1],
  ['in a leap month', '2023-04-01T12:00:00', '农历2023年闰二月十一', 2],
] as const
for (const [name, birth, lunarText, age] of births)
  test(`a birth ${name}`, async () => {
    const reading = await ask(birth, '2024-12-30')
    expect([reading.birth.lunarText, reading.calculation.nominalAge]).toEqual([lunarText, age])
  })

test('a 30th that the month lacks in that year has the pillar of the 29th', async () => {
  // The last day of the lunar year 2024 was a 29th: 28 January 2025, 丁酉.
  const { birth, calcBasis, calculation } = await ask('2024-02-09T12:00:00', '2025-01-20')
  expect([birth.lunarDay, calcBasis]).toEqual([
    30,
    { lunarMonthSize: 29, monthGanzhi: '丁丑', dayGanzhi: '丁酉' },
  ])
  // 30, and 7 for 丁 with 9 for 酉.
  expect(calculation.lowerRaw).toBe(46)
})

test('nobody has a year before his birth', async () => {
  await expect(ask('2024-02-10T12:00:00', '2024-02-09')).rejects.toThrow('流年日期早于出生之年')
})
