import { expect, test } from 'vitest'
import { decodeUriText, decodeUriTwice, parseTimestamp } from './route-params'

test.each([
  ['1717200000000', 1717200000000],
  ['-54921600000', -54921600000],
  ['0', 0],
  ['12年', null],
  ['9e99', null],
  [undefined, null],
])('the query value %j is the moment %j', (value, moment) => expect(parseTimestamp(value)).toBe(moment))

test.each([
  ['%E7%94%B7', '男', '男'],
  ['%25E7%2594%25B7', '%E7%94%B7', '男'],
  ['50%', '', '50%'],
  [undefined, '', ''],
])('the query value %j is %j, or %j for one that may be encoded twice', (value, once, twice) => {
  expect(decodeUriText(value)).toBe(once)
  expect(decodeUriTwice(value)).toBe(twice)
})
