import {
  mbtiTemperamentGroups,
  type MbtiGroupReport,
  type MbtiMember,
  type MbtiPairReport,
  type MbtiType,
} from '../../../contracts/mbti.ts'
import {
  areCouple,
  isOfFamily,
  personIn,
  relationByRole,
  type Relation,
} from '../../../contracts/relation.ts'
import { pairFit } from './pair-fit.ts'
import { gapTexts, scaleTexts, scenes } from './pair-texts.ts'
import { scales } from './scales.ts'

export type TypedMember = MbtiMember & { type: MbtiType }

const sceneIn = (relation: Relation | null, role: string) =>
  scenes.find(
    ({ relations, roles }) =>
      relation && relations.includes(relation) && (roles?.test(personIn(role)) ?? true),
  )

/** What the two are to each other. Roles that don't go together, such as 朋友 and 客户, are told from a third person's side. */
function sharedScene(a: TypedMember, b: TypedMember) {
  if (areCouple(a.role, b.role)) return sceneIn('couple', '')
  const [first, second] = [relationByRole(a.role), relationByRole(b.role)]
  // His wife and his son.
  if (first && second && first !== second && isOfFamily(first) && isOfFamily(second))
    return sceneIn('kin', '')
  const [one, other] = [sceneIn(first, a.role), sceneIn(second, b.role)]
  return !one || !other || one === other ? (one ?? other) : undefined
}

export function pairReport(a: TypedMember, b: TypedMember): MbtiPairReport {
  const scene = sharedScene(a, b)
  return {
    ...pairFit(a.type, b.type),
    scene: scene ? { name: scene.name, focus: scene.focus } : null,
    dims: scales.map(({ key, label, left }, scale) => {
      const [one, other] = [a.type[scale]!, b.type[scale]!]
      const place = one !== other ? 'apart' : one === left ? 'left' : 'right'
      const withNames = (text: string) =>
        text.replace(/\{(.)\}/g, (_braced, letter) => (letter === one ? a.name : b.name))
      const { title, plus, minus } = scaleTexts[key]![place]
      return {
        key,
        label,
        a: one,
        b: other,
        title,
        plus: withNames(plus),
        minus: withNames(minus),
        sceneTip: scene?.tips[key]![place] ?? '',
      }
    }),
  }
}

export function groupReport(people: TypedMember[]): MbtiGroupReport {
  const pairs = people.flatMap((one, i) =>
    people.slice(i + 1).map((other, further) => {
      const { score, level, relation } = pairFit(one.type, other.type)
      return { i, j: i + 1 + further, score, level, relation: relation.name }
    }),
  )
  const countOf = (letter: string) => people.filter(({ type }) => type.includes(letter)).length
  const letters = Object.fromEntries(
    scales.flatMap(({ left, right }) => [left, right]).map((letter) => [letter, countOf(letter)]),
  )
  return {
    average: Math.round(pairs.reduce((sum, { score }) => sum + score, 0) / pairs.length),
    groups: mbtiTemperamentGroups
      .map(({ key, name, types }) => ({
        key,
        name,
        count: people.filter(({ type }) => types.some((code) => code === type)).length,
      }))
      .filter(({ count }) => count > 0),
    letters,
    gaps: Object.entries(letters)
      .filter(([, count]) => !count)
      .map(([letter]) => gapTexts[letter]!),
    pairs,
  }
}
