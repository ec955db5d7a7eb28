// @vitest-environment node
import { expect, test } from 'vitest'
import { castMeihua, linesOf } from './cast.ts'
import { countOf, setUp } from './chart.ts'

const at = (year: number, month: number, day: number, hour: number) => ({ year, month, day, hour, minute: 0 })
const cast = (input: Record<string, unknown>) => {
  const { upperGua, lowerGua, dongYao } = castMeihua(input)
  return [upperGua, lowerGua, dongYao]
}

// The plum blossoms and the peonies of 梅花易数.
test.each([
  [at(2025, 1, 16, 16), [2, 3, 1], '泽火革', '坎宫', '天风姤', '泽山咸', '用克体', ['体卦', '用卦']],
  [at(2025, 4, 13, 6), [1, 5, 5], '天风姤', '乾宫', '乾为天', '火风鼎', '用克体', ['用卦', '体卦']],
])('a famous cast by the moment %j', (moment, numbers, name, palace, course, changed, relation, halves) => {
  expect(cast({ action: 'time', ...moment })).toEqual(numbers)
  const [upperGua, lowerGua, dongYao] = numbers as [number, number, number]
  const answer = setUp(linesOf({ upperGua, lowerGua, dongYao }), moment, '')
  expect([answer.benGua.fullName, answer.benGua.palace]).toEqual([name, palace])
  expect([answer.huGua.fullName, answer.bianGua.fullName]).toEqual([course, changed])
  expect(answer.tiYongJiedu!.relation).toBe(relation)
  expect([answer.upperTiYongLabel, answer.lowerTiYongLabel]).toEqual(halves)
})

test('a hexagram is drawn from the bottom up, with its moving line', () => {
  const { yao1, yao2, yao6 } = setUp(
    linesOf({ upperGua: 1, lowerGua: 5, dongYao: 2 }),
    at(2025, 4, 13, 6),
    '',
  ).benGua
  // 天风姤 has yin at the bottom only.
  expect([yao1, yao2, yao6]).toEqual([
    { type: 'yin', dong: false },
    { type: 'yang', dong: true },
    { type: 'yang', dong: false },
  ])
})

test.each([
  ['716', [7, 1, 6]],
  ['71', [7, 1, 2]],
  ['6 10 3', [6, 2, 3]],
  ['6，10。3', [6, 2, 3]],
  ['007', [8, 8, 1]],
  ['7', null],
  ['1234', null],
  ['6 10 3 4', null],
  ['6 1000', null],
  ['abc', null],
])('the numbers %j', (numbers, expected) => {
  const read = () => cast({ action: 'number', numbers })
  if (expected) expect(read()).toEqual(expected)
  else expect(read).toThrow('请报2-3个数')
})

test('a name is cast by its strokes as written today', () =>
  expect(castMeihua({ action: 'name', name: '天地人' })).toEqual({
    upperGua: 4,
    lowerGua: 8,
    dongYao: 6,
    strokes: [4, 6, 2],
    total: 12,
    missing: [],
  }))

// Published examples.
test.each([
  ['泰, line 5', { upperGua: 8, lowerGua: 1, dongYao: 5 }, 10634],
  ['革, line 1', { upperGua: 2, lowerGua: 3, dongYao: 1 }, 6150],
])('策 of %s', (_, numbers, count) => expect(countOf(linesOf(numbers))).toBe(count))

test('the reading follows the matter, and the month that begins within the day', () => {
  const read = (matter: string, hour = 12) =>
    setUp(linesOf({ upperGua: 1, lowerGua: 5, dongYao: 5 }), at(2025, 4, 4, hour), matter)
  const chapters = ['问财运', '问婚姻', '问合作交易', '问事']
  expect(
    ['生意如何', '我和他能结婚吗', '老房子能卖掉吗', ''].map(
      (matter) => read(matter).cankaoJiedu!.sections.find(({ key }) => key === 'matter')!.title,
    ),
  ).toEqual(chapters)
  // 清明 began at 20:48: wood is in season before, and no longer after.
  const ownVigour = (hour: number) => read('', hour).tiYongJiedu!.parts[0]!.text
  expect(ownVigour(20)).toContain('卯月当令')
  expect(ownVigour(21)).toContain('辰月气势平平')
})
