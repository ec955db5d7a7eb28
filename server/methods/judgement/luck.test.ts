// @vitest-environment node
import { expect, test } from 'vitest'
import { castBazi } from '../bazi/cast.ts'
import { judge } from './judge.ts'
import { luckReadings } from './luck.ts'
import { yingqiCombo } from './timing.ts'

const now = { year: 2027, month: 1, day: 3, hour: 12, minute: 0 }

const lives = Array.from({ length: 300 }, (_, at) => {
  const birth = { year: 1950 + (at % 60), month: (at % 12) + 1, day: (at % 28) + 1, hour: at % 24, minute: 0 }
  const cast = castBazi(birth, at % 2 ? 1 : 2, 1, false, now)
  return judge({
    pillars: cast.pillars,
    isMale: at % 2 === 1,
    periods: cast.luck?.daYun,
    nowYear: cast.thisYear,
    birthYear: cast.lunar.year,
  })
})

test('luck is said to turn when it does, also where only the later half is good', () => {
  const turns = lives.flatMap((judged) => {
    const told = luckReadings(judged)
    return told.flatMap(({ text }, at) => {
      const year = Number(/(\d+)年起转顺/.exec(text)?.[1])
      const next = told[at + 1]
      return year ? [{ away: year - next!.startYear, next: next!.text }] : []
    })
  })
  expect(new Set(turns.map(({ away }) => away))).toEqual(new Set([0, 5]))
  for (const { away, next } of turns) expect(/前五年(费力|多歇息|慢慢来)/.test(next), next).toBe(away === 5)
})

test('nobody is told today what to do in a year that is over', () => {
  const told = lives.flatMap((judged) => yingqiCombo(judged).candidates)
  const past = told.filter(({ year }) => year < 2026)
  expect(past.length).toBeGreaterThan(100)
  for (const { duanyu } of past) expect(duanyu).toMatch(/多半/)
  expect(told.filter(({ year }) => year > 2026).some(({ duanyu }) => duanyu.includes('多半'))).toBe(false)
})
