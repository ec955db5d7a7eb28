import type { NamingBasic, XiyongResult } from '../../../contracts/naming/proposals.ts'
import { seasonalState } from '../../calendar/element-relation.ts'
import { elements, pillarPosition, stemElement, tenGod } from '../../calendar/ganzhi.ts'
import { pillarNames, type FourPillars } from '../../calendar/pillars.ts'
import { badField } from '../../frame/call.ts'
import { elementCounts } from '../bazi/match/elements.ts'
import { judge } from '../judgement/judge.ts'
import type { ElementTag, Judged } from '../judgement/judged.ts'

/** The birth for which a name is chosen or judged. Refuses pillars that don't exist. */
export function judgeBirth(basic: Partial<NamingBasic>, isMale: boolean): Judged {
  const pillars: FourPillars = {
    year: `${basic.yearGan}${basic.yearZhi}`,
    month: `${basic.monthGan}${basic.monthZhi}`,
    day: `${basic.dayGan}${basic.dayZhi}`,
    hour: `${basic.timeGan}${basic.timeZhi}`,
  }
  if (Object.values(pillars).some((pillar) => pillarPosition(pillar) < 0)) throw badField('四柱')
  return judge({ pillars, isMale })
}

/** 旺相休囚死 in words that parents can read beside the name of their child. */
const seasons: Record<string, string> = { 旺: '当令', 相: '得助', 休: '气退', 囚: '气受制', 死: '气弱' }

/** Strength and favourable elements, as the judgement of the chart has them. */
export function needsOf({ pillars, strength, special, useful }: Judged): XiyongResult {
  const dayStem = pillars.day[0]!
  const wuxingCount = elementCounts(pillars)
  return {
    dayGan: dayStem,
    dayWuxing: stemElement(dayStem),
    shenQiangRuo: special?.name ?? strength.level,
    yueLing: seasons[seasonalState(stemElement(dayStem), pillars.month[1]!)]!,
    tongDangPct: strength.pct,
    yiDangPct: 100 - strength.pct,
    shiShenList: (Object.keys(pillarNames) as (keyof FourPillars)[]).map((position) => ({
      zhu: pillarNames[position],
      shiShen: position === 'day' ? '日主' : tenGod(dayStem, pillars[position][0]!),
    })),
    wuxingCount,
    lackWuxing: elements.filter((element) => !wuxingCount[element]),
    xiyong: [useful.yong, useful.xi],
    jishen: [useful.ji, useful.chou],
  }
}

const elementScores: Record<ElementTag, number> = { 用: 96, 喜: 96, 闲: 70, 仇: 45, 忌: 45 }

/** What a character's element is worth to a birth. */
export const elementScore = (element: string, { useful }: Pick<Judged, 'useful'>): number =>
  elementScores[useful.tags[element]!]
