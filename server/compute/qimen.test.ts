// @vitest-environment node
import { expect, test } from 'vitest'
import { readQimenChart, readNineStars, type QimenChartAnswer } from '../../contracts/qimen/chart.ts'
import {
  readQimenGuishen,
  readQimenMinggong,
  readQimenSurface,
  readQimenYuejiang,
} from '../../contracts/qimen/layers.ts'
import { Refusal, type Call, type Compute } from '../frame/call.ts'
import { flyingStars } from '../methods/qimen/flying-stars.ts'
import { compute as calendar } from './qimen-calendar.ts'
import { compute as stages } from './qimen-changsheng.ts'
import { compute as flying } from './qimen-flying.ts'
import { compute as guishen } from './qimen-guishen.ts'
import { compute as minggong } from './qimen-minggong.ts'
import { compute as surface } from './qimen-surface.ts'
import { compute as yuejiang } from './qimen-yuejiang.ts'
import { compute as qimen } from './qimen.ts'

/** As the app gets it. */
const answer = (compute: Compute, input: Record<string, unknown>): unknown =>
  JSON.parse(JSON.stringify(compute(input, {} as Call)))

function chartOf(clock: string, more: Record<string, unknown> = {}) {
  const [year, month, day, hour, minute] = clock.split(/\D/).map(Number)
  return readQimenChart(answer(qimen, { year, month, day, hour, minute, ...more }))
}

// Articles that teach the yin plate: the pillars, the ju, 值符 and 值使 with their palaces.
const casts = [
  ['2006-05-23 19:45', '丙戌 癸巳 壬子 庚戌', '阳遁7局', '芮9', '死门8'],
  ['2014-01-22 17:16', '癸巳 乙丑 癸巳 辛酉', '阳遁5局', '', ''],
  ['2019-05-02 09:09', '己亥 戊辰 己亥 己巳', '阳遁4局', '', ''],
] as const
for (const [clock, ganzhi, ju, star, door] of casts)
  test(`the cast of ${clock}`, () => {
    const { info } = chartOf(clock)
    expect([info.ganzhi, info.ju]).toEqual([ganzhi, ju])
    if (star) expect([info.zhiFu + info.zhiFuPalace, info.zhiShi + info.zhiShiPalace]).toEqual([star, door])
  })

test('the dun turns with the minute of the solstice', () => {
  // 2026-06-21 16:24.
  expect(chartOf('2026-06-21 16:23').info.ju).toContain('阳遁')
  expect(chartOf('2026-06-21 16:25').info.ju).toContain('阴遁')
})

test('by the sun of a far city it turns at that minute too', () => {
  const [before, after] = ['14:12', '14:14'].map((time) => chartOf(`2026-06-21 ${time}`, { sunAhead: -131 }))
  expect([before!.info.ju.slice(0, 2), after!.info.ju.slice(0, 2)]).toEqual(['阳遁', '阴遁'])
})

test('a chosen ju replaces that of the moment, and nothing else', () => {
  const [own, chosen] = ['', '阴遁三局'].map((customJu) => chartOf('2006-05-23 19:45', { customJu }))
  expect(chosen!.info.ju).toBe('阴遁3局')
  expect(chosen!.info).toMatchObject({ ganzhi: own!.info.ganzhi, kongWang: '寅卯', maXing: '申' })
})

test('a 刻盘 is turned by the pillar of its ten minutes', () => {
  const { info } = chartOf('2014-01-22 17:16', { panMode: '刻盘' })
  expect(info.ganzhi.split(' ')[4]).toBe('己丑')
  expect([info.ju, info.kongWang, info.zhiFu + info.zhiFuPalace]).toEqual(['阳遁5局', '午未', '柱6'])
  // 15:11 lies in the second ke of 申, 16:47 in the eleventh.
  expect(chartOf('2014-01-22 15:11', { panMode: '刻盘' }).info.ganzhi.at(-1)).toBe('丑')
  expect(chartOf('2014-01-22 16:47', { panMode: '刻盘' }).info.ganzhi.at(-1)).toBe('戌')
})

test('the hidden stem of the centre is shown where it lodges', () => {
  expect(chartOf('2006-05-23 19:45').yinGan).toEqual({
    4: '丙',
    9: '辛',
    2: '癸乙',
    3: '丁',
    5: '',
    7: '己',
    8: '庚',
    1: '壬',
    6: '戊',
  })
})

test('growth stages of both branches of a palace', () => {
  const palaces = [6, 1, 8, 3, 4, 9, 2, 7, 5].map((id) => ({ id, stems: ['甲'] }))
  const { map } = answer(stages, { palaces }) as { map: Record<string, Record<string, string>> }
  expect([6, 1, 8, 3, 4, 9, 2, 7, 5].map((id) => map[id]!.甲)).toEqual(
    '养长生 沐浴 冠带临官 帝旺 衰病 死 墓绝 胎 '.split(' '),
  )
})

