import { voidBranches } from '../../calendar/ganzhi.ts'
import type { Chapter } from '../../classics/chapters.ts'
import {
  innerStrength,
  isVoid,
  placeKeys,
  tieBetween,
  tiesOf,
  usedPlace,
  type Lesson,
  type PlaceKey,
  type Places,
} from './lesson.ts'
import { generalRules, matterRules } from './matter-signs.ts'
import { lackingPlaces, patternsOf } from './patterns.ts'
import { bondsOf, fullNames, groundOf } from './ties.ts'

/** Something in the lesson that speaks for the matter or against it. */
export interface Reason {
  ground: string
  says: string
  weight: number
}

// The weights are our own: the old book says what helps and what harms, never how much.
const innerWeights: Record<string, number> = { 旺: 2, 相: 1, 休: 0, 囚: -1, 死: -2 }
const outerWeights: Record<string, number> = { 旺: 1, 相: 1, 休: 0, 囚: -1, 死: -1 }
const verdicts = ['事可成', '事缓', '事不成'] as const

const rulesOf = (kind: Chapter | undefined) => (kind && matterRules[kind]) || generalRules

/** "将神壬戌（河魁）": the position that the reading starts from. */
export function nameUsed(places: Places): string {
  const key = usedPlace(places)
  const { stem, branch, name } = places[key]
  return `${fullNames[key]}${stem}${branch}（${name}）`
}

/** How strong it is, and what the other three do to it. */
function strengthOfUsed({ day, places, outer }: Lesson): Reason[] {
  const used = usedPlace(places)
  const inner = innerStrength(places, used)
  const weight = innerWeights[inner]! + (outerWeights[outer[used]] ?? 0)
  const states = `课内${inner}${outer[used] && `、课外${outer[used]}`}`
  const says = ['气弱，力不从心', '力量平平', '力量尚可', '根气足，事有力'][
    Math.max(-1, Math.min(weight, 2)) + 1
  ]!
  const fromOthers = placeKeys
    .filter((key) => key !== used)
    .map((key) => tieBetween(places, key, used))
    .filter(({ tie, from, to }) => to === used && !tie.endsWith('比') && !isVoid(day, places[from]))
    .map((tie) => {
      const isBorne = tie.tie[1] === '生'
      return {
        ground: groundOf(places, tie),
        says: isBorne ? '用爻得生' : '用爻受克',
        weight: isBorne ? 1 : -1,
      }
    })
  return [{ ground: nameUsed(places) + states, says, weight }, ...fromOthers]
}

/** A void sign makes hopes empty, and worries too. */
function hollowness({ day, places }: Lesson, isWorry?: boolean): Reason[] {
  if (!isVoid(day, places[usedPlace(places)])) return []
  const ground = `${nameUsed(places)}落在旬空${voidBranches(day)}`
  return [
    isWorry
      ? { ground, says: '忧处落空，事情可以化解', weight: 2 }
      : { ground, says: '眼前多虚，出旬以后才算数', weight: -3 },
  ]
}

/** "驿马在将神" */
export const spiritAt = (name: string, ...keys: PlaceKey[]): string =>
  `${name}在${keys.map((key) => fullNames[key]).join('、')}`

/** What the rules of the matter find in this lesson, the weightiest first. */
function signsOf({ day, places, spirits }: Lesson, kind: Chapter | undefined): Reason[] {
  const { signs } = rulesOf(kind)
  const used = usedPlace(places)
  const found: { name: string; ground: string }[] = [
    // What a void position does comes to nothing.
    ...tiesOf(places)
      .filter(({ from }) => !isVoid(day, places[from]))
      .map((tie) => ({ name: tie.tie, ground: groundOf(places, tie) })),
    ...bondsOf(day, places).filter(({ isBroken }) => !isBroken),
    ...patternsOf(places),
    ...spirits[used].map((name) => ({ name, ground: spiritAt(name, used) })),
  ]
  return found
    .flatMap(({ name, ground }) => {
      const sign = signs[name]
      return sign ? [{ ground, weight: sign[0], says: sign[1] }] : []
    })
    .sort((one, other) => Math.abs(other.weight) - Math.abs(one.weight))
}

/** About these nothing is done or left undone: what comes of them says it all. */
const happenings: (Chapter | undefined)[] = ['疾病', '孕育', '官非', '比赛', '行人', '失物']

export interface Judgement {
  verdict: (typeof verdicts)[number]
  /** What it means for the matter: "事可成，财可得", "好得慢". */
  headline: string
  /** Empty, or the one reason that the sign is void. */
  hollow: Reason[]
  strength: Reason[]
  signs: Reason[]
}

export function judge(lesson: Lesson, kind: Chapter | undefined): Judgement {
  const { ends, isWorry } = rulesOf(kind)
  const hollow = hollowness(lesson, isWorry)
  const strength = strengthOfUsed(lesson)
  const signs = signsOf(lesson, kind)
  const sum = [...hollow, ...strength, ...signs].reduce((all, { weight }) => all + weight, 0)
  // 四大空亡: neither good nor ill comes about in full.
  const total = lackingPlaces(lesson.day, lesson.places).length ? sum / 2 : sum
  const grade = total > 1 ? 0 : total < -1 ? 2 : 1
  const [verdict, end] = [verdicts[grade], ends[grade]]
  const headline = happenings.includes(kind) ? end : `${verdict}，${end}`
  return { verdict, headline, hollow, strength, signs }
}
