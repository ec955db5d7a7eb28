// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { judge } from '../judgement/judge.ts'
import { assistMethod, assistReadings } from './assist.ts'
import { castBazi } from './cast.ts'
import { houseFieldsAt } from './star-signs.ts'
import { weeksAhead } from './weeks-ahead.ts'

const momentOf = (text: string) => {
  const [year, month, day, hour, minute] = text.split(/\D/).map(Number) as [
    number,
    number,
    number,
    number,
    number,
  ]
  return { year, month, day, hour, minute }
}
const castOf = (birth: string, { gender = 1, unknownHour = false, now = '2026-08-08 12:00' } = {}) =>
  castBazi(momentOf(birth), gender, 1, unknownHour, momentOf(now))
const readingsOf = (...birth: Parameters<typeof castOf>) => assistReadings(castOf(...birth))

describe('the bones weigh what printed examples say', () => {
  const births = [
    ['1971-01-27 00:30', '四两四钱', '1971年正月初一子时'],
    ['1964-02-13 08:00', '二两八钱', '甲辰年正月初一辰时'],
    ['1964-02-12 23:30', '三两五钱', 'the same day from 23:00 on, 子时'],
  ] as const
  for (const [birth, weight, name] of births)
    test(name, () => expect(readingsOf(birth).chengguResult!.totalDisplay).toBe(weight))
})

// An almanac: first quarter on 16 January 2027 at 4:34, full moon on the 22nd, a Friday, at 20:17.
test('a week with two quarters of the moon tells of the full one', () => {
  const weeks = weeksAhead(85, { year: 2027, month: 1, day: 16 }, 2, houseFieldsAt(30))
  expect(weeks[0]).toMatchObject({ dates: '1月16日—1月22日' })
  expect(weeks[0]!.description).toContain('星期五满月')
})

test('the star of a year follows age and sex as in the printed table', () => {
  const starsAt = (age: number) =>
    [1, 2].map((gender) => {
      const birth = `${2026 - age + 1}-06-01 12:00`
      return readingsOf(birth, { gender }).jiuxingResult!.star.name
    })
  expect([11, 13, 15, 16, 37, 38].map(starsAt)).toEqual([
    ['土星', '火星'],
    ['金星', '太阴'],
    ['火星', '罗睺'],
    ['计都', '太阳'],
    ['罗睺', '计都'],
    ['土星', '火星'],
  ])
})

test('colours and directions of a year’s star are those of the element that helps the person most', () => {
  for (const birth of ['1990-05-06 08:30', '1964-02-13 08:00', '1971-01-27 00:30', '2003-11-14 23:15']) {
    const cast = castOf(birth)
    const { yong } = judge(cast).useful
    expect(assistReadings(cast).solutionMethods![0]!.desc).toContain(`最帮你的是${yong}`)
  }
})

test('who was born before New Year shares the star of the lunar year', () => {
  // 1990 began on January 27.
  const starOf = (birth: string) => {
    const { age, star } = readingsOf(birth).jiuxingResult!
    return [age, star.name]
  }
  expect(starOf('1990-01-26 12:00')).toEqual(starOf('1989-06-01 12:00'))
  expect(starOf('1990-01-27 12:00')).toEqual(starOf('1990-06-01 12:00'))
})

test('in 2026 each animal meets the spirit of the almanacs', () => {
  const spirits = {
    1984: '岁破',
    1985: '龙德',
    1986: '白虎',
    1988: '吊客',
    1989: '病符',
    1990: '太岁',
    1991: '太阳',
  }
  const met = Object.keys(spirits).map((year) => [
    year,
    readingsOf(`${year}-06-01 12:00`).tuiyunData!.liunianName,
  ])
  expect(Object.fromEntries(met)).toEqual(spirits)
})

