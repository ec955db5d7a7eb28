import { combinedStem } from '../../calendar/branch-relations.ts'
import { elementBornBy } from '../../calendar/element-relation.ts'
import { stemElement } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Family, SpecialPattern, Strength } from './judged.ts'
import { weightIn, type Place } from './places.ts'
import { elementOfFamily } from './signs.ts'
import { calledStar } from './telling.ts'

/** Charts in which everything runs one way, so that the day's stem follows instead of being helped. */

/** 甲己 make earth, 乙庚 metal, 丙辛 water, 丁壬 wood, 戊癸 fire. */
const changed: Record<string, string> = { 甲: '土', 乙: '金', 丙: '水', 丁: '木', 戊: '火' }
const ownNames: Record<string, string> = {
  木: '曲直格',
  火: '炎上格',
  土: '稼穑格',
  金: '从革格',
  水: '润下格',
}

export function specialPatternOf(
  pillars: FourPillars,
  places: Place[],
  { points }: Strength,
): SpecialPattern | null {
  if (!pillars.hour) return null
  if (points >= 10) return purePattern(pillars, places)
  const isRooted = places.some(({ isBranch, family }) => isBranch && (family === '比' || family === '印'))
  return isRooted ? null : (changedPattern(pillars, places) ?? followingPattern(pillars, places))
}

/** 专旺: nearly everything carries the day's stem. It wants to spend itself, where there is something to spend on. */
function purePattern({ day }: FourPillars, places: Place[]): SpecialPattern {
  const element = stemElement(day[0]!)
  const against = places.find(({ family }) => family !== '比' && family !== '印')
  const outlet = elementBornBy(element)
  const isOpen = places.some((place) => !place.isBranch && place.element === outlet)
  return {
    name: ownNames[element]!,
    kind: '专旺',
    element,
    yong: isOpen ? outlet : element,
    basis: [
      against
        ? `四柱除${against.character}以外都是${element}和生${element}的气`
        : `四柱都是${element}和生${element}的气`,
      isOpen ? `天干有${outlet}，旺气有处可泄` : `旺到极处，只宜顺着${element}走`,
    ],
  }
}

/** 化气: the day's stem joins its neighbour, and both become what the month is full of. */
function changedPattern({ day, month, hour }: FourPillars, places: Place[]): SpecialPattern | null {
  const dayStem = day[0]!
  const partner = combinedStem(dayStem)
  const element = changed[dayStem] ?? changed[partner]!
  const season = places.find(({ isBranch, position }) => isBranch && position === 'month')!
  if ((month[0] !== partner && hour[0] !== partner) || season.element !== element) return null
  const pair = changed[dayStem] ? dayStem + partner : partner + dayStem
  return {
    name: `${pair}化${element}格`,
    kind: '化气',
    element,
    yong: elementBornBy(element),
    basis: [`日主${dayStem}与${partner}相合，地支无根`, `月令${month[1]}正是${element}`],
  }
}

const followings: [Family, string][] = [
  ['财', '从财格'],
  ['官', '从杀格'],
  ['食', '从儿格'],
]

/** 从: the day's stem has nothing to stand on and goes with what is heaviest. */
function followingPattern({ day }: FourPillars, places: Place[]): SpecialPattern | null {
  const dayStem = day[0]!
  const [most, name] = followings.reduce((one, other) =>
    weightIn(places, other[0]) > weightIn(places, one[0]) ? other : one,
  )
  const weight = weightIn(places, most)
  const helpers = weightIn(places, '比') + weightIn(places, '印')
  // Money breaks the seal that would hold the day's stem.
  if (helpers > 2 || (weightIn(places, '印') && most !== '财')) return null
  // The little that a faint branch keeps is a root all the same, unless next to everything is against it.
  if (weight < (places.some(({ isFaint }) => isFaint) ? 10 : helpers ? 6 : 0)) return null

  const wealth = elementOfFamily(dayStem, '财')
  const rootless = `日主${dayStem}地支无根`
  if (weight < 6)
    return {
      name: '从势格',
      kind: '从',
      element: '',
      yong: wealth,
      basis: [`${rootless}，也没有比劫与印来帮`, '食伤、财、官杀都不独大，用财来连成一气'],
    }
  const element = elementOfFamily(dayStem, most)
  return {
    name,
    kind: '从',
    element,
    yong: most === '官' ? element : wealth,
    basis: [
      `${rootless}${helpers ? '，天干的帮扶也站不住' : ''}`,
      `${calledStar(most)}最重，日主随它走`,
      ...(weight < 8 ? ['势未到极处，也有人按身弱看'] : []),
    ],
  }
}
