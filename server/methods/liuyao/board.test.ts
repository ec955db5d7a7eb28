// @vitest-environment node
import { expect, test } from 'vitest'
import { buildBoard, spiritsOfLines } from './board.ts'
import { readCast } from './cast.ts'
import { payloadOf, printedCasts } from './printed-casts.ts'

test.each(printedCasts)('$main $changed on $day as printed', (printed) => {
  const { rows } = buildBoard(readCast(payloadOf(printed)), printed.day)
  const drawn = rows.map((row) => {
    const own = row.liuQin[0]! + row.diZhi + row.shiYing
    return row.hasDong ? `${own}>${row.bianLiuQin[0]}${row.bianDiZhi}` : own
  })
  expect(drawn.map((line) => line.replaceAll('妻', '财'))).toEqual(printed.lines)
  // Yang that turns into yin has a circle, yin that turns a cross.
  const { yaoList, yaoMark } = payloadOf(printed)
  expect(rows.map((row) => row.yaoMark).toReversed()).toEqual(yaoMark)
  expect(rows.map((row) => row.yaoXiang === '⚊').toReversed()).toEqual(yaoList.map((line) => line === '—'))
})

// 甲乙起青龙，丙丁起朱雀，戊日起勾陈，己日起螣蛇，庚辛起白虎，壬癸起玄武。
test.each([
  ['甲乙', '龙雀勾蛇虎玄'],
  ['丙丁', '雀勾蛇虎玄龙'],
  ['戊', '勾蛇虎玄龙雀'],
  ['己', '蛇虎玄龙雀勾'],
  ['庚辛', '虎玄龙雀勾蛇'],
  ['壬癸', '玄龙雀勾蛇虎'],
])('the spirits of a day of %s, from the bottom up', (days, spirits) => {
  for (const day of days)
    expect(
      spiritsOfLines(day)
        .map(({ short }) => short)
        .join(''),
    ).toBe(spirits)
})
