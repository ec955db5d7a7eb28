import { expect, test } from 'vitest'
import { cleanStatement, elementShares, triggerYears, unifiedStatements } from './unified-statements'

const texts = [
  ['an example at the end', '宜守成。【八字应事举例】：甲子年购房\n再迁', '宜守成。'],
  ['notes and cases', '宜守成。\n案例二参考：某人', '宜守成。'],
  ['single lines', '①甲\n宜守成。\n八字：甲子 乙丑\n\n\n宜静。', '宜守成。\n宜静。'],
  ['nothing but numbered lines', '①甲\n②乙', ''],
] as const
for (const [name, text, shown] of texts)
  test(`a statement without its appendix: ${name}`, () => expect(cleanStatement(text)).toBe(shown))

test('what the table of stars says isn’t repeated', () => {
  const names = [' 桃花 ', '桃花星', '桃花入命', '桃花劫', '天乙贵人星', '天乙贵人']
  const shown = unifiedStatements(
    names.map((name) => ({ name })),
    [{ name: '桃花' }, { name: '天乙贵人' }],
  )
  expect(shown.map(({ name }) => name)).toEqual(['桃花劫', '天乙贵人星'])
})

test('each year of a star comes once, as the first period tells it', () => {
  const year = (at: number, ...triggers: string[]) => ({
    year: at,
    ganZhi: '庚戌',
    shiShen: '',
    rating: '',
    score: 0,
    triggers,
  })
  const found = triggerYears([
    { overallScore: 0, yearlyRatings: [year(2031), year(2030, '桃花', '冲财库')] },
    undefined,
    { overallScore: 0, yearlyRatings: [year(2030, '驿马'), year(2029, '驿马')] },
  ])
  expect(found.map(({ year: at, desc }) => [at, desc])).toEqual([
    [2029, '可能有搬迁出行变动'],
    [2030, '桃花多、异性缘旺、冲财库'],
  ])
})

test('the elements of a chart in percent', () => {
  const told = (counts: Record<string, number>) =>
    elementShares(counts).map(({ percent, status }) => percent + status)
  expect(told({ 金: 2, 木: 0, 水: 3, 火: 1, 土: 2 })).toEqual(['25均衡', '0缺', '38偏旺', '13偏弱', '25均衡'])
  expect(told({ 金: 0 })).toEqual(Array(5).fill('0缺'))
})
