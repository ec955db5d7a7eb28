import { branches, growthStage, hiddenStems, stemElement, stems } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Judged, Sign, Strength } from './judged.ts'
import { branchesOf } from './signs.ts'

function levelOf(margin: number): Strength['level'] {
  if (margin >= 1.5) return '身旺'
  if (margin >= 0.5) return '偏旺'
  if (margin > -0.5) return '中和'
  return margin > -1.5 ? '偏弱' : '身弱'
}

/**
 * Whatever is of the day's own element or bears it, the day's stem included, against a middle that lies lower the more
 * of it the month gives. Counted in whole hundredths, so that a chart on the border falls on the same side everywhere.
 */
export function strengthOf({ day, month, hour }: FourPillars, signs: Sign[]): Strength {
  const tenths = (some: Sign[]) => some.reduce((sum, { weight }) => sum + Math.round(weight * 10), 0)
  const carrying = signs.filter(({ family }) => family === '比' || family === '印')
  const total = hour ? 8 : 6
  const own = tenths(carrying) + 10
  const fromMonth = tenths(
    carrying.filter(({ position, layer }) => position === 'month' && layer !== 'visible'),
  )
  const middle = 450 - 9 * fromMonth
  const margin = (own * 80 - middle * total) / total / 100
  const level = levelOf(margin)
  const near = level === '中和' ? '，相差不到半分，算作中和' : ''
  const share = fromMonth ? `月令${month[1]}帮身${fromMonth / 10}分` : `月令${month[1]}不帮身`
  return {
    isStrong: margin > 0,
    level,
    margin,
    pct: Math.round((own * 10) / total),
    basis: [
      `帮身的比劫与印，连同日主${day[0]}，共${own / 10}分，全盘${total}分`,
      `${share}，过${+((middle * total) / 800).toFixed(2)}分为强，${margin > 0 ? '已过' : '未过'}${near}`,
    ],
  }
}

/** Where the day's element stands firm: born, in office or at its height, seen from its yang stem. */
function rootsOf(dayStem: string): { firm: string[]; slight: string[] } {
  const element = stemElement(dayStem)
  const yang = stems.find((stem) => stemElement(stem) === element)!
  const firm =
    element === '土'
      ? [...'辰戌丑未巳午']
      : branches.filter((branch) => ['长生', '临官', '帝旺'].includes(growthStage(yang, branch)))
  const hides = (branch: string) => hiddenStems[branch]!.some((stem) => stemElement(stem) === element)
  return { firm, slight: branches.filter((branch) => hides(branch) && !firm.includes(branch)) }
}

export function rootOf(pillars: FourPillars): Judged['root'] {
  const { firm, slight } = rootsOf(pillars.day[0]!)
  const standing = (among: string[]) => branchesOf(pillars).filter((branch) => among.includes(branch))
  const [strong, weak] = [standing(firm), standing(slight)]
  if (strong.length) return { level: '重根', branches: strong }
  return { level: weak.length ? '轻根' : '无根', branches: weak }
}
