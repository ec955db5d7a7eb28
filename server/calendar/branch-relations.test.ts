import { expect, test } from 'vitest'
import { branchRelation, punishedBranch, stemsCombine } from './branch-relations.ts'
import { branches, stems } from './ganzhi.ts'

/** As almanacs print them. A pair that two lists name is in the stronger one only. */
const printed = {
  六冲: '子午 丑未 寅申 卯酉 辰戌 巳亥',
  六合: '子丑 寅亥 卯戌 辰酉 巳申 午未',
  三合: '子辰 子申 辰申 丑巳 丑酉 巳酉 寅午 寅戌 午戌 卯未 卯亥 未亥',
  相刑: '子卯 寅巳 丑戌 未戌 辰辰 午午 酉酉 亥亥',
  相害: '子未 丑午 卯辰 申亥 酉戌',
  同支: '子子 丑丑 寅寅 卯卯 巳巳 未未 申申 戌戌',
}

test.each(Object.entries(printed))('%s', (name, pairs) => {
  const found = branches.flatMap((one, at) =>
    branches
      .slice(at)
      .filter((other) => branchRelation(one, other) === name)
      .map((other) => one + other),
  )
  expect(found.sort()).toEqual(pairs.split(' ').sort())
  for (const [one, other] of found) expect(branchRelation(other!, one!), `${other}${one}`).toBe(name)
})

test('who punishes whom: 寅巳申 and 丑戌未 in a ring, 子 and 卯 each other', () => {
  expect([...'寅巳申丑戌未子卯辰'].map(punishedBranch).join('')).toBe('巳申寅戌未丑卯子辰')
})

test('the five pairs of stems that combine', () => {
  const found = stems.flatMap((one, at) =>
    stems
      .slice(at)
      .filter((other) => stemsCombine(one, other))
      .map((other) => one + other),
  )
  expect(found).toEqual(['甲己', '乙庚', '丙辛', '丁壬', '戊癸'])
})
