import type {
  SukuyoMatchInput,
  SukuyoMatchReport,
  SukuyoReadingSection,
  SukuyoScene,
} from '../../../contracts/sukuyo.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { birthTexts } from './birth-texts.ts'
import { disclaimer, guideFor, ringFrom } from './chart.ts'
import { comingDays, dayFor, describeDay } from './day.ts'
import { mansions } from './lodge-facts.ts'
import { lodgeOfDay, placesAhead } from './lodge-of-day.ts'
import { distanceTexts, familyTexts, seniorTexts, standingOf } from './relation-texts.ts'
import { sceneTexts } from './scene-texts.ts'
import { distanceOf, familyOf, isFriendly, roles, toneOf, type Role } from './three-nines.ts'

interface Pair {
  input: SukuyoMatchInput
  lodgeA: number
  lodgeB: number
  /** What the second person is for the first, and the other way round. */
  ab: Role
  ba: Role
}

function pairDetail({ input: { a, b }, lodgeA, lodgeB, ab, ba }: Pair) {
  const band = distanceOf(placesAhead(lodgeA, lodgeB))
  if (lodgeA === lodgeB)
    return [{ key: 'same', title: `两人都是${mansions[lodgeA]!.full}`, text: standingOf.命 }]
  return [
    { key: 'ab', title: `${a.name}看${b.name}：${ab}位`, text: standingOf[ab] },
    { key: 'ba', title: `${b.name}看${a.name}：${ba}位`, text: standingOf[ba] },
    ...(band ? [{ key: 'band', title: `${band}距离`, text: distanceTexts[band] }] : []),
  ]
}

function readingOf(pair: Pair, scene: SukuyoScene): SukuyoReadingSection[] {
  const { input, lodgeA, lodgeB, ab, ba } = pair
  const family = familyOf(ab)
  const people = [
    { key: 'a', name: input.a.name, lodge: lodgeA },
    { key: 'b', name: input.b.name, lodge: lodgeB },
  ]
  // Two people of one lodge would read the same twice.
  const told = lodgeA === lodgeB ? [{ ...people[0]!, name: '两人' }] : people
  const senior = input.senior === 'b' ? { name: input.b.name, other: ba } : { name: input.a.name, other: ab }
  const group = scene.key === 'general' ? '相处' : scene.name
  return [
    { key: 'lead', title: familyTexts[family].verdict, text: familyTexts[family].pair, group: '' },
    { key: 'scene', title: '怎样相处', text: sceneTexts[scene.key]![family], group },
    ...(scene.senior
      ? [
          {
            key: 'senior',
            title: `给${senior.name}（${scene.senior}）`,
            text: seniorTexts[senior.other],
            group,
          },
        ]
      : []),
    ...told.flatMap(({ key, name, lodge }) => {
      const { full, name: short } = mansions[lodge]!
      const { gift, heart } = birthTexts[short]!
      return [
        { key: `${key}-heart`, title: `${name}怎样待人`, text: heart, group: `${name} · ${full}` },
        { key: `${key}-gift`, title: `${name}的长处`, text: gift, group: `${name} · ${full}` },
      ]
    }),
  ]
}

export function matchSukuyo(
  births: { a: SolarDate; b: SolarDate },
  input: SukuyoMatchInput,
  scene: SukuyoScene,
  today: SolarDate,
): SukuyoMatchReport {
  const lodgeA = lodgeOfDay(births.a)
  const lodgeB = lodgeOfDay(births.b)
  const ab = roles[placesAhead(lodgeA, lodgeB)]!
  const ba = roles[placesAhead(lodgeB, lodgeA)]!
  const pair: Pair = { input, lodgeA, lodgeB, ab, ba }
  const family = familyOf(ab)
  return {
    action: 'match',
    input,
    a: { name: input.a.name, mansion: mansions[lodgeA]! },
    b: { name: input.b.name, mansion: mansions[lodgeB]! },
    ring: ringFrom(lodgeA).map(({ offset, index, name, role, tone }) => {
      const roleB = roles[placesAhead(lodgeB, index)]!
      return {
        offset,
        index,
        name,
        roleA: role,
        toneA: tone,
        roleB,
        toneB: toneOf(roleB),
        natalA: index === lodgeA,
        natalB: index === lodgeB,
      }
    }),
    relation: {
      family,
      band: distanceOf(placesAhead(lodgeA, lodgeB)),
      verdict: { label: familyTexts[family].verdict },
      ab: { role: ab, friendly: isFriendly(ab) },
      ba: { role: ba, friendly: isFriendly(ba) },
    },
    sceneName: scene.name,
    pairDetail: pairDetail(pair),
    guide: guideFor(lodgeA),
    reading: { sections: readingOf(pair, scene) },
    days: comingDays(today).map((date) => {
      const [a, b] = [dayFor(lodgeA, date), dayFor(lodgeB, date)]
      return {
        ...describeDay(date),
        both: a.tone === 'good' && b.tone === 'good',
        a: { role: a.role },
        b: { role: b.role },
      }
    }),
    disclaimer,
  }
}
