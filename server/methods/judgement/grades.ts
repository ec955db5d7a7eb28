import type { LunduanTone } from '../../../contracts/bazi/lunduan.ts'
import { trines } from '../../calendar/branch-relations.ts'
import { branchElement, hiddenStems, stemElement } from '../../calendar/ganzhi.ts'
import type { ElementTag, GradedStem, Judged, PillarGrade } from './judged.ts'
import { branchesOf, kindOf } from './signs.ts'

/** How a luck period or a year suits a chart, held against the lives that 滴天髓阐微 and 千里命稿 tell of. */

const tagPoints: Record<ElementTag, number> = { 用: 2, 喜: 1, 闲: 0, 仇: -1, 忌: -2 }

const grades: [from: number, grade: string, tone: LunduanTone][] = [
  [3, '顺', 'ji'],
  [1, '平顺', 'ji'],
  [-1, '平', 'zhong'],
  [-3, '缓', 'xiong'],
  [-Infinity, '守', 'xiong'],
]

type Chart = Pick<Judged, 'pillars' | 'useful' | 'strength' | 'special'>

/** A strong day's stem is better spent than held (滴天髓阐微: 旺神在提纲，只宜泄而不宜制). */
function worthOf({ pillars, useful, strength, special }: Chart, stem: string): number {
  const own = tagPoints[useful.tags[stemElement(stem)]!]
  if (special || !strength.isStrong) return own
  const { family } = kindOf(pillars.day[0]!, stem)
  return own + (family === '食' ? 1 : family === '官' ? -1 : 0)
}

/**
 * Neither strong nor weak, or so weak that it may as well follow the others: what an element is worth foretells little
 * of such a life.
 */
const opennessOf = ({ strength: { points }, special }: Chart): PillarGrade['openness'] =>
  special ? null : points < -6 ? '极弱' : points >= -2 && points < 2 ? '中和' : null

/** The whole 三合 that a luck period's branch completes. */
const groupWith = ({ pillars }: Chart, branch: string): string | undefined => {
  const branches = [...branchesOf(pillars), branch]
  return trines.find(
    (trine) => trine.includes(branch) && [...trine].every((member) => branches.includes(member)),
  )
}

/** A luck period goes by its branch, a year by its stem (三命通会: 岁用天元，运用地支): that half counts twice. */
export function gradePillar(chart: Chart, pillar: string, kind: 'luck' | 'year'): PillarGrade {
  const [top, branch] = [pillar[0]!, pillar[1]!]
  const graded = (stem: string): GradedStem => ({
    ...kindOf(chart.pillars.day[0]!, stem),
    stem,
    tag: chart.useful.tags[stemElement(stem)]!,
  })
  const isLuck = kind === 'luck'
  const group = isLuck ? groupWith(chart, branch) : undefined
  const openness = isLuck ? opennessOf(chart) : null
  const main = hiddenStems[branch]![0]!
  const turned = group ? hiddenStems[group[1]!]![0]! : main
  const [byStem, byBranch] = [worthOf(chart, top), worthOf(chart, turned)]
  const score = isLuck ? byStem + 2 * byBranch : 2 * byStem + byBranch
  const told = openness ? Math.trunc(score / 2) + 1 : score
  const [, grade, tone] = grades.find(([from]) => told >= from)!
  return {
    score,
    grade,
    tone,
    byStem,
    byBranch,
    openness,
    stem: graded(top),
    main: graded(main),
    group: group ? { branches: group, element: branchElement(group[1]!) } : null,
    isSpent: [top, turned].some((stem) => worthOf(chart, stem) !== tagPoints[graded(stem).tag]),
    betterHalf: !isLuck || openness || byStem * byBranch >= 0 ? null : byStem > 0 ? 'first' : 'second',
  }
}
