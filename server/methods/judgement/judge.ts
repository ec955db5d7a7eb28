import type { LunduanInput, LunduanPeriod } from '../../../contracts/bazi/lunduan.ts'
import { pillarPosition } from '../../calendar/ganzhi.ts'
import { pillarNames, type FourPillars } from '../../calendar/pillars.ts'
import { Refusal } from '../../frame/call.ts'
import type { Judged } from './judged.ts'
import { patternOf } from './pattern.ts'
import { placesOf } from './places.ts'
import { signsOf, weigh } from './signs.ts'
import { specialPatternOf } from './special-pattern.ts'
import { rootOf, strengthOf } from './strength.ts'
import { usefulElementsOf } from './useful.ts'

interface Judgeable {
  /** `hour` is "" when the hour is unknown. */
  pillars: FourPillars
  isMale: boolean
  periods?: LunduanPeriod[]
  nowYear?: number
  birthYear?: number
}

/** Strength, pattern and useful elements of a birth. Four pillars and a sex are enough. */
export function judge({ pillars, isMale, periods = [], nowYear = 0, birthYear = 0 }: Judgeable): Judged {
  const signs = signsOf(pillars)
  const weights = weigh(pillars.day[0]!, signs)
  const places = placesOf(pillars)
  const strength = strengthOf(pillars, places)
  const special = specialPatternOf(pillars, places, strength)
  return {
    pillars,
    isMale,
    signs,
    weights,
    strength,
    special,
    nowYear,
    birthYear,
    root: rootOf(pillars),
    pattern: patternOf(pillars, signs, strength),
    useful: usefulElementsOf({ pillars, places, strength, special }),
    periods: periods.filter(({ pillar }) => pillarPosition(pillar) >= 0),
  }
}

/** The chart as the app sends it. */
export function judgeInput({ basic, gender, daYun, nowYear }: LunduanInput): Judged {
  const pillars = {
    year: basic.yearGan + basic.yearZhi,
    month: basic.monthGan + basic.monthZhi,
    day: basic.dayGan + basic.dayZhi,
    hour: basic.timeGan + basic.timeZhi,
  }
  for (const [position, name] of Object.entries(pillarNames) as [keyof FourPillars, string][]) {
    const pillar = pillars[position]
    if (pillarPosition(pillar) < 0 && (pillar || position !== 'hour'))
      throw new Refusal(`${name}不是有效的干支`)
  }
  // Every year of every period is walked through.
  if (daYun.length > 20 || daYun.some(({ startYear, endYear }) => endYear - startYear > 20))
    throw new Refusal('大运不正确')
  return judge({
    pillars,
    isMale: gender === 1,
    periods: daYun,
    nowYear,
    birthYear: basic.lunarYear ?? basic.birthYear,
  })
}
