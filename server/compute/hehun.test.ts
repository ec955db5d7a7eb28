// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { readHehunResult, readMatchCompareResult } from '../../contracts/bazi/match.ts'
import { fourPillars } from '../calendar/pillars.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute as hehun } from './hehun.ts'
import { compute as matchCompare } from './match-compare.ts'

const call = {} as Call

function person(birth: string, name = '') {
  const [year, month, day, hour, minute] = birth.split(/\D/).map(Number) as [
    number,
    number,
    number,
    number,
    number,
  ]
  const moment = { year, month, day, hour, minute }
  const pillars = fourPillars(moment)
  const [yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi] =
    Object.values(pillars).join('')
  return { name, yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi, ...moment }
}

const match = (one: string, other: string) =>
  readHehunResult(hehun({ baziA: person(one), baziB: person(other), genderA: 1, genderB: 2 }, call))

describe('the twelve rules', () => {
  // Born in the middle of the year, where the animal is beyond doubt.
  const animals = [
    ['a rat and an ox bind', '1984-07-01 12:00', '1985-07-01 12:00', true],
    ['a rat and a horse clash', '1984-07-01 12:00', '1990-07-01 12:00', false],
    ['a rat and a sheep harm each other', '1984-07-01 12:00', '1991-07-01 12:00', false],
    ['a tiger, a horse and a dog go together', '1986-07-01 12:00', '1994-07-01 12:00', true],
    ['a tiger and a monkey clash', '1986-07-01 12:00', '1992-07-01 12:00', false],
  ] as const
  for (const [name, one, other, passes] of animals)
    test(name, () => expect(match(one, other).dimensions.shengxiao?.pass).toBe(passes))

  test('say the same whoever is named first', () => {
    const [one, other] = ['1988-03-15 08:30', '1990-11-02 21:10']
    const passes = (from: string, to: string, gender: number) =>
      Object.values(
        readHehunResult(
          hehun({ baziA: person(from), baziB: person(to), genderA: gender, genderB: 3 - gender }, call),
        ).dimensions,
      ).map((item) => item?.pass)
    expect(passes(one, other, 1)).toEqual(passes(other, one, 2))
  })

  test('find a partner’s star that a branch hides', () => {
    const pillars = (text: string) =>
      Object.fromEntries(
        ['yearGan', 'yearZhi', 'monthGan', 'monthZhi', 'dayGan', 'dayZhi', 'timeGan', 'timeZhi'].map(
          (name, at) => [name, text[at]],
        ),
      )
    // 甲 rules earth, which here stands only within 寅 and 午; metal rules it, which lies within 巳 alone.
    const man = { ...person('1986-06-15 00:30'), ...pillars('丙寅甲午甲子甲子') }
    const woman = { ...person('1989-05-15 00:30'), ...pillars('丙寅癸巳甲子甲子') }
    const star = (one: object, other: object) =>
      readHehunResult(hehun({ baziA: one, baziB: other, genderA: 1, genderB: 2 }, call)).dimensions.shishen!
    expect(star(man, woman)).toMatchObject({ pass: true })
    expect(star(man, { ...woman, ...pillars('丙寅甲午甲子甲子') }).detail).toMatch(/乙方不见官杀$/)
  })

  test('judge partners in business without a word of marriage', () => {
    const births = ['1984-03-05 08:00', '1990-11-02 21:10', '1977-01-20 04:00', '1995-08-31 12:00']
    for (const one of births)
      for (const other of births) {
        const request = {
          baziA: person(one),
          baziB: person(other),
          genderA: 1,
          genderB: 1,
          matchType: 'hezuo',
        }
        const result = readHehunResult(hehun(request, call))
        expect(result).toMatchObject({ totalCount: 9, mangpaiKoujue: null })
        expect(result.dimensions).toMatchObject({ shishen: null, taohua: null, shensha: null })
        expect(JSON.stringify(result)).not.toMatch(/[婚夫妻]|一对|子女|同住|配偶|家里/)
      }
  })

  test('leave out what an unknown hour hides, and count the rest', () => {
    const unknown = { ...person('1990-06-15 12:00'), timeGan: '', timeZhi: '' }
    const request = { baziA: unknown, baziB: person('1992-01-20 06:00'), genderA: 1, genderB: 2 }
    const result = readHehunResult(hehun(request, call))
    expect(result.dimensions.shizhu).toBeNull()
    expect(result.totalCount).toBe(11)
    expect(Object.values(result.wuxing!.wxA).reduce((sum, count) => sum + count)).toBe(6)
  })

  test('refuse pillars that do not exist', () =>
    expect(() =>
      hehun(
        { baziA: { ...person('1990-06-15 12:00'), dayZhi: '甲' }, baziB: {}, genderA: 1, genderB: 2 },
        call,
      ),
    ).toThrow(Refusal))
})

