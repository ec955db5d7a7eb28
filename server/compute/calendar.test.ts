import { SunPosition } from 'astronomy-engine'
import { EightChar, LunarHour, LunarSect2EightCharProvider, SolarTime } from 'tyme4ts'
import { describe, expect, test } from 'vitest'
import {
  methodReaders,
  readCalendarAnswer,
  type CalendarAction,
  type CalendarAnswers,
  type CalendarRequests,
} from '../../contracts/calendar.ts'
import { clockAhead } from '../calendar/birth-clock.ts'
import { addDays, clockMs, momentAt, type Moment } from '../calendar/moment.ts'
import { fourPillars } from '../calendar/pillars.ts'
import { termsOfYear } from '../calendar/solar-terms.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './calendar.ts'

const actions =
  'batch inputFields lunarYear month day info home travel yuejiang quji reverse dateNormalize'.split(' ')

const ask = (input: Record<string, unknown>) => compute(input, {} as Call)

/** Answers as the app gets them, checked by its own reader. */
function answerTo<A extends CalendarAction>(action: A, request: CalendarRequests[A]): CalendarAnswers[A] {
  const answer: unknown = JSON.parse(JSON.stringify(ask({ action, ...request })))
  return readCalendarAnswer(action, answer, request)
}

const call = (source: string, method: string, ...args: unknown[]) =>
  answerTo('batch', { tasks: [{ source: source as 'calendar', method, args }] }).results[0]

const moment = (text: string): Moment => momentAt(Date.parse(`${text.replace(' ', 'T')}Z`))

describe('known days', () => {
  // From printed almanacs: New Year's days, first days of leap months, and days whose pillars are well known.
  const lunarDays = [
    ['1901-02-19', 1901, 1, 1, false],
    ['1911-01-30', 1911, 1, 1, false],
    ['1949-10-01', 1949, 8, 10, false],
    ['1966-01-21', 1966, 1, 1, false],
    ['1976-09-24', 1976, 8, 1, true],
    ['1984-11-23', 1984, 10, 1, true],
    ['1985-02-20', 1985, 1, 1, false],
    ['2000-01-01', 1999, 11, 25, false],
    ['2006-08-24', 2006, 7, 1, true],
    ['2008-08-08', 2008, 7, 8, false],
    ['2014-10-24', 2014, 9, 1, true],
    ['2020-05-23', 2020, 4, 1, true],
    ['2023-03-22', 2023, 2, 1, true],
    ['2024-02-09', 2023, 12, 30, false],
    ['2025-07-25', 2025, 6, 1, true],
    ['2033-12-22', 2033, 11, 1, true],
    ['2034-02-19', 2034, 1, 1, false],
    ['2050-01-23', 2050, 1, 1, false],
    ['2099-01-21', 2099, 1, 1, false],
  ] as const
  for (const [date, lunarYear, lunarMonth, lunarDay, isLeapMonth] of lunarDays)
    test(`${date} is the ${lunarDay}th of ${isLeapMonth ? 'leap ' : ''}month ${lunarMonth}, and back`, () => {
      const [year, month, day] = date.split('-').map(Number)
      const found = call('picker', 'pickerSolarToLunar', year, month, day)
      expect(found).toMatchObject({ lunarYear, lunarMonth, lunarDay, isLeapMonth })
      const back = call('picker', 'findSolarByLunar', lunarYear, lunarMonth, lunarDay, isLeapMonth)
      expect(back).toEqual({ year, month, day })
    })

  const pillars = [
    ['1949-10-01 15:00', '己丑 癸酉 甲子 壬申'],
    ['1984-02-04 23:18', '癸亥 乙丑 己巳 甲子'],
    ['1984-02-04 23:19', '甲子 丙寅 己巳 甲子'],
    ['1990-02-04 09:00', '己巳 丁丑 庚子 辛巳'],
    ['2000-01-01 12:00', '己卯 丙子 戊午 戊午'],
    ['2008-08-08 20:00', '戊子 庚申 庚辰 丙戌'],
    ['2024-02-04 16:26', '癸卯 乙丑 戊戌 庚申'],
    ['2024-02-04 16:28', '甲辰 丙寅 戊戌 庚申'],
    ['2024-02-04 22:59', '甲辰 丙寅 戊戌 癸亥'],
    ['2024-02-04 23:00', '甲辰 丙寅 己亥 甲子'],
  ] as const
  for (const [at, expected] of pillars)
    test(`${at} has the pillars ${expected}`, () => {
      const { sizhu } = answerTo('info', { date: moment(at) })
      expect([sizhu.year, sizhu.month, sizhu.day, sizhu.hour].join(' ')).toBe(expected)
    })

  // Equinoxes, solstices and the most asked 立春 as published in universal time, to the minute.
  const published = [
    ['立春', '2018-02-03 21:28'],
    ['春分', '2000-03-20 07:35'],
    ['夏至', '2000-06-21 01:48'],
    ['秋分', '2000-09-22 17:28'],
    ['冬至', '2000-12-21 13:37'],
    ['春分', '2010-03-20 17:32'],
    ['夏至', '2010-06-21 11:28'],
    ['秋分', '2010-09-23 03:09'],
    ['冬至', '2010-12-21 23:38'],
    ['春分', '2021-03-20 09:37'],
    ['夏至', '2021-06-21 03:32'],
    ['秋分', '2021-09-22 19:21'],
    ['冬至', '2021-12-21 15:59'],
  ] as const
  for (const [name, universal] of published)
    test(`${name} of ${universal} universal time`, () => {
      const at = clockMs(moment(universal)) + 8 * 3_600_000
      const term = termsOfYear(+universal.slice(0, 4)).find((each) => each.name === name)!
      expect(term.at).toBe(at)
    })
})

