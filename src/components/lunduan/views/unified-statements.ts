import type { LunduanTone } from '@contracts/bazi/lunduan'
import type { DayunScore } from './data'

/** The list of all statements on a chart, without what the tables above it say already. */

export interface UnifiedStatement {
  name?: string
  category?: string
  duanyu?: string
  type?: LunduanTone
  timing?: string
  timingYears?: { display?: string; dayun?: string }
  /** "mingli": the rules of destiny theory, else those of chart reading. */
  source?: string
}

/** Examples and footnotes that some rule bases write behind the statement. */
const appendices: RegExp[] = [
  /【?八字应事[\u4e00-\u9fa5]{0,8}】?[：:][^]*$/,
  /应事内容[：:][^]*$/,
  /补充解释[：:][^]*$/,
  /案例[一二三四五六]?(?:参考|及内容)?[：:][^]*$/,
  /八字[：:].*(?:\n|$)/g,
  /[①-⑳].*(?:\n|$)/g,
]

export const cleanStatement = (text = ''): string =>
  appendices
    .reduce((rest, appendix) => rest.replace(appendix, ''), text)
    .replace(/\n{2,}/g, '\n')
    .trim()

/** 桃花星 says no more than the row 桃花 of the table. */
const echoes = (name: string, param: string) =>
  name === param || (param.length <= 3 && ['星', '入命', '位'].some((end) => name === param + end))

export const otherCategory = '其他'

export const unifiedStatements = (
  statements: UnifiedStatement[],
  params: { name: string }[],
  category = '',
): UnifiedStatement[] =>
  statements
    .filter(({ name = '' }) => !name || !params.some((param) => echoes(name.trim(), param.name)))
    .map((each) => ({ ...each, duanyu: cleanStatement(each.duanyu) }))
    .filter((each) => !category || (each.category || otherCategory) === category)

const meanings: Record<string, string> = {
  桃花: '桃花多、异性缘旺',
  驿马: '可能有搬迁出行变动',
  阳刃: '需注意安全和意外',
  禄神: '衣食丰足、生活滋润',
  天乙: '易得贵人相助',
  财库: '财运聚散、可能大进财',
}

/** The years in which a star of the chart is stirred, each once. */
export function triggerYears(scores: (DayunScore | undefined)[]) {
  const years = new Map<number, { year: number; ganZhi: string; triggers: string[]; desc: string }>()
  for (const { year, ganZhi, triggers } of scores.flatMap((score) => score?.yearlyRatings ?? []))
    if (triggers.length && !years.has(year))
      years.set(year, {
        year,
        ganZhi,
        triggers,
        desc: triggers.map((trigger) => meanings[trigger] ?? trigger).join('、'),
      })
  return [...years.values()].sort((one, other) => one.year - other.year)
}

function elementStatus(count: number): { status: string; tone: LunduanTone } {
  if (!count) return { status: '缺', tone: 'xiong' }
  if (count >= 4) return { status: '过旺', tone: 'xiong' }
  if (count >= 3) return { status: '偏旺', tone: 'zhong' }
  return count === 1 ? { status: '偏弱', tone: 'zhong' } : { status: '均衡', tone: 'ji' }
}

/** Whole percents; a chart without any count has eight signs all the same. */
export function elementShares(counts: Record<string, number>) {
  const total = Object.values(counts).reduce((sum, count) => sum + count, 0) || 8
  return [...'金木水火土'].map((element) => {
    const count = counts[element] ?? 0
    return { element, count, percent: Math.round((count / total) * 100), ...elementStatus(count) }
  })
}
