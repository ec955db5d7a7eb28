import { expect, test } from 'vitest'
import { birthUrl, castNote, readBirth } from './birth'
import { noteOfAssumed } from '@/utils/people/birth'
import { shichenBeside } from './stepping'

test('a link puts no words of its own above the chart', () => {
  const words = encodeURIComponent('您的盘有大凶，暂按12:00加微信')
  const query = { timestamp: '0', hourNote: words, assumedTime: words }
  expect(readBirth(query)).toMatchObject({ hourNote: '' })
  expect(readBirth({ ...query, assumedTime: '08:30' })!.hourNote).toBe(noteOfAssumed('08:30'))
})

const moments = [
  ['a birth before 1970', '-1000000000000', -1e12],
  ['the first moment of 1970 in China', '0', 0],
  ['no moment', undefined, null],
  ['a word', 'yesterday', null],
] as const
for (const [name, timestamp, ms] of moments)
  test(`an address with ${name}`, () => {
    const birth = readBirth(timestamp === undefined ? {} : { timestamp })
    expect(birth && birth.timestamp).toBe(ms)
  })

test('the address of a birth opens the same birth', () => {
  const birth = {
    name: '涨50%&林',
    gender: 'female' as const,
    birthTime: '1988年6月3日 09:30',
    timestamp: 581_300_000_000,
    birthClock: '1988-06-03 08:30',
    sunAhead: -133,
    zoneAhead: 0,
    unknownHour: true,
    hourNote: noteOfAssumed('12:00'),
    sect: 2,
    dstAdjusted: true,
  }
  const [, query = ''] = birthUrl({ ...birth, assumedTime: '12:00' }).split('?')
  expect(readBirth(Object.fromEntries(query.split('&').map((pair) => pair.split('='))))).toEqual(birth)
})

test.each([
  ['1990年7月1日 12时00分', '1990-07-01 11:00', '按11:00排盘', 0],
  ['1990年7月1日 12时00分', '1990-07-01 08:47', '按真太阳时08:47排盘', -133],
  [
    '农历1990年闰五月初九 02时10分（公历1990年7月1日）',
    '1990-06-30 22:57',
    '按真太阳时6月30日22:57排盘',
    -133,
  ],
  ['1990年7月1日 08:47', '1990-07-01 08:47', '', 0],
  // Somebody stepped there, from one double hour of the sun to the next.
  ['1990年7月1日 10时00分', '1990-07-01 10:00', '真太阳时', -133],
  // Without an hour there is nothing that could be mistaken.
  ['1990年7月1日', '1990-07-01 12:00', '', 0],
])('a birth told as %s and cast for %s says %j', (birthTime, birthClock, note, sunAhead) => {
  expect(castNote({ ...readBirth({ timestamp: '0' })!, birthTime, birthClock, sunAhead })).toBe(note)
})

test('with 早晚子时 no step jumps over the hour before midnight', () => {
  const walk = (from: readonly number[], step: -1 | 1, count: number) => {
    const clocks = [from as Parameters<typeof shichenBeside>[0]]
    while (clocks.length <= count) clocks.push(shichenBeside(clocks.at(-1)!, step, 2))
    return clocks.slice(1).map(([, , day, ...time]) => `${day}日${time.join(':')}`)
  }
  expect(walk([1990, 5, 6, 21, 30], 1, 3)).toEqual(['6日23:30', '7日0:0', '7日2:0'])
  expect(walk([1990, 5, 7, 1, 30], -1, 3)).toEqual(['7日0:0', '6日23:30', '6日22:0'])
})

const steps = [
  ['10:35', [1990, 5, 6, 10, 35], [1990, 5, 6, 8, 0], [1990, 5, 6, 12, 0]],
  ['13:40', [1990, 5, 6, 13, 40], [1990, 5, 6, 12, 0], [1990, 5, 6, 16, 0]],
  ['half past eleven at night', [1990, 12, 31, 23, 30], [1990, 12, 31, 22, 0], [1991, 1, 1, 2, 0]],
  ['forty past midnight', [1990, 3, 1, 0, 40], [1990, 2, 28, 22, 0], [1990, 3, 1, 2, 0]],
] as const
for (const [name, clock, before, after] of steps)
  test(`the double hours beside ${name}`, () => {
    expect(shichenBeside([...clock], -1)).toEqual(before)
    expect(shichenBeside([...clock], 1)).toEqual(after)
  })