test('the five years of a page go on from its first one', () => {
  const { tuiyunYearsList } = assistMethod('tuiyun')!.years!(castOf('1990-05-06 08:30'), 2027)
  expect(tuiyunYearsList.map(({ year, age, liunianName }) => [year, age, liunianName])).toEqual([
    [2027, 38, '病符'],
    [2028, 39, '吊客'],
    [2029, 40, '福德'],
    [2030, 41, '白虎'],
    [2031, 42, '龙德'],
  ])
})

describe('life numbers of known people', () => {
  const births = [
    ['1879-03-14 11:30', 33, 'Einstein'],
    ['1961-08-04 19:24', 11, 'Obama'],
    ['1955-02-24 19:15', 1, 'Jobs'],
  ] as const
  for (const [birth, number, name] of births)
    test(name, () => expect(readingsOf(birth).lingshuResult!.lifePathNumber).toBe(number))
})

test('the sign changes at the equinox, not at midnight', () => {
  // 2026-03-20 14:46 UT
  expect(readingsOf('2026-03-20 22:40').xingzuoName).toBe('双鱼座')
  const born = readingsOf('2026-03-20 22:50')
  expect(born.xingzuoName).toBe('白羊座')
  // 谷雨 is on April 20.
  expect(born.xingzuoJiedu!.dateRange).toBe('3月20日—4月19日')
})

test('planets pass where the ephemeris of 2026 has them', () => {
  const passing = (now: string) =>
    Object.fromEntries(
      readingsOf('1990-05-06 08:30', { now }).transitProfile!.planets.map(
        ({ name, position, retrograde }) => [name, `${position.slice(0, 3)}${retrograde ? '逆行' : ''}`],
      ),
    )
  // Mercury goes back from February 26 to March 20; Saturn entered Aries on February 14, Jupiter Leo on June 30.
  expect(passing('2026-03-05 12:00')).toMatchObject({
    水星: '双鱼座逆行',
    土星: '白羊座',
    木星: '巨蟹座逆行',
  })
  expect(passing('2026-04-10 12:00')).toMatchObject({ 水星: '双鱼座' })
  expect(passing('2026-07-02 12:00')).toMatchObject({ 木星: '狮子座' })
})

test('the palace of life lies where 卯 comes to stand', () => {
  // The sun in 子, born at 午: 午 is laid on 子, and 卯 then falls on 酉.
  expect(readingsOf('2000-02-01 12:00').gongduResult).toMatchObject({
    gong: '酉',
    lord: '金',
    sun: { gong: '子' },
  })
})

test('without an hour only the methods that need none speak', () => {
  const readings = readingsOf('1990-05-06 08:30', { unknownHour: true })
  expect(Object.keys(readings)).toEqual(
    expect.arrayContaining(['lingshuResult', 'xingzuoJiedu', 'jiuxingResult']),
  )
  for (const name of ['chengguResult', 'zhangpanjueResult', 'gongduResult'])
    expect(readings).not.toHaveProperty(name)
})

test('a pair is judged alike from both sides', () => {
  const [one, other] = [
    castOf('1990-05-06 08:30'),
    castOf('1992-11-03 12:00', { gender: 2, unknownHour: true }),
  ]
  for (const [name, compat] of [
    ['xingzuo', 'vsXingzuoCompat'],
    ['lingshu', 'vsLingshuCompat'],
  ] as const) {
    const { pair } = assistMethod(name)!
    expect(pair!(one, other)[compat]!.score).toBe(pair!(other, one)[compat]!.score)
  }
})