test('each solar term begins when the Sun stands where it should', () => {
  for (let year = 1901; year <= 2099; year += 9)
    for (const [place, term] of termsOfYear(year).entries()) {
      const { elon } = SunPosition(new Date(term.exactAt - 8 * 3_600_000))
      const off = ((elon - (285 + place * 15) + 900) % 360) - 180
      // The Sun takes a minute for 0.0007 degrees.
      expect(Math.abs(off), `${year} ${term.name}`).toBeLessThan(0.0007)
    }
})

test('pillars agree with a second library around every term and every 23:00', () => {
  const lateZi = new LunarSect2EightCharProvider()
  const check = (at: number) => {
    const { year, month, day, hour, minute } = momentAt(at)
    // They count by the second, ours to the nearest minute.
    const theirs: LunarHour = SolarTime.fromYmdHms(year, month, day, hour, minute, 30).getLunarHour()
    const ours = (sect: 1 | 2) =>
      Object.values(fourPillars({ year, month, day, hour, minute }, sect)).join(' ')
    expect(ours(1)).toBe(theirs.getEightChar().toString())
    expect(ours(2)).toBe(lateZi.getEightChar(theirs).toString())
  }
  for (let year = 1901; year <= 2100; year += 13)
    for (const term of termsOfYear(year)) {
      check(term.at - 60_000)
      check(term.at)
      const elevenAtNight = clockMs({ ...momentAt(term.at), hour: 23, minute: 0, second: 0 })
      check(elevenAtNight - 60_000)
      check(elevenAtNight)
    }
})

test('the minute that the almanac prints for 立春 is the first of the new year', () => {
  const pillarsAt = (minute: number) => call('calendar', 'getSizhu', 2026, 2, 4, 4, minute)
  expect(pillarsAt(1)).toMatchObject({ year: '乙巳', month: '己丑' })
  expect(pillarsAt(2)).toMatchObject({ year: '丙午', month: '庚寅' })
})

test('the lunar day of a reading begins at 23:00, the one of the date pickers at midnight', () => {
  expect(call('calendar', 'getLunarMonthDay', 2024, 2, 9, 22)).toEqual({
    lunarMonth: 12,
    lunarDay: 30,
    isLeap: false,
  })
  expect(call('calendar', 'getLunarMonthDay', 2024, 2, 9, 23)).toMatchObject({ lunarMonth: 1, lunarDay: 1 })
  expect(call('picker', 'formatLunarConfirmText', 2024, 2, 9, 23, 5)).toBe(
    '农历2023年腊月三十 23时05分（公历2024年2月9日）',
  )
})

test('a date without an hour belongs to the term that begins on it', () => {
  expect(call('calendar', 'getJieQi', 2024, 2, 3)).toBe('大寒')
  expect(call('calendar', 'getJieQi', 2024, 2, 4)).toBe('立春')
  expect(call('calendar', 'getYearGanzhi', 2024, 2, 4)).toBe('甲辰')
  expect(call('calendar', 'getYearGanzhi', 2024, 2, 4, 9)).toBe('癸卯')
})

