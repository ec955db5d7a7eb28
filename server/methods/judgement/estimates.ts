import type {
  LunduanCareer,
  LunduanPeakTiming,
  LunduanPeriod,
  LunduanWealth,
} from '../../../contracts/bazi/lunduan.ts'
import { trines } from '../../calendar/branch-relations.ts'
import { branchElement } from '../../calendar/ganzhi.ts'
import { lineOf, say, type Line, type Said } from '../../classics/listener.ts'
import { gradePillar } from './grades.ts'
import {
  ageIn,
  isHeavy,
  isLight,
  isRetired,
  isThere,
  isVisible,
  weightOf,
  type Family,
  type Judged,
  lastWorkingAge,
  listenerIn,
} from './judged.ts'
import { branchesOf, elementOfFamily, familyOfElement } from './signs.ts'

/** How far money and office reach, and in which luck periods most. */

/** What the chart fulfils, each with what it means. */
type Ways = [is: boolean, text: string][]

const wealthWays = (judged: Judged): Ways => {
  const { strength, pillars, special } = judged
  const there = (family: Family) => isThere(judged, family)
  const element = elementOfFamily(pillars.day[0]!, '财')
  const branches = branchesOf(pillars)
  const hasGroup = trines.some(
    (trine) =>
      branchElement(trine[1]!) === element && [...trine].every((branch) => branches.includes(branch)),
  )
  return [
    [strength.isStrong && !isLight(judged, '财') && there('官'), '担得起财，又有官星守着，赚得到也留得住'],
    [
      strength.isStrong && weightOf(judged, '印') > weightOf(judged, '比') && there('财'),
      '学识与资历能换成收入',
    ],
    [!strength.isStrong && there('财') && there('官') && there('印'), '有名望与资格托着，收入一步一步往上走'],
    [isHeavy(judged, '食') && isVisible(judged, '财'), '手艺有出路，作品能变成钱'],
    [special?.name === '从财格', '全盘都向着财走，顺势经营最有收获'],
    [!weightOf(judged, '财') && hasGroup, '财不露在明处，三支合成财局，钱来得不显眼'],
  ]
}

const careerWays = (judged: Judged): Ways => {
  const { strength, special } = judged
  const there = (family: Family) => isThere(judged, family)
  return [
    [strength.isStrong && !isLight(judged, '官') && there('印'), '能担责任，又有资历撑着，适合往上走'],
    [!strength.isStrong && there('官') && there('印'), '靠学识与前辈提携站稳脚'],
    [there('官') && isLight(judged, '官') && isVisible(judged, '财'), '起步不高，做出成绩就有人推一把'],
    [special?.name === '从杀格', '全盘都向着官杀走，跟着强的组织最能出头'],
    [isHeavy(judged, '七杀') && isVisible(judged, '食'), '压力大的事别人不敢接，你接得住'],
  ]
}

function levelOf(ways: Ways): { level: string; told: string[] } {
  const told = ways.filter(([is]) => is).map(([, text]) => text)
  return { level: told.length > 1 ? '上' : told.length ? '中' : '平', told }
}

/** "财富上等", "事业平平" */
export const calledLevel = (field: string, level: string): string =>
  field + (level === '平' ? '平平' : `${level}等`)

/** They tell of a life, so a child hears what comes and an old man what has been. */
const tell = (judged: Judged, line: Line): Said =>
  say({ ...listenerIn(judged, judged.nowYear), hearsWholeLife: true }, line)

const joined = (texts: string[]): string => texts.map((text) => `${text}。`).join('')

/** The ages at which people earn. Only a period that holds five of them can be one's best. */
const working = { from: 22, to: lastWorkingAge, fewest: 5 }

interface RatedPeriod extends LunduanPeriod {
  score: number
  grade: string
}

/** The periods of the working years, by how they suit the chart and what they bring. */
function workingPeriods(judged: Judged, wanted: Family, second: Family): RatedPeriod[] {
  return judged.periods
    .filter(
      ({ startAge, endAge }) =>
        Math.min(endAge, working.to) - Math.max(startAge, working.from) + 1 >= working.fewest,
    )
    .map((period) => {
      const { score, grade, tone, stem, main } = gradePillar(judged, period.pillar, 'luck')
      const brings = (family: Family) => stem.family === family || main.family === family
      return {
        ...period,
        grade,
        // What a period brings is no gain unless the period itself goes well.
        score: tone === 'ji' ? Math.max(score, 1) + (brings(wanted) ? 2 : brings(second) ? 1 : 0) : 0,
      }
    })
}

