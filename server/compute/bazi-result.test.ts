// @vitest-environment node
import {
  ChildLimit,
  EightChar,
  Gender,
  HeavenStem,
  LunarSect2EightCharProvider,
  SolarTime,
  type SixtyCycle,
} from 'tyme4ts'
import { describe, expect, test } from 'vitest'
import {
  readBaziAnswer,
  type BaziChartAnswer,
  type BaziChartRequest,
  type ClockParts,
} from '../../contracts/bazi/chart.ts'
import { baziReport } from '../methods/bazi/report.ts'
import { starMarks } from '../methods/bazi/star-marks.ts'
import { normalizeDate } from '../calendar/clock-time.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { ziweiView } from '../methods/ziwei/view.ts'
import { compute } from './bazi-result.ts'

const clock = (text: string) => text.split(/\D/).map(Number) as ClockParts

/** The answer as the app gets it. */
function chartOf(birth: string, more: Partial<BaziChartRequest> = {}): BaziChartAnswer {
  const request = {
    birth: clock(birth),
    now: clock('2026-08-08 12:00'),
    timeZone: 'Asia/Shanghai',
    gender: 1,
    sect: 1,
    unknownHour: false,
    ...more,
  }
  const answer: unknown = JSON.parse(JSON.stringify(compute({ ...request }, {} as Call)))
  return readBaziAnswer(request, answer) as BaziChartAnswer
}

const births = [
  ['1901-01-01 00:30', 'the first hour of the century'],
  ['1903-10-09 11:20', 'after 寒露'],
  ['1911-10-10 20:00', 'an evening'],
  ['1912-02-18 23:30', 'late 子 on a New Year’s day'],
  ['1920-02-29 06:00', 'a leap day'],
  ['1927-03-06 18:49', 'before 惊蛰'],
  ['1936-12-07 02:41', 'before 大雪'],
  ['1942-06-06 13:31', '芒种'],
  ['1949-10-01 15:00', 'before 1970'],
  ['1955-02-24 19:15', 'before 1970'],
  ['1961-07-10 23:59', 'the last minute of a day'],
  ['1969-12-31 23:59', 'the last minute before 1970'],
  ['1970-01-01 08:00', 'the timestamp 0 in China'],
  ['1976-09-09 00:10', 'the early 子 hour'],
  ['1984-02-04 23:18', 'a minute before 立春'],
  ['1984-02-04 23:19', 'a minute after 立春'],
  ['1986-05-04 01:30', 'the last hour before the first summer time'],
  ['1988-07-15 09:30', 'summer time, set back'],
  ['1990-02-04 09:00', 'the day of 立春, in the old year'],
  ['1990-02-04 11:00', 'the day of 立春, in the new year'],
  ['1991-08-08 08:38', 'a minute after 立秋'],
  ['1995-08-31 12:00', 'a leap month'],
  ['1999-12-31 23:00', 'the first minute of 子'],
  ['2000-02-29 22:59', 'the last minute of 亥'],
  ['2008-08-08 20:08', 'an evening'],
  ['2012-12-21 19:12', 'the winter solstice'],
  ['2020-05-23 05:05', 'the first day of a leap month'],
  ['2024-02-04 16:26', 'a minute before 立春'],
  ['2024-02-04 16:28', 'a minute after 立春'],
  ['2033-12-22 00:59', 'the last minute of 子'],
  ['2050-06-05 17:55', 'around 芒种'],
  ['2077-03-05 03:03', 'around 惊蛰'],
  ['2099-12-31 23:30', 'the end of the century'],
] as const

