// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { momentAt } from '../../calendar/moment.ts'
import { fourPillars } from '../../calendar/pillars.ts'
import { gradePillar } from './grades.ts'
import { judge } from './judge.ts'
import type { Judged } from './judged.ts'
import { statements } from './themes/overview.ts'

const judged = (pillars: string, isMale = true) => {
  const [year, month, day, hour = ''] = pillars.split(' ') as [string, string, string, string?]
  return judge({ pillars: { year, month, day, hour }, isMale })
}

const split = (chart: string) => chart.match(/../g)!.join(' ')

/**
 * Charts of officials in 子平真诠, by the chapter that explains them: none of them has a broken pattern. Left out are
 * the few that the book takes by a stem which isn't visible.
 */
const chapters = {
  正官格: '甲申壬申乙巳戊寅 己卯辛未壬寅辛亥 庚寅乙酉甲子戊辰 壬戌丁未戊申乙卯',
  '偏财格 正财格':
    '壬申壬子戊午乙卯 壬寅壬寅庚辰辛巳 乙未甲申丙申庚寅 庚戌戊子戊子丙辰 壬辰乙巳癸巳辛酉 乙酉庚辰甲午戊辰 庚辰戊子戊寅甲寅 甲子乙亥辛未戊子 甲子壬申己亥辛未',
  '偏印格 正印格':
    '乙卯丁亥丁未庚戌 丙寅戊戌辛酉戊子 丙戌戊戌辛未壬辰 乙亥己卯丁酉壬寅 戊戌乙卯丙午乙亥 己巳癸酉癸未庚申 辛酉丙申壬申辛亥 己未甲戌辛未癸巳 辛亥庚子甲辰乙亥 壬子癸卯丙子己亥',
  食神格:
    '丁未癸卯癸亥癸丑 己未壬申戊子庚申 己未己巳甲寅丙寅 辛卯辛卯癸酉己未 戊戌壬戌丙子戊戌 丁亥壬子辛巳丁酉 丙午癸巳甲子丙寅',
  七杀格: '乙亥乙酉乙卯丁丑 丙寅戊戌壬戌辛丑 戊戌甲子丁未庚戌 癸卯丁巳庚寅庚辰',
  伤官格:
    '壬午己酉戊午庚申 己卯丁丑丙寅庚寅 壬申丙午甲午壬申 丁酉己酉戊子壬子 壬戌己酉戊午丁巳 己未丙子庚子丙子 戊申甲子庚午丁丑 丙申己亥辛未己亥',
  阳刃格: '己酉丙子壬寅丙午 辛酉甲午丙申壬辰 甲午癸酉庚寅戊寅',
  '建禄格 月劫格':
    '庚戌戊子癸酉癸亥 庚午戊子癸卯丁巳 甲子丙子癸丑壬辰 己未己巳丁未辛丑 戊辰癸亥壬午丙午 甲子丙寅甲子丙寅 癸卯庚申庚子庚辰 辛亥庚寅甲申丙寅',
}
describe('the officials of 子平真诠', () => {
  for (const [names, charts] of Object.entries(chapters))
    test(names, () => {
      for (const chart of charts.split(' ')) {
        const { pattern } = judged(split(chart))
        expect(names.split(' '), chart).toContain(pattern.name)
        expect(['成格', '破而有救'], chart).toContain(pattern.grade)
      }
    })
})