test('what ails a palace, and the two tombs of 乙', () => {
  const ids = [1, 2, 3, 4, 5, 6, 7, 8, 9]
  const palaces = ids.map((id) => ({ id, stemSky: id === 3 ? '戊' : '乙', door: id === 9 ? '休' : '生' }))
  const marks = (variant: string) =>
    readQimenSurface(answer(surface, { variant, info: { xun: '甲子旬' }, palaces }))
  const yin = marks('qimen-result')
  const where = (isMarked: (row: (typeof yin)[number]) => boolean) => yin.filter(isMarked).map(({ id }) => id)
  expect(where(({ problems }) => problems.menpo)).toEqual([1, 9])
  expect(where(({ problems }) => problems.jixing)).toEqual([3])
  expect(where(({ problems }) => problems.rumu)).toEqual([6])
  expect(where(({ showKongWang }) => showKongWang)).toEqual([6])
  const traditional = marks('qimen-chuantong-result').filter(({ problems }) => problems.rumu)
  expect(traditional.map(({ id }) => id)).toEqual([2])
  const told = readQimenSurface(answer(surface, { info: { xun: '戌亥空亡' }, palaces }))
  expect(told.filter(({ showKongWang }) => showKongWang).map(({ id }) => id)).toEqual([6])
  // Wood presses all earth, the centre too, where 飞盘 has a door.
  const wood = ids.map((id) => ({ id, stemSky: '乙', door: id % 2 ? '伤' : '杜' }))
  const pressed = readQimenSurface(answer(surface, { info: { xun: '甲子旬' }, palaces: wood }))
  expect(pressed.filter(({ problems }) => problems.menpo).map(({ id }) => id)).toEqual([2, 5, 8])
})

test('the rings, as old books and articles have them', () => {
  // A 丁 day by day: the noble sits at 亥 and the generals go forwards.
  const nobles = readQimenGuishen(answer(guishen, { dayGan: '丁', hour: 9 }))
  expect(nobles.shenMap).toMatchObject({ 亥: '贵人', 寅: '六合', 未: '太常', 酉: '太阴' })
  // The ninth month at 巳.
  const generals = readQimenYuejiang(answer(yuejiang, { monthZhi: '戌', hourZhi: '巳' }))
  expect(generals.yuejiangMap.巳).toBe('太冲')
  expect(generals.jianchuMap).toMatchObject({ 午: '除', 酉: '定', 子: '危', 卯: '开' })
  expect(generals.dihu.join('')).toBe('子卯午酉')
  // The first month at 午.
  expect(readQimenYuejiang(answer(yuejiang, { monthZhi: '寅', hourZhi: '午' })).tianmen.join('')).toBe(
    '寅辰戌',
  )
  // 丑 follows 寅 with the 中气: 冬至 2024 was on 21 December at 17:21 in Beijing, 130 minutes earlier by the sun of 乌鲁木齐.
  const general = (hour: number, minute: number, sunAhead?: number) => {
    const date = { year: 2024, month: 12, day: 21, hour, minute }
    const { currentYuejiang, jianchuMap } = readQimenYuejiang(
      answer(yuejiang, { monthZhi: '子', hourZhi: '寅', date, sunAhead }),
    )
    return currentYuejiang + jianchuMap.寅!
  }
  expect([general(4, 25), general(17, 20), general(17, 22)]).toEqual(['寅建', '寅建', '丑建'])
  expect([general(15, 10, -130), general(15, 12, -130)]).toEqual(['寅建', '丑建'])
  // The seventh lunar month, 亥 hour.
  const houses = readQimenMinggong(answer(minggong, { date: [2026, 8, 20, 21] }))
  expect(houses).toMatchObject({ current: '戌', gongMap: { 戌: '命宫', 酉: '财帛', 亥: '相貌' } })
})

test('the flying stars of an hour, and of a day', () => {
  // 阳遁, 辰 day, 寅 hour: 六白 in the centre.
  const { map } = readNineStars(flyingStars('辰', '寅', true))
  expect([5, 6, 7, 4].map((id) => map[id]!.number)).toEqual([6, 7, 8, 5])
  expect(readNineStars(answer(flying, { dayZhi: '午', isYang: false })).map[5]!.number).toBe(9)
})

test('the date line, and what can’t be answered', () => {
  const date = { year: 2024, month: 3, day: 5, hour: 9, minute: 7 }
  expect(answer(calendar, { action: 'header', date })).toMatchObject({
    dateStr: '2024年3月05日 9时07分 (正月廿五)',
    jieqiRangeDisplay: expect.stringMatching(/^雨水.*～惊蛰/),
  })
  const refused: [Compute, Record<string, unknown>][] = [
    [qimen, { year: 2026, month: 2, day: 30, hour: 1 }],
    [guishen, { dayGan: '子', hour: 1 }],
    [yuejiang, { monthZhi: '甲', hourZhi: '子' }],
    [calendar, { action: 'other' }],
  ]
  for (const [compute, input] of refused) expect(() => compute(input, {} as Call)).toThrow(Refusal)
})

test('what stands around the board comes along as it would be answered by itself', () => {
  const moment = { year: 2024, month: 12, day: 21, hour: 17, minute: 25 }
  const around = { aroundFor: 'qimen-result', sunAhead: 12 }
  const answered = answer(qimen, { ...moment, ...around }) as QimenChartAnswer & { around: object }
  const { info, palaces } = answered
  const asked = { date: moment, sunAhead: 12 }
  const [, month = '', , hour = ''] = info.ganzhi.split(' ')
  expect(answered.around).toEqual({
    surface: answer(surface, { variant: 'qimen-result', info, palaces }),
    header: answer(calendar, { action: 'header', ...asked }),
    generals: answer(yuejiang, { ...asked, monthZhi: month[1], hourZhi: hour[1] }),
  })
})
