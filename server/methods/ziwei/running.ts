import {
  ziweiScopes,
  type ZiweiHoroscope,
  type ZiweiPalace,
  type ZiweiScope,
  type ZiweiScopeInfo,
} from '../../../contracts/ziwei/chart.ts'
import { branches, mod } from '../../calendar/ganzhi.ts'
import { lunarAge, lunarDateInWords, lunarDateOf, type LunarDate } from '../../calendar/lunar-date.ts'
import { dayNumber, isoDate, type SolarDate } from '../../calendar/moment.ts'
import { fourPillars, monthPillar, yearPillar } from '../../calendar/pillars.ts'
import { countHour, type DayAndHour } from './birth.ts'
import type { ZiweiCast } from './cast.ts'
import { starsOfScope } from './library.ts'
import { indexOfBranch, palaceAt, palaceNameFrom } from './ring.ts'
import { transformationsOf } from './transformations.ts'

/**
 * What runs over a chart at a moment: the decade, the small limit, and the palaces of year, month, day and hour. For a
 * birth that is still to come the moment is the birth itself.
 */

interface RunningScope {
  name: string
  /** The palace that it has as 命宫. */
  index: number
  pillar: string
}

export interface ZiweiRunning extends DayAndHour {
  /** The same as `hour`, but 12 for the hour before midnight that belongs to its day. */
  timeIndex: number
  lunar: LunarDate
  /** By lunar years; that of the birth is 1. */
  age: number
  /** A decade is missing after the twelfth one, at some 120 years. */
  scopes: Partial<Record<ZiweiScope, RunningScope>>
}

export function runningAt(cast: ZiweiCast, askedDate: SolarDate, askedHour: number): ZiweiRunning {
  const { birth } = cast
  const isBeforeBirth = dayNumber(askedDate) < dayNumber(birth.day)
  const [date, timeIndex] = isBeforeBirth ? [birth.day, birth.timeIndex] : [askedDate, askedHour]
  const counted = countHour(date, timeIndex, birth.config)
  const lunar = lunarDateOf(counted.day)
  const age = lunarAge(cast.lunar, lunar.year)
  const year = yearPillar(lunar.year)

  const yearly = indexOfBranch(year[1]!)
  const month = countedMonth(lunar, birth.fixLeap)
  // 正月 lies where the birth month has to be counted back to, and the birth hour on.
  const monthly = mod(yearly - countedMonth(cast.lunar, birth.fixLeap) + birth.hour + month, 12)
  const daily = mod(monthly + lunar.day - 1, 12)
  const isLate = timeIndex === 12 && birth.config.dayDivide === 'current'
  const pillars = fourPillars({ ...counted.day, hour: isLate ? 23 : counted.hour * 2, minute: 0 }, 2)

  const limit = smallLimitAt(cast, age)
  const decade = decadeAt(cast, age)
  const ofPalace = (name: string, index: number) => ({ name, index, pillar: pillarOf(cast.palaces[index]!) })
  return {
    ...counted,
    timeIndex: isLate ? 12 : counted.hour,
    lunar,
    age,
    scopes: {
      decadal: decade && ofPalace(decade.isChildhood ? '童限' : '大限', decade.index),
      age: ofPalace('小限', limit),
      yearly: { name: '流年', index: yearly, pillar: year },
      monthly: { name: '流月', index: monthly, pillar: monthPillar(year[0]!, branches[(month + 1) % 12]!) },
      daily: { name: '流日', index: daily, pillar: pillars.day },
      hourly: { name: '流时', index: mod(daily + counted.hour, 12), pillar: pillars.hour },
    },
  }
}

export const pillarOf = ({ heavenlyStem, earthlyBranch }: ZiweiPalace): string => heavenlyStem + earthlyBranch

/** From the 16th on, a leap month counts as the next one. */
export const countedMonth = ({ month, day, isLeap }: LunarDate, fixLeap: boolean): number =>
  isLeap && fixLeap && day > 15 ? month + 1 : month

/** Before the first decade each year has a palace of its own (童限). */
const childhood = ['命宫', '财帛', '疾厄', '夫妻', '福德', '官禄']

function decadeAt(
  { palaces, soul }: Pick<ZiweiCast, 'palaces' | 'soul'>,
  age: number,
): { index: number; isChildhood: boolean } | undefined {
  const index = palaces.findIndex(({ decadal: { range } }) => age >= range[0]! && age <= range[1]!)
  if (index >= 0) return { index, isChildhood: false }
  const name = age < palaces[soul]!.decadal.range[0]! && childhood[age - 1]
  return name ? { index: palaceAt(soul, name), isChildhood: true } : undefined
}

/** Where the first year's limit lies, for births in a year of 申子辰, 巳酉丑, 寅午戌 and 亥卯未. */
const firstLimits = [...'戌未辰丑']

const smallLimitAt = ({ year, birth }: ZiweiCast, age: number): number =>
  mod(indexOfBranch(firstLimits[branches.indexOf(year[1]!) % 4]!) + (birth.isMale ? age - 1 : 1 - age), 12)

/** The scopes as pages show them. */
export function horoscopeOf(running: ZiweiRunning, cast: ZiweiCast): ZiweiHoroscope {
  const dates = { solarDate: isoDate(running.day), lunarDate: lunarDateInWords(running.lunar) }
  const info = (scope: ZiweiScope): ZiweiScopeInfo | null => {
    const at = running.scopes[scope]
    if (!at) return null
    const [heavenlyStem, earthlyBranch] = [at.pillar[0]!, at.pillar[1]!]
    const mutagen = transformationsOf(heavenlyStem, cast.school)
    return { ...dates, heavenlyStem, earthlyBranch, name: at.name, index: at.index, mutagen }
  }
  const age = info('age')
  return {
    decadal: info('decadal'),
    age: age && { ...age, nominalAge: running.age },
    yearly: info('yearly'),
    monthly: info('monthly'),
    daily: info('daily'),
    hourly: info('hourly'),
  }
}

/** What the running decade, year … call each palace, and the stars that they bring there. */
export function withScopes(palaces: ZiweiPalace[], { scopes }: ZiweiRunning): ZiweiPalace[] {
  const running = ziweiScopes.flatMap((key) => {
    const scope = scopes[key]
    if (!scope) return []
    // A small limit brings none.
    const stars = key === 'age' ? [] : starsOfScope(key, scope.pillar[0]!, scope.pillar[1]!)
    return [{ key, index: scope.index, stars }]
  })
  return palaces.map((palace) => ({
    ...palace,
    scopeState: running.map(({ key, index, stars }) => ({
      key,
      stars: stars[palace.index] ?? [],
      palaceName: palaceNameFrom(index, palace.index),
    })),
  }))
}