test('the auxiliary methods join the classical score, and follow from the births', () => {
  const compare = (other: string) =>
    readMatchCompareResult(
      matchCompare(
        {
          fullA: person('1990-06-15 09:00'),
          fullB: person(other),
          genderA: 1,
          genderB: 2,
          matchType: 'hunpei',
          oldScore: 80,
        },
        call,
      ),
    )
  const [first, second] = [compare('1992-01-20 06:00'), compare('1988-09-09 18:00')]
  expect(first.comparison).not.toEqual(second.comparison)
  for (const { final } of [first, second]) {
    expect(final.finalScore).toBeGreaterThanOrEqual(Math.min(final.oldScore, final.newScore))
    expect(final.finalScore).toBeLessThanOrEqual(Math.max(final.oldScore, final.newScore))
  }
})

test('掌判诀 compares the four palaces in which stars stand', () => {
  const compare = (birth: string, gender: number) =>
    readMatchCompareResult(
      matchCompare(
        {
          fullA: person('1960-04-13 06:00'),
          fullB: person(birth),
          genderA: 1,
          genderB: gender,
          matchType: 'hezuo',
          oldScore: 80,
        },
        call,
      ),
    ).comparison.dimensions.zhangpanjue!
  // 贵权驿艺 with 福厄福刃, and with 奸寿艺贵
  const [apart, near] = [compare('1954-07-07 18:00', 2), compare('1988-10-04 04:30', 1)]
  expect(apart.details).toContain('不同')
  expect(near.details).toMatch(/天贵.*、天艺/)
  expect(apart.score).toBeLessThan(near.score)
})

test('most couples are neither a rare match nor a bad one', () => {
  // Births that have nothing to do with each other, some years and hours apart.
  const births = Array.from({ length: 16 }, (_, at) => {
    const [month, day, hour] = [1 + ((at * 5) % 12), 1 + ((at * 11) % 28), (at * 7) % 24]
    return `${1980 + ((at * 7) % 19)}-${month}-${day} ${hour}:30`
  })
  const levels = births.flatMap((one) => births.map((other) => match(one, other).level))
  const share = (level: string) => levels.filter((each) => each === level).length / levels.length
  expect(share('上等婚')).toBeLessThan(1 / 3)
  expect(share('中等婚')).toBeGreaterThan(1 / 2)
  expect(share('下等婚')).toBeGreaterThan(1 / 50)
})

