// @vitest-environment node
import { expect, test } from 'vitest'
import type { Relation } from '../../contracts/relation'
import { fourPillars } from '../calendar/pillars'
import type { Call } from '../frame/call'
import { comparePeople } from '../methods/astrology/compare'
import { compute as hehun } from './hehun'
import { compute as matchCompare } from './match-compare'
import { compute as ziweiHepan } from './ziwei-hepan'

const call = {} as Call

interface Born {
  year: number
  month: number
  day: number
  hour: number
  minute: number
  sex: number
}

/** Births that have nothing to do with each other. */
const born = (at: number, year: number): Born => ({
  year,
  month: 1 + ((at * 5) % 12),
  day: 1 + ((at * 11) % 28),
  hour: (at * 7) % 24,
  minute: 30,
  sex: 1 + (at % 2),
})
const dateOf = ({ year, month, day }: Born) =>
  [year, month, day].map((part) => String(part).padStart(2, '0')).join('-')

type Compare = (one: Born, other: Born, relation: Relation) => unknown

const starsOf = (one: Born, other: Born, relation: Relation, names = ['林', '陈']) => {
  const place = { latitude: '31.2', longitude: '121.5', timezone: 'Asia/Shanghai', placeLabel: '上海' }
  const participants = [one, other].map((each, at) => ({
    name: names[at]!,
    input: { ...place, date: dateOf(each), time: `${String(each.hour).padStart(2, '0')}:30` } as never,
  }))
  const asked = { chartType: 'synastry', aspectMode: 'major', participants } as const
  return comparePeople({ ...asked, relations: [relation] }).pairs[0]!.interpretation
}
const stars: Compare = (one, other, relation) => starsOf(one, other, relation)

const ziwei: Compare = (one, other, relation) => {
  const sexOf = ({ sex }: Born) => (sex === 1 ? '男' : '女')
  const input = { birthDate: dateOf(one), birthHour: one.hour, birthMinute: 30 }
  const second = { name: '陈', gender: sexOf(other), solarDate: dateOf(other), configOptions: {} }
  return ziweiHepan(
    {
      a: { name: '林', gender: sexOf(one), input },
      b: { ...second, hour: other.hour, minute: 30 },
      relation,
    },
    call,
  )
}

const pillars: Compare = (one, other, relation) => {
  const [first, second] = [one, other].map((each) => {
    const signs = Object.values(fourPillars(each)).join('')
    const names = ['yearGan', 'yearZhi', 'monthGan', 'monthZhi', 'dayGan', 'dayZhi', 'timeGan', 'timeZhi']
    return { ...each, ...Object.fromEntries(names.map((name, at) => [name, signs[at]])) }
  })
  const asked = { genderA: one.sex, genderB: other.sex, relation, matchType: 'hunpei' }
  return [
    hehun({ ...asked, baziA: first, baziB: second }, call),
    matchCompare({ ...asked, fullA: first, fullB: second, oldScore: 70 }, call),
  ]
}

/** What only couples have; the names of palaces and planets' aspects don't count. */
const ofCouples =
  /婚|恋|爱情|爱上|被爱|伴侣|配偶|夫妻|两口子|吸引|撒娇|越退越追|一碰就热|浪漫|甜|像一家人|过日子|该不该在一起/

test.each([
  ['星盘', stars],
  ['紫微合盘', ziwei],
  ['双人匹配', pillars],
])('%s tells friends, colleagues and relatives nothing that only couples have', (_name, compare) => {
  const told = (relation: Relation, yearsApart: number) =>
    Array.from({ length: 16 }, (_, at) =>
      JSON.stringify(compare(born(at, 1996 - at), born(at * 3 + 1, 1996 - at - yearsApart), relation)),
    ).join('\n')
  expect(told('couple', 2)).toMatch(ofCouples)
  for (const relation of ['friend', 'work', 'kin', 'parent'] as const)
    expect(told(relation, relation === 'parent' ? 26 : 2), relation).not.toMatch(ofCouples)
})

test.each([
  ['星盘', stars],
  ['紫微合盘', ziwei],
  ['双人匹配', pillars],
])(
  '%s sends a small child nobody’s telephone call, and says that a baby is told of later',
  (_name, compare) => {
    const year = new Date().getFullYear()
    const told = (childYear: number) =>
      Array.from({ length: 16 }, (_, at) =>
        JSON.stringify(compare(born(at, year - 40), born(at * 3 + 1, childYear), 'parent')),
      )
    const ofGrownUps = /电话|约一顿饭|写成文字|合同|敲门/
    for (const text of told(year - 6)) expect(text).not.toMatch(ofGrownUps)
    for (let at = 0; at < 16; at += 1)
      expect(JSON.stringify(compare(born(at, year - 6), born(at * 3 + 1, year - 6), 'friend'))).not.toMatch(
        /票|行程|借条/,
      )
    for (const text of told(year - 1)) expect(text).toContain('还小，下面说的是往后几年的相处。')
  },
)

test('星盘 waits for the child to grow up, not for his mother, whose name begins with his', () => {
  const year = new Date().getFullYear()
  const told = Array.from({ length: 16 }, (_, at) =>
    JSON.stringify(starsOf(born(at, year - 35), born(at * 3 + 1, year - 6), 'parent', ['小雨妈妈', '小雨'])),
  ).join('')
  expect(told).toMatch(/等小雨长大，小雨妈妈/)
  expect(told).not.toMatch(/长大以后，小雨妈妈/)
})

test('星盘 calls only one of two the hasty one', () => {
  const born = { hour: 9, minute: 30, sex: 1 }
  const [one, other] = [
    { ...born, year: 1999, month: 2, day: 12 },
    { ...born, year: 2001, month: 6, day: 16 },
  ]
  // Mars of each squares the other one's Venus.
  expect(JSON.stringify(stars(one, other, 'friend')).match(/说走就走，/g)).toHaveLength(1)
})

test('星盘 tells students no reason without its sentence', () => {
  const year = new Date().getFullYear() - 21
  for (let at = 0; at < 16; at += 1)
    expect(JSON.stringify(stars(born(at, year), born(at * 3 + 1, year), 'couple'))).not.toMatch(/(?:"|\\n)（/)
})

test('few partners in business are a rare match, and few a bad one', () => {
  const levels = Array.from({ length: 240 }, (_, at) => {
    const [result] = pillars(
      born(at, 1970 + (at % 30)),
      born(at * 5 + 3, 1970 + ((at * 7) % 30)),
      'work',
    ) as [{ level: string }]
    return result.level
  })
  const share = (level: string) => levels.filter((each) => each === level).length / levels.length
  expect(share('上等搭档')).toBeLessThan(1 / 4)
  expect(share('下等搭档') + share('勉强搭档')).toBeLessThan(1 / 4)
})