test('a leap month stands after its twin, under a key of its own', () => {
  const months = answerTo('lunarYear', { lunarYear: 2033 })
  expect(months).toHaveLength(13)
  expect(months.slice(10, 12)).toMatchObject([
    { value: 11, isLeap: false, label: '冬月' },
    { value: 11, isLeap: true, label: '闰冬月', maxDay: 29 },
  ])
  expect(new Set(months.map(({ key }) => key)).size).toBe(13)
  const days = call('picker', 'getLunarDays', 2033, 11, true) as number[]
  expect([days[0], days.at(-1), days.length]).toEqual([1, 29, 29])
})

test('the month general follows the Sun from sign to sign', () => {
  const of = (month: number, day: number, mode: 'zhongqi' | 'jieqi') =>
    answerTo('yuejiang', { date: { year: 2024, month, day }, mode })
  expect(of(2, 18, 'zhongqi')?.zhi).toBe('子')
  expect(of(2, 19, 'zhongqi')).toEqual({
    zhi: '亥',
    solarRange: '2月19日～3月20日',
    lunarRange: '正月初十～二月十一',
  })
  expect(of(2, 4, 'jieqi')?.zhi).toBe('亥')
  expect(of(12, 25, 'zhongqi')?.zhi).toBe('丑')
  // 雨水 began at 12:13.
  const at = (hour: number) =>
    answerTo('yuejiang', { date: { year: 2024, month: 2, day: 19, hour, minute: 0 }, mode: 'zhongqi' })
  expect([at(12)?.zhi, at(13)?.zhi]).toEqual(['子', '亥'])
})

test('the facts of a moment', () => {
  expect(answerTo('info', { date: moment('2024-03-05 10:30') })).toEqual({
    dateDisplay: '2024年3月5日 10:30 正月廿五巳时',
    sizhu: { year: '甲辰', month: '丁卯', day: '戊辰', hour: '丁巳' },
    jieqiRangeDisplay: '惊蛰3/5 10:23～春分3/20 11:06',
    yuejiang: '亥',
    kongWang: '戌亥',
    maXing: '寅',
  })
})

test('summer time is that of the time zone data, from 1986 to 1991 only', () => {
  const zone = new Intl.DateTimeFormat('sv-SE', {
    timeZone: 'Asia/Shanghai',
    dateStyle: 'short',
    timeStyle: 'short',
  })
  const clock = (utc: number) => zone.format(utc)
  const hour = 3_600_000
  for (let utc = Date.UTC(1985, 0, 1); utc < Date.UTC(1992, 6, 1); utc += hour) {
    const shown = moment(clock(utc))
    const isAhead = clockMs(shown) - utc === 9 * hour
    // The hour that came twice belongs to summer time.
    const isRepeated = clock(utc) === clock(utc - hour)
    if (clockAhead(shown).summer > 0 !== (isAhead || isRepeated)) expect.fail(clock(utc))
  }
})

// By the almanacs of those places.
test.each([
  ['香港', '1960-07-01 13:30', 60, 0],
  ['香港特别行政区 九龙 油尖旺区', '1990-07-01 13:30', 0, 0],
  ['台北', '1955-07-01 13:30', 60, 0],
  ['澳门', '1970-07-01 13:30', 60, 0],
  ['东京', '1988-07-01 13:30', 0, 60],
  ['日本东京', '1950-07-01 13:30', 60, 60],
  ['美国纽约', '1988-07-01 13:30', 60, -780],
  ['悉尼', '1990-01-10 13:30', 60, 120],
  ['上海市 上海城区 黄浦区', '1947-07-01 13:30', 60, 0],
  ['重庆', '1947-07-01 13:30', 0, 0],
  ['李家村', '1988-07-01 13:30', 60, 0],
  ['中国北京', '1988-07-01 13:30', 60, 0],
])('in %s the clock of %s was ahead by %i minutes, and its zone by %i', (place, at, summer, zone) =>
  expect(clockAhead(moment(at), place)).toEqual({ summer, zone }),
)

