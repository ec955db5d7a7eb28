// @vitest-environment node
import { expect, test } from 'vitest'
import { composeAnswer } from '../questions/compose-answer'
import { readQuestion } from '../questions/question'
import { castCharts } from './charts'
import { sayAnswer } from './say-answer'
import { judgeTogether } from './verdict'

const chart = (grade: number | undefined, at: number) => ({
  key: `${at}`,
  name: `盘${at}`,
  ok: true,
  brief: '',
  reason: `理由${at}`,
  ...(grade === undefined ? {} : { grade }),
})

test.each([
  [
    '钥匙找得到吗',
    [1, 1, 0, -1, 2, 0],
    '找得到：六盘里三盘这么说，一盘说眼下找不到，两盘持平',
    '助力在盘4：理由4',
  ],
  // A small lead only leans, and as much for it as against it is no answer.
  [
    '这份工作要不要接',
    [1, 0, 1, -1, 0, 0],
    '偏向可以接：六盘里两盘这么说，一盘说先别接，三盘持平',
    '助力在盘0：理由0',
  ],
  [
    '这份工作要不要接',
    [2, -2, -1, 1],
    '各盘说法不一：四盘里两盘说可以接，两盘说先别接',
    '助力在盘0：理由0阻力在盘1：理由1',
  ],
  ['明天会下雨吗', [-1, -2], '有雨：两盘都这么说', '盘1：理由1'],
  // The page counts the lot, which has no vote, among its charts.
  ['明天会下雨吗', [-1, -2, undefined], '有雨：三盘里两盘这么说', '盘1：理由1'],
  ['钥匙找得到吗', [undefined, undefined], '', ''],
])('%s, with the grades %j', (question, grades, verdict, reason) => {
  expect(judgeTogether(question, grades.map(chart))).toMatchObject({ verdict, reason })
})

test.each([
  [0, /官星当令。不过初传落空。$/],
  [2, /^官星当令。$/],
])('a chart of grade %i tells both sides only where it is open', (grade, told) => {
  const reasons = [
    { weight: 3, says: '官星当令' },
    { weight: -2, says: '初传落空' },
  ]
  const question = readQuestion('这次能升职吗')!
  expect(sayAnswer(composeAnswer(question, { grade, reasons, shows: 'bond', marks: [] })).reason).toMatch(
    told,
  )
})

test('what the charts say of a bond accuses nobody', () => {
  for (const grade of [1, 0, -1])
    expect(judgeTogether('他是不是出轨了', [chart(grade, 0)]).verdict).not.toMatch(/别人|没说开/)
})

test('who needs other help gets it alone', () => {
  const { verdict, reason, briefs } = judgeTogether('孩子走丢了怎么办', [0, 2].map(chart))
  expect(verdict).toMatch(/110/)
  expect([reason, ...briefs.map(({ grade }) => grade)]).toEqual(['', undefined, undefined])
})

test('other words for the same question change no vote', () => {
  const votes = (question: string, day: number) =>
    castCharts({ moment: { year: 2027, month: 1, day, hour: day % 24, minute: 5 }, question, isMale: true })
      // Coins fall anew for each question.
      .briefs.filter(({ key }) => key !== 'liuyao')
      .map(({ grade }) => grade)
  for (let day = 1; day <= 31; day += 1)
    expect(votes('我这次面试能过吗', day)).toEqual(votes('这次面试能过吗', day))
})

test('all charts but the lot have a vote and a reason that its tag does not say already', () => {
  const moment = { year: 2027, month: 1, day: 31, hour: 9, minute: 5, second: 0 }
  const { briefs } = castCharts({ moment, question: '我的钥匙还找得回来吗', isMale: true })
  const judged = judgeTogether('我的钥匙还找得回来吗', briefs)
  const voting = judged.briefs.filter(({ key }) => key !== 'zhuge')
  expect(voting).toHaveLength(5)
  for (const { verdict, reason } of voting) {
    expect(verdict).toMatch(/找|持平/)
    expect(reason).toBeTruthy()
    expect(reason).not.toContain(verdict)
  }
})
