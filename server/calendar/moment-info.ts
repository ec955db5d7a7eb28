import type { CalendarAnswers } from '../../contracts/calendar.ts'
import { isRecord } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'
import { branches, horseBranch, hourBranch, voidBranches } from './ganzhi.ts'
import {
  lunarDateAt,
  lunarDateOf,
  lunarDayText,
  lunarMonthName,
  monthsOfLunarYear,
  readLunarYear,
} from './lunar-date.ts'
import {
  beijingNow,
  firstYear,
  lastYear,
  momentAt,
  monthDayText,
  readMoment,
  readSolarDate,
  readWhole,
  solarText,
  twoDigits,
  type SolarDate,
} from './moment.ts'
import { monthGeneral } from './month-general.ts'
import { fourPillars } from './pillars.ts'
import { endOfDay, termRange } from './solar-terms.ts'

type Input = Record<string, unknown>

/** The facts at the head of a chart. Without a date they are those of now. */
export function momentInfo({ date, dateOnly }: Input): CalendarAnswers['info'] {
  const given = date === undefined ? beijingNow() : readMoment(date)
  const moment = dateOnly === true ? { ...given, hour: 12, minute: 0 } : given
  const sizhu = fourPillars(moment)
  const clock = `${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`
  const lunar = lunarDayText(lunarDateAt(moment))
  return {
    dateDisplay:
      dateOnly === true
        ? `${solarText(moment)} ${lunar}`
        : `${solarText(moment)} ${clock} ${lunar}${hourBranch(moment.hour)}时`,
    sizhu,
    jieqiRangeDisplay: termRange(moment),
    yuejiang: monthGeneral(moment).branch,
    kongWang: voidBranches(sizhu.day),
    maXing: horseBranch(sizhu.day[1]!),
  }
}

/** The month general of a minute or of a whole day, with the days on which it holds. */
export function monthGeneralOfDay({ date, mode = 'zhongqi' }: Input): CalendarAnswers['yuejiang'] {
  if (mode !== 'zhongqi' && mode !== 'jieqi') throw new Refusal('换将方式须为中气（zhongqi）或交节（jieqi）')
  const moment = isRecord(date) && date.hour !== undefined ? readMoment(date) : endOfDay(readSolarDate(date))
  const { branch, from, until } = monthGeneral(moment, mode)
  const first = momentAt(from.at)
  // The day of a change belongs to both.
  const last = momentAt(until.at)
  const range = (text: (day: SolarDate) => string) => `${text(first)}～${text(last)}`
  return {
    zhi: branch,
    solarRange: range(monthDayText),
    lunarRange: range((day) => lunarDayText(lunarDateOf(day))),
  }
}

export function inputFields({ year, hour }: Input): CalendarAnswers['inputFields'] {
  const yearBranch = branches[(readWhole(year, '年份', firstYear, lastYear) + 8) % 12]!
  const branch = hourBranch(readWhole(hour, '小时', 0, 23))
  return { yearZhi: yearBranch, hourZhi: branch, shichen: branches.indexOf(branch) + 1 }
}

export const lunarYearMonths = ({ lunarYear }: Input): CalendarAnswers['lunarYear'] =>
  monthsOfLunarYear(readLunarYear(lunarYear)).map((month) => ({
    value: month.month,
    isLeap: month.isLeap,
    maxDay: month.days,
    key: `${month.month}${month.isLeap ? '-leap' : ''}`,
    label: lunarMonthName(month),
  }))
