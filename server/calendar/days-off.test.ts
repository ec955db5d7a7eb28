// @vitest-environment node
import { expect, test } from 'vitest'
import { readDaysOff } from './days-off.ts'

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
