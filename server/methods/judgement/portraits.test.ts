// @vitest-environment node
import { expect, test } from 'vitest'
import { readFourPillarSayings, readRizhuAnalysis } from '../../../contracts/bazi/lunduan.ts'
import { pillars60 } from '../../calendar/ganzhi.ts'
import { Refusal } from '../../frame/call.ts'
import { portrayDay, portrayPillars } from './portraits.ts'

test('each of the sixty days has a portrait of its own', () => {
  const portraits = pillars60.map((pillar) => readRizhuAnalysis(portrayDay(pillar)))
  for (const { xingge, nengliangDesc, tianfu } of portraits)
    expect([xingge, nengliangDesc, tianfu].every(Boolean)).toBe(true)
  expect(new Set(portraits.map(({ xingge }) => xingge)).size).toBe(60)
  expect(() => portrayDay('甲丑')).toThrow(Refusal)
})

test('a pillar is told by what its stem is to the day, and an unknown hour is left out', () => {
  const stems = { yearGan: '己', monthGan: '丁', dayGan: '丙', hourGan: '' }
  const { yearPillar, monthPillar, hourPillar } = readFourPillarSayings(portrayPillars(stems))
  expect(yearPillar!.image).toBe('伤官')
  expect(monthPillar!.shiye).toBeTruthy()
  expect(hourPillar).toBeNull()
})

test.each([
  [4, '长大以后，任职有序，一步一步上升。'],
  [35, '任职有序，一步一步上升。'],
  [88, '年轻时，任职有序，一步一步上升。'],
])('at %i a post has its time, and the grandparents theirs', (age, post) => {
  const { yearPillar, monthPillar } = portrayPillars({ dayGan: '甲', yearGan: '戊', monthGan: '辛', age })
  expect(yearPillar!.zuye).toBe('祖辈做过买卖或走南闯北。')
  expect(monthPillar!.shiye).toBe(post)
})
