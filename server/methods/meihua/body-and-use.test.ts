// @vitest-environment node
import { expect, test } from 'vitest'
import { hexagramNamed, hexagrams } from '../../classics/zhouyi.ts'
import { judge } from './body-and-use.ts'

const read = (name: string, line: number, month: string) =>
  judge({ lines: hexagramNamed(name)!.lines, moving: [line - 1] }, month)

// 梅花易数 tells these casts with what came of them. Where it names no season, one that changes nothing.
test.each([
  ['a girl falls and hurts her leg, but not badly', '泽火革', 1, '丑', '偏难'],
  ['horses trample the peonies', '天风姤', 5, '辰', '难'],
  ['an old man dies of a fishbone', '天风姤', 4, '未', '难'],
  ['a tree is felled', '火泽睽', 4, '寅', '难'],
  ['the temple with the mended name lives in peace', '山泽损', 5, '巳', '顺'],
  ['a house that prospers, with a loss now and then', '水风井', 5, '丑', '偏顺'],
  ['a sick man recovers at once', '天地否', 1, '未', '顺'],
  ['a sick man is in danger', '天地否', 6, '申', '偏难'],
  ['money is hoped for in vain', '天水讼', 1, '辰', '偏难'],
])('%s', (_, name, line, month, label) => expect(read(name, line, month).label).toBe(label))

test('the others soften what 用 says and never turn it around', () => {
  for (const { name } of hexagrams)
    for (const line of [1, 2, 3, 4, 5, 6])
      for (const month of '子卯午未酉') {
        const { label, witnesses } = read(name, line, month)
        const isGood = !['体生用', '用克体'].includes(witnesses[0].relation)
        expect(label, `${name}${line}${month}`).not.toContain(isGood ? '难' : '顺')
      }
})

test('体 is the trigram at rest, and the half of 互 beside it comes first', () => {
  const { body, isBodyAbove, witnesses } = read('泽火革', 1, '丑')
  expect([body, isBodyAbove]).toEqual(['兑', true])
  expect(witnesses.map(({ trigram, relation }) => trigram + relation)).toEqual([
    '离用克体',
    '乾比和',
    '巽体克用',
    '艮用生体',
  ])
})

test('乾 has no 互 of its own and takes that of the changed hexagram', () => {
  const { borrowsCourse, witnesses } = read('乾为天', 2, '午')
  expect(borrowsCourse).toBe(true)
  // 同人: 乾 above, 巽 below.
  expect(witnesses.slice(1, 3).map(({ trigram }) => trigram)).toEqual(['乾', '巽'])
})
