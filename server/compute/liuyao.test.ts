// @vitest-environment node
import { expect, test } from 'vitest'
import { readLiuyaoChart, readLiuyaoCoinLine, readLiuyaoDisplay } from '../../contracts/liuyao.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute as askDisplay } from './liuyao-display.ts'
import { compute } from './liuyao.ts'

const ask = (input: Record<string, unknown>) => compute({ mode: 'paipan', ...input }, {} as Call)
const show = (data: Record<string, unknown>) => readLiuyaoDisplay(askDisplay({ data }, {} as Call)).display

const still = { yaoList: ['—', '--', '--', '--', '--', '--'], yaoMark: ['', '', '', '', '×', ''] }

test.each([
  ['one back', ['front', 'back', 'front'], '少阳', '—', ''],
  ['two backs', ['back', 'front', 'back'], '少阴', '--', ''],
  ['three backs', ['back', 'back', 'back'], '老阳', '—', '○'],
  ['no back', ['front', 'front', 'front'], '老阴', '--', '×'],
])('%s', (_, faces, label, yao, mark) => {
  const line = readLiuyaoCoinLine(compute({ mode: 'coin', faces }, {} as Call))
  expect(line).toMatchObject({ label, yao, mark, isChange: !!mark })
})

test('a cast by the moment, by numbers and by known lines', () => {
  const names = (input: Record<string, unknown>) => {
    const { benGua, bianGua } = readLiuyaoChart(ask(input))
    return [benGua.guaName, bianGua.guaName]
  }
  // 梅花易数 tells of this cast: 辰 year, twelfth month, seventeenth day, 申 hour. The page's own 乙巳 is no help here.
  const dateInfo = { year: 2025, month: 1, day: 16, hour: 16, yearZhi: '巳' }
  expect(names({ method: 'time', dateInfo, nums: null })).toEqual(['泽火革', '泽山咸'])
  expect(names({ method: 'manual', nums: [7, 1, 6] })).toEqual(['山天大畜', '地天泰'])
  expect(names({ yaoData: still })).toEqual(['地雷复', '水雷屯'])
})

test('without a day there are lines but no spirits', () => {
  expect(readLiuyaoChart(ask({ yaoData: still, dayGanZhi: '' })).liuShen).toEqual(['', '', '', '', '', ''])
  expect(readLiuyaoChart(ask({ yaoData: still, dayGanZhi: '乙卯' }))).toMatchObject({
    liuShen: ['青龙', '朱雀', '勾陈', '螣蛇', '白虎', '玄武'],
    kongWang: '子丑',
  })
})

test('the display follows the minute of the cast, not the pillars of the full hour', () => {
  // 立春 began on 2024-02-04 at 16:27.
  const dateInfo = { year: 2024, month: 2, day: 4, hour: 16 }
  const stored = {
    ...still,
    dateInfo,
    yearGanZhi: '癸卯',
    monthGanZhi: '乙丑',
    dayGanZhi: '戊戌',
    hourGanZhi: '庚申',
  }
  expect(show({ ...stored, currentMinute: '26' }).monthGanZhi).toBe('乙丑')
  expect(show({ ...stored, currentMinute: '28' })).toMatchObject({ yearGanZhi: '甲辰', monthGanZhi: '丙寅' })
})

test('an old record without a date keeps its pillars', () => {
  const yaoList = ['⚊', '--', '--', '--', '--', '--']
  const old = {
    yaoList,
    yaoMark: [],
    monthGanZhi: '戊辰',
    dayGanZhi: '乙卯',
    solarDate: '2024年4月21日',
    occupy: '求财',
  }
  expect(show(old)).toMatchObject({
    benGuaGong: '坤',
    guaXing: '一世卦',
    hasDongYao: false,
    guaShenYaoIndex: 0,
    solarDate: '2024年4月21日',
    occupy: '求财',
    kongWangDay: '子丑',
  })
})

test.each([
  ['five lines', () => ask({ yaoData: { yaoList: ['—', '—', '—', '—', '—'] } })],
  ['an unknown sign', () => ask({ yaoData: { yaoList: ['—', '—', '—', '—', '—', '?'] } })],
  [
    'a date that does not exist',
    () => ask({ method: 'time', dateInfo: { year: 2025, month: 2, day: 30, hour: 1 } }),
  ],
  ['numbers that are none', () => ask({ method: 'manual', nums: ['x', 2, 3] })],
  ['two coins', () => compute({ mode: 'coin', faces: ['front', 'back'] }, {} as Call)],
  ['a chart without a day', () => show(still)],
])('%s is refused', (_, request) => expect(request).toThrow(Refusal))

test('the board of a cast comes along as the result page would ask for it', () => {
  const shown = {
    solarDate: '2024年4月21日',
    monthGanZhi: '戊辰',
    dayGanZhi: '乙卯',
    occupy: '求财',
    method: '指定卦',
  }
  const { board, ...chart } = ask({ yaoData: still, dayGanZhi: '乙卯', shown }) as { board: unknown }
  expect(board).toEqual(askDisplay({ data: { ...chart, ...shown } }, {} as Call))
})
