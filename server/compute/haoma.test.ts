import { expect, test } from 'vitest'
import { readHaomaGuide, readHaomaResult } from '../../contracts/naming/numbers.ts'
import { compute } from './haoma.ts'

const read = (phoneNo: string, carrier = 'phone') =>
  readHaomaResult(compute({ phoneNo, gender: '男', carrier }, {} as never))

// The table of pairs as it is printed, each with its mirror.
test.each([
  ['天医', '13 31 68 86 49 94 27 72'],
  ['生气', '14 41 67 76 39 93 28 82'],
  ['延年', '19 91 78 87 34 43 26 62'],
  ['伏位', '11 22 88 99 66 77 33 44'],
  ['绝命', '12 21 69 96 48 84 37 73'],
  ['祸害', '17 71 89 98 46 64 23 32'],
  ['五鬼', '18 81 79 97 36 63 24 42'],
  ['六煞', '16 61 47 74 38 83 29 92'],
])('the pairs of %s', (star, pairs) => {
  for (const pair of pairs.split(' ')) expect([pair, read(pair).groupsShen]).toEqual([pair, [star]])
})

test.each([
  // Typed, the pairs that are read, the number from 1 to 81
  ['5678', '67 78', 78],
  ['1234', '12 23 34', 34],
  ['168', '16 68', 8],
  ['456', '46', 56],
  ['138-0013 8000', '13 38 80 00 01 13 38 80 00 00', 80],
  ['京A·12345', '12 23 34', 25],
  ['１３', '13', 13],
  ['55', '', 55],
])('%s reads %s and counts %i', (typed, groups, number) => {
  const { groups: found, shuli } = read(typed)
  expect([found.join(' '), shuli?.number]).toEqual([groups, number])
})

test.each(['phone', 'carPlate', 'doorPlate', 'bankCard'])('points of a %s add up to at most 1000', (kind) => {
  for (const number of ['13131313', '8888', '68', '6222021234567890123', '13912345678']) {
    const { scoring, summary } = read(number, kind)
    const sum = scoring!.breakdown.reduce((all, { score }) => all + score, 0)
    expect([number, scoring!.totalScore, summary!.totalScore]).toEqual([number, sum, sum])
    expect(sum).toBeLessThanOrEqual(1000)
  }
  // The best pair alone is a whole number of points.
  expect(read('13', kind).scoring!.totalScore).toBe(1000)
})

test('good, bad and empty pairs are all pairs', () => {
  const { summary, groups } = read('13812905511')
  expect([summary!.jiCount, summary!.xiongCount, summary!.emptyCount]).toEqual([2, 4, 2])
  expect(groups).toHaveLength(8)
})

test.each([
  // Good, bad and empty pairs by the printed table
  ['13404895937', '吉星多于凶星，空位拉低了分数', 62],
  ['18846236821', '凶星多于吉星', 53],
  ['1314', '没有凶星', 100],
])('the words on %s go by its stars, and the share by those pairs that have one', (number, words, share) => {
  const { summary, scoring } = read(number)
  expect(summary!.levelDesc).toBe(words)
  const withStar = scoring!.breakdown.filter(({ star }) => star !== '空位')
  expect(summary!.scoreRatio).toBe(share)
  expect(summary!.jiCount + summary!.xiongCount).toBe(withStar.length)
})

test('a number without any star has its luck alone', () => {
  const { summary, scoring, shuli } = read('100')
  expect([summary, scoring, shuli!.data!.luck]).toEqual([null, null, '凶'])
})

test('letters alone are no number', () => expect(() => read('京ABC')).toThrow(/没有数字/))

test('the guide has six steps', () =>
  expect(readHaomaGuide(compute({ carrier: 'guide' }, {} as never)).flow).toHaveLength(6))

test('most numbers will do: few are weak, and few are excellent', () => {
  const levels = Array.from(
    { length: 500 },
    (_, at) => read(`1${3 + (at % 7)}${String((at * 736_338_717) % 1e9).padStart(9, '0')}`).summary?.level,
  )
  const share = (...found: string[]) =>
    levels.filter((level) => found.includes(level!)).length / levels.length
  expect(share('偏弱')).toBeLessThan(1 / 5)
  expect(share('优秀')).toBeLessThan(1 / 5)
  expect(share('良好', '尚可', '一般')).toBeGreaterThan(2 / 3)
})
