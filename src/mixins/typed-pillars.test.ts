import { expect, test } from 'vitest'
import { pillarDoubts } from './typed-pillars'

// By 五虎遁 and 五鼠遁; the late 子 hour has the stem of the next day.
test.each([
  ['甲子', '丙寅', '辛卯', '甲午', []],
  ['甲子', '丙寅', '辛卯', '壬午', ['辛日的午时是甲午']],
  ['戊辰', '乙丑', '甲子', '甲子', []],
  ['戊辰', '丙寅', '甲子', '丙子', ['戊年的寅月是甲寅']],
  ['癸亥', '乙丑', '癸亥', '壬子', []],
  ['癸', '', '癸亥', '壬', []],
])('%s年 %s月 %s日 %s时 contradict each other: %j', (yearGZ, monthGZ, dayGZ, hourGZ, doubts) =>
  expect(
    Object.values(pillarDoubts({ yearGZ, monthGZ, dayGZ, hourGZ }))
      .filter(Boolean)
      .map((doubt) => doubt.replace('，请核对', '')),
  ).toEqual(doubts),
)