const bestOf = (periods: RatedPeriod[]) => Math.max(0, ...periods.map(({ score }) => score))

function peakTiming(judged: Judged, periods: RatedPeriod[]): LunduanPeakTiming {
  const best = bestOf(periods)
  if (best > 0)
    return {
      status: 'ready',
      periods: periods
        .filter(({ score }) => score === best)
        .map(({ pillar, startAge, endAge, startYear, endYear }) => {
          const cut = Math.max(0, 18 - startAge)
          return {
            pillar,
            endAge,
            endYear,
            startAge: startAge + cut,
            startYear: startYear + cut,
            dayunStartAge: startAge,
          }
        }),
      note: '',
    }
  const note = judged.periods.length
    ? '成年后的各步大运都不特别突出，看流年的机会。'
    : '时辰不明，排不出大运。'
  return { status: 'none', periods: [], note }
}

const sources: [name: string, source: string][] = [
  ['正财', '稳定的收入'],
  ['偏财', '经营与机会'],
  ['食', '技艺与作品'],
  ['官', '信誉与职责'],
  ['印', '资格与产业'],
]

/** By which ways money comes. Whoever takes a share of it is another matter. */
export function wealthWaysOf(judged: Judged): { level: string; told: string[] } {
  const { level, told } = levelOf(wealthWays(judged))
  return { level, told: told.length ? told : ['重在积累，一点一滴攒起来最稳'] }
}

export function wealthOf(judged: Judged): LunduanWealth {
  const { level, told } = wealthWaysOf(judged)
  // Advice for those who still earn.
  const isShared =
    isVisible(judged, '比') && isVisible(judged, '财') && !isRetired(ageIn(judged, judged.nowYear))
  return {
    level,
    // Nothing tells a sum of money.
    totalEstimate: '',
    sources: sources.filter(([name]) => isVisible(judged, name)).map(([, source]) => source),
    duanyu: tell(judged, joined([...told, ...(isShared ? ['有人分财，合伙与借贷要有字据'] : [])])),
    peakTiming: peakTiming(judged, workingPeriods(judged, '财', '食')),
  }
}

/** By the pattern's god; 七杀 goes its own way. */
const trades: Record<string, [titles: string, industry: string]> = {
  官: ['管理 行政', '公职、企事业单位'],
  七杀: ['军警 法务 外科', '执法、司法、医疗'],
  印: ['教学 研究', '教育、科研、出版'],
  食: ['技术 艺术', '技术服务、设计、演艺'],
  财: ['经营 理财', '商贸、金融'],
  比: ['自营 合伙', '自己的生意、个体服务'],
}

/** The star that somebody's work goes by: a family, or 七杀. */
export function tradeStarOf({ pattern, special, pillars }: Judged): string {
  // Who follows the stream of his chart goes where it goes, whatever the month alone would say.
  const followed =
    special?.kind === '从' ? familyOfElement(pillars.day[0]!, special.element || special.yong) : null
  const star = followed ?? pattern.god
  return star in trades ? star : pattern.family
}

export function careerOf(judged: Judged): LunduanCareer {
  const { level, told } = levelOf(careerWays(judged))
  const [titles, industry] = trades[tradeStarOf(judged)]!
  const periods = workingPeriods(judged, '官', '印')
  const best = bestOf(periods)
  const isShared = periods.filter(({ score }) => score === best).length > 1
  /** The first of the best periods that begin at these ages. */
  const stage = (from: number, to: number) => {
    const own = periods.filter(({ startAge }) => startAge >= from && startAge < to)
    const found = own.find(({ score }) => score === bestOf(own)) ?? own[0]
    if (!found) return ''
    const { grade, score, startAge, pillar } = found
    if (score <= 0) return `${grade}，以稳为主`
    return `${grade}，${startAge}岁起的${pillar}运${score < best ? '较顺' : isShared ? '很顺' : '最好'}`
  }
  return {
    level,
    titles: titles.split(' '),
    industry,
    careerStages: { early: stage(0, 35), middle: stage(35, 50), late: stage(50, working.to + 1) },
    duanyu: tell(
      judged,
      told.length
        ? joined(told)
        : lineOf(
            '一件事做深了，名声自然来。 | 长大以后，一件事做深了，名声自然来。 | 一件事做得深，名声是慢慢来的。',
          ),
    ),
    peakTiming: peakTiming(judged, periods),
  }
}
