// @vitest-environment node
import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import { gradePillar } from './grades.ts'
import { judge } from './judge.ts'
import type { Judged } from './judged.ts'

/**
 * The charts of 滴天髓阐微 with what the book says of them, and the luck periods whose course it tells. No rule agrees
 * with all of them; a change that loses some has made the judgement worse.
 */
const rowsOf = (name: string): Record<string, string | undefined>[] => {
  const [head = '', ...lines] = readFileSync(new URL(`./printed/${name}.tsv`, import.meta.url), 'utf8')
    .trimEnd()
    .split('\n')
  const columns = head.split('\t')
  return lines.map((line) =>
    Object.fromEntries(line.split('\t').map((value, at) => [columns[at]!, value] as const)),
  )
}

const judged = (chart: string): Judged => {
  const [year, month, day, hour] = chart.match(/\S\S/g) as [string, string, string, string]
  return judge({ pillars: { year, month, day, hour }, isMale: true })
}

const shareOf = <Row>(rows: Row[], agrees: (row: Row) => boolean) => rows.filter(agrees).length / rows.length

const kindInBook = (verdict: string) =>
  verdict === '从强' || verdict === '专旺' ? '专旺' : { 从: '从', 化: '化气' }[verdict[0] ?? '']

describe('滴天髓阐微', () => {
  const charts = rowsOf('charts').map(({ pillars, verdict = '', yong = '', ji = '' }) => ({
    verdict,
    yong,
    ji,
    found: judged(pillars!),
  }))

  test('strong and weak', () => {
    const rows = charts.filter(({ verdict }) => verdict === '旺' || verdict === '弱')
    expect(rows.length).toBeGreaterThan(150)
    expect(
      shareOf(rows, ({ verdict, found }) => found.strength.isStrong === (verdict === '旺')),
    ).toBeGreaterThan(0.9)
  })

  test('charts that run one way', () => {
    const rows = charts.filter(({ verdict }) => kindInBook(verdict))
    expect(
      shareOf(rows, ({ verdict, found }) => found.special?.kind === kindInBook(verdict)),
    ).toBeGreaterThan(0.5)
  })

  test('the element that serves a chart, seldom one that the book shuns', () => {
    const rows = charts.filter(({ yong }) => yong)
    expect(shareOf(rows, ({ yong, found }) => yong.includes(found.useful.yong))).toBeGreaterThan(0.66)
    expect(shareOf(rows, ({ ji, found }) => ji.includes(found.useful.yong))).toBeLessThan(0.12)
  })

  test('how luck periods went', () => {
    const told = rowsOf('luck').flatMap(({ pillars, periods }) => {
      const chart = judged(pillars!)
      return [...periods!.matchAll(/(\S\S)([干支]?)([-+x])/g)].map(([, pillar, half, mark]) => {
        const { tone, betterHalf } = gradePillar(chart, pillar!, 'luck')
        const byHalf = betterHalf && half && (half === '干') === (betterHalf === 'first') ? 'ji' : 'xiong'
        return { went: mark === '+' ? 'ji' : 'xiong', said: betterHalf && half ? byHalf : tone }
      })
    })
    expect(told.length).toBeGreaterThan(600)
    expect(shareOf(told, ({ went, said }) => went === said)).toBeGreaterThan(0.6)
    expect(shareOf(told, ({ went, said }) => said !== 'zhong' && went !== said)).toBeLessThan(0.22)
  })
})

test.each([
  ['甲午 壬申 庚申 丙子', 2, '偏旺', undefined, '火木水金土'],
  ['癸卯 乙卯 甲寅 乙亥', 12, '身旺', '曲直格', '木水金土火'],
  ['己卯 丁丑 丙寅 庚寅', 2, '偏旺', undefined, '金土火木水'],
  ['壬辰 丙午 丙午 壬辰', 2, '偏旺', undefined, '水金土火木'],
  ['丙子 己亥 乙亥 丙子', 6, '身旺', undefined, '火土水金木'],
  ['甲子 丙子 庚辰 庚辰', -2, '中和', undefined, '土金木水火'],
  ['庚午 壬午 甲戌 庚午', -10, '身弱', undefined, '水木土火金'],
  ['辛巳 丁酉 丁酉 辛丑', -10, '身弱', '从财格', '金土火木水'],
  ['己卯 丁卯 壬午 甲辰', -10, '身弱', '丁壬化木格', '火木水金土'],
  ['戊辰 戊午 壬辰 甲辰', -6, '身弱', undefined, '木水土火金'],
  // Without an hour nothing special is claimed.
  ['庚申 乙酉 丙申', -9, '身弱', undefined, '木火金土水'],
])('%s: %i points, %s, %s, %s', (chart, points, level, special, order) => {
  const [year, month, day, hour = ''] = chart.split(' ') as [string, string, string, string?]
  const found = judge({ pillars: { year, month, day, hour }, isMale: true })
  const { yong, xi, ji, chou, xian } = found.useful
  expect(found.strength).toMatchObject({ points, level })
  expect(found.special?.name).toBe(special)
  expect([yong, xi, ji, chou, xian].join('')).toBe(order)
})

test.each([
  ['戊午 丙辰 戊辰 辛酉', '丁巳-6守 戊午-4守 己未0平 庚申9顺 辛酉9顺 壬戌1平顺 癸亥3顺'],
  ['癸未 己未 庚子 甲申', '丙辰4顺后'],
  ['己丑 丙子 丁亥 庚子', '甲戌-4守 癸酉4顺 壬申4顺 辛未-3缓前'],
  ['癸亥 癸亥 壬子 庚子', '壬戌-2缓前 辛酉3顺 庚申3顺 己未-6守 戊午-4守'],
  ['甲申 甲戌 甲寅 甲戌', '乙亥4顺 丙子2平顺 戊寅3平顺 己卯3平顺 庚辰-4平'],
  ['戊戌 丙辰 辛丑 戊戌', '丁巳3顺 戊午2平顺 庚申-3缓 辛酉-3缓'],
])('the luck of %s', (chart, periods) => {
  const found = judged(chart)
  const told = periods.split(' ').map((period) => {
    const { score, grade, betterHalf } = gradePillar(found, period.slice(0, 2), 'luck')
    return period.slice(0, 2) + score + grade + (betterHalf ? { first: '前', second: '后' }[betterHalf] : '')
  })
  expect(told.join(' ')).toBe(periods)
})
