import {
  seniorByBirth,
  sukuyoSceneGroups,
  type SukuyoMatchInput,
  type SukuyoMatchReport,
  type SukuyoReadingSection,
  type SukuyoScene,
} from '../../../contracts/sukuyo.ts'
import { areGenerations, isMinor } from '../../../contracts/relation.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import type { SolarDate } from '../../calendar/moment.ts'
import { babyNote, say } from '../../classics/listener.ts'
import { birthTexts } from './birth-texts.ts'
import { disclaimer, guideFor, ringFrom } from './chart.ts'
import { comingDays, dayFor, describeDay } from './day.ts'
import { mansions } from './lodge-facts.ts'
import { lodgeOfDay, placesAhead } from './lodge-of-day.ts'
import { distanceTexts, familyTexts, seniorTexts, standingOf } from './relation-texts.ts'
import { sceneTexts } from './scene-texts.ts'
import { distanceOf, familyOf, isFriendly, roles, toneOf, type Role } from './three-nines.ts'

interface Person {
  name: string
  birth: SolarDate
  age: number
  lodge: number
  /** What the other one is for him. */
  role: Role
}

type Pair = readonly [Person, Person]

/** Until then nobody sees others in a way that words could tell. By 虚岁, as all ages here. */
const firstViews = 7

/** How one sees the other. */
function viewOf(viewer: Person, other: Person): string {
  const { text, ofElder = text, ofYounger = text } = standingOf[viewer.role]
  const ofOther = viewer.birth.year > other.birth.year ? ofElder : ofYounger
  const told = areGenerations(viewer.birth, other.birth) ? ofOther : text
  return viewer.age < firstViews ? `长大以后，${told}` : told
}

function pairDetail(pair: Pair) {
  const [a, b] = pair
  const note = babyNote(pair)
  const ofBaby = note ? [{ key: 'baby', title: '从会说话时看起', text: note }] : []
  if (a.lodge === b.lodge)
    return [...ofBaby, { key: 'same', title: `两人都是${mansions[a.lodge]!.full}`, text: standingOf.命.text }]
  const band = distanceOf(placesAhead(a.lodge, b.lodge))
  return [
    ...ofBaby,
    { key: 'ab', title: `${a.name}看${b.name}：${a.role}位`, text: viewOf(a, b) },
    { key: 'ba', title: `${b.name}看${a.name}：${b.role}位`, text: viewOf(b, a) },
    ...(band ? [{ key: 'band', title: `${band}距离`, text: distanceTexts[band] }] : []),
  ]
}

/** What the lodge says of somebody. How a child treats others isn't settled yet. */
function traitsOf({ age, lodge }: Person) {
  const { gift, heart } = birthTexts[mansions[lodge]!.name]!
  const hear = (text: string) =>
    say({ ages: [age], hearsWholeLife: true }, age < 13 ? `长大以后，${text}` : text)
  return { gift: hear(gift), heart: hear(heart) }
}

function seniorSection({ key, senior: called }: SukuyoScene, { name, role }: Person) {
  const { text, elder = text, client } = seniorTexts[role]
  const told = key === 'client' ? client : ['parent', 'inlaw'].includes(key) ? elder : text
  return { key: 'senior', title: `给${name}（${called}）`, text: told }
}

function readingOf(pair: Pair, scene: SukuyoScene, senior: 'a' | 'b'): SukuyoReadingSection[] {
  const [a, b] = pair
  const ages = pair.map(({ age }) => age)
  const family = familyOf(a.role)
  // Two people of one lodge would read the same twice.
  const told = a.lodge === b.lodge ? [{ ...a, name: '两人', age: Math.min(...ages) }] : pair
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
        { ages: ofAllAges.includes(scene.key) ? ages : [] },
        sceneTexts[scene.key]![family],
      ),
      group,
    },
    ...(scene.senior ? [{ ...seniorSection(scene, senior === 'b' ? b : a), group }] : []),
    ...told.flatMap((person, at) => {
      const { heart, gift } = traitsOf(person)
      const group = `${person.name} · ${mansions[person.lodge]!.full}`
      return [
        { key: `${'ab'[at]}-heart`, title: `${person.name}怎样待人`, text: heart, group },
        { key: `${'ab'[at]}-gift`, title: `${person.name}的长处`, text: gift, group },
      ]
    }),
  ]
}

/** The scenes in which a child may stand. */
const ofChildren = ['general', 'parent', 'sibling', 'bestie', 'friend', 'roommate', 'teacher']

/** The scenes that are told otherwise to children or to the old. */
const ofAllAges = [...ofChildren, 'spouse']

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
  const senior = seniorByBirth(scene.key, [births.a, births.b], today) ?? asked.senior
  const input = { ...asked, scene: scene.key, senior }
  const ages = [births.a, births.b].map((birth) => ageOn(birth, today))
  const lodgeA = lodgeOfDay(births.a)
  const lodgeB = lodgeOfDay(births.b)
  const ab = roles[placesAhead(lodgeA, lodgeB)]!
  const ba = roles[placesAhead(lodgeB, lodgeA)]!
  const pair: Pair = [
    { name: input.a.name, birth: births.a, age: ages[0]!, lodge: lodgeA, role: ab },
    { name: input.b.name, birth: births.b, age: ages[1]!, lodge: lodgeB, role: ba },
  ]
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
    reading: { sections: readingOf(pair, scene, senior) },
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
