import { Solar } from 'lunar-typescript'
import type { CalendarAnswers, ChuxingShichenEntry } from '../../contracts/calendar.ts'
import { almanacLists, isShunned } from './almanac-lists.ts'
import { hourBranch } from './ganzhi.ts'
import { lunarDateAt, lunarDayText } from './lunar-date.ts'
import { addDays, beijingNow, readMoment, solarText, weekdayText } from './moment.ts'
import { monthGeneral } from './month-general.ts'
import { fourPillars, monthPillar } from './pillars.ts'
import {
  hourRange,
  rangeOnDay,
  lifePalace,
  luwang,
  pillarNumber,
  smallSixRen,
  tiangang,
  travelHours,
} from './quick-formulas.ts'
import { termAt } from './solar-terms.ts'

type Input = Record<string, unknown>

const momentOf = ({ date }: Input) => (date === undefined ? beijingNow() : readMoment(date))

/** The home page's readings of a moment. */
export function homeReadings(input: Input): CalendarAnswers['home'] {
  const moment = momentOf(input)
  const { year, month, day, hour } = fourPillars(moment)
  const sizhuData = [year, month, day, hour]
  const lunar = lunarDateAt(moment)
  const branch = hourBranch(moment.hour)
  const palace = lifePalace(lunar.month, branch)
  const courses = smallSixRen(lunar, branch)
  return {
    sizhuData,
    sizhuTiangan: sizhuData.map((pillar) => pillar[0]!),
    sizhuDizhi: sizhuData.map((pillar) => pillar[1]!),
    lunarDate: lunarDayText(lunar),
    currentSolarTerm: termAt(moment).name,
    minggong: monthPillar(year[0]!, palace),
    minggongDizhi: palace,
    luwangResult: luwang(day[0]!, branch),
    tiangangResult: tiangang(monthGeneral(moment).branch, branch),
    xiaoliurenLuogong: courses.hour,
    xiaoliurenResult: `${courses.month}·${courses.day}·${courses.hour} - ${branch}时`,
  }
}

/** Which double hours of a day suit a journey. */
export function travelReadings(input: Input): CalendarAnswers['travel'] {
  const moment = momentOf(input)
  const day = fourPillars(moment).day
  const current = hourBranch(moment.hour)
  const { year, month, day: date } = moment.hour === 23 ? addDays(moment, 1) : moment
  const almanac = Solar.fromYmd(year, month, date).getLunar()
  const { yi, ji } = almanacLists(almanac)
  const hours = travelHours(day, isShunned('出行', yi, ji))
  const shichenList = hours.map(({ branch, total, isLucky, verdict }): ChuxingShichenEntry => ({
    zhi: branch,
    timeRange: moment.hour === 23 ? hourRange(branch) : rangeOnDay(branch),
    isJi: isLucky,
    isCurrent: branch === current,
    totalNumber: total,
    duanyu: verdict,
  }))
  return {
    // The day to which the hours belong: at 23:00 they are those of the next one.
    selectedDate: solarText(moment.hour === 23 ? addDays(moment, 1) : moment),
    lunarDate: lunarDayText(lunarDateAt(moment)),
    weekDay: weekdayText(moment),
    paipanY: moment.year,
    paipanMo: moment.month,
    paipanD: moment.day,
    paipanH: moment.hour,
    ganzhiDay: day,
    baseNumber: pillarNumber(day),
    currentShichen: current,
    currentShichenValue: hours.find(({ branch }) => branch === current)!.value,
    shichenList,
    currentResult: shichenList.find(({ isCurrent }) => isCurrent)!,
  }
}