describe('agrees with a second library', () => {
  const lateZi = new LunarSect2EightCharProvider()
  for (const [birth, what] of births)
    test(`${birth}, ${what}`, () => {
      const solar = SolarTime.fromYmdHms(...clock(birth), 0)
      for (const sect of [1, 2])
        for (const gender of [1, 2]) {
          const chart = chartOf(birth, { sect, gender })
          const hour = solar.getLunarHour()
          expect(pillarsOf(chart)).toEqual(
            theirPillars(sect === 1 ? hour.getEightChar() : lateZi.getEightChar(hour)),
          )
          const theirs = ChildLimit.fromSolarTime(solar, gender === 1 ? Gender.MAN : Gender.WOMAN)
          expect(luckOf(chart)).toEqual(theirLuck(theirs))
        }
    })

  function pillarsOf(chart: BaziChartAnswer) {
    const { basic, specialPillars: special } = chart
    const row = (name: 'year' | 'month' | 'day' | 'time') => ({
      pillar: basic[`${name}Gan`] + basic[`${name}Zhi`],
      god: chart.shiShen[name].ganSimple,
      hidden: chart.hiddenGan[name].map(({ gan }) => gan),
      sound: chart.naYin[name],
      stage: chart.changSheng[name],
      ownStage: chart.ziZuo[name],
      void: chart.kongWang[name],
    })
    return [
      row('year'),
      row('month'),
      row('day'),
      row('time'),
      special.taiYuan,
      special.mingGong,
      special.shenGong,
    ]
  }

  function theirPillars(eight: EightChar) {
    const self = eight.getDay().getHeavenStem()
    const row = (pillar: SixtyCycle, isDay = false) => {
      const stem: HeavenStem = pillar.getHeavenStem()
      const branch = pillar.getEarthBranch()
      return {
        pillar: pillar.getName(),
        god: isDay ? '日元' : self.getTenStar(stem).getName(),
        hidden: branch.getHideHeavenStems().map((each) => each.getName()),
        sound: pillar.getSound().getName(),
        stage: self.getTerrain(branch).getName(),
        ownStage: stem.getTerrain(branch).getName(),
        void: pillar.getExtraEarthBranches().join(''),
      }
    }
    return [
      row(eight.getYear()),
      row(eight.getMonth()),
      row(eight.getDay(), true),
      row(eight.getHour()),
      eight.getFetalOrigin().getName(),
      eight.getOwnSign().getName(),
      eight.getBodySign().getName(),
    ]
  }

  function luckOf({ qiYun, qiYunMonth, qiYunDay, daYun }: BaziChartAnswer) {
    return {
      after: [qiYun.startYear, qiYun.startMonth, qiYun.startDay],
      date: [Number(qiYunMonth), Number(qiYunDay)],
      periods: daYun
        .filter(({ isTongxian }) => !isTongxian)
        .map(({ pillar, startYear, endYear, startAge }) => [pillar, startYear, endYear, startAge]),
    }
  }

  function theirLuck(limit: ChildLimit) {
    const end = limit.getEndTime()
    const first = limit.getStartDecadeFortune()
    // There ages change on 1 January.
    const lunarYear = limit.getStartTime().getSolarDay().getLunarDay().getYear()
    return {
      after: [limit.getYearCount(), limit.getMonthCount(), limit.getDayCount()],
      date: [end.getMonth(), end.getDay()],
      periods: Array.from({ length: 10 }, (_, at) => {
        const fortune = first.next(at)
        const startYear = end.getYear() + at * 10
        return [fortune.getName(), startYear, startYear + 9, startYear - lunarYear + 1]
      }),
    }
  }
})

// New Year fell on 1990-01-27 and on 1991-02-15, eleven days after 立春.
test.each([
  ['1990-01-15 10:00', 38],
  ['1990-01-27 10:00', 37],
  ['1991-02-10 10:00', 37],
  ['1991-02-15 10:00', 36],
])('whoever was born on %s is %i in 2026, wherever his age is told', (birth, age) => {
  const { currentLiunian, currentDayun, jiuxingResult, tuiyunData } = chartOf(birth)
  const inPeriod = currentDayun!.startAge + 2026 - currentDayun!.startYear
  const [date, clock] = birth.split(' ') as [string, string]
  const born = { birthDate: date, birthHour: Number(clock.slice(0, 2)), sex: 1 }
  const { horoscope } = ziweiView({ ...born, horoscopeDate: '2026-08-08' })
  const told = [currentLiunian, jiuxingResult, tuiyunData].map((each) => each!.age)
  expect([...told, inPeriod, horoscope!.age!.nominalAge]).toEqual(Array.from({ length: 5 }, () => age))
})

test('a clock in 乌鲁木齐 in the summer of 1990 is three and a quarter hours ahead of the sun', () => {
  const at = { year: 1990, month: 7, day: 1, hour: 12, minute: 0 }
  const standard = normalizeDate({ operation: 'dst', date: at }).value
  const { year, month, day, hour, minute } = normalizeDate({
    operation: 'solar',
    date: standard,
    longitude: 87.62,
  }).value as typeof at
  // 11:00 of standard time, less 129.5 minutes for the longitude and 3.8 for the equation of time.
  expect([hour, minute]).toEqual([8, 47])
  const { basic } = chartOf(`${year}-${month}-${day} ${hour}:${minute}`)
  expect(basic.timeZhi).toBe('辰')
})

test('twenty minutes after 立春 a sundial in 乌鲁木齐 shows 21:16, and the new year has begun there too', () => {
  const bySun = chartOf('1984-02-04 21:16', { sunAhead: -143 })
  const { yearGan, yearZhi, monthGan, monthZhi, dayGan, dayZhi, timeGan, timeZhi } = bySun.basic
  expect([yearGan + yearZhi, monthGan + monthZhi, dayGan + dayZhi, timeGan + timeZhi]).toEqual([
    '甲子',
    '丙寅',
    '戊辰',
    '癸亥',
  ])
  expect(bySun.qiYun).toEqual(chartOf('1984-02-04 23:39').qiYun)
})

