import type { JsonRecord } from '../../../contracts/read.ts'
import { chapterOfLuck } from '../../../contracts/ziwei/chart.ts'
import { beijingNow } from '../../calendar/moment.ts'
import { pillarYear, yearPillar } from '../../calendar/pillars.ts'
import { transformationsOf } from '../../methods/ziwei/transformations.ts'
import { joined, labelled, records, texts, words } from '../fields.ts'

/** Twelve palaces, one line each, such as "夫妻乙丑：天机陷化忌、天魁 102-111岁", and the years that people ask about. */

const palaceName = (palace: JsonRecord): string => words(palace, 'name').replace(/^(仆役|奴仆)$/, '交友')

const starOf = (star: JsonRecord): string =>
  words(star, 'name') + words(star, 'brightness') + (words(star, 'mutagen') && `化${words(star, 'mutagen')}`)

const starsOf = (palace: JsonRecord) => [...records(palace, 'majorStars'), ...records(palace, 'minorStars')]

function tellPalace(palace: JsonRecord): string {
  const stars = starsOf(palace).map(starOf).join('、') || '无主星'
  const ages = words(palace, 'decadalRangeText')
  const sign = words(palace, 'heavenlyStem') + words(palace, 'earthlyBranch')
  return `${palaceName(palace)}${sign}：${joined([stars, palace.isBodyBranchPalace === true && '身宫', ages && `${ages}岁`])}`
}

function tellYear(year: number, chart: JsonRecord): string {
  const palaces = records(chart, 'palaces')
  const [stem, branch] = [...yearPillar(year)] as [string, string]
  const life = palaces.find((palace) => words(palace, 'earthlyBranch') === branch)
  if (!life) return ''
  const school = words(chart, 'calculationProfile.algorithm') === 'zhongzhou' ? 'zhongzhou' : 'default'
  const changed = transformationsOf(stem, school).flatMap((name, at) => {
    const palace = palaces.find((each) => starsOf(each).some((star) => words(star, 'name') === name))
    return palace ? `${name}化${'禄权科忌'[at]}入${palaceName(palace)}` : []
  })
  return `${year}年${stem}${branch}：流年命宫在本命${palaceName(life)}，${changed.join('、')}`
}

const titleOf = (chapter: string): string => chapter.split('\n', 1)[0]!
const withoutTitle = (chapter: string): string => chapter.slice(chapter.indexOf('\n') + 1)

/** The page's own chapters. The one on luck says what this decade and this year are like. */
const chaptersOf = (chart: JsonRecord) => {
  const [overview = '', ...others] = texts(chart, 'mingshu')
  const luck = others.find((chapter) => titleOf(chapter).endsWith(chapterOfLuck)) ?? ''
  return { overview, luck }
}

/** The overview with which the page begins. */
export const ziweiVerdict = (chart: JsonRecord): string => withoutTitle(chaptersOf(chart).overview)

export function tellZiwei(chart: JsonRecord): string[] {
  const year = pillarYear(beijingNow())
  return [
    joined([words(chart, 'lunarInfo'), words(chart, 'center.chineseDate'), words(chart, 'wuxingju')]),
    joined([labelled('命主', words(chart, 'mingZhu')), labelled('身主', words(chart, 'shenZhu'))]),
    ...records(chart, 'palaces').map(tellPalace),
    labelled(
      '现在的大限',
      joined([
        words(chart, 'horoscope.decadal.heavenlyStem') + words(chart, 'horoscope.decadal.earthlyBranch'),
      ]),
    ),
    tellYear(year, chart),
    tellYear(year + 1, chart),
    withoutTitle(chaptersOf(chart).luck),
  ]
}
