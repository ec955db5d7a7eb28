// @vitest-environment node
import { expect, test } from 'vitest'
import { readDaysOff } from './days-off.ts'
import { yearWithoutDaysOff } from './festivals.ts'

test('days off are listed from one day to another, also over the end of a month', () => {
  const days = readDaysOff('# 春节\n休 2030-01-30 2030-02-02\n\n班 2030-02-10\n')
  expect([...days]).toEqual([
    ['2030-01-30', '休'],
    ['2030-01-31', '休'],
    ['2030-02-01', '休'],
    ['2030-02-02', '休'],
    ['2030-02-10', '班'],
  ])
  expect(() => readDaysOff('休 2030-2-1')).toThrow('2030-2-1')
})

test.each([
  ['those of 2027 are there', 2026, 12, undefined],
  ['in a year without any', 2098, 3, 2098],
  ['nobody plans with the next year before December', 2027, 11, undefined],
])('missing days off are named: %s', (_what, year, month, missing) =>
  expect(yearWithoutDaysOff({ year, month, day: 1 })).toBe(missing),
)