test('who is born in the minute of 立春, some seconds before it, is of the new year and has no luck to wait for', () => {
  // It began at 4:02:08. A woman counts back to it, a man on to 惊蛰, 29 days and 18 hours later.
  const [man, woman] = [1, 2].map((gender) =>
    chartOf('2026-02-04 04:02', { gender }).daYun.find(({ pillar }) => pillar)!,
  )
  expect([man!.pillar, man!.startYear]).toEqual(['辛卯', 2036])
  expect([woman!.pillar, woman!.startYear]).toEqual(['己丑', 2026])
})

test('without an hour there are three pillars and no luck cycles', () => {
  const chart = chartOf('1990-05-06 08:30', { unknownHour: true })
  expect(chart.basic).toMatchObject({
    dayGan: '辛',
    dayZhi: '未',
    timeGan: '',
    timeZhi: '',
    unknownHour: true,
  })
  expect(chart.qiYun.startMonth).toBeNull()
  expect([chart.daYun, chart.liuNian, chart.liuYue, chart.liuRiList]).toEqual([[], [], [], []])
  expect(chart.shenSha.time).toEqual([])
})

test('the months of a year are counted from 立春, and luck changes in years of two stems that combine', () => {
  const { liuYue, qiYunTiangan } = chartOf('1990-05-06 08:30')
  expect(liuYue.map(({ month, jieqi }) => `${month} ${jieqi.slice(0, 2)}`)).toEqual(
    '立春 惊蛰 清明 立夏 芒种 小暑 立秋 白露 寒露 立冬 大雪 小寒'
      .split(' ')
      .map((term, at) => `${at + 1} ${term}`),
  )
  expect('甲己 乙庚 丙辛 丁壬 戊癸 己甲 庚乙 辛丙 壬丁 癸戊'.split(' ')).toContain(qiYunTiangan)
})

test('luck that changes in January changes in the year that the calendar on the wall has begun', () => {
  const { qiYunTiangan, qiYunMonth, qiYunDay } = chartOf('1995-08-12 13:14')
  // 1997-01-08, before 立春; 1997 is the year 丁丑.
  expect([qiYunTiangan, qiYunMonth, qiYunDay]).toEqual(['丁壬', '1', '8'])
})

describe('what is selected in the luck cycles', () => {
  const shown = (selection?: BaziChartRequest['selection'], now = '2026-08-08 12:00') => {
    const chart = chartOf('1990-05-06 08:30', { selection, now: clock(now) })
    const { currentDayun, currentLiunian, currentLiuyue, currentLiuri } = chart
    return [
      currentDayun!.startYear,
      currentLiunian!.year,
      currentLiuyue!.gan + currentLiuyue!.zhi,
      currentLiuri!.dateShort,
    ]
  }
  const cases = [
    ['nothing: all are the current ones', undefined, [2020, 2026, '丙申', '8/8']],
    ['a year of the current period', { liunian: 2 }, [2020, 2022, '壬寅', '2/4']],
    ['another period begins with its first year', { dayun: 1 }, [2000, 2000, '戊寅', '2/4']],
    [
      'positions left over from longer lists',
      { dayun: 99, liunian: 99, liuyue: 99, liuri: 99 },
      [2090, 2099, '丁丑', '2/3'],
    ],
  ] as const
  for (const [name, selection, expected] of cases)
    test(name, () => expect(shown(selection)).toEqual(expected))

  test('in January the old year still runs', () =>
    expect(shown(undefined, '2027-01-01 12:00')).toEqual([2020, 2026, '庚子', '1/1']))
  test('before the birth the first period is shown', () =>
    expect(shown(undefined, '1989-01-01 12:00').slice(0, 2)).toEqual([1990, 1990]))

  test('the luck changes on a day of its own, and that year belongs to both periods', () => {
    const first = ChildLimit.fromSolarTime(
      SolarTime.fromYmdHms(1990, 5, 6, 8, 30, 0),
      Gender.MAN,
    ).getEndTime()
    const running = (days: number) => {
      const now = new Date(Date.UTC(first.getYear() + 20, first.getMonth() - 1, first.getDay() + days))
      const chart = chartOf('1990-05-06 08:30', { now: clock(`${now.toISOString().slice(0, 10)} 12:00`) })
      const [period, ...others] = chart.daYun.filter(({ isCurrent }) => isCurrent)
      expect(others).toEqual([])
      expect(period).toEqual(chart.currentDayun)
      const marked = baziReport({ ...chart, nowYear: chart.currentYear }).match(/^.*当前$/gm)
      expect(marked).toEqual([expect.stringContaining(period!.pillar)])
      return [period!.startYear, chart.currentLiunian!.year, chart.currentYear]
    }
    expect(running(-1)).toEqual([2010, 2020, 2020])
    expect(running(0)).toEqual([2020, 2020, 2020])
  })
})