/** From 子平真诠, 三命通会 and 千里命稿, where 滴天髓阐微 would say the same. */
const specials = [
  ['从财格', '庚申乙酉丙申己丑 庚戌乙酉丙申己丑 戊申辛酉丁巳辛丑'],
  ['从儿格', '乙未癸卯癸卯甲寅 丁卯壬寅癸卯丙辰'],
  ['曲直格', '壬寅癸卯甲辰甲子 癸未乙卯乙亥戊寅'],
  ['炎上格', '丁巳丙午丙寅乙未'],
  ['稼穑格', '戊戌己未戊辰癸丑 戊辰己未己未戊辰'],
  ['从革格', '戊戌辛酉辛巳己丑'],
  ['润下格', '壬申壬子壬辰庚子 辛亥庚子癸丑癸丑'],
  ['丁壬化木格', '甲戌丁卯壬寅甲辰 乙卯丁卯壬午癸卯'],
  ['从势格', '甲戌甲寅癸巳戊午'],
  [undefined, '甲寅己巳甲戌壬申 癸亥乙卯乙未壬午 乙酉乙酉乙酉甲申 庚午壬午甲戌庚午 戊辰戊午壬辰甲辰'],
] as const
for (const [name, charts] of specials)
  test(name ?? 'nothing special', () => {
    for (const chart of charts.split(' ')) expect(judged(split(chart)).special?.name, chart).toBe(name)
  })

describe('a woman of 己卯 丁丑 丙寅 庚寅', () => {
  const chart = judged('己卯 丁丑 丙寅 庚寅', false)

  test('is rather strong, and lives by her works', () => {
    expect(chart.strength).toMatchObject({ isStrong: true, level: '偏旺', pct: 58 })
    expect(chart.root.level).toBe('重根')
    expect(chart.pattern).toMatchObject({ name: '伤官格', grade: '成格' })
    expect(chart.special).toBeNull()
  })

  test('wants metal, though she is born in winter', () => {
    expect(chart.useful).toMatchObject({
      method: '扶抑',
      yong: '金',
      xi: '土',
      ji: '火',
      chou: '木',
      xian: '水',
    })
  })

  test('has her best years from 庚辰 on', () => {
    const luck = ['戊寅', '己卯', '庚辰', '辛巳', '壬午', '癸未', '甲申', '乙酉']
    expect(luck.map((pillar) => gradePillar(chart, pillar, 'luck').score)).toEqual([0, 0, 6, -2, -5, 3, 3, 3])
  })
})

test('without an hour strength and useful element are there all the same, and nothing special is claimed', () => {
  const { strength, special, useful, periods } = judged('庚申 乙酉 丙申')
  expect(strength.isStrong).toBe(false)
  expect(special).toBeNull()
  expect(Object.values(useful.tags).sort()).toEqual([...'用喜忌仇闲'].sort())
  expect(periods).toEqual([])
})

test.each([
  ['己卯 丁丑 丙寅 庚寅', '生在冬天，命中已有火，够暖了，再多反而不利。'],
  ['甲子 丙子 庚辰 庚辰', '生在冬天，有一点火更舒展；行运仍看土。'],
  ['庚午 壬午 甲戌 庚午', '生在夏天，正要水来润，这也是此命所喜。'],
])('the season never speaks against the useful element: %s', (chart, text) =>
  expect(statements(judged(chart)).find(({ source }) => source === '调候用神')?.text).toBe(text),
)

test('births of a century spread over every strength and every kind of pattern', () => {
  const births = Array.from({ length: 1500 }, (_, at) => {
    const moment = momentAt(Date.UTC(1930, 0, 1) + at * 24.37 * 24 * 3_600_000)
    return judge({ pillars: fourPillars(moment), isMale: true })
  })
  const share = (is: (chart: Judged) => boolean) => (births.filter(is).length / births.length) * 100
  const levels = { 身旺: 9, 偏旺: 21, 中和: 29, 偏弱: 16, 身弱: 25 }
  for (const [level, expected] of Object.entries(levels))
    expect(Math.abs(share(({ strength }) => strength.level === level) - expected), level).toBeLessThan(3)
  expect(share(({ special }) => !!special)).toBeGreaterThan(4)
  expect(share(({ special }) => !!special)).toBeLessThan(7)
  expect(Math.abs(share(({ pattern }) => pattern.grade === '破格') - 25)).toBeLessThan(5)
  const names = new Set(births.map(({ pattern }) => pattern.name))
  expect(names.size).toBe(11)
})
