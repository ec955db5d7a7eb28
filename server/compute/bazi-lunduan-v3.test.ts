// @vitest-environment node
import { describe, expect, test } from 'vitest'
import { readLunduanV3, type LunduanAnswer } from '../../contracts/bazi/lunduan.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { castBazi } from '../methods/bazi/cast.ts'
import { baziChart } from '../methods/bazi/chart.ts'
import { routes } from '../rest/judgement.ts'
import { compute } from './bazi-lunduan-v3.ts'

const call = {} as Call
const now = { year: 2026, month: 6, day: 1, hour: 12, minute: 0 }

/** The body as the result page sends it. */
function chartOf(date: string, gender: 1 | 2, { unknownHour = false, at = now } = {}) {
  const [year, month, day, hour] = date.split(/\D/).map(Number) as [number, number, number, number]
  const cast = castBazi({ year, month, day, hour, minute: 0 }, gender, 1, unknownHour, at)
  const { basic, daYun, currentYear } = baziChart(cast)
  return { basic, gender, daYun, nowYear: currentYear }
}

const reading = (body: object) => readLunduanV3(compute(body as Record<string, unknown>, call))
const judgement = (body: object) =>
  routes[0]!.handle({ body: body as Record<string, unknown> } as Call) as LunduanAnswer

describe('a woman born on 2000-01-09 at four', () => {
  const chart = chartOf('2000-01-09 04', 2)

  test('meets these events until 2070', () => {
    const { candidates, periodCount } = judgement(chart).yingqiCombo
    expect(periodCount).toBe(10)
    expect(
      candidates.filter(({ year }) => year <= 2070).map(({ year, age, event }) => [year, age, event]),
    ).toEqual([
      [2026, 28, '破财'],
      [2037, 39, '破财'],
      [2056, 58, '岁运交争'],
      [2063, 65, '岁运并临'],
      [2063, 65, '提纲双冲'],
      [2070, 72, '岁运交争'],
    ])
    // The page shows no event that rests on a single fact.
    expect(candidates.every(({ matches }) => matches[0]!.evidence.length >= 2)).toBe(true)
  })

  test('earns most between 30 and 39', () => {
    expect(judgement(chart).overview.wealthLevel.peakTiming).toMatchObject({
      status: 'ready',
      periods: [{ pillar: '庚辰', startAge: 30, endAge: 39, startYear: 2028, endYear: 2037 }],
    })
  })

  test('reads the years around this one, and the luck period that the chart marks', () => {
    const { liunian, currentDayun, currentYunLine, judgement: found } = reading(chart)
    expect(liunian.map(({ year, pillar }) => year + pillar)).toEqual([
      '2024甲辰',
      '2025乙巳',
      '2026丙午',
      '2027丁未',
      '2028戊申',
    ])
    expect(currentDayun).toBe('己卯')
    expect(currentYunLine).toBe('现行己卯大运（2018–2027年）：平，前五年有进展，后五年放慢，及早留余地。')
    expect(found.yongshen).toMatchObject({ yong: '金', xi: ['土'], ji: ['火'], chou: '木' })
  })

  test('is in the same period on the day of its change as on the chart', () => {
    // Her luck changes late in 2028; until then the chart marks 己卯.
    const early = chartOf('2000-01-09 04', 2, { at: { ...now, year: 2028, month: 3 } })
    const marked = early.daYun.find(({ isCurrent }) => isCurrent)!
    expect(reading(early).currentDayun).toBe(marked.pillar)
  })
})

/** 三命通会, 论太岁: 甲 against a year of 戊 is helped by 庚, which holds 甲, and by 癸, which combines with 戊. */
const yearLords = [
  ['nobody helps', '甲寅 丙寅 甲子 甲子', 'xiong'],
  ['庚 alone', '庚寅 丙寅 甲子 甲子', 'zhong'],
  ['庚 and 癸', '庚寅 丙寅 甲子 癸酉', 'ji'],
] as const
for (const [name, pillars, tone] of yearLords)
  test(`a day that offends the year's lord: ${name}`, () => {
    const [yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi] = pillars.replaceAll(
      ' ',
      '',
    )
    const basic = { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi }
    // 2028 is 戊申.
    const [signal] = reading({ basic, gender: 1, daYun: [], nowYear: 2028 }).liunian[2]!.signals
    expect(signal).toMatchObject({ tone })
    expect(signal!.basis).toContain('日犯岁君')
  })

