import { expect, test } from 'vitest'
import { spiritsOfCast } from './spirits.ts'

// 癸卯 day of the month 申 in a 辰 year, by the tables of 六壬大全 and 六壬神课金口诀.
test('a cast looks its spirits up from its own day, month and year', () => {
  const cast = { year: '甲辰', month: '壬申', day: '癸卯' }
  const names = [
    '日禄',
    '截命',
    '驿马',
    '支德',
    '地煞',
    '天德',
    '生气',
    '天医',
    '天喜',
    '逐月天喜',
    '丧门',
  ] as const
  expect(spiritsOfCast(names, cast).map(({ name, at }) => name + at)).toEqual([
    '日禄子',
    '截命子丑',
    '驿马巳',
    '支德申',
    '地煞丑',
    '天德癸',
    '生气午',
    '天医辰',
    '天喜辰',
    '逐月天喜辰',
    '丧门午',
  ])
})

// As books on 八字 list them for the three branches that go together.
test.each([
  ['申子辰', '驿马寅 桃花酉 华盖辰 将星子 劫煞巳 灾煞午 亡神亥'],
  ['巳酉丑', '驿马亥 桃花午 华盖丑 将星酉 劫煞寅 灾煞卯 亡神申'],
  ['寅午戌', '驿马申 桃花卯 华盖戌 将星午 劫煞亥 灾煞子 亡神巳'],
  ['亥卯未', '驿马巳 桃花子 华盖未 将星卯 劫煞申 灾煞酉 亡神寅'],
])('the spirits of the days %s', (days, expected) => {
  const names = ['驿马', '桃花', '华盖', '将星', '劫煞', '灾煞', '亡神'] as const
  for (const day of days) {
    const cast = { year: '甲辰', month: '壬申', day: `癸${day}` }
    expect(
      spiritsOfCast(names, cast)
        .map(({ name, at }) => name + at)
        .join(' '),
    ).toBe(expected)
  }
})
