import {
  calendarVersion,
  type CalendarAnswers,
  type CalendarMethods,
  type CalendarSource,
  type LunarDay,
} from '../../contracts/calendar.ts'
import { isRecord } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'
import { hourBranch, pillarPosition } from './ganzhi.ts'
import {
  lunarDateAt,
  lunarDateOf,
  lunarDateText,
  lunarDayName,
  lunarMonthName,
  readLunarMonth,
  readLunarYear,
  solarDateOf,
  type LunarDate,
} from './lunar-date.ts'
import {
  daysInMonth,
  firstYear,
  lastYear,
  readMoment,
  readSolarDate,
  readWhole,
  twoDigits,
  type Moment,
  type SolarDate,
} from './moment.ts'
import { datePillars, fourPillars, hourPillar, type FourPillars } from './pillars.ts'
import { endOfDay, termAt } from './solar-terms.ts'

type Methods = {
  [S in CalendarSource]: {
    [M in keyof CalendarMethods[S]]: (
      args: unknown[],
    ) => CalendarMethods[S][M] extends (...args: never[]) => infer Result ? Result : never
  }
}

// An argument that the caller left out arrives as null.
const isGiven = (value: unknown) => value !== undefined && value !== null

const dateIn = ([year, month, day]: unknown[]): SolarDate => readSolarDate({ year, month, day })

function momentIn([year, month, day, hour, minute]: unknown[]): Moment {
  return readMoment({
    year,
    month,
    day,
    hour: isGiven(hour) ? hour : undefined,
    minute: isGiven(minute) ? minute : undefined,
  })
}

const pillar = (name: keyof Omit<FourPillars, 'hour'>) => (args: unknown[]) =>
  isGiven(args[3]) ? fourPillars(momentIn(args))[name] : datePillars(dateIn(args))[name]

const lunarIn = (args: unknown[]): LunarDate =>
  isGiven(args[3]) ? lunarDateAt(momentIn(args)) : lunarDateOf(dateIn(args))

/** Null for a day that the month doesn't have: wheels may stand on one for a moment. */
function toLunar([year, month, day]: unknown[]): LunarDay | null {
  const solar = {
    year: readWhole(year, '年份', firstYear, lastYear),
    month: readWhole(month, '月份', 1, 12),
    day: readWhole(day, '日', 1, 31),
  }
  if (solar.day > daysInMonth(solar.year, solar.month)) return null
  const date = lunarDateOf(solar)
  return {
    lunarYear: date.year,
    lunarMonth: date.month,
    lunarDay: date.day,
    isLeapMonth: date.isLeap,
    lunarMonthCn: lunarMonthName(date),
    lunarDayCn: lunarDayName(date.day),
  }
}

/** Null for a lunar date that doesn't exist, such as a leap month of another year. */
const toSolar = ([year, month, day, isLeap]: unknown[]): SolarDate | null =>
  solarDateOf({
    year: readLunarYear(year),
    month: readWhole(month, '农历月份', 1, 12),
    day: readWhole(day, '农历日', 1, 30),
    isLeap: !!isLeap,
  }) ?? null

const methods: Methods = {
  calendar: {
    getYearGanzhi: pillar('year'),
    getMonthGanzhi: pillar('month'),
    getDayGanzhi: pillar('day'),
    getHourGanzhi([day, hour]) {
      if (typeof day !== 'string' || pillarPosition(day) < 0) throw new Refusal('日柱不是有效的干支')
      return hourPillar(day[0]!, hourBranch(readWhole(hour, '小时', 0, 23)))
    },
    getSizhu: (args) => fourPillars(momentIn(args)),
    getLunarDate(args) {
      const text = lunarDateText(lunarIn(args))
      return isGiven(args[3]) ? `${text} ${hourBranch(momentIn(args).hour)}时` : text
    },
    getLunarMonthDay(args) {
      const { month, day, isLeap } = lunarIn(args)
      return { lunarMonth: month, lunarDay: day, isLeap }
    },
    getJieQi: (args) => termAt(isGiven(args[3]) ? momentIn(args) : endOfDay(dateIn(args))).name,
  },
  cnlunar: {
    solarToLunar: toLunar,
    lunarToSolar(args) {
      const date = toSolar(args)
      return date && { solarYear: date.year, solarMonth: date.month, solarDay: date.day }
    },
    getCalendarInfo(args) {
      const date = lunarIn(args)
      return {
        ganZhi: fourPillars(momentIn(args)),
        lunar: {
          month: date.month,
          day: date.day,
          monthCn: lunarMonthName(date),
          dayCn: lunarDayName(date.day),
        },
      }
    },
  },
  picker: {
    pickerSolarToLunar: toLunar,
    getLunarDays: ([year, month, isLeap]) =>
      Array.from({ length: readLunarMonth(year, month, isLeap).days }, (_, at) => at + 1),
    findSolarByLunar: toSolar,
    formatLunarConfirmText(args) {
      const { year, month, day, hour, minute } = momentIn(args)
      // The day that the wheels show, also after 23:00. Forms read the date in brackets back.
      const lunar = lunarDateText(lunarDateOf({ year, month, day }))
      return `${lunar} ${twoDigits(hour)}时${twoDigits(minute)}分（公历${year}年${month}月${day}日）`
    },
  },
}

export function runBatch({ tasks }: Record<string, unknown>): CalendarAnswers['batch'] {
  if (!Array.isArray(tasks) || !tasks.length) throw new Refusal('批量查询的任务列表为空')
  if (tasks.length > 64) throw new Refusal('日历批量查询不能超过64项')
  return { version: calendarVersion, results: tasks.map(runTask) }
}

function runTask(task: unknown): unknown {
  const { source, method, args = [] } = isRecord(task) ? task : {}
  const run = typeof method === 'string' && sources.get(source)?.get(method)
  if (!run) throw new Refusal(`暂不支持日历方法${typeof method === 'string' ? method.slice(0, 40) : ''}`)
  if (!Array.isArray(args)) throw new Refusal('日历请求的格式不正确')
  return run(args)
}

// Maps, so that no name reaches what objects inherit.
const sources = new Map<unknown, Map<string, (args: unknown[]) => unknown>>(
  Object.entries(methods).map(([source, own]) => [source, new Map(Object.entries(own))]),
)
