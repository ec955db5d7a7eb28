import { Solar } from 'lunar-typescript'
import type { CalendarAnswers, TermDay } from '../../contracts/calendar.ts'
import { wholeLodge } from './lodges.ts'
import { taboos } from './daily-reading-texts.ts'
import { areDaysOffAnnounced, festivalsOf, seasonDay } from './festivals.ts'
import { luckyHours } from './lucky-hours.ts'
import { lunarDateOf, lunarDayText } from './lunar-date.ts'
import {
  dayNumber,
  momentAt,
  monthDayText,
  readSolarDate,
  solarText,
  twoDigits,
  weekdayText,
  type SolarDate,
} from './moment.ts'
import { almanacLists, isShunned } from './almanac-lists.ts'
import { godsOfDay } from './day-gods.ts'
import { nayin } from './ganzhi.ts'
import { datePillars } from './pillars.ts'
import { rangeOnDay, travelHours } from './quick-formulas.ts'
import { endOfDay, starSign, termAt, termFrom, type SolarTerm } from './solar-terms.ts'

/** The almanac card of a day. */
export function dayAlmanac({ date: given, showReligious }: Record<string, unknown>): CalendarAnswers['day'] {
  const date = readSolarDate(given)
  const pillars = datePillars(date)
  const almanac = Solar.fromYmd(date.year, date.month, date.day).getLunar()
  const { yi, ji } = almanacLists(almanac)
  const season = seasonDay(date)
  const term = termAt(endOfDay(date))
  const gods = godsOfDay(date)
  const words = (list: string[]) => list.join(' ')
  return {
    day: date.day,
    lunarMonthDay: lunarDayText(lunarDateOf(date)),
    holidayFull: words(festivalsOf(date, showReligious === true)),
    areDaysOffAnnounced: areDaysOffAnnounced(date.year),
    yearGanZhi: pillars.year,
    monthGanZhi: pillars.month,
    dayGanZhi: pillars.day,
    weekday: weekdayText(date),
    starZodiac: starSign(endOfDay(date)),
    fujiuText: season ? `${season.name}第${season.day}天` : '',
    yiText: words(yi),
    jiText: words(ji),
    chuxingList: travelHours(pillars.day, isShunned('出行', yi, ji)).map(
      ({ branch, total, isLucky, verdict }) => ({
        zhi: branch,
        label: `${branch}时`,
        range: rangeOnDay(branch),
        isJi: isLucky,
        totalNumber: total,
        duanyu: verdict,
      }),
    ),
    jieqi: [termDay(term, date), termDay(termFrom(term, 1), date)],
    huangliTable: [
      [
        cell('纳音', nayin(pillars.day)),
        cell('建除', `${almanac.getZhiXing()}日`),
        cell('值神', `${almanac.getDayTianShen()}${almanac.getDayTianShenType()}`),
      ],
      [
        cell('冲煞', `冲${almanac.getDayChongShengXiao()}煞${almanac.getDaySha()}`),
        cell('星宿', wholeLodge(almanac.getXiu())),
        cell('胎神', almanac.getDayPositionTai()),
      ],
      [
        cell('喜神', almanac.getDayPositionXiDesc()),
        cell('福神', almanac.getDayPositionFuDesc()),
        cell('财神', almanac.getDayPositionCaiDesc()),
      ],
      [cell('吉神宜趋', words(gods.good) || '无')],
      [cell('凶神宜忌', words(gods.bad) || '无')],
    ],
    pengzuText: `${taboos[pillars.day[0]!]!.line}\n${taboos[pillars.day[1]!]!.line}`,
    shichenList: luckyHours(pillars.day).map(({ branch, pillar, luck }) => ({
      name: `${branch}时`,
      ganZhi: pillar,
      isJi: luck === '吉',
      lucky: luck,
    })),
  }
}

const cell = (label: string, value: string) => ({ label, value })

function termDay(term: SolarTerm, date: SolarDate): TermDay {
  const begins = momentAt(term.at)
  const dayOffset = dayNumber(date) - dayNumber(begins)
  return {
    name: term.name,
    shortTime: monthDayText(begins),
    exactTime: `${solarText(begins)} ${twoDigits(begins.hour)}:${twoDigits(begins.minute)}`,
    dayText: dayOffset ? (dayOffset > 0 ? `已过${dayOffset}天` : `还有${-dayOffset}天`) : '今日交节',
    dayOffset,
  }
}
