import type { LunduanPeakTiming } from '../../contracts/bazi/lunduan.ts'
import type { VipReportCard } from '../../contracts/life-report.ts'
import { addDays, type Moment } from '../calendar/moment.ts'
import { monthTermAt, type SolarTerm } from '../calendar/solar-terms.ts'
import { currentPeriod } from '../methods/judgement/judged.ts'
import { card } from './cards.ts'
import { listenerOf, type Person } from './person.ts'

/**
 * The best ten years of a field of life, with what to do while they last. What has gone by is told only to those who have
 * nothing ahead.
 */
export function bestYears(
  title: string,
  { periods }: LunduanPeakTiming,
  person: Person,
  advice: string,
): VipReportCard | undefined {
  const { judged } = person
  const { nowYear } = judged
  // In the year of a change this says which side of it we are on, and so do the other cards.
  const nowFrom = currentPeriod(judged)?.startYear ?? nowYear
  const ahead = periods.filter(({ startYear }) => startYear >= nowFrom)
  const best = ahead[0] ?? periods.at(-1)
  if (!best) return undefined
  const { startYear, endYear, startAge, pillar } = best
  // Nobody plans that far.
  if (startYear > nowYear + 15) return undefined
  const isNow = ahead.length > 0 && startYear <= nowFrom
  // Students have their best years of work before them, whatever luck says of today.
  if (isNow && listenerOf(person).isStudent) return undefined
  const years = `${startYear}到${endYear}年`
  return card(
    title,
    !ahead.length
      ? `${years}打下的底子最厚，现在用的是那时的积累。`
      : isNow
        ? `就是现在，一直到${Math.max(endYear, nowYear)}年，${advice}。`
        : `${years}最顺，在那之前先把本事和人缘攒够。`,
    [`${startAge}岁起走${pillar}大运，各步大运里属它最合适`],
  )
}

/** The month with which a report's months begin: the one in force, unless it ends within a week. */
export const firstMonth = (now: Moment): SolarTerm =>
  monthTermAt({ ...addDays(now, 7), hour: now.hour, minute: now.minute })
