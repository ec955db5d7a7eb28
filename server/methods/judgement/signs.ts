import { stemsCombine } from '../../calendar/branch-relations.ts'
import { elements, hiddenStems, mod, stemElement, tenGod } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Family, Judged, Position, Sign } from './judged.ts'

/** What stands in the pillars, and how much of each. */

const families: Record<string, Family> = {
  比肩: '比',
  劫财: '比',
  食神: '食',
  伤官: '食',
  偏财: '财',
  正财: '财',
  七杀: '官',
  正官: '官',
  偏印: '印',
  正印: '印',
}

export const positions: Position[] = ['year', 'month', 'day', 'hour']

/** The pillars that are known, from the year to the hour. */
export const knownPillars = (pillars: FourPillars): [Position, pillar: string][] =>
  positions.filter((position) => pillars[position]).map((position) => [position, pillars[position]])

export const branchesOf = (pillars: FourPillars): string[] =>
  knownPillars(pillars).map(([, pillar]) => pillar[1]!)

/** What a stem is to the day's, as the rules call it. */
export function kindOf(dayStem: string, stem: string): { god: string; family: Family } {
  const god = tenGod(dayStem, stem)
  return { god, family: families[god]! }
}

/** The element that is 财, 官 … to a day's stem: each is borne by the one before. */
export const elementOfFamily = (dayStem: string, family: Family): string =>
  elements[(elements.indexOf(stemElement(dayStem)) + '比食财官印'.indexOf(family)) % 5]!

/** What an element is to a day's stem. */
export const familyOfElement = (dayStem: string, element: string): Family =>
  [...'比食财官印'][mod(elements.indexOf(element) - elements.indexOf(stemElement(dayStem)), 5)] as Family

/** Tenths of a stem on top of a pillar. 寅, 巳 and 申 hide a third one that has no strength. */
const hiddenWeights = (branch: string): number[] => {
  if ('辰戌丑未'.includes(branch)) return [5, 3, 2]
  return hiddenStems[branch]!.length > 1 ? [7, 3, 0] : [10]
}

export function signsOf(pillars: FourPillars): Sign[] {
  const dayStem = pillars.day[0]!
  const known = knownPillars(pillars)
  const isPairBound = stemsCombine(pillars.year[0]!, pillars.month[0]!)
  const sign = (position: Position, layer: Sign['layer'], stem: string, tenths: number): Sign => ({
    ...kindOf(dayStem, stem),
    stem,
    element: stemElement(stem),
    position,
    layer,
    weight: tenths / 10,
    isBound: isPairBound && layer === 'visible' && position !== 'hour',
  })
  return [
    ...known
      .filter(([position]) => position !== 'day')
      .map(([position, pillar]) => sign(position, 'visible', pillar[0]!, 10)),
    ...known.flatMap(([position, pillar]) =>
      hiddenStems[pillar[1]!]!.map((stem, at) =>
        sign(position, at ? 'hidden' : 'main', stem, hiddenWeights(pillar[1]!)[at]!),
      ),
    ),
  ]
}

/** Summed in tenths: .7 and .3 wouldn't make 1. */
export function weigh(dayStem: string, signs: Sign[]): Judged['weights'] {
  const tenths: Record<string, number> = {}
  const add = (name: string, weight: number) => (tenths[name] = (tenths[name] ?? 0) + Math.round(weight * 10))
  for (const { stem, element, god, family, weight } of signs)
    for (const name of [stem, element, god, family]) add(name, weight)
  add(dayStem, 1)
  add(stemElement(dayStem), 1)
  return Object.fromEntries(Object.entries(tenths).map(([name, sum]) => [name, sum / 10]))
}
