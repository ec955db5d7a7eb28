import { createRequire } from 'node:module'
import { astro, star as movingStars } from 'iztro'
import type { ZiweiPalace, ZiweiScope, ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import { stems } from '../../calendar/ganzhi.ts'
import { isoDate } from '../../calendar/moment.ts'
import type { ZiweiBirth } from './birth.ts'
import { transformationsOf } from './transformations.ts'

/**
 * The one place that asks the library for stars. It is handed a day that is already counted and an hour from 0 to 11:
 * with its own 12 it turns the day but neither month nor year.
 */

/**
 * It looks each star's key up by its name, through a whole dictionary and hundreds of times for one chart. Remembered,
 * a chart takes a tenth of the time. To go once the library does this itself.
 */
const dictionary = createRequire(import.meta.url)('iztro/lib/i18n') as { kot: (...names: string[]) => string }
const findKey = dictionary.kot
const keys = new Map<string, string>()
dictionary.kot = (...names) => {
  const asked = names.join(' ')
  const key = keys.get(asked) ?? findKey(...names)
  keys.set(asked, key)
  return key
}

interface LibraryStar {
  name: string
  type: string
  brightness?: string
  mutagen?: string
}

const plainStar = ({ name, type, brightness = '', mutagen = '' }: LibraryStar): ZiweiStar => ({
  name,
  brightness,
  mutagen,
  type,
})

export interface BirthChart {
  palaces: ZiweiPalace[]
  fiveElementsClass: string
  /** The stars 命主 and 身主. */
  soulStar: string
  bodyStar: string
}

export function birthChart({ day, hour, isMale, config, fixLeap }: ZiweiBirth): BirthChart {
  const { algorithm } = config
  const chart = astro.withOptions({
    type: 'solar',
    dateStr: isoDate(day),
    timeIndex: hour,
    gender: isMale ? '男' : '女',
    fixLeap,
    language: 'zh-CN',
    // All of it each time: whatever is left out stays as the chart before had it.
    config: {
      yearDivide: 'normal',
      horoscopeDivide: 'normal',
      ageDivide: 'normal',
      dayDivide: 'current',
      algorithm,
      mutagens: Object.fromEntries(stems.map((stem) => [stem, transformationsOf(stem, algorithm)])),
    },
  })
  return {
    fiveElementsClass: chart.fiveElementsClass,
    soulStar: chart.soul,
    bodyStar: chart.body,
    palaces: chart.palaces.map((palace) => ({
      index: palace.index,
      name: palace.name,
      heavenlyStem: palace.heavenlyStem,
      earthlyBranch: palace.earthlyBranch,
      isSoulPalace: palace.name === '命宫',
      isBodyBranchPalace: palace.isBodyPalace,
      isOriginalPalace: palace.isOriginalPalace,
      majorStars: palace.majorStars.map(plainStar),
      minorStars: palace.minorStars.map(plainStar),
      adjectiveStars: palace.adjectiveStars.map(plainStar),
      boshi12: palace.boshi12,
      jiangqian12: palace.jiangqian12,
      suiqian12: palace.suiqian12,
      changsheng12: palace.changsheng12,
      ages: [...palace.ages],
      agesText: palace.ages.join(','),
      decadal: { range: [...palace.decadal.range] },
      decadalRangeText: palace.decadal.range.join('-'),
      scopeState: [],
    })),
  }
}

const known = new Map<string, ZiweiStar[][]>()

/** By palace: the stars that a decade, year … brings along, from its stem and branch. */
export function starsOfScope(scope: ZiweiScope, stem: string, branch: string): ZiweiStar[][] {
  const asked = scope + stem + branch
  const stars =
    known.get(asked) ??
    movingStars
      .getHoroscopeStar(stem as '甲', branch as '子', scope as 'yearly')
      .map((all) => all.map(plainStar))
  known.set(asked, stars)
  return stars
}
