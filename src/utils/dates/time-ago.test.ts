import { expect, test } from 'vitest'
import { timeAgo } from './time-ago'

// Of another year the date would have its year too.
const now = new Date(new Date().getFullYear(), 5, 8, 12).getTime()

test.each([
  [30_000, '刚刚'],
  // A server's clock may be ahead of the phone's.
  [-120_000, '刚刚'],
  [59 * 60_000, '59分钟前'],
  [23.9 * 3_600_000, '23小时前'],
  [6 * 86_400_000, '6天前'],
  [30 * 86_400_000, '5月9日'],
])('%i ms ago', (passed, shown) => {
  expect(timeAgo(now - passed, now)).toBe(shown)
})

test('no time, no words', () => {
  expect([timeAgo(''), timeAgo('soon')]).toEqual(['', ''])
})
