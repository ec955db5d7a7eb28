// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { manyBirths } from '../../../tests/support/births.ts'
import { judge } from './judge.ts'
import { monthVerse } from './month-verse.ts'
import { statementsOn } from './themes.ts'

const judged = (pillars: string, isMale: boolean) => {
  const [year, month, day, hour = ''] = pillars.split(' ') as [string, string, string, string?]
  return judge({ pillars: { year, month, day, hour }, isMale })
}

test('a woman whom 三命通会 praises for husband and children hears it here too', () => {
  const statements = statementsOn(judged('癸巳 戊午 辛酉 丙申', false))
  const toneOf = (title: string) => statements.find((each) => each.title === title)?.tone
  expect([toneOf('夫星'), toneOf('子女星')]).toEqual(['ji', 'ji'])
})

test('the temper of the children is told once, by the hour', () => {
  // 正官 of the month would call them orderly, 伤官 of the hour calls them headstrong.
  const children = statementsOn(judged('甲子 壬申 乙巳 丙子', true)).filter(
    ({ theme }) => theme === 'children',
  )
  expect(children.map(({ text }) => text).join('')).toMatch(/不爱听话/)
  expect(children.map(({ text }) => text).join('')).not.toMatch(/懂规矩/)
})

describe('over many births', () => {
  const charts = manyBirths(2000).map((birth) => ({ birth, statements: statementsOn(judge(birth)) }))

  test('no sentence is told to everybody, and each names what it rests on', () => {
    const told = new Map<string, number>()
    for (const { statements } of charts)
      for (const { text, basis } of statements) {
        expect(basis.join('')).toMatch(/[甲乙丙丁戊己庚辛壬癸子丑寅卯辰巳午未申酉戌亥木火土金水]/)
        expect(text + basis.join('')).not.toMatch(/undefined|NaN|。。|，。/)
        // Pages sort them, so none may answer the one before.
        expect(text).not.toMatch(/^(不过|另一面)/)
        told.set(text, (told.get(text) ?? 0) + 1)
      }
    expect(Math.max(...told.values())).toBeLessThan(charts.length / 2)
  })

  test('two different charts never read the same', () => {
    const read = new Map<string, string>()
    for (const { birth, statements } of charts) {
      const page = JSON.stringify(statements)
      const chart = JSON.stringify(birth)
      expect(read.get(page) ?? chart).toBe(chart)
      read.set(page, chart)
    }
  })

  test('nobody finds an empty page among the fields of life', () => {
    const fields = [
      'personality',
      'career',
      'wealth',
      'marriage',
      'family',
      'children',
      'study',
      'health',
      'environment',
    ]
    for (const { statements } of charts)
      expect(fields.filter((field) => !statements.some(({ theme }) => theme === field))).toEqual([])
  })
})

test('helpers and dangers are those of a schoolchild, or of somebody who works no more', () => {
  const unfit = { 2018: /同事|上司|下属|驾车|搬重物|合同|年纪大了/, 1946: /上司|下属|驾车|搬重物|年纪大了/ }
  for (const [year, words] of Object.entries(unfit))
    for (const birth of manyBirths(200)) {
      const statements = statementsOn(judge({ ...birth, birthYear: Number(year), nowYear: 2026 }))
      const present = statements.filter(({ theme }) => theme === 'resource' || theme === 'disaster')
      expect(present.map(({ text }) => text).join('')).not.toMatch(words)
    }
})

test('an unknown hour leaves the rest readable', () => {
  const chart = judged('己卯 丁丑 丙寅', false)
  expect(statementsOn(chart).some(({ basis }) => basis.join('').includes('时干'))).toBe(false)
  expect(monthVerse(judged('己卯 丙寅 甲子', true)).evidence).toEqual(['宜时带偏官：时辰不明，无从核对'])
})

/** 三命通会 卷四, 论十二月支得日干吉凶. */
const months = [
  ['壬', '巳', '七杀'],
  ['癸', '巳', '正官'],
  ['甲', '丑', '杂气官'],
  ['庚', '辰', '余气'],
  ['丙', '申', '财'],
  ['己', '酉', '长生之财'],
  ['乙', '寅', '建禄旺相'],
] as const
for (const [day, month, verse] of months)
  test(`${day} born in ${month} reads the verse of ${verse}`, () => {
    const [year, ofMonth, ofDay] = [
      '甲子',
      `${{ 寅: '丙', 巳: '己', 丑: '丁', 辰: '戊', 申: '壬', 酉: '癸' }[month]}${month}`,
      `${day}${'甲丙戊庚壬'.includes(day) ? '子' : '丑'}`,
    ]
    expect(monthVerse(judged(`${year} ${ofMonth} ${ofDay}`, true)).verse).toContain(verse)
  })
