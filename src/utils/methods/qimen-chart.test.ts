import { readQimenChart } from '@contracts/qimen/chart'
import { readQimenSurface } from '@contracts/qimen/layers'
import { expect, test } from 'vitest'
import { compute as feipan } from '../../../server/compute/qimen-feipan'
import { compute as surface } from '../../../server/compute/qimen-surface'
import { compute as zhuanpan } from '../../../server/compute/qimen-zhuanpan'
import type { Call } from '../../../server/frame/call'
import { layChart } from './qimen-chart'

// 奇门旨归: with the 旬首 in the centre the centre's door leads. It has no text, so readings go by that of 坤.
test.each([
  ['飞盘', feipan, '中门'],
  ['转盘', zhuanpan, '死门'],
])('the head of a %s names the door that stands where 值使 is', async (_name, compute, chief) => {
  // A 甲子 hour; 阳5 has 戊, which hides that 甲, in the centre.
  const moment = { year: 2024, month: 3, day: 6, hour: 0, minute: 30 }
  const answer = readQimenChart(await compute({ ...moment, customJu: '阳遁5局' }, {} as Call))
  const marks = await surface({ info: answer.info, palaces: answer.palaces }, {} as Call)
  const { chartInfo, palaces } = layChart(answer, readQimenSurface(marks))
  expect([chartInfo.zhiShiDisplay, chartInfo.zhiShi]).toEqual([chief, '死门'])
  expect(palaces.find(({ door }) => door === chief[0])!.id).toBe(chartInfo.zhiShiPalace)
})
