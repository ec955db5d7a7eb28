// @vitest-environment node
import { expect, test } from 'vitest'
import { readZiweiBoard } from './board.ts'
import { findPatterns } from './patterns.ts'
import { branchOfIndex, indexOfBranch, palaceNameFrom } from './ring.ts'

const majors = '紫微 天机 太阳 武曲 天同 廉贞 天府 太阴 贪狼 巨门 天相 天梁 七杀 破军'.split(' ')

/** A board with these stars alone: "太阳禄" is 太阳 with 化禄. */
function skyOf(soul: string, stars: Record<string, string>) {
  const from = indexOfBranch(soul)
  const palaces = Array.from({ length: 12 }, (_, index) => {
    const branch = branchOfIndex(index)
    const here = (stars[branch] ?? '').split(' ').filter(Boolean)
    const all = here.map((star) => ({
      name: star.replace(/[禄权科忌]$/, ''),
      mutagen: star.slice(2),
    }))
    return {
      name: palaceNameFrom(from, index),
      earthlyBranch: branch,
      isSoulPalace: index === from,
      majorStars: all.filter(({ name }) => majors.includes(name)),
      minorStars: all.filter(({ name }) => !majors.includes(name)),
    }
  })
  return findPatterns(readZiweiBoard(palaces, 'default'))
}

/** As the old books and their commentators tell them. */
const told: [what: string, soul: string, stars: Record<string, string>, found: string[]][] = [
  ['紫微 and 天府 in 寅 with 禄', '寅', { 寅: '紫微 天府', 午: '廉贞禄 天相' }, ['紫府同宫成格']],
  ['the same without any help', '寅', { 寅: '紫微 天府', 午: '廉贞 天相' }, []],
  ['the same, and 地空 in reach', '寅', { 寅: '紫微 天府 禄存', 申: '七杀 地空' }, ['紫府同宫减色']],
  ['the same, and 陀罗 beside it', '寅', { 寅: '紫微 天府 陀罗', 午: '廉贞禄' }, ['紫府同宫破格']],
  ['太阳 and 天梁 in 卯, born at 午', '卯', { 卯: '太阳 天梁', 辰: '文昌' }, ['日照雷门成格']],
  ['the same, born at 子', '卯', { 卯: '太阳 天梁', 戌: '文昌' }, []],
  ['贪狼 with 火星', '辰', { 辰: '贪狼 火星' }, ['火贪成格']],
  ['an empty 丑 between 太阳 and 太阴', '丑', { 寅: '太阳', 子: '太阴' }, ['日月夹命成格', '命无正曜']],
  ['太阴 two places further on', '丑', { 寅: '太阳', 辰: '太阴' }, ['命无正曜']],
  ['天魁 in 命, 天钺 opposite', '子', { 子: '天同 天魁', 午: '天钺' }, ['坐贵向贵成格']],
  ['天马 opposite 禄存', '寅', { 寅: '天同 禄存', 申: '天马' }, ['禄马交驰成格']],
]
for (const [what, soul, stars, found] of told)
  test(`${what} makes ${found.join() || 'nothing'}`, () =>
    expect(skyOf(soul, stars).map(({ name, level }) => name + level)).toEqual(found))

test('a broken pattern names what breaks it', () => {
  const [pattern] = skyOf('寅', { 寅: '紫微 天府 陀罗', 午: '廉贞忌', 戌: '禄存', 子: '擎羊' })
  expect(pattern!.meaning).toMatch(/有陀罗、廉贞化忌，/)
})
