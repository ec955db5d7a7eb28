import type { WuyunComparison, WuyunInnate } from '../../../contracts/wuyun.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { childCare } from '../judgement/element-senses.ts'
import { qiStepAt, qiStepsOf } from './steps.ts'
import { stepCare, types } from './texts.ts'
import { movementText, qiText, yearAt, type WuyunYear } from './year.ts'

/**
 * Somebody's type by the year of his birth, and how today's weather suits it. The scale is ours: the movement counts
 * three, 司天 two and 在泉 one.
 */

interface Factor {
  element: string
  points: number
  source: string
  reason: string
}

function factorsOf(year: WuyunYear): Factor[] {
  const { element, isStrong, isEven, prevailing, celestial, terrestrial } = year
  return [
    {
      element: prevailing,
      points: 3,
      source: '岁运',
      reason: isEven
        ? `${element}运平气，不多不少`
        : isStrong
          ? `${element}运太过，${element}气偏多`
          : `${element}运不及，${prevailing}气来补`,
    },
    { element: celestial.element, points: 2, source: '司天', reason: `${qiText(celestial)}主上半年` },
    { element: terrestrial.element, points: 1, source: '在泉', reason: `${qiText(terrestrial)}主下半年` },
  ]
}

/** Both types, the stronger first, with their points of six. There are always two: 司天 and 在泉 differ. */
function rankedTypes(factors: Factor[]): [element: string, points: number][] {
  const points = new Map<string, number>()
  for (const each of factors) points.set(each.element, (points.get(each.element) ?? 0) + each.points)
  return [...points].sort(([, one], [, other]) => other - one)
}

export function innateOf(birth: SolarDate): WuyunInnate {
  const year = yearAt(birth)
  const factors = factorsOf(year)
  const [[first, points], [second]] = rankedTypes(factors) as [[string, number], [string, number]]
  const { id, name, color, desc } = types[first]!
  const { id: secondId, name: secondName, color: secondColor } = types[second]!
  return {
    ganzhi: year.pillar,
    fortune: { text: movementText(year) },
    climatic: {
      celestialText: qiText(year.celestial),
      terrestrialText: `在泉${qiText(year.terrestrial)}`,
    },
    primary: { id, name, color, desc, score: points / 6 },
    secondary: { id: secondId, name: secondName, color: secondColor },
    factors: factors.map(({ element, source, reason }) => ({
      type: types[element]!.id,
      source,
      typeName: types[element]!.name,
      reason,
    })),
  }
}

const levels = [
  { riskLevel: '低', riskColor: '#3f7d4f' },
  { riskLevel: '中', riskColor: '#94692f' },
  { riskLevel: '高', riskColor: '#b5473c' },
]

/** More of what somebody has plenty of is too much; what rules it brings him back into balance. */
export function compareWith(birth: SolarDate, today: SolarDate): WuyunComparison {
  const own = rankedTypes(factorsOf(yearAt(birth))).slice(0, 2)
  const strongest = own[0]![0]
  const isSmall = today.year - birth.year < 12
  const year = yearAt(today)
  const { guest } = qiStepsOf(year)[qiStepAt(today)]!
  const weather = [
    ...(year.isEven ? [] : [{ source: '今年岁运', element: year.prevailing }]),
    { source: '当下客气', element: guest.element },
  ]
  const meet = (relation: string, tell: (source: string, element: string, type: string) => string) =>
    own.flatMap(([element], at) =>
      weather
        .filter((each) => elementRelation(each.element, element) === relation)
        .map((each) =>
          // The second type is but a part of him.
          tell(
            each.source,
            each.element,
            at ? `兼有的${types[element]!.name}` : `${types[element]!.name}的人`,
          ),
        ),
    )
  // What is too much for one side of somebody isn't praised for what it does to the other.
  const isTooMuch = (each: string) => own.some(([element]) => element === each)
  const warnings = meet('same', (source, element, type) => `${source}也偏${element}，${type}更要节制`)
  return {
    ...levels[Math.min(warnings.length, 2)]!,
    warnings,
    benefits: meet('rules', (source, element, type) =>
      isTooMuch(element) ? '' : `${source}偏${element}，${type}正好松快些`,
    ).filter(Boolean),
    suggestions: [
      isSmall ? `${childCare[strongest]}。` : types[strongest]!.care,
      `这两个月${stepCare[guest.element]!.focus}。`,
    ],
  }
}
