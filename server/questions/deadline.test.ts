// @vitest-environment node
import { expect, test } from 'vitest'
import { daysLeft } from './deadline.ts'

// A Wednesday. The lunar new year is on 6 February.
const from = { year: 2027, month: 1, day: 6 }

test.each([
  ['快递今天能到吗', 0],
  ['工资这周能要回来吗', 4],
  ['下周能发货吗', 11],
  ['三天内能找到吗', 3],
  ['月底前能批下来吗', 25],
  ['年前拿得到钱吗', 30],
  ['下个月能回来吗', 53],
  ['押金要得回来吗', undefined],
])('%s leaves %s days', (asked, days) => expect(daysLeft(asked, from)).toBe(days))