test('without an hour there is no luck, and all else is told', () => {
  const chart = chartOf('1990-06-15 12', 1, { unknownHour: true })
  const { dayun, currentYunLine, summary, liunian } = reading(chart)
  expect([dayun, currentYunLine]).toEqual([[], ''])
  expect(summary).toHaveLength(3)
  expect(liunian).toHaveLength(5)
  expect(judgement(chart).yingqiCombo.candidates).toEqual([])
})

test('a small child hears nothing of money, love and work, nor of years before its birth', () => {
  const { liunian, dayun } = reading(chartOf('2025-07-15 12', 2))
  expect(liunian.map(({ year }) => year)).toEqual([2025, 2026, 2027, 2028])
  const childhood = JSON.stringify([liunian, dayun.filter(({ startAge }) => startAge < 10)])
  expect(childhood).not.toMatch(/收入|感情|开销|上级|合同|工作/)
})

test('neighbouring decades and years turn on different things, each by its own star', () => {
  for (const birth of ['1946-07-15 12', '1990-05-12 08', '2018-07-15 12']) {
    const { dayun, liunian } = reading(chartOf(birth, 1))
    for (const told of [dayun.map(({ text }) => text), liunian.map(({ focus }) => focus)]) {
      const turnsOn = told.map((text) => text.split('，')[0])
      expect(turnsOn.filter((each, at) => each === turnsOn[at - 1])).toEqual([])
    }
  }
})

test.each([
  ['a child', '2018-07-15 12', [/^现在就看得出/, /将来|日后|以后/]],
  ['a woman of forty', '1986-07-15 12', [/^(?!现在|如今)/, /^(?!.*(?:将来|日后|当年))/]],
  ['a woman of eighty', '1946-07-15 12', [/^如今/, /当年|那些年|一路走来/]],
] as const)('work and marriage are told to %s from today on', (_, birth, [first, others]) => {
  const { sections } = reading(chartOf(birth, 2))
  for (const theme of ['career', 'marriage']) {
    const [now, ...told] = sections.find(({ key }) => key === theme)!.items.map(({ text }) => text)
    expect(now).toMatch(first)
    expect(told.join('')).toMatch(others)
  }
})

test('nobody’s best time is the last year of a childhood, or an office at eighty', () => {
  // The luck of this man changes at 9, 19 and so on; his best pillars are the first and the last ones.
  const { wealthLevel, careerHeight } = judgement(chartOf('1990-05-12 08', 1)).overview
  for (const { startAge, endAge } of [...wealthLevel.peakTiming.periods, ...careerHeight.peakTiming.periods])
    expect(endAge - startAge).toBeGreaterThanOrEqual(4)
  for (const { startAge } of careerHeight.peakTiming.periods) expect(startAge).toBeLessThan(65)
})

const laterYears = [
  ['nobody is told what comes at a hundred', '1990-05-06 08', 60, 90],
  ['who is ninety already has years ahead too', '1937-01-09 06', 90, 100],
] as const
for (const [name, birth, from, to] of laterYears)
  test(name, () => {
    const { candidates } = judgement(chartOf(birth, 1)).yingqiCombo
    const oldest = Math.max(...candidates.map(({ age }) => Number(age)))
    expect(oldest).toBeGreaterThan(from)
    expect(oldest).toBeLessThanOrEqual(to)
    expect(candidates.filter(({ event, age }) => event === '升迁' && Number(age) > 65)).toEqual([])
  })

test('a special pattern is never called broken', () => {
  // 戊癸化火, whose common pattern would be 伤官 with an officer.
  const basic = {
    yearGan: '甲',
    yearZhi: '戌',
    monthGan: '甲',
    monthZhi: '寅',
    dayGan: '癸',
    dayZhi: '巳',
    timeGan: '戊',
    timeZhi: '午',
  }
  const { special, geju } = reading({ basic, gender: 1 }).judgement
  expect(special!.name).toBe('从势格')
  expect(geju).toMatchObject({ grade: '成格', bad: [] })
})

test('refuses pillars that do not exist, and luck periods without end', () => {
  const chart = chartOf('1990-06-15 12', 1)
  expect(() => reading({ ...chart, basic: { ...chart.basic, dayZhi: '' } })).toThrow(Refusal)
  expect(() => reading({ ...chart, daYun: [{ ...chart.daYun[1], endYear: 9_000_000 }] })).toThrow(Refusal)
})

test('the judgement stays small enough to be kept with the chart', () => {
  for (const [date, gender] of [
    ['1961-08-04 19', 1],
    ['1984-02-05 23', 2],
    ['2010-12-31 00', 1],
  ] as const)
    expect(JSON.stringify(judgement(chartOf(date, gender))).length).toBeLessThan(30_000)
})
