import { describe, expect, test } from 'vitest'
import { branchElement, branches, growthStage, hiddenStems, stemElement, stems } from './ganzhi.ts'

/** The verse that students learn by heart, as far as it names stems: 子宫癸水在其中，丑癸辛金己土同 and so on. */
const verse =
  '子癸 丑癸辛己 寅甲丙戊 卯乙 辰乙戊癸 巳庚丙戊 午丁己 未乙己丁 申庚壬戊 酉辛 戌辛丁戊 亥壬甲'.split(' ')

describe('the stems hidden in a branch', () => {
  for (const [branch, ...hidden] of verse.map((part) => [...part]))
    test(`${branch}: ${hidden.join('')}`, () => {
      const found = hiddenStems[branch!]!
      expect([...found].sort()).toEqual(hidden.sort())
      expect(stemElement(found[0]!), 'the main one has the element of the branch').toBe(
        branchElement(branch!),
      )
    })
})

// 三命通会: where each stem is born, and where it stands at its height.
test('the growth of the ten stems', () => {
  const where = (stage: string) =>
    stems.map((stem) => branches.find((branch) => growthStage(stem, branch) === stage)).join('')
  expect(where('长生')).toBe('亥午寅酉寅酉巳子申卯')
  expect(where('帝旺')).toBe('卯寅午巳午巳酉申子亥')
  expect(where('墓')).toBe('未戌戌丑戌丑丑辰辰未')
})
