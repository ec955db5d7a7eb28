import { expect, test } from 'vitest'
import { questionModel } from './question.ts'

test.each([
  ['房子能不能卖个好价前', '房子能不能卖个好价钱'],
  ['老板会不会给我张工资', '老板会不会给我涨工资'],
  ['他式不式骗我的', '他是不是骗我的'],
  ['今年能换成大放子吗', '今年能换成大房子吗'],
])('reads %s as %s', (typed, meant) => expect(questionModel().meantBy(typed)).toBe(meant))

test.each([
  '新房子会不会住不惯',
  '今年是不是夺不了冠',
  '夜市套圈能不能套到那只鹅',
  '他有老婆还来撩我',
  '今年的柿子能不能卖出好价',
  '店名叫“子涵”好吗',
])('leaves %s as it is', (typed) => expect(questionModel().meantBy(typed)).toBe(typed))
