import type { BaziSelection } from '../../../contracts/bazi/chart.ts'
import { lunarAge, lunarDateOf, type LunarDate } from '../../calendar/lunar-date.ts'
import { addDays, addMinutes, type Moment } from '../../calendar/moment.ts'
import { datePillars, pillarsBySun, pillarYear, type FourPillars, type Sect } from '../../calendar/pillars.ts'
import { endOfDay } from '../../calendar/solar-terms.ts'
import { beforeTrait, type Listener } from '../../classics/listener.ts'
import { luckStart, timingOf, type LuckStart, type Timing } from './luck.ts'

/** A birth as every BaZi method starts from it. */
export interface BaziCast {
  /** Standard time in Beijing. Without an hour only its date counts. */
  birth: Moment
  now: Moment
  isMale: boolean
  sect: Sect
  /** `hour` is "" when the hour is unknown. */
  pillars: FourPillars
  /** The lunar day of birth. It changes when the day pillar does. */
  lunar: LunarDate
  /** The year whose pillar is in force today. The whole day of 立春 counts as the new one's, as in the lists of days. */
  thisYear: number
  /** Null when the hour is unknown: a day more or less moves the luck by four months. */
  luck: (LuckStart & Timing) | null
}

/**
 * All clock times are Beijing's and stay as they are; a birth may also bring its `sunAhead` along. Gender is 1 for male, 2 for female. A sundial at the place of
 * birth was `sunAhead` minutes ahead: it decides the day and the hour, see `pillarsBySun`.
 */
export function castBazi(
  told: Moment,
  gender: number,
  sect: Sect,
  unknownHour: boolean,
  now: Moment,
  selection: BaziSelection = {},
  sunAhead = told.sunAhead ?? 0,
): BaziCast {
  const birth = told.sunAhead && !unknownHour ? addMinutes(told, -told.sunAhead) : told
  const isMale = gender === 1
  const sundial = unknownHour ? birth : addMinutes(birth, sunAhead)
  const pillars = unknownHour ? { ...datePillars(birth), hour: '' } : pillarsBySun(birth, sundial, sect)
  const isNextDay = !unknownHour && sect === 1 && sundial.hour === 23
  const thisYear = pillarYear(endOfDay(now))
  const lunar = lunarDateOf(isNextDay ? addDays(sundial, 1) : sundial)
  const start = unknownHour ? null : luckStart(birth, isMale, pillars.year[0]!)
  return {
    birth,
    now,
    isMale,
    sect,
    pillars,
    lunar,
    thisYear,
    luck: start && { ...start, ...timingOf({ birth, lunar, pillars }, now, thisYear, start, selection) },
  }
}

/** Who hears of his whole life today. */
export const lifeListener = ({ thisYear, lunar }: BaziCast): Listener => ({
  ages: [lunarAge(lunar, thisYear)],
  hearsWholeLife: true,
})

/** What stands before somebody's character while he is too small to show it. */
export const beforeCharacter = ({ thisYear, lunar }: BaziCast): string =>
  beforeTrait(lunarAge(lunar, thisYear))

/** This year, or the first one of somebody who isn't born yet. */
export const firstToldYear = ({ thisYear, lunar }: BaziCast): number => Math.max(thisYear, lunar.year)
