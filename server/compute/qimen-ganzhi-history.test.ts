// @vitest-environment node
import { afterEach, expect, test, vi } from 'vitest'
import { readGanzhiHistory } from '../../contracts/qimen/layers.ts'
import type { Call } from '../frame/call.ts'
import { compute } from './qimen-ganzhi-history.ts'

afterEach(() => void vi.useRealTimers())

const rowsOf = (id: number, years: object) => {
  const input = { palaces: [{ id }], currentMonthGanZhi: '甲午', ...years }
  const { ganzhiHistoryMap } = readGanzhiHistory(compute(input, {} as Call))
  return ganzhiHistoryMap[id]!.map((rows) =>
    rows.map(({ yearPart, monthPart, isCurrent }) => yearPart + monthPart + (isCurrent ? '*' : '')),
  )
}

// 2026 is a year of the horse, whose month begins in June.
test('a palace names its next year and month, for a birth the last years of the life', () => {
  vi.useFakeTimers({ now: new Date('2026-08-08T12:00:00+08:00') })
  expect(rowsOf(9, { currentYear: 2026 })).toEqual([['2026午*', '6月*']])
  expect(rowsOf(8, { currentYear: 2026 })).toEqual([
    ['2033丑', '1月'],
    ['2034寅', '2月'],
  ])
  expect(rowsOf(9, { currentYear: 2026, fromYear: 2010 })).toEqual([['2014午', '2026午*']])
  // A child has had no year of the ox yet.
  expect(rowsOf(8, { currentYear: 2026, fromYear: 2022 })).toEqual([['2033丑'], ['2022寅']])
  expect(rowsOf(5, { currentYear: 2026 })).toEqual([])
})

test('in January the year of the horse still runs', () => {
  vi.useFakeTimers({ now: new Date('2027-01-15T12:00:00+08:00') })
  const january = { currentYear: 2027, currentMonthGanZhi: '辛丑' }
  expect(rowsOf(9, january)).toEqual([['2026午*', '6月']])
  expect(rowsOf(2, january)[0]).toEqual(['2027未', '7月'])
  expect(rowsOf(9, { ...january, fromYear: 1990 })).toEqual([['2014午', '2026午*']])
})