test('summer time is taken off across midnight', () => {
  const of = (at: string) => answerTo('dateNormalize', { operation: 'dst', date: moment(at) }).value
  expect(of('1988-07-01 00:20')).toMatchObject({
    ...date(1988, 6, 30),
    hour: 23,
    minute: 20,
    adjusted: true,
    ahead: 60,
  })
  expect(of('1992-07-01 00:20')).toMatchObject({
    ...date(1992, 7, 1),
    hour: 0,
    minute: 20,
    adjusted: false,
    ahead: 0,
  })
})

// Longitude and the published equation of time: -14 minutes in mid February, +16 in early November.
const sundials = [
  ['2024-02-11 12:00', 120, '2024-02-11 11:46', -14],
  ['2024-11-03 12:00', 120, '2024-11-03 12:16', 16],
  ['2024-02-11 01:30', 87.62, '2024-02-10 23:06', -144],
  ['2024-12-31 23:50', 131, '2025-01-01 00:31', 41],
] as const
for (const [at, longitude, solar, timeDiffMinutes] of sundials)
  test(`a sundial at ${longitude}° shows ${solar} at ${at}`, () => {
    const { year, month, day, hour, minute } = moment(solar)
    const { value } = answerTo('dateNormalize', { operation: 'solar', date: moment(at), longitude })
    expect(value).toEqual({ year, month, day, hour, minute, timeDiffMinutes })
  })

test('four pillars lead back to every moment that carries them', () => {
  for (const at of [
    '1801-02-04 00:00',
    '1899-07-07 23:30',
    '1949-10-01 15:00',
    '1990-02-04 09:00',
    // 立春 came at 10:14.
    '1990-02-04 10:30',
    '2024-02-04 17:00',
  ]) {
    const sizhu = answerTo('info', { date: moment(at) }).sizhu
    const theirs = new EightChar(sizhu.year, sizhu.month, sizhu.day, sizhu.hour)
      .getSolarTimes(1800, 2045)
      .map((time) => time.getYear())
    const asked = Object.fromEntries(Object.entries(sizhu).map(([name, [gan, zhi]]) => [name, { gan, zhi }]))
    const found = answerTo('reverse', {
      sizhu: asked as CalendarRequests['reverse']['sizhu'],
      startYear: 1800,
      endYear: 2045,
    })
    expect(found.map(({ year }) => year)).toEqual([...new Set(theirs)])
    for (const match of found) expect(answerTo('info', { date: match }).sizhu).toEqual(sizhu)
  }
})

const date = (year: number, month: number, day: number) => ({ year, month, day })
const refused = [
  ['a day that does not exist', { action: 'info', date: date(2023, 2, 30) }, '2023年2月没有30日'],
  ['an hour of 24', { action: 'info', date: { ...date(2023, 2, 3), hour: 24 } }, '小时'],
  ['minute 60', { action: 'info', date: { ...date(2023, 2, 3), hour: 1, minute: 60 } }, '分钟'],
  ['the year 9999', { action: 'info', date: date(9999, 2, 3) }, '年份'],
  ['a text for a month', { action: 'yuejiang', date: { year: 2023, month: 'abc', day: 1 } }, '月份'],
  ['no date at all', { action: 'yuejiang' }, '日期'],
  ['a list for a date', { action: 'info', date: [2023, 2, 3] }, '日期'],
  ['an unknown action', { action: 'constructor' }, '日历查询'],
  ['no longitude', { action: 'dateNormalize', operation: 'solar', date: date(2023, 2, 3) }, '经度'],
  ['a pillar of unequal kinds', { action: 'reverse', sizhu: { year: { gan: '甲', zhi: '丑' } } }, '年柱'],
  ['a leap month of another year', batchOf('picker', 'getLunarDays', 2024, 2, true), '没有闰二月'],
  ['an unknown method', batchOf('calendar', 'toString'), 'toString'],
  ['65 tasks', { action: 'batch', tasks: Array(65).fill(null) }, '64'],
] as const
for (const [name, input, word] of refused)
  test(`${name} is refused in words`, () => {
    expect(() => ask(input)).toThrow(Refusal)
    expect(() => ask(input)).toThrow(word)
  })

function batchOf(source: string, method: string, ...args: unknown[]) {
  return { action: 'batch', tasks: [{ source, method, args }] }
}

