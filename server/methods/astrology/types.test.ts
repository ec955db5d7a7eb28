// @vitest-environment node
import { expect, test } from 'vitest'
import {
  astrologyChartTypes,
  readAstrologyChart,
  readAstrologyChartRequest,
  type AstrologyChartType,
} from '../../../contracts/astrology'
import { castChart } from './cast'
import { lodgeOf } from './techniques/moon-periods'

const birth = {
  date: '1990-06-15',
  time: '12:00',
  latitude: '23.0215',
  longitude: '113.1214',
  timezone: 'Asia/Shanghai',
  placeLabel: '佛山',
}
const target = { ...birth, date: '2026-01-01', placeLabel: '目标' }
const cast = (chartType: AstrologyChartType, more: object = {}) =>
  readAstrologyChart(castChart(readAstrologyChartRequest({ ...birth, target, chartType, ...more })))

/** From a general ephemeris library, for each wheel that isn't the birth itself. */
const printed: [AstrologyChartType, object, places: Record<string, string>][] = [
  ['transit', {}, { 太阳: '摩羯 10°44′' }],
  ['sky', {}, { 上升: '白羊 5°16′' }],
  ['secondary', {}, { 太阳: '巨蟹 27°41′', 月亮: '巨蟹 8°11′', 天顶: '巨蟹 7°12′', 上升: '天秤 7°13′' }],
  ['tertiary', {}, { 月亮: '白羊 15°19′' }],
  ['tertiary', { tertiaryMethod: 'sidereal' }, { 月亮: '狮子 10°21′' }],
  ['solar-arc', {}, { 太阳: '巨蟹 27°41′', 天顶: '巨蟹 7°12′' }],
  ['dwad', {}, { 月亮: '巨蟹 4°28′' }],
  ['thirteenth', {}, { 月亮: '巨蟹 14°50′' }],
  ['harmonic', { harmonic: 9 }, { 太阳: '金牛 3°56′' }],
  ['draconic', {}, { 太阳: '狮子 14°03′', 北交点: '白羊 0°00′' }],
  ['vedic', {}, { 月亮: '水瓶 16°38′' }],
]

test.each(printed)('%s %j stands where the ephemeris has it', (type, more, places) => {
  const chart = cast(type, more)
  const points = (chart.overlay ?? chart).points.map(({ label, text }) => [label, text])
  expect(Object.fromEntries(points)).toMatchObject(places)
})

test('a return is headed by its own moment and place, and not by the birth', () => {
  const sun = cast('solar-return')
  expect(sun.moment).toEqual({ date: '2026-06-15', time: '03:54', placeLabel: '目标' })
  expect(cast('lunar-return').moment).toMatchObject({ date: '2026-01-22', time: '09:55' })
  // Asked for in the very minute of a return, the next round isn't waited for.
  const again = cast('solar-return', { target: { ...target, date: '2026-06-15', time: '03:54' } })
  expect(again.moment.date).toBe('2026-06-15')
  const after = cast('solar-return', { target: { ...target, date: '2026-06-15', time: '03:56' } })
  expect(after.moment.date).toBe('2027-06-15')
})

test.each(Object.keys(astrologyChartTypes) as AstrologyChartType[])('%s says what it is', (type) => {
  const { label } = astrologyChartTypes[type]
  expect(cast(type, { harmonic: 5 })).toMatchObject({ chartType: type, chartTypeLabel: label })
})

// ---- Examples that others worked out ----

const norfolk = {
  date: '1961-07-01',
  time: '19:45',
  latitude: '52.8333',
  longitude: '0.5',
  timezone: 'Europe/London',
}

test('the twelfths of a printed birth fall into the printed signs', () => {
  const signs = cast('dwad', norfolk).planets.map(({ sign }) => sign)
  expect(signs.join('')).toBe('天秤射手狮子水瓶处女白羊射手金牛水瓶天蝎')
})

test('the moon came back over Paris at 12:08:19 of August 18, 1997', () => {
  const paris = { date: '1997-08-10', time: '00:00', latitude: '48.85', longitude: '2.35' }
  const target = { ...paris, timezone: 'Europe/Paris', placeLabel: '巴黎' }
  const { moment } = cast('lunar-return', { ...norfolk, target })
  expect(moment).toEqual({ date: '1997-08-18', time: '12:08', placeLabel: '巴黎' })
})

test('the lot of fortune by day stands where it was printed', () => {
  expect(cast('classical', norfolk).techniques.lots!.rows[0]).toMatchObject({ value: '狮子 3°47′' })
})

