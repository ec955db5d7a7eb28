import {
  sukuyoSceneGroups,
  type SukuyoMatchInput,
  type SukuyoMatchReport,
  type SukuyoReadingSection,
  type SukuyoScene,
} from '../../../contracts/sukuyo.ts'
import { isMinor } from '../../../contracts/relation.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { say } from '../../classics/listener.ts'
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

function readingOf(pair: Pair, scene: SukuyoScene, ages: number[]): SukuyoReadingSection[] {
  const { input, lodgeA, lodgeB, ab, ba } = pair
  const family = familyOf(ab)
  const people = [
    { key: 'a', name: input.a.name, lodge: lodgeA, age: ages[0]! },
    { key: 'b', name: input.b.name, lodge: lodgeB, age: ages[1]! },
  ]
  // Two people of one lodge would read the same twice.
  const told = lodgeA === lodgeB ? [{ ...people[0]!, name: '两人' }] : people
  const senior = input.senior === 'b' ? { name: input.b.name, other: ba } : { name: input.a.name, other: ab }
  const group = scene.key === 'general' ? '相处' : scene.name
  return [
    {
      key: 'lead',
      title: familyTexts[family].verdict,
      text: say({ ages }, familyTexts[family].pair),
      group: '',
    },
    {
      key: 'scene',
      title: '怎样相处',
      text: say(
        // Whoever chose lovers or partners at eighty wants to hear of them.
        { ages: ofChildren.includes(scene.key) ? ages : [] },
        sceneTexts[scene.key]![family],
      ),
      group,
    },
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
    ...told.flatMap(({ key, name, lodge, age }) => {
      const { full, name: short } = mansions[lodge]!
      const listener = { ages: [age], hearsWholeLife: true }
      const { gift, heart } = birthTexts[short]!
      return [
        {
          key: `${key}-heart`,
          title: `${name}怎样待人`,
          text: say(listener, heart),
          group: `${name} · ${full}`,
        },
        { key: `${key}-gift`, title: `${name}的长处`, text: say(listener, gift), group: `${name} · ${full}` },
      ]
    }),
  ]
}

/** The scenes in which a child may stand. */
const ofChildren = ['general', 'parent', 'sibling', 'bestie', 'friend', 'roommate', 'teacher']

/** Whatever was asked, as in old records and shared links: with somebody under 18 there is no love and no business. */
const sceneFor = ({ a, b }: { a: SolarDate; b: SolarDate }, asked: SukuyoScene, today: SolarDate) =>
  ofChildren.includes(asked.key) || ![a, b].some((birth) => isMinor(birth, today)) ? asked : general

const general = sukuyoSceneGroups[0]!.scenes[0]!

export function matchSukuyo(
  births: { a: SolarDate; b: SolarDate },
  asked: SukuyoMatchInput,
  askedScene: SukuyoScene,
  today: SolarDate,
): SukuyoMatchReport {
  const scene = sceneFor(births, askedScene, today)
  const input = { ...asked, scene: scene.key }
  const ages = [births.a, births.b].map((birth) => ageOn(birth, today))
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
    reading: { sections: readingOf(pair, scene, ages) },
    days: comingDays(today).map((date) => {
      const [a, b] = [dayFor(lodgeA, date, { ages }), dayFor(lodgeB, date, { ages })]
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