test('nothing that a request may hold makes the server fail', () => {
  const odd: unknown[] = [
    null,
    true,
    -1,
    0,
    1.5,
    1e21,
    '',
    'abc',
    '7',
    [],
    [[]],
    {},
    { toString: 1 },
    { year: 2024 },
  ]
  const days = [...odd, date(2024, 1, 31), { ...date(2100, 12, 31), hour: 23, minute: 59 }, date(1800, 1, 1)]
  const bodies = [
    ...actions.flatMap((action) =>
      days.map((day) => ({ action, date: day, mode: 'jieqi', operation: 'solar', longitude: 180 })),
    ),
    ...actions.flatMap((action) =>
      odd.map((value) => ({
        action,
        ...Object.fromEntries(
          ['year', 'hour', 'lunarYear', 'mode', 'operation', 'longitude', 'sizhu', 'tasks'].map((name) => [
            name,
            value,
          ]),
        ),
      })),
    ),
    ...Object.entries(methodReaders).flatMap(([source, methods]) =>
      Object.keys(methods).flatMap((method) =>
        odd.flatMap((value) => [
          batchOf(source, method, value, value, value, value),
          batchOf(source, method, 2100, 12, 31, value),
          batchOf(source, method, 1800, 1, 1, value, value),
        ]),
      ),
    ),
  ]
  for (const body of bodies)
    try {
      ask(body)
    } catch (error) {
      if (!(error instanceof Refusal)) throw new Error(JSON.stringify(body), { cause: error })
    }
})

test('a date that a wheel may stand on but no calendar has gives nothing', () => {
  expect(call('picker', 'pickerSolarToLunar', 2023, 2, 31)).toBeNull()
  expect(call('picker', 'findSolarByLunar', 2024, 2, 1, true)).toBeNull()
  expect(call('cnlunar', 'lunarToSolar', 2024, 1, 30, false)).toBeNull()
})

test('the readings of a moment follow from its month, day and hour', () => {
  // Reckoned by hand: day 戊辰 in the first lunar month, 25th, at 巳, month general 亥.
  expect(answerTo('home', { date: moment('2024-03-05 10:30') })).toMatchObject({
    sizhuData: ['甲辰', '丁卯', '戊辰', '丁巳'],
    lunarDate: '正月廿五',
    currentSolarTerm: '惊蛰',
    minggongDizhi: '戌',
    luwangResult: '建禄',
    tiangangResult: '戌',
    xiaoliurenLuogong: '空亡',
    xiaoliurenResult: '大安·大安·空亡 - 巳时',
  })
})

test('a journey reads alike on its own page and in the almanac', () => {
  const travel = answerTo('travel', { date: moment('2024-03-05 10:30') })
  // 戊 5 and 辰 5, then 丁 6 and 巳 4.
  expect(travel).toMatchObject({ ganzhiDay: '戊辰', baseNumber: 10, currentShichen: '巳' })
  expect(travel.currentResult).toMatchObject({ totalNumber: 20, timeRange: '09:00-11:00', isCurrent: true })
  // Last night's first hour isn't tonight's.
  const firstHour = (clock: string) => answerTo('travel', { date: moment(clock) }).shichenList[0]!.timeRange
  expect([firstHour('2024-03-05 10:30'), firstHour('2024-03-05 23:30')]).toEqual([
    '前夜 23:00-01:00',
    '23:00-01:00',
  ])
  const { chuxingList } = answerTo('day', { date: date(2024, 3, 5), showReligious: false })
  expect(chuxingList.map(({ zhi, totalNumber, isJi, duanyu }) => [zhi, totalNumber, isJi, duanyu])).toEqual(
    travel.shichenList.map(({ zhi, totalNumber, isJi, duanyu }) => [zhi, totalNumber, isJi, duanyu]),
  )
})

test('no hour sends anybody out on a day on which the almanac advises against journeys', () => {
  const days = Array.from({ length: 31 }, (_, at) =>
    answerTo('day', { date: date(2027, 1, at + 1), showReligious: false }),
  )
  const shunned = days.filter(({ jiText }) => jiText.split(' ').includes('出行'))
  expect(shunned.length).toBeGreaterThan(3)
  // 诸事不宜, and 余事勿取 without a word of journeys.
  const closed = [date(2026, 6, 7), date(2026, 9, 18)].map((day) =>
    answerTo('day', { date: day, showReligious: false }),
  )
  for (const { chuxingList, jiText } of [...shunned, ...closed])
    for (const { isJi, duanyu } of chuxingList)
      if (isJi) expect(duanyu, jiText).toMatch(/^.门当值，[^。]+。今天黄历不宜出行，/)
  expect(days.some(({ chuxingList }) => chuxingList.some(({ duanyu }) => duanyu.includes('早动身')))).toBe(
    true,
  )
})

