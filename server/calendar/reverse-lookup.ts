import type { CalendarAnswers, ReverseLookupMatch } from '../../contracts/calendar.ts'
import { isRecord } from '../../contracts/read.ts'
import { Refusal } from '../frame/call.ts'
import { branches, mod, pillarPosition, pillars60 } from './ganzhi.ts'
import { lunarDateAt, lunarDayText } from './lunar-date.ts'
import {
  addDays,
  addMinutes,
  firstYear,
  lastYear,
  momentAt,
  readWhole,
  solarText,
  twoDigits,
  type Moment,
} from './moment.ts'
import { dayPosition, fourPillars, pillarNames, type FourPillars } from './pillars.ts'
import { termFrom, termsOfYear } from './solar-terms.ts'

function readPillar(sizhu: unknown, name: keyof FourPillars): string {
  const { gan, zhi } = isRecord(sizhu) && isRecord(sizhu[name]) ? sizhu[name] : {}
  const pillar = pillars60.find((each) => each[0] === gan && each[1] === zhi)
  if (!pillar) throw new Refusal(`${pillarNames[name]}不是有效的干支`)
  return pillar
}

/** Moments from 1800 on that carry the four pillars, one in each double hour, with the day changing at 23:00. */
export function findMoments(wanted: FourPillars, startYear: number, endYear: number): Moment[] {
  const found: Moment[] = []
  const first = startYear + mod(pillarPosition(wanted.year) + 4 - startYear, 60)
  const hour = branches.indexOf(wanted.hour[1]!) * 2
  const monthsAfterSpring = mod(branches.indexOf(wanted.month[1]!) - 2, 12)
  // A pillar's year reaches into the next January.
  for (let year = first - 60; year <= endYear; year += 60) {
    if (year < firstYear - 1) continue
    const begins = termFrom(termsOfYear(year)[2]!, monthsAfterSpring * 2)
    // The first 子 hour of the month may begin on the eve, and counts as the next day.
    const eve = addDays(momentAt(begins.at), -1)
    const days = mod(pillarPosition(wanted.day) - dayPosition(eve), 60)
    if (days > 33) continue
    // The even hour comes first: it stays in its double hour when summer time is taken off.
    const middle = { ...addDays(eve, days), hour, minute: 0 }
    // Where the month begins between them, only the minutes from its term on may carry the pillars.
    const match = [middle, addMinutes(middle, -60), momentAt(begins.at)].find(
      (moment) =>
        moment.year >= startYear &&
        moment.year <= endYear &&
        Object.entries(fourPillars(moment)).every(
          ([name, pillar]) => wanted[name as keyof FourPillars] === pillar,
        ),
    )
    if (match) found.push(match)
  }
  return found
}

const clockText = ({ hour, minute }: Moment) => `${twoDigits(hour)}:${twoDigits(minute)}`

export function reverseLookup(input: Record<string, unknown>): CalendarAnswers['reverse'] {
  const { sizhu, startYear = firstYear, endYear = 2045 } = input
  const wanted = {
    year: readPillar(sizhu, 'year'),
    month: readPillar(sizhu, 'month'),
    day: readPillar(sizhu, 'day'),
    hour: readPillar(sizhu, 'hour'),
  }
  const start = readWhole(startYear, '起始年份', firstYear, lastYear)
  const end = readWhole(endYear, '结束年份', firstYear, lastYear)
  if (start > end) throw new Refusal('起始年份不能晚于结束年份')
  return findMoments(wanted, start, end).map((moment): ReverseLookupMatch => ({
    year: moment.year,
    month: moment.month,
    day: moment.day,
    hour: moment.hour,
    minute: moment.minute,
    dateStr: `${solarText(moment)} ${wanted.hour[1]}时${moment.minute ? `（${clockText(moment)}起）` : ''}`,
    lunarStr: `农历${lunarDayText(lunarDateAt(moment))}`,
  }))
}
