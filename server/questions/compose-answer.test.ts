// @vitest-environment node
import { expect, test } from 'vitest'
import { composeAnswer, type Judgement } from './compose-answer.ts'
import { wordBeside } from '../../contracts/answer.ts'
import { readQuestion } from './question.ts'

const answer = (typed: string, judgement: Partial<Judgement>) =>
  composeAnswer(readQuestion(typed)!, { grade: 2, reasons: [], shows: 'bond', marks: [], ...judgement })

const strong = { weight: 3, says: '官星当令' }
const helped = { weight: 1, says: '贵人临身' }
const weak = { weight: -2, says: '初传落空' }

test.each([
  [
    'a yes names what speaks against it last',
    2,
    [weak, strong, helped],
    '官星当令。贵人临身。不过初传落空。',
  ],
  ['a no leaves nobody a hope', -2, [strong, weak], '初传落空。'],
  ['an open matter tells both sides', 0, [strong, weak, helped], '官星当令。贵人临身。不过初传落空。'],
  ['and its weightier one first', 0, [{ ...weak, weight: -4 }, strong], '初传落空。不过官星当令。'],
])('%s', (_, grade, reasons, told) =>
  expect(answer('这次能升职吗', { grade, reasons }).reasons.join('')).toBe(told),
)

test.each([
  ['想换个工作', null],
  ['店要不要转让', null],
  ['要不要和他分手', null],
  ['这次能升职吗', '顺'],
  ['要不要搬去深圳', '顺'],
  ['明天会下雨吗', null],
])('%s: beside a yes of the chart stands %s', (typed, word) =>
  expect(wordBeside(answer(typed, { reasons: [strong] }))).toBe(word),
)

test('two reasons about the same line name it once', () => {
  const about = '世爻子水'
  const reasons = [
    { weight: 2, about, says: '得月建生' },
    { weight: 1, about, says: '临日辰' },
    { weight: -1, about, says: '旬空' },
  ]
  expect(answer('这次能升职吗', { reasons }).reasons).toEqual([
    '世爻子水得月建生。',
    '它又临日辰。',
    '不过它旬空。',
  ])
})

test('nobody is told that it comes soon beside a date that is far', () => {
  const verdictIn = (days: number) => answer('什么时候能升职', { time: { text: '某日', days } }).verdict
  expect(verdictIn(20)).not.toBe(verdictIn(200))
  expect(verdictIn(200)).toBe(answer('什么时候能升职', { grade: 0 }).verdict)
})

test('what comes after the day that was asked for is no yes', () => {
  const castOn = { year: 2027, month: 1, day: 6 }
  const gradeIn = (days: number) =>
    answer('工资这周能要回来吗', { castOn, time: { text: '某日', days } }).grade
  expect([gradeIn(4), gradeIn(5)]).toEqual([2, 0])
})

test('nobody looks for a cat by a far date, nor waits by one for an illness that lasts', () => {
  const timeOf = (typed: string, days: number) => answer(typed, { time: { text: '某日', days } }).time
  expect([timeOf('猫跑丢了能找到吗', 20), timeOf('猫跑丢了能找到吗', 60)]).toEqual(['某日。', ''])
  expect([timeOf('感冒什么时候能好', 3), timeOf('抑郁症什么时候能好', 3)]).toEqual(['某日。', ''])
})

test.each(['老公是不是外面有人', '她有没有出轨', '老婆跟男同事走得很近正常吗'])(
  'a chart that shows only the bond accuses nobody: %s',
  (typed) => {
    for (const grade of [2, 0, -2]) expect(answer(typed, { grade }).verdict).not.toMatch(/别人|没说开/)
  },
)

test('who needs other help reads nothing of the chart', () => {
  const marks = [{ at: '干上', word: '寅' }]
  const time = { text: '明天', days: 1 }
  expect(answer('活着没意思，不想活了', { reasons: [strong], time, marks })).toMatchObject({
    grade: 0,
    reasons: [],
    time: '',
    marks: [],
    verdict: expect.stringContaining('12356') as string,
  })
})

test.each([
  ['什么时候放晴', ['快了', '还早']],
  ['雨什么时候停', ['快了', '还早']],
  ['什么时候下雨', ['还早', '快下了']],
  ['半个月不下雨了，什么时候有雨', ['还要旱几天', '快有雨了']],
])('%s: a clear sky and a wet one', (typed, told) =>
  expect([2, -2].map((grade) => answer(typed, { grade }).verdict.split('，')[0])).toEqual(told),
)
