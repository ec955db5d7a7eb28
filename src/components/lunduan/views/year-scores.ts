import type { DayunScore, YearlyRating } from './data'

/** What single years bring, told by the stars that are stirred in them. */

interface DimensionRule {
  trigger: string
  label: string
  /** What the trigger adds. */
  effect: number
  raise: string[]
  lower: string[]
}

const rules: Record<string, DimensionRule> = {
  桃花运: { trigger: '桃花', label: '桃花', effect: 25, raise: ['食神', '伤官'], lower: [] },
  财运: {
    trigger: '冲财库',
    label: '财库',
    effect: 25,
    raise: ['正财', '偏财', '食神'],
    lower: ['比肩', '劫财'],
  },
  贵人运: { trigger: '天乙', label: '贵人', effect: 25, raise: ['正印', '偏印', '正官'], lower: [] },
  健康运: { trigger: '阳刃', label: '阳刃', effect: -25, raise: ['正印', '偏印'], lower: ['七杀'] },
  事业运: {
    trigger: '驿马',
    label: '驿马',
    effect: 25,
    raise: ['正官', '七杀', '比肩', '劫财'],
    lower: [],
  },
}

const labelOf = (score: number) =>
  score >= 80 ? '极旺' : score >= 65 ? '旺' : score >= 45 ? '平' : score >= 30 ? '弱' : '注意'

function yearOf(name: string, own: number, { year, ganZhi, shiShen, triggers }: YearlyRating) {
  const rule = Object.hasOwn(rules, name) ? rules[name] : undefined
  const isTriggered = !!rule && triggers.includes(rule.trigger)
  const sum =
    own +
    (isTriggered ? rule.effect : 0) +
    (rule?.raise.includes(shiShen) ? 12 : 0) -
    (rule?.lower.includes(shiShen) ? 12 : 0) +
    (triggers.includes('禄神') ? 5 : 0)
  const score = Math.min(100, Math.max(0, sum))
  return { year, ganZhi, score, label: labelOf(score), dimTrigger: isTriggered ? rule.label : '' }
}

/** Each dimension of a luck period through its ten years. */
export function dimYearlyData({ dimensions = [], yearlyRatings = [] }: DayunScore) {
  if (!yearlyRatings.length) return []
  return dimensions.map(({ name, score, text }) => {
    const yearData = yearlyRatings.map((rating) => yearOf(name, score, rating))
    const count = (...labels: string[]) => yearData.filter(({ label }) => labels.includes(label)).length
    return {
      name,
      score,
      text,
      yearData,
      wangCount: count('极旺', '旺'),
      pingCount: count('平'),
      ruoCount: count('弱', '注意'),
    }
  })
}

/** In this order, whatever the order of a year's triggers: within a luck period, and for a year alone. */
const sentences: [trigger: string, inPeriod: string, alone: string][] = [
  ['桃花', '该年踩中桃花位，异性缘旺盛', '桃花入位，异性缘旺盛，利于恋爱结婚'],
  ['驿马', '驿马星动，可能有搬迁出行', '驿马星动，可能有搬迁出行变动'],
  ['天乙', '天乙贵人年，易得贵人相助', '天乙贵人年，易得他人相助'],
  ['禄神', '禄神到位，衣食无忧', '禄神到位，衣食丰足'],
  ['阳刃', '阳刃值年，需注意安全', '阳刃值年，需注意安全和健康'],
  ['冲财库', '冲开财库，可能有大进财', '冲开财库，正财偏财机会增多'],
]

export function analyseYearOfPeriod({ triggers, rating }: Pick<YearlyRating, 'triggers' | 'rating'>): string {
  const told = sentences.filter(([trigger]) => triggers.includes(trigger)).map(([, text]) => text)
  if (rating === '极旺') told.push('整体运势极旺，把握机会')
  if (rating === '注意') told.push('该年运势偏弱，需谨慎行事')
  return told.length ? `${told.join('；')}。` : '该年运势平稳，保持现状即可。'
}

export interface LiunianYear {
  year: number
  ganZhi: string
  shiShen: string
  shiShenFull?: string
  age?: number
  isCurrentYear?: boolean
  triggers: string[]
}

export function analyseYear({
  shiShen,
  shiShenFull,
  triggers,
}: Omit<LiunianYear, 'year' | 'ganZhi'>): string {
  const god = shiShenFull || shiShen
  return [
    ...(god ? [`流年十神为${god}`] : []),
    ...sentences.filter(([trigger]) => triggers.includes(trigger)).map(([, , text]) => text),
    ...(triggers.length ? [] : ['该年无特殊触发事件，运势平稳']),
  ]
    .map((sentence) => `${sentence}。`)
    .join('')
}

/** By how many stars are stirred. */
export const rateYear = ({ triggers }: Pick<LiunianYear, 'triggers'>): string =>
  ['平', '平上', '旺'][triggers.length] ?? '极旺'

/** The first three rules of each trigger, none twice, eight at the most. */
export const rulesOfYear = (triggers: string[], rulesOf: (type: string) => string[]): string[] =>
  [...new Set(triggers.flatMap((trigger) => rulesOf(trigger).slice(0, 3)))].slice(0, 8)
