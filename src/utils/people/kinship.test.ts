import { expect, test } from 'vitest'
import { areRelatives, mayBeCouple } from './kinship'

test.each([
  ['the user and his daughter', 'self', 1985, '女儿', 2010, true],
  ['his wife and his son', '妻子', 1986, '儿子', 2010, true],
  ['his son and his daughter', '儿子', 2008, '女儿', 2010, true],
  ['his parents', '母亲', 1960, '父亲', 1958, false],
  ['his sister and her husband', '姐夫', 1980, '姐妹', 1982, false],
  ['his wife and himself', '妻子', 1986, 'self', 1985, false],
  ['his daughter and a friend of hers', '', 2000, '女儿', 2002, false],
  ['his daughter and somebody of his own age', '', 1978, '女儿', 2002, true],
  ['a colleague and a friend', '同事', 1970, '朋友', 1990, false],
] as const)('%s', (_name, role, birthYear, otherRole, otherYear, expected) =>
  expect(areRelatives({ role, birthYear }, { role: otherRole, birthYear: otherYear })).toBe(expected),
)

test.each([
  ['his wife’s chart beside his own birth', '妻子', 1986, 'self', 1985, true],
  ['a typed birth beside his wife', '', 1985, '妻子', 1986, true],
  ['his father beside his mother', '父亲', 1958, '母亲', 1960, true],
  ['his daughter beside her mother', '女儿', 2010, '妻子', 1986, false],
  ['his wife beside his colleague', '妻子', 1986, '同事', 1985, false],
] as const)('a love pairing for %s', (_name, role, birthYear, otherRole, otherYear, expected) =>
  expect(mayBeCouple({ role, birthYear }, { role: otherRole, birthYear: otherYear })).toBe(expected),
)
