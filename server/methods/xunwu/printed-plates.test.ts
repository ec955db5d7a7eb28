// @vitest-environment node
import { expect, test } from 'vitest'
import { tiangang } from '../../calendar/quick-formulas'
import { turnPlate } from '../../classics/turned-plate'
import { findThief, findThing } from './search'
import { things } from './things'

// Plates that 六壬断案 prints: day, general and hour; where 辰 stands, and the branch that 玄武 rides.
const printed = `
己卯 寅 酉 亥 巳
戊申 子 申 子 辰
癸丑 辰 辰 辰 申
庚寅 辰 未 未 戌
辛卯 子 未 亥 卯
辛巳 辰 亥 亥 巳
乙巳 戌 亥 巳 亥
庚辰 午 寅 子 辰
壬寅 丑 申 亥 寅
丁巳 未 酉 午 午
癸丑 巳 丑 子 子
壬子 卯 卯 辰 申
壬戌 未 丑 戌 午
丙戌 子 辰 申 申
癸巳 戌 未 丑 寅
癸巳 戌 酉 卯 子
辛卯 午 辰 寅 卯
辛卯 寅 巳 未 酉
庚午 子 丑 巳 戌
己丑 寅 戌 子 巳`

test.each(
  printed
    .trim()
    .split('\n')
    .map((line) => line.split(' ')),
)('%s, general %s on %s: 天罡 on %s, 玄武 on %s', (day, general, hour, place, thief) => {
  expect(tiangang(general, hour)).toBe(place)
  expect(findThief(turnPlate({ general, hour, day }), day).branch).toBe(thief)
})

// And what was found where he had said.
test.each([
  ['马', '丁丑', '亥', '申', '正东', '卯'],
  ['羊', '己卯', '亥', '未', '正东', '卯'],
  ['羊', '丁未', '未', '未', '西南', '未'],
  ['船', '壬午', '丑', '卯', '东南', '巳'],
])(
  '%s, lost on a %s day, general %s on %s, was found in the %s',
  (name, day, general, hour, direction, earth) => {
    const thing = things.find(({ label }) => label === name)!
    expect(findThing(turnPlate({ general, hour, day }), day, thing)).toMatchObject({ direction, earth })
  },
)
