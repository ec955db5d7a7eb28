// @vitest-environment node
import { expect, test } from 'vitest'
import { turnPlate, type TurnedPlate } from '../../classics/turned-plate'
import { chanceOf, findThief, findThing } from './search'
import { things } from './things'

test.each([
  ['on the 乙卯 day of 六壬大全 he is in the east', '乙卯', '亥', '午', '卯', '正东', '在水里或近水处'],
  ['on a 甲 day he hides behind the day’s own branch', '甲辰', '亥', '卯', '辰', '东南', '在石头、瓦砾之间'],
  ['in the 8th month of 六壬心镜 he hides it among trees', '甲子', '辰', '酉', '辰', '东南', '在草木之间'],
  ['in the 3rd month of 六壬心镜 he hides it by an oven', '乙亥', '酉', '子', '巳', '东南', '在炉灶旁边'],
])('a thief: %s', (_name, day, general, hour, branch, direction, hiding) => {
  expect(findThief(turnPlate({ general, hour, day }), day)).toMatchObject({ branch, direction, hiding })
})

test('an ox whose branch stands on 申 is in the southwest and turns up on a 申 day', () => {
  const ox = things.find(({ label }) => label === '牛')!
  const plate = turnPlate({ general: '巳', hour: '子', day: '甲子' })
  expect(findThing(plate, '甲子', ox)).toMatchObject({ earth: '申', direction: '西南' })
})

// Water rules fire: what stands on the day's side is the owner's, on the branch's side the thing's.
test.each([
  ['the fourth lesson over the first brings it back', '午寅寅子', '找得到'],
  ['the second lesson over the third keeps it away', '寅子午寅', '难找到'],
  ['both together say nothing', '午子午子', '说不定'],
])('%s', (_name, uppers, chance) => {
  const lessons = [...uppers].map((upper) => ({ upper }))
  expect(chanceOf({ lessons } as unknown as TurnedPlate)).toBe(chance)
})
