import { expect, test } from 'vitest'
import {
  elementBearing,
  elementBornBy,
  elementRelation,
  elementRuling,
  seasonalStates,
} from './element-relation.ts'

// 木生火，火生土，土生金，金生水，水生木；木克土，土克水，水克火，火克金，金克木。
test.each(['木火', '火土', '土金', '金水', '水木'])('%s: the first bears the second', (pair) => {
  const [one, other] = [...pair] as [string, string]
  expect(elementBornBy(one)).toBe(other)
  expect(elementBearing(other)).toBe(one)
  expect([elementRelation(one, other), elementRelation(other, one)]).toEqual(['bears', 'isBornBy'])
})

test.each(['木土', '土水', '水火', '火金', '金木'])('%s: the first rules the second', (pair) => {
  const [one, other] = [...pair] as [string, string]
  expect(elementRuling(other)).toBe(one)
  expect([elementRelation(one, other), elementRelation(other, one)]).toEqual(['rules', 'isRuledBy'])
})

test.each([
  ['寅', '木旺 火相 水休 金囚 土死'],
  ['午', '火旺 土相 木休 水囚 金死'],
  ['丑', '土旺 金相 火休 木囚 水死'],
  ['酉', '金旺 水相 土休 火囚 木死'],
  ['子', '水旺 木相 金休 土囚 火死'],
])('the elements in the month %s', (month, states) => {
  expect(seasonalStates(month)).toBe(states)
})
