import { expect, test } from 'vitest'
import { castByNumbers, castByStrokes, castByTime, relatedLines, type HexagramCast } from './hexagram-cast.ts'
import { hexagramOf } from './zhouyi.ts'

const at = (text: string) => {
  const [year, month, day, hour, minute] = text.split(/\D/).map(Number) as [
    number,
    number,
    number,
    number,
    number,
  ]
  return { year, month, day, hour, minute }
}

/** Main and changed hexagram with the moving line as people count it. */
const told = (cast: HexagramCast) =>
  [
    hexagramOf(cast.lines).name,
    cast.moving.map((position) => position + 1).join(),
    hexagramOf(relatedLines(cast).changed).name,
  ].join(' ')

// The two casts that 梅花易数 tells of, on days that have their branches and lunar dates, and one of its names.
test.each([
  ['观梅', castByTime(at('2025-01-16 16:00')), '泽火革 1 泽山咸'],
  ['牡丹', castByTime(at('2025-04-13 06:00')), '天风姤 5 火风鼎'],
  ['天地人', castByStrokes([4, 6, 2]), '雷地豫 6 火地晋'],
  ['four characters', castByStrokes([7, 6, 5, 9]), '风水涣 3 巽为风'],
  ['a number of three digits', castByNumbers([716]), '山天大畜 6 地天泰'],
  ['two numbers', castByNumbers([8, 16]), '坤为地 6 山地剥'],
])('%s', (_, cast, expected) => expect(told(cast)).toBe(expected))

test('from 23:00 on the next lunar day counts, and a leap month counts as its twin', () => {
  // 2025-07-25 began the leap sixth month, whose twin began on 2025-06-25.
  expect(castByTime(at('2025-07-25 10:00'))).toEqual(castByTime(at('2025-06-25 10:00')))
  expect(castByTime(at('2025-04-12 23:10'))).toEqual(castByTime(at('2025-04-13 00:10')))
  expect(castByTime(at('2025-04-12 22:50'))).not.toEqual(castByTime(at('2025-04-12 23:10')))
})

test('the hexagrams within, opposite and turned over', () => {
  const { nuclear, opposite, reversed } = relatedLines(castByTime(at('2025-01-16 16:00')))
  expect([nuclear, opposite, reversed].map((lines) => hexagramOf(lines).name)).toEqual([
    '天风姤',
    '山水蒙',
    '火风鼎',
  ])
})
