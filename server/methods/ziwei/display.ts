import type { ZiweiDecade, ZiweiDecadeView, ZiweiDisplay, ZiweiYear } from '../../../contracts/ziwei/chart.ts'
import { branches, pillarAt } from '../../calendar/ganzhi.ts'
import { lunarDayName, lunarMonthName, monthsOfLunarYear } from '../../calendar/lunar-date.ts'
import { dateOfDayNumber, dayNumber, isoDate, lastYear } from '../../calendar/moment.ts'
import { dayPosition, hourPillar, monthPillar, yearPillar } from '../../calendar/pillars.ts'
import { isYang, type ZiweiCast } from './cast.ts'
import { branchOfIndex, fliesFrom, palaceNameFrom, shortPalaceName } from './ring.ts'
import { countedMonth, pillarOf, type ZiweiRunning } from './running.ts'
import { transformationMap } from './transformations.ts'

const lastDay = dayNumber({ year: lastYear, month: 12, day: 31 })

/** What the board and the timeline below it draw, so that another decade needs no request. */
export function displayOf(cast: ZiweiCast, running: ZiweiRunning): ZiweiDisplay {
  const { pillars, birth, palaces } = cast
  const decades = decadesOf(cast, running)
  return {
    correctFourPillars: [pillars.year, pillars.month, pillars.day, pillars.hour].map((pillar) => ({
      stem: pillar[0]!,
      branch: pillar[1]!,
    })),
    yinYangGenderLabel: (isYang(cast.year) ? '阳' : '阴') + (birth.isMale ? '男' : '女'),
    timelineData: {
      decadals: decades.map(({ decade }) => decade),
      liuNians: [],
      ...finerTimes(cast, running),
    },
    decadals: decades.map(({ view }) => view),
    flyTargetsByPalace: byPalace((index) => fliesFrom(cast, index)),
    flowYearsByPalace: byPalace((index) => {
      const first =
        (branches.indexOf(palaces[index]!.earthlyBranch) - branches.indexOf(cast.year[1]!) + 12) % 12
      return [0, 1, 2, 3, 4].map((round) => first + 1 + round * 12).join(',')
    }),
  }
}

const byPalace = <T>(make: (index: number) => T): Record<string, T> =>
  Object.fromEntries(branches.map((_, index) => [index, make(index)]))

/** The years before the first decade, then the twelve decades. */
function decadesOf(
  cast: ZiweiCast,
  { age, scopes }: ZiweiRunning,
): { decade: ZiweiDecade; view: ZiweiDecadeView }[] {
  const { palaces, soul } = cast
  const inOrder = [...palaces].sort((one, other) => one.decadal.range[0]! - other.decadal.range[0]!)
  const firstAge = inOrder[0]!.decadal.range[0]!
  const isChild = age < firstAge
  const childhood = { index: isChild ? scopes.decadal!.index : soul, from: 1, to: firstAge - 1, range: '' }
  const decades = inOrder.map(({ index, decadal: { range }, decadalRangeText }) => ({
    index,
    from: range[0]!,
    to: range[1]!,
    range: decadalRangeText,
  }))
  return [childhood, ...decades].map(({ index, from, to, range }) => {
    const [stem, branch] = [...pillarOf(palaces[index]!)] as [string, string]
    return {
      decade: {
        range,
        stem,
        branch,
        startAge: from,
        name: range ? '大限' : '童限',
        palaceIndex: to < age ? -1 : index,
      },
      view: {
        decadalMutagenMap: transformationMap(stem, cast.school),
        liuNianList: yearsOf(cast, from, to),
        daLabelMap: byPalace((at) => `大${shortPalaceName(palaceNameFrom(index, at))[0]}`),
      },
    }
  })
}

const yearsOf = (cast: ZiweiCast, from: number, to: number): ZiweiYear[] =>
  Array.from({ length: to - from + 1 }, (_, at) => {
    const age = from + at
    const year = cast.lunar.year + age - 1
    const stemBranch = yearPillar(year)
    return { branch: stemBranch[1]!, year, age, stemBranch }
  })

/** The months of the year, the days of the month and the hours of the day that was asked for. */
function finerTimes({ birth }: ZiweiCast, { lunar, day }: ZiweiRunning) {
  const yearStem = yearPillar(lunar.year)[0]!
  const months = monthsOfLunarYear(lunar.year)
  const month = months.find((each) => each.month === lunar.month && each.isLeap === lunar.isLeap)!
  const days = Array.from({ length: month.days }, (_, at) => month.first + at)
  const firstDay = dayPosition(day) - lunar.day + 1
  const dayStem = pillarAt(dayPosition(day))[0]!

  const born = dayNumber(birth.day)
  const dayText = (at: number) => (at >= born && at <= lastDay ? isoDate(dateOfDayNumber(at)) : '')
  return {
    // A leap month has no palace of its own: the day for which it opens says as which month it counts.
    liuYue: months.map((each) => {
      const counted = countedMonth({ ...lunar, ...each, day: Math.min(lunar.day, each.days) }, birth.fixLeap)
      return `${lunarMonthName(each)} ${monthPillar(yearStem, branchOfIndex(counted - 1))}`
    }),
    // The same day of each month, or the nearest that it has in this life.
    liuYueDays: months.map(({ first, days }) => {
      const end = first + days - 1
      return born > end ? '' : dayText(Math.max(born, Math.min(first + lunar.day - 1, end)))
    }),
    liuRi: days.map((_, at) => `${lunarDayName(at + 1)} ${pillarAt(firstDay + at)}`),
    liuRiDays: days.map(dayText),
    liuShi: branches.map((branch) => `${branch}时 ${hourPillar(dayStem, branch)}`),
  }
}
