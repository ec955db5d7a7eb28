// @vitest-environment node
import { expect, test } from 'vitest'
import { readTiebanCalibration, readTiebanResult } from '../../contracts/tieban.ts'
import { compute } from './tieban-view.ts'

const ask = (input: object) => compute(input as never, {} as never)

const chartOf = (birthParts: number[], gender: string, timeOption = 'beijing', date = '2027-1-1') =>
  readTiebanResult(ask({ action: 'result', params: { birthParts, gender, timeOption }, clock: { date } }))

// Sums and trigrams were counted apart from this code, by the rules as articles print them.
test.each([
  ['a man before 立春', [1990, 1, 15, 8, 30], '男', '己巳 丁丑 庚辰 庚辰', 44, 32, '地火明夷', '天地否'],
  ['a woman of that hour', [1990, 1, 15, 8, 30], '女', '己巳 丁丑 庚辰 庚辰', 44, 32, '火地晋', '雷火丰'],
  [
    'a summer with its hour taken off',
    [1988, 7, 1, 11, 30],
    '女',
    '戊辰 戊午 丁巳 丙午',
    35,
    24,
    '风水涣',
    '泽风大过',
  ],
  ['the same by the clock', [1986, 8, 10, 22, 30], '男', '丙寅 丙申 丙戌 己亥', 27, 52, '坤为地', '雷地豫'],
  ['minutes before 立春', [2000, 2, 4, 20, 0], '男', '己卯 丁丑 壬辰 庚戌', 37, 44, '风地观', '地山谦'],
  ['minutes after it', [2000, 2, 4, 21, 0], '男', '庚辰 戊寅 壬辰 辛亥', 18, 44, '山风蛊', '巽为风'],
  [
    'half an hour before midnight',
    [1977, 6, 20, 23, 30],
    '男',
    '丁巳 丙午 己酉 甲子',
    40,
    28,
    '山地剥',
    '坤为地',
  ],
  ['after midnight', [1977, 6, 21, 0, 10], '女', '丁巳 丙午 己酉 甲子', 40, 28, '艮为山', '地山谦'],
  [
    'a rest of 12 as it stands',
    [1954, 12, 22, 5, 0],
    '男',
    '甲午 丙子 壬子 癸卯',
    12,
    44,
    '地风升',
    '水地比',
  ],
  ['a rest of 20', [2024, 4, 8, 12, 0], '女', '甲辰 戊辰 壬寅 丙午', 21, 50, '地水师', '泽地萃'],
  ['a five, lodged', [1936, 10, 30, 16, 0], '男', '丙子 戊戌 乙酉 甲申', 25, 40, '山水蒙', '水火既济'],
  ['a leap day', [1984, 2, 29, 2, 0], '男', '甲子 丙寅 癸巳 癸丑', 16, 44, '天风姤', '水天需'],
] as const)('%s', (_, birth, gender, pillars, sky, earth, natal, later) => {
  const { input, tianDiShu, xiantian, houtian } = chartOf([...birth], gender).result
  expect(Object.values(input).join(' ')).toBe(pillars)
  expect([tianDiShu.sky, tianDiShu.earth]).toEqual([String(sky), String(earth)])
  expect([xiantian!.name, houtian!.name]).toEqual([natal, later])
})

test('with 早晚子时 the hour before midnight keeps its day', () => {
  const { input, xiantian, birth } = chartOf([1977, 6, 20, 23, 30], '男', 'early').result
  expect([input.dayGZ, input.hourGZ, xiantian!.name]).toEqual(['戊申', '甲子', '山泽损'])
  expect(birth.lunarText).toBe('农历1977年五月初四')
})

test('by the sun of 乌鲁木齐 the year begins with 立春 too, when its sundials show 18:17', () => {
  const yearAt = (minute: number) => {
    const birthParts = [2000, 2, 4, 18, minute]
    const params = { birthParts, gender: '男', timeOption: 'true', cityLongitude: 87.6 }
    return readTiebanResult(ask({ action: 'result', params, clock: {} })).result.input.yearGZ
  }
  expect([yearAt(10), yearAt(20)]).toEqual(['己卯', '庚辰'])
})

test('people get older with the lunar year', () => {
  const ageOn = (date: string) => chartOf([1990, 1, 15, 8, 30], '男', 'beijing', date).result.age
  expect([ageOn('2027-2-5'), ageOn('2027-2-6'), ageOn('1980-1-1')]).toEqual([38, 39, null])
})

test('what no book tells is left out, and the text to take away says so', () => {
  const { result, projection } = chartOf([1990, 1, 15, 8, 30], '男')
  expect([result.liuqinGua, result.xingyunGua, result.kefen]).toEqual([null, null, null])
  for (const told of [result.disclaimer, '地火明夷', '43–51 岁'])
    expect(projection.exportText).toContain(told)
})

test.each([
  ['23:00', 1, '子'],
  ['00:59', 8, '子'],
  ['08:30', 7, '辰'],
  ['09:00', 1, '巳'],
])('at %s begins or runs 刻 %i of %s', (time, ke, branch) => {
  const ctx = { rawParams: { birthTime: `1990-01-15 ${time}`, fatherBranch: '午' } }
  const { calibration, birth, father } = readTiebanCalibration(
    ask({ action: 'calibration', ctx }),
  ).calibrationGuide
  expect([calibration.chosenKe, birth.timePillar[1]]).toEqual([ke, branch])
  expect(father.options.filter(({ selected }) => selected)).toMatchObject([{ zodiac: '马', number: '7' }])
})

test('a birth that nobody gave is refused', () => {
  for (const params of [
    {},
    { birthParts: [null, null, null, null, null] },
    { birthParts: [1990, 2, 30, 8, 0] },
  ])
    expect(() => ask({ action: 'result', params })).toThrow('出生时间')
})
