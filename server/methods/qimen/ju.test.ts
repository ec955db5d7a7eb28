import { expect, test } from 'vitest'
import type { Moment } from '../../calendar/moment.ts'
import { juOf, type JuMethod } from './ju.ts'

const at = (clock: string): Moment => {
  const [year, month, day, hour = 12, minute = 0] = clock.split(/\D/).map(Number)
  return { year: year!, month: month!, day: day!, hour, minute }
}
const found = (clock: string, method: JuMethod) => {
  const { isYang, ju, term, yuan } = juOf(at(clock), method)
  return `${isYang ? '阳' : '阴'}${ju} ${term}${yuan}`
}

test('the four methods differ at one moment', () => {
  const methods: JuMethod[] = ['chaibu', 'zhirun', 'maoshan', 'mingfa']
  expect(methods.map((method) => found('2026-09-04 10:00', method).slice(0, 2))).toEqual([
    '阴1',
    '阴9',
    '阴7',
    '阴4',
  ])
})

// 春分 began on 2024-03-20 at 11:06, when sundials in 乌鲁木齐 showed 8:49.
test('a sundial’s time has the ju of the term in force, and its own day', () => {
  const [sundial, clock] = [at('2024-03-20 08:53'), at('2024-03-20 11:10')]
  for (const method of ['chaibu', 'maoshan', 'mingfa'] as const)
    expect(juOf(sundial, method, clock)).toEqual(juOf(clock, method))
})

// 协纪辨方书 35 and an old almanac: the first day of each block, and the day before it.
const blocks = [
  ['1718-05-29', '阳8 小满下元'],
  ['1718-05-30', '阳6 芒种上元'],
  ['1718-06-14', '阳6 芒种上元'],
  ['1718-06-28', '阳9 芒种下元'],
  ['1718-06-29', '阴9 夏至上元'],
  ['1719-08-08', '阴2 立秋上元'],
  ['1898-11-27', '阴4 大雪上元'],
  ['1898-12-12', '阴4 大雪上元'],
  ['1898-12-27', '阳1 冬至上元'],
  ['1995-02-02', '阳8 立春上元'],
  ['1892-08-30', '阴9 白露上元'],
] as const
test.each(blocks)('置闰 on %s: %s', (date, ju) => expect(found(date, 'zhirun')).toBe(ju))