describe('stars by the published verses', () => {
  const cases = [
    ['甲子 丁丑 丙寅 己亥', 'month', '天乙贵人', '甲戊庚牛羊'],
    ['甲子 己巳 丙寅 己亥', 'month', '文昌贵人', '甲乙巳午报君知'],
    ['甲子 丁卯 庚戌 戊寅', 'day', '魁罡', '壬辰庚戌与庚辰'],
    ['甲子 丙寅 丁卯 戊申', 'day', '天德贵人', '正月生者见丁'],
    ['甲子 丙寅 丁卯 戊申', 'month', '月德贵人', '寅午戌月在丙'],
    ['甲子 丙寅 丁卯 戊申', 'month', '驿马', '申子辰马在寅'],
    ['甲寅 丁卯 戊子 己未', 'month', '桃花', '寅午戌兔从茆里出'],
    ['甲寅 甲戌 戊子 己未', 'month', '华盖', '寅午戌见戌'],
    ['甲寅 乙亥 戊子 己未', 'month', '劫煞', '寅午戌见亥'],
    ['丙子 庚寅 甲子 戊辰', 'hour', '金舆', '甲龙乙蛇'],
    ['丙子 庚寅 乙丑 庚辰', 'hour', '羊刃', '乙刃在辰'],
    ['丙子 辛卯 甲午 戊辰', 'month', '红鸾', '子年在卯'],
    ['丙子 辛卯 甲午 戊辰', 'month', '勾煞', '阳男命前三辰为勾'],
    ['丙子 庚寅 甲午 戊辰', 'month', '孤辰', '亥子丑人见寅'],
    ['丙子 庚寅 戊寅 戊午', 'day', '天赦', '春戊寅'],
    ['甲子 戊辰 庚寅 丁亥', 'year', '三奇贵人', '天上三奇甲戊庚'],
    ['甲子 丙寅 甲子 甲戌', 'hour', '空亡', '甲子旬中无戌亥'],
    ['甲戌 丙寅 癸亥 丙子', 'day', '天罗', '火命人逢戌亥为天罗'],
    ['甲子 丙寅 癸丑 丙子', 'hour', '词馆', '丙子，涧下水'],
    ['甲子 丙寅 乙丑 己卯', 'day', '天医', '寅月在丑'],
    ['甲子 丙寅 甲戌 己巳', 'hour', '金神', '六甲日见己巳时'],
  ] as const
  const starsOf = (text: string) => {
    const [year, month, day, hour] = text.split(' ') as [string, string, string, string]
    return starMarks({ pillars: { year, month, day, hour }, isMale: true })
  }
  for (const [pillars, position, star, verse] of cases)
    test(`${star}: ${verse}`, () => expect(starsOf(pillars)[position]).toContain(star))

  const missing = [
    ['庚子 戊辰 甲寅 丁亥', '三奇贵人', 'the three wonders count in their order only'],
    ['壬戌 壬寅 癸亥 丙辰', '天罗', 'a year of water has no net of heaven'],
    ['甲子 丙寅 己巳 乙丑', '金神', 'the gold spirit needs a 甲 day'],
  ] as const
  for (const [pillars, star, why] of missing)
    test(why, () => expect(Object.values(starsOf(pillars)).flat()).not.toContain(star))

  test('each star on a pillar is explained once', () => {
    const { shenSha, shenshaDetailList } = chartOf('1990-05-06 08:30')
    const names = shenshaDetailList.map(({ name }) => name)
    expect(names.toSorted()).toEqual([...new Set(Object.values(shenSha).flat())].toSorted())
    expect(shenshaDetailList.every(({ explanation }) => explanation.length > 8)).toBe(true)
  })
})

const unreadable = [
  ['no birth', { birth: undefined }, '出生时间'],
  ['a day that doesn’t exist', { birth: [2023, 2, 29, 1, 0] }, '2月没有29日'],
  ['an opponent without a date', { action: 'pair', target: 'lingshu', opponent: {} }, '对方|对比'],
] as const
for (const [name, wrong, message] of unreadable)
  test(`refuses ${name}`, () => {
    const request = { birth: [1990, 5, 6, 8, 30], now: [2026, 8, 8, 12, 0], gender: 1, sect: 1 }
    const ask = () => compute({ ...request, ...wrong }, {} as Call)
    expect(ask).toThrow(Refusal)
    expect(ask).toThrow(new RegExp(message))
  })