test('the aspects of a new moon have the printed orbs', () => {
  const pittsburgh = { latitude: '40.44062', longitude: '-79.99589', timezone: 'America/New_York' }
  const moment = { ...pittsburgh, date: '2025-11-20', time: '01:46', placeLabel: '' }
  const { aspects } = cast('sky', { target: moment, aspectMode: 'major' })
  const ofSun = aspects.filter(({ first, second }) => first === 'Sun' && second !== 'Pluto')
  expect(ofSun.map(({ label, secondLabel, orb }) => `${label}${secondLabel} ${orb.toFixed(1)}`)).toEqual([
    '合月亮 0.0',
    '合水星 0.3',
    '拱海王星 1.3',
    '冲天王星 1.3',
    '拱土星 3.0',
    '拱木星 3.2',
  ])
})

const periodAt = (chart: ReturnType<typeof cast>, technique: string) =>
  chart.techniques[technique]!.periods.find(({ active }) => active)

test('the Persian periods follow their table by day and by night', () => {
  const born = { ...norfolk, date: '1950-08-01' }
  const at = (time: string, date: string) => cast('firdaria', { ...born, time, target: { ...target, date } })
  // By day the sun's own part of its ten years lasts 1.428 years.
  const first = periodAt(at('12:00', '1951-12-01'), 'parts')
  expect(first).toMatchObject({ label: '太阳', start: '1950-08-01', end: '1952-01-05' })
  // By night: the moon to 9, Saturn to 20, Jupiter to 32. From 70 the nodes rule, and at 75 it begins again.
  const lords = ['1959-07-30', '1959-08-03', '1970-08-03', '2022-01-01', '2025-09-01'].map(
    (date) => periodAt(at('00:30', date), 'periods')!.label,
  )
  expect(lords).toEqual(['月亮', '土星', '木星', '北交点', '月亮'])
})

test('a year of life belongs to the next house and its old ruler', () => {
  const yearAt = (date: string) =>
    periodAt(cast('profection', { ...norfolk, target: { ...target, date } }), 'years')
  // At 33 it is the tenth house, at 30 the seventh; 射手 rises.
  expect(yearAt('1994-12-01')).toMatchObject({ value: '第10宫 · 处女', detail: '年主星 水星' })
  expect(yearAt('1991-08-01')).toMatchObject({ value: '第7宫 · 双子', start: '1991-07-01' })
  expect(yearAt('1991-06-30')).toMatchObject({ label: '29岁' })
})

test('the Indian chart counts from the fixed stars, and its periods from the moon', () => {
  const mumbai = { latitude: '19.076', longitude: '72.8777', timezone: 'Asia/Kolkata' }
  const rising = cast('vedic', { ...mumbai, date: '2005-03-03', time: '06:45' })
  expect(rising.axisPositions.ascendant.text).toBe('水瓶 13°56′')
  const tibet = { latitude: '29.7167', longitude: '91.6833', timezone: 'UTC' }
  const { periods } = cast('vedic', { ...tibet, date: '1935-07-06', time: '05:38' }).techniques
  // Venus had nine of her twenty years left, until August 1944.
  expect(periods!.periods.slice(0, 2)).toMatchObject([
    { label: '金星', start: '1935-07-06' },
    { label: '太阳', start: expect.stringMatching('^1944-08-0') },
  ])
  // Eleven of her years were over. Of these the sixth part, Jupiter's, ran from 10.2 to 12.8.
  const { parts } = cast('vedic', {
    ...tibet,
    date: '1935-07-06',
    time: '05:38',
    target: { ...target, date: '1936-01-01' },
  }).techniques
  expect(parts!.periods[0]).toMatchObject({ label: '木星', start: '1935-07-06', active: true })
  // A textbook: the moon in 天秤 7°35′ leaves 罗睺 16 years, 9 months and 5 days.
  expect(lodgeOf(187 + 35 / 60).yearsLeft).toBeCloseTo(16 + 9 / 12 + 5 / 360, 2)
})

test('harmonics outside 2 to 36, and lives before their birth, are refused', () => {
  for (const harmonic of [undefined, 1, 37, 9.5]) expect(() => cast('harmonic', { harmonic })).toThrow('2–36')
  for (const type of ['secondary', 'firdaria', 'profection', 'vedic'] as const)
    expect(() => cast(type, { target: { ...target, date: '1990-06-14' } })).toThrow('出生之后')
})
