// @vitest-environment node
import { expect, test } from 'vitest'
import { pillars60 } from '../../calendar/ganzhi.ts'
import { innateOf } from './constitution'
import { currentQi } from './current'
import { movementsOf, qiStepsOf } from './steps'
import { yearOf } from './year'

const yearsWith = (relation: string) =>
  pillars60.filter((pillar) => yearOf(pillar).relations.includes(relation))

// As the book lists them over sixty years.
const listed = {
  天符: '己丑 己未 戊寅 戊申 戊子 戊午 乙卯 乙酉 丁巳 丁亥 丙辰 丙戌',
  岁会: '甲辰 甲戌 己丑 己未 乙酉 丁卯 戊午 丙子',
  太乙天符: '己丑 己未 乙酉 戊午',
  同天符: '甲辰 甲戌 庚子 庚午 壬寅 壬申',
  同岁会: '辛丑 辛未 癸卯 癸酉 癸巳 癸亥',
}
for (const [relation, pillars] of Object.entries(listed))
  test(`${relation}: ${pillars}`, () =>
    expect(new Set(yearsWith(relation))).toEqual(new Set(pillars.split(' '))))

test('heaven meets the movement in five ways, twelve years each', () => {
  for (const relation of ['顺化', '天刑', '天符', '小逆', '不和'])
    expect(yearsWith(relation)).toHaveLength(12)
})

test('guests and tones of the examples in the book', () => {
  expect(qiStepsOf(yearOf('甲子')).map(({ guest }) => guest.name)).toEqual(
    '太阳 厥阴 少阴 太阴 少阳 阳明'.split(' '),
  )
  const { hosts, guests } = movementsOf(yearOf('戊子'))
  expect(hosts.join()).toBe('少角木,太徵火,少宫土,太商金,少羽水')
  expect(guests.join()).toBe('太徵火,少宫土,太商金,少羽水,少角木')
})

// 大寒 2024 began on January 20th at 22:07, 大寒 2025 on the 20th at 04:00, 春分 on March 20th.
const days = [
  ['the eve of 大寒', 2024, 1, 19, '癸卯', '终之气', '终运'],
  ['the day of 大寒, though it began at night', 2024, 1, 20, '甲辰', '初之气', '初运'],
  ['the eve of 春分', 2024, 3, 19, '甲辰', '初之气', '初运'],
  ['春分', 2024, 3, 20, '甲辰', '二之气', '初运'],
  ['13 days after 春分', 2024, 4, 2, '甲辰', '二之气', '二运'],
  ['New Year', 2025, 1, 1, '甲辰', '终之气', '终运'],
] as const
for (const [name, year, month, day, ganzhi, qiStepName, fortuneStepName] of days)
  test(`the qi of ${name}`, () => {
    const answer = currentQi({ year, month, day })
    expect(answer).toMatchObject({ analysis: { ganzhi }, qiStepName, fortuneStepName })
    expect(answer.qiStepTable.find(({ isCurrent }) => isCurrent)!.step).toBe(qiStepName)
  })

test('in a 辰 year the host rules its guest in the second step alone, metal under fire', () => {
  const steps = currentQi({ year: 2024, month: 6, day: 1 }).qiStepTable
  expect(steps.filter(({ relation }) => relation.includes('不相得')).map(({ step }) => step)).toEqual([
    '二之气',
  ])
})

test('a birth of a weak wood year is counted as metal, which rules it', () => {
  // 丁丑: 太阴湿土 above, 太阳寒水 below.
  const { primary, secondary } = innateOf({ year: 1997, month: 6, day: 1 })
  expect([primary.name, primary.score, secondary?.name]).toEqual(['金型', 0.5, '土型'])
})

test('a birth of an even year isn’t told that its movement is too strong or too weak', () => {
  // By the book: 戊辰 is strong fire under cold water, 丁亥 weak wood under wind.
  for (const [year, movement] of [
    [1988, '火运平气'],
    [2007, '木运平气'],
  ] as const) {
    const { fortune, factors } = innateOf({ year, month: 6, day: 1 })
    expect(fortune.text).toBe(movement)
    expect(factors[0]!.typeName[0]).toBe(movement[0])
    expect(JSON.stringify(factors)).not.toMatch(/太过|不及|偏多/)
  }
})