describe('the old method', () => {
  const sayings = (man: string, woman: string) => match(man, woman).mangpaiKoujue!
  test('compares the palaces of the birth years', () => {
    // 坎 and 震 differ in the lower two lines.
    expect(sayings('1990-06-15 12:00', '1988-06-15 12:00').zongjue!.steps[0]).toMatch(/坎宫.*震宫.*福德/)
    // Before 立春 it is still 1989, when men stood in 2.
    expect(sayings('1990-01-15 12:00', '1988-06-15 12:00').zongjue!.steps[0]).toMatch(/坤宫.*震宫/)
    // Both stand in the middle, which lends men 坤 and women 艮: only the top lines differ.
    expect(sayings('1995-06-15 12:00', '1990-06-15 12:00').zongjue!.steps[0]).toMatch(/坤宫.*艮宫.*生气/)
  })

  // 丙子 and 丁丑 are water: his wife is fire, her husband earth.
  test.each([
    ['the 3rd month', '1996-04-15 12:00', '益财'],
    ['the 7th month', '1996-08-15 12:00', '退财'],
    ['the 9th month', '1996-10-15 12:00', '辛苦些'],
  ])('a man of water, born in %s', (_month, birth, effect) =>
    expect(sayings(birth, '1984-06-15 12:00').nianming!.text.split('。')[0]).toContain(effect),
  )
  test.each([
    ['the 7th month', '1996-08-15 12:00', '益财'],
    ['the 3rd month', '1996-04-15 12:00', '辛苦些'],
  ])('a woman of water, born in %s', (_month, birth, effect) =>
    expect(sayings('1984-06-15 12:00', birth).nianming!.text.split('。')[1]).toContain(effect),
  )

  test('knows which years fear each other', () => {
    expect(sayings('1984-06-15 12:00', '1978-06-15 12:00').nayin!.xiangke).toMatchObject({ relation: '最怕' })
    expect(sayings('1984-06-15 12:00', '1988-06-15 12:00').nayin!.xiangke).toBeNull()
  })

  test('tells who was born in a lonely month', () => {
    // A man of 子 in the month of 寅, a woman of 子 in that of 戌.
    const steps = sayings('1984-02-15 12:00', '1984-10-15 12:00').zongjue!.steps.join('')
    expect(steps).toContain('孤辰')
    expect(steps).toContain('寡宿')
  })
})

test('two of one sex read nothing of a wedding, husband or wife', () => {
  for (const gender of [1, 2])
    for (const other of ['1990-11-02 21:10', '1992-07-01 12:00', '1985-07-01 12:00']) {
      const pair = { baziA: person('1988-03-15 08:30', '林'), baziB: person(other, '陈') }
      const answer = hehun({ ...pair, genderA: gender, genderB: gender, matchType: 'zonghe' }, call)
      expect(JSON.stringify(answer)).not.toMatch(/婚|夫|妻|男|女/)
    }
})

describe('a father and his daughter', () => {
  const father = person('1985-03-15 08:30', '林')
  const meet = (birth: string, more = {}) => {
    const daughter = person(birth, '小满')
    const request = { genderA: 1, genderB: 2, matchType: 'hunpei', ...more }
    const rules = hehun({ ...request, baziA: father, baziB: daughter }, call)
    const compared = matchCompare({ ...request, fullA: father, fullB: daughter, oldScore: 100 }, call)
    return { relation: readHehunResult(rules).relation, said: JSON.stringify([rules, compared]) }
  }
  const thisYear = new Date().getFullYear()
  test.each([
    ['who is nine', `${thisYear - 9}-07-01 12:00`, {}, 'parent'],
    ['who is nine, as partners in business', `${thisYear - 9}-07-01 12:00`, { matchType: 'hehuo' }, 'parent'],
    ['who is grown up', '2006-01-05 12:00', { relation: 'parent' }, 'parent'],
    ['who is grown up, by an old link', '2006-01-05 12:00', { areRelatives: true }, 'kin'],
  ])('%s, read nothing of a wedding', (_name, birth, more, expected) => {
    const { relation, said } = meet(birth, more)
    expect(relation).toBe(expected)
    // By it older pages head the two.
    expect(said).toContain('"isOfKin":true')
    expect(said).not.toMatch(/婚|夫|妻|配偶|桃花|出资|天作之合|再定/)
  })
  test('who is grown up, and of whom nobody said whose daughter she is', () =>
    expect(meet('2006-01-05 12:00').relation).toBe('couple'))
})
