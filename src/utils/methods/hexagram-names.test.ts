import { expect, test } from 'vitest'
import { zhouyiText } from '../../../server/classics/zhouyi-text.ts'
import { trigramNames } from './hexagram-lines'
import { hexagramOf } from './hexagram-names'

test('each pair of trigrams has the name that the 周易 gives it', () => {
  const named = trigramNames.flatMap((upper) => trigramNames.map((lower) => hexagramOf(upper + lower)))
  const inBook = zhouyiText.split('\n').filter((line) => /^.[为天泽火雷风水山地]\S{1,2}$/.test(line))
  expect([...named].sort()).toEqual([...inBook].sort())
  expect([hexagramOf('离坎'), hexagramOf('乾坤'), hexagramOf('乾为天')]).toEqual([
    '火水未济',
    '天地否',
    '乾为天',
  ])
})