describe('the palm by the examples of the books', () => {
  // 1990 began on 27 January, its 立春 was on 4 February.
  test('it says that its year begins at New Year where the head of the chart has another animal', () => {
    const yearOf = (birth: string) => readingsOf(birth).yizhangjingResult!.yearInfo!
    expect(yearOf('1990-02-02 12:00')).toMatchObject({
      animal: '马',
      detail: expect.stringContaining('正月初一'),
    })
    expect(yearOf('1990-02-05 12:00').detail).not.toContain('正月初一')
  })
  const births = [
    ['庚子年三月十八卯时', '1960-04-13 06:00', 1, '子寅未戌', '天艺'],
    ['甲午年六月初八酉时', '1954-07-07 18:00', 2, '午丑午酉', '天刃'],
    ['戊辰年八月廿四寅时', '1988-10-04 04:30', 1, '辰亥戌子', '天贵'],
  ] as const
  for (const [name, birth, gender, places, life] of births)
    test(name, () => {
      const { course, mingGong } = readingsOf(birth, { gender }).yizhangjingResult!
      expect(course.map(({ zhi }) => zhi).join('')).toBe(places)
      expect(mingGong!.star).toBe(life)
    })

  test('luck begins beside the hour and moves on every seven years', () => {
    const { dayunList, xiaoyunList, dayStarInfo, comboResults } = readingsOf(births[0][1]).yizhangjingResult!
    expect(dayunList.slice(0, 2).map(({ startAge, endAge, gongZhi }) => [startAge, endAge, gongZhi])).toEqual(
      [
        [1, 7, '亥'],
        [8, 14, '子'],
      ],
    )
    expect(xiaoyunList.find(({ age }) => age === 10)?.gongZhi).toBe('寅')
    // 初六, 十二, 十八
    expect(dayStarInfo!.name).toBe('太乙')
    // 权 and 贵 carry 艺; both in year and month make a great house.
    expect(comboResults.map(({ type }) => type)).toEqual(['assist', 'clash', 'assist'])
  })

  test('advice for years that are over is for nobody', () => {
    const textsAt = (now: string) =>
      readingsOf('1971-01-27 00:30', { now })
        .yizhangjingResult!.dayunList.map(({ detail, advice }) => detail + advice)
        .join('')
    const advice = /[宜忌]|留意|多陪|看紧|讲在前面/
    expect(textsAt('1973-06-01 12:00')).toMatch(advice)
    expect(textsAt('2062-06-01 12:00')).not.toMatch(advice)
  })

  test('a man is read for 孤 and 驿, a woman for 破, 刃 and 厄', () => {
    const readingFor = (birth: string, gender: number) =>
      readingsOf(birth, { gender }).yizhangjingResult!.applicableMisc.join('')
    // 贵 权 驿 艺
    expect(readingFor(births[0][1], 1)).toMatch(/见天驿，又有福、贵/)
    // 福 厄 福 刃
    expect(readingFor(births[1][1], 2)).toMatch(/见天厄、天刃而没有天权.*有天福/)
    // 奸 寿 艺 贵
    expect(readingFor(births[2][1], 1)).toMatch(/都不在/)
  })

  test('a star that stands twice reads otherwise than one that stands alone', () => {
    const { zhangpanjueResult, yizhangjingResult } = readingsOf(births[1][1], { gender: 2 })
    expect(zhangpanjueResult!.starCounts).toMatchObject({ 天福: 2, 天厄: 1 })
    expect(yizhangjingResult!.comboResults.map(({ text }) => text).join()).toContain('天福2重')
  })
})

describe('the hexagrams of a birth', () => {
  // 庚午 辛巳 甲戌 戊辰
  const heluoOf = (now: string) => readingsOf('1990-05-06 08:30', { now }).heluoResult!
  test('follow the chosen time', () => {
    const { timing, dayunList } = heluoOf('2026-08-08 12:00')
    // Born in 1990, and so 37 by the count in which a newborn is one.
    const [from, to] = timing.matchedDayun!.period.split(/\D/).map(Number)
    expect(from).toBeLessThanOrEqual(37)
    expect(to).toBeGreaterThanOrEqual(37)
    expect(dayunList).toContainEqual(timing.matchedDayun)
  })
  test('end with the last line', () => expect(heluoOf('2099-08-08 12:00').timing.matchedDayun).toBeNull())
  test('need the hour', () =>
    expect(readingsOf('1990-05-06 08:30', { unknownHour: true }).heluoResult).toBeUndefined())
})
