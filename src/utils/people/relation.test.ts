import { expect, test } from 'vitest'
import { relationBetween, relationsAmong } from './relation'

test.each([
  ['the user and his daughter', 'self', 1985, '女儿', 2010, 'parent'],
  ['his wife and his son', '妻子', 1986, '儿子', 2010, 'parent'],
  ['his son and his daughter', '儿子', 2008, '女儿', 2010, 'kin'],
  ['his parents', '母亲', 1960, '父亲', 1958, 'couple'],
  ['his sister and her husband', '姐夫', 1980, '姐妹', 1982, 'couple'],
  ['his daughter and her husband', '女儿', 1990, '女婿', 1988, 'couple'],
  ['his wife and himself', '妻子', 1986, 'self', 1985, 'couple'],
  ['a typed birth beside his wife', '', 1985, '妻子', 1986, 'couple'],
  ['his wife beside his colleague', '妻子', 1986, '同事', 1985, 'friend'],
  ['two friends of his', '朋友', 1986, '闺蜜', 1985, 'friend'],
  ['a colleague and a friend', '同事', 1970, '朋友', 1990, 'friend'],
  ['his boss beside himself', '领导', 1970, '命主', 1990, 'work'],
  ['a typed birth beside a colleague', '', 1985, '同事', 1986, 'work'],
  ['a client beside himself', '客户', 1985, 'self', 1986, 'work'],
  ['two clients', '客户', 1985, '客户', 1986, null],
  ['a client and somebody typed', '客户', 1985, '', 1986, null],
  ['his daughter and a friend of hers', '', 2000, '女儿', 2002, null],
  ['his daughter and somebody of his own age', '', 1978, '女儿', 2002, 'parent'],
  ['himself and somebody typed', 'self', 1985, '', 1986, null],
  ['two typed births', '', 1985, '', 1986, null],
  ['his grandson', 'self', 1955, '外孙', 2026, 'parent'],
  ['his mother’s mother', 'self', 2005, '姥姥', 1950, 'parent'],
  ['his brother’s son', 'self', 1980, '侄子', 2010, 'parent'],
  ['his wife of fifty years', 'self', 1948, '老伴', 1950, 'couple'],
  ['his wife’s sister', 'self', 1985, '小姨子', 1990, 'kin'],
  ['her husband’s younger brother', 'self', 1985, '小叔子', 1990, 'kin'],
  ['his other half', 'self', 1985, '另一半', 1986, 'couple'],
  ['a child’s playmate', '女儿', 2015, '小伙伴', 2015, 'friend'],
  ['his son’s girlfriend', 'self', 1970, '儿子的女朋友', 2000, 'parent'],
  ['his apprentice', 'self', 1970, '徒弟', 2000, 'friend'],
] as const)('%s', (_name, role, birthYear, otherRole, otherYear, expected) => {
  const born = (year: number) => ({ year, month: 6, day: 15 })
  const [one, other] = [
    { role, birth: born(birthYear) },
    { role: otherRole, birth: born(otherYear) },
  ]
  expect([relationBetween(one, other), relationBetween(other, one)]).toEqual([expected, expected])
})

test.each([
  ['somebody typed with his wife and his son', ['', '妻子', '儿子'], ['couple', 'parent', 'parent']],
  ['himself, his wife and somebody typed', ['self', '妻子', ''], ['couple', null, null]],
  ['his wife and two who were typed', ['妻子', '', ''], [null, null, null]],
])('among three: %s', (_name, roles, expected) => {
  const people = roles.map((role) => ({
    role,
    birth: { year: role === '儿子' ? 2015 : 1986, month: 6, day: 15 },
  }))
  expect(relationsAmong(people)).toEqual(expected)
})
