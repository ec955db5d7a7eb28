// @vitest-environment node
import { expect, test } from 'vitest'
import { castBazi } from '../bazi/cast.ts'
import { careerOf, wealthOf } from './estimates.ts'
import { judge } from './judge.ts'

const now = { year: 2026, month: 6, day: 1, hour: 12, minute: 0 }

test('the best years are the same wherever they are named, and lie before old age', () => {
  for (let at = 0; at < 300; at++) {
    const birth = {
      year: 1930 + (at % 90),
      month: 1 + (at % 12),
      day: 1 + (at % 28),
      hour: at % 24,
      minute: 0,
    }
    const { pillars, isMale, luck, lunar } = castBazi(birth, 1 + (at % 2), 1, false, now)
    const judged = judge({ pillars, isMale, periods: luck!.daYun, nowYear: 2026, birthYear: lunar.year })
    const { peakTiming, careerStages } = careerOf(judged)
    const best = [
      ...Object.values(careerStages)
        .join()
        .matchAll(/(\d+)岁起的..运最好/g),
    ].map(([, age]) => Number(age))
    const peaks = peakTiming.periods.map(({ dayunStartAge }) => dayunStartAge)
    // Periods that are equally good aren't each called the best.
    expect(best).toEqual(peaks.length === 1 ? peaks : [])
    for (const { startAge } of [...peakTiming.periods, ...wealthOf(judged).peakTiming.periods])
      expect(startAge).toBeLessThan(62)
  }
})
