// @vitest-environment node
import { expect, test } from 'vitest'
import { readZiweiView, type ZiweiRecastInput } from '../../contracts/ziwei/chart.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { compute } from './ziwei-view.ts'

const ask = (request: object) =>
  readZiweiView(JSON.parse(JSON.stringify(compute(request as Record<string, unknown>, {} as Call))))

const man: ZiweiRecastInput = {
  birthDate: '1990-05-12',
  birthHour: 8,
  birthMinute: 12,
  gender: 'male',
  sex: 1,
}
const cast = (input: ZiweiRecastInput) => ask({ input: { ...man, horoscopeDate: '2026-5-5', ...input } })

test('the next hour starts from the chart on the screen, across midnight and again and again', () => {
  let input: ZiweiRecastInput = { birthDate: '1990-05-12', birthHour: 20, birthMinute: 40 }
  const seen = [1, 2, 3, 4].map(() => {
    const { input: echo } = cast({ ...input, birthTimeShiftHours: 2 })
    input = echo.originalInput!
    return `${input.birthDate} ${input.birthHour}:${input.birthMinute} ${echo.birthDate} ${echo.hourZhi}`
  })
  expect(seen).toEqual([
    '1990-05-12 22:40 1990-05-12 亥',
    '1990-05-13 0:40 1990-05-13 子',
    '1990-05-13 2:40 1990-05-13 丑',
    '1990-05-13 4:40 1990-05-13 寅',
  ])
})

test('a birth told by the lunar calendar is cast again as it was entered, and becomes a solar one when moved', () => {
  // 2023 had a second 二月, whose first day was 22 March.
  const lunar = { birthDate: '2023-02-01', birthdayType: 'lunar', isLeapMonth: true } as const
  const { center, input } = cast(lunar)
  expect([center.solarDate, center.lunarDate]).toEqual(['2023-03-22', '二〇二三年闰二月初一'])
  expect(input.originalInput).toMatchObject(lunar)
  const moved = cast({ ...input.originalInput, birthTimeShiftHours: -10 }).input.originalInput
  expect(moved).toMatchObject({
    birthDate: '2023-03-21',
    birthdayType: 'solar',
    isLeapMonth: false,
    birthHour: 22,
  })
})

// 立春 came at 20:46 on the clocks of New York. By the sun of Tokyo it was 13 minutes later than by its clock.
test.each<[string, ZiweiRecastInput, string, string]>([
  [
    'before 立春 in New York',
    { birthDate: '2027-02-03', birthHour: 20, birthMinute: 30, zoneAhead: -780 },
    '20:30',
    '丙午 辛丑',
  ],
  [
    'after 立春 in New York',
    { birthDate: '2027-02-03', birthHour: 20, birthMinute: 50, zoneAhead: -780 },
    '20:50',
    '丁未 壬寅',
  ],
  [
    'by the sun of Tokyo',
    {
      birthDate: '1988-07-15',
      birthHour: 11,
      birthMinute: 20,
      zoneAhead: 60,
      trueSolarTime: true,
      longitude: 139.7,
    },
    '11:33',
    '戊辰 己未',
  ],
])('a birth %s, cast and cast again from its chart', (_, birth, clock, pillars) => {
  const first = cast(birth)
  for (const { calculationProfile, center } of [first, cast(first.input.originalInput!)]) {
    expect(calculationProfile!.calculationTime).toBe(clock)
    expect(JSON.stringify(center)).toContain(pillars)
  }
})

test('what a chart was cast from holds no day that it was read for', () => {
  expect(Object.keys(cast({ horoscopeHourIndex: 3 }).input.originalInput!).join()).not.toMatch(
    /horoscope|Shift/,
  )
})

const running: [who: string, birth: ZiweiRecastInput, on: string, decade: string, age: number][] = [
  ['a grown man', { birthDate: '1977-06-20', birthHour: 4 }, '2026-5-5', '46-55', 50],
  ['a child before its first decade', { birthDate: '2024-03-01' }, '2026-5-5', '', 3],
  ['a child that is still to be born', { birthDate: '2027-03-01' }, '2026-5-5', '', 1],
]
for (const [who, birth, on, decade, age] of running)
  test(`the board opens on the decade that is running: ${who}`, () => {
    const { display, horoscope } = cast({ ...birth, horoscopeDate: on })
    const open = display.timelineData.decadals.find(({ palaceIndex }) => palaceIndex >= 0)
    expect([open?.range, horoscope!.age!.nominalAge]).toEqual([decade, age])
    expect([open?.palaceIndex, open?.stem]).toEqual([
      horoscope!.decadal!.index,
      horoscope!.decadal!.heavenlyStem,
    ])
  })

test('somebody born more than 125 years ago has a chart, and no decade runs', () => {
  const { display, horoscope } = cast({ birthDate: '1893-12-26' })
  expect(horoscope!.decadal).toBeNull()
  expect(display.timelineData.decadals.every(({ palaceIndex }) => palaceIndex === -1)).toBe(true)
})

test('a kept chart is completed from the birth that it names, by its own rules', () => {
  const whole = cast({ birthHour: 23, dayDivide: 'current', algorithm: 'zhongzhou', clientName: '林清越' })
  const kept = { ...whole, display: undefined }
  const input = { birthDate: '1990-05-12', sex: '男', horoscopeDate: '2026-5-5' }
  expect(ask({ mode: 'saved', payload: kept, input })).toEqual(whole)
  expect(() => ask({ mode: 'saved', payload: { palaces: [] }, input })).toThrow(Refusal)
})

const refused: [why: string, input: ZiweiRecastInput][] = [
  ['no hour', { birthHour: undefined }],
  ['a day that its month lacks', { birthDate: '1990-02-30' }],
  ['a leap month that the year lacks', { birthDate: '1990-04-12', birthdayType: 'lunar', isLeapMonth: true }],
  ['true solar time without a place', { trueSolarTime: true }],
  ['neither man nor woman', { sex: undefined, gender: undefined }],
]
for (const [why, input] of refused)
  test(`no chart is made up for ${why}`, () => expect(() => cast(input)).toThrow(Refusal))

test('the months of a year name its leap month, which counts as the one before and from its 16th day as the next', () => {
  // 2025 has a leap 六月; 2025-08-08 is its 15th day and 2025-08-09 its 16th.
  const leapOn = (horoscopeDate: string) => {
    const { liuYue, liuYueDays } = cast({ horoscopeDate }).display.timelineData
    const at = liuYue.findIndex((month) => month.startsWith('闰六月'))
    return [liuYue[at], liuYueDays[at], liuYue.length]
  }
  expect([leapOn('2025-8-8'), leapOn('2025-8-9')]).toEqual([
    ['闰六月 癸未', '2025-08-08', 13],
    ['闰六月 甲申', '2025-08-09', 13],
  ])
})