test('the almanac names the gods of a day as the book has them, first those that bar it', () => {
  const godsOn = (month: number, day: number) =>
    answerTo('day', { date: date(2027, month, day), showReligious: false })
      .huangliTable.flat()
      .filter(({ label }) => /神宜/.test(label))
      .map(({ value }) => value.split(' '))
  // 五月戊午 has 月恩; the library says 月德, which 丙 has.
  expect(godsOn(6, 8)[0]).toContain('月恩')
  expect(godsOn(6, 8)[0]).not.toContain('月德')
  expect(godsOn(3, 11)[1]![0]).toBe('岁破')
  expect(godsOn(3, 20)[1]![0]).toBe('四离')
  expect(godsOn(12, 24)[1]).toEqual(['岁破', '三丧', '鬼哭', '大退'])
})

test('the lucky hours of a day follow the verse 道远几时通达，路遥何日还乡', () => {
  // 甲子. The signs with the radical 辶 are the lucky ones, from 子 on for days of 寅 and 申, and so from 申 here.
  const { shichenList } = answerTo('day', { date: date(2024, 3, 1), showReligious: false })
  expect(shichenList.filter(({ isJi }) => isJi).map(({ ganZhi }) => ganZhi)).toEqual(
    '甲子 乙丑 丁卯 庚午 壬申 癸酉'.split(' '),
  )
})

test('a month shows its festivals, terms, seasons and days off, in weeks from Monday', () => {
  const cells = answerTo('month', { date: date(2024, 2, 1), showReligious: false })
  expect(cells).toHaveLength(35)
  expect(cells.slice(0, 4)).toMatchObject([{ empty: true }, { empty: true }, { empty: true }, { day: 1 }])
  const day = (wanted: number) => cells.find((cell) => !cell.empty && cell.day === wanted)
  expect(day(4)).toMatchObject({ dayOfWeek: 0, lunarDay: '立春', solarTerm: '立春', holidayTag: '班' })
  expect(day(5)).toMatchObject({ lunarDay: '六九', fujiuReplaced: true, fujiuType: 'jiu' })
  expect(day(9)).toMatchObject({ lunarDay: '除夕', isHoliday: true, dayGanZhi: '癸卯', holidayTag: '' })
  expect(day(10)).toMatchObject({ lunarDay: '春节', dateStr: '2024-02-10', holidayTag: '休' })
  expect(day(11)).toMatchObject({ lunarDay: '初二', isHoliday: false, fujiuReplaced: false })
})

test('minor festivals show on request only', () => {
  const line = (showReligious: boolean) =>
    answerTo('month', { date: date(2024, 5, 1), showReligious }).find(
      (cell) => !cell.empty && cell.day === 15,
    )
  expect(line(false)).toMatchObject({ lunarDay: '初八', isHoliday: false })
  expect(line(true)).toMatchObject({ lunarDay: '浴佛节', isHoliday: true })
})

test('every month and almanac day from 1901 to 2100 can be shown', () => {
  for (let year = 1901; year <= 2100; year++)
    for (const month of [1, 2, 7, 12]) {
      answerTo('month', { date: date(year, month, 1), showReligious: true })
      if (year % 20 === 0) answerTo('day', { date: date(year, month, 9), showReligious: true })
    }
})

test('the almanac counts the days since a term, and to the next one', () => {
  const { jieqi } = answerTo('day', { date: date(2024, 2, 10), showReligious: false })
  expect(jieqi).toMatchObject([
    { name: '立春', dayOffset: 6, dayText: '已过6天', exactTime: '2024年2月4日 16:27' },
    { name: '雨水', dayOffset: -9, dayText: '还有9天', exactTime: '2024年2月19日 12:13' },
  ])
})

test('sixty days in a row have sixty readings of their own', () => {
  const readings = Array.from({ length: 60 }, (_, at) =>
    answerTo('quji', { date: addDays(date(2024, 3, 1), at), contentVersion: 'quji-v1' }),
  )
  expect(new Set(readings.map(({ explanation }) => explanation.split('\n')[0])).size).toBe(60)
})
