import type {
  AstrologyAngle,
  AstrologyAspect,
  AstrologyBody,
  AstrologyInterpretationAnswer,
  AstrologyPointKey,
} from '../../../../contracts/astrology.ts'
import { mod } from '../../../calendar/ganzhi.ts'
import { houseAt } from '../figure.ts'
import { angleTo } from '../zodiac.ts'
import {
  angleNames,
  ascendantRuler,
  bodyOf,
  housesRuledBy,
  houseStart,
  houseText,
  majorOnly,
  noteFor,
  orbText,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { dateText, dayText, instantOf, staysFrom, type Stay, type StayOf } from './until.ts'
import { mannerOf } from './words/contacts.ts'
import { effectOf, newsOf, seasonIn, touchedIn, type Touched } from './words/times.ts'

/** What the sky of a day does to a birth's chart: the slow planets first, each with its time. */

interface Contact {
  passing: AstrologyBody
  /** Whose longitude it makes an aspect to. */
  point: { key: Touched; label: string; text: string; longitude: number; house: number }
  angle: number
  label: string
  orb: number
}

const reach = 3
const slow: AstrologyPointKey[] = ['Jupiter', 'Saturn', 'Uranus', 'Neptune', 'Pluto']
const isSlow = ({ key }: AstrologyBody) => slow.includes(key)

export function transitReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const sky = chart.overlay!
  const stayOf = staysFrom(instantOf(sky))
  const contacts = contactsOf(chart, sky).sort((one, other) => weigh(chart, other) - weigh(chart, one))
  const told = grouped(contacts.filter(({ passing }) => isSlow(passing)))
    .slice(0, 4)
    .map((group) => ({ ...group, stay: stayIn(group.contact, stayOf) }))
  // What several planets want of one point within days would only contradict itself.
  const short = grouped(contacts.filter(({ passing }) => !isSlow(passing) && passing.key !== 'Moon'))
    .filter(
      ({ contact }, at, all) => all.findIndex((each) => each.contact.point.key === contact.point.key) === at,
    )
    .slice(0, 4)
  return {
    overview: told.length
      ? summary(chart, told.slice(0, 3))
      : `眼下没有慢行星贴近你的本命行星，日子由自己安排。木星走在${inBirth(chart, sky, 'Jupiter')}，土星走在${inBirth(chart, sky, 'Saturn')}。`,
    sections: [
      ...told.map((each, at) => contactEntry(chart, each, told.slice(0, at))),
      ...soon(chart, short, stayOf),
    ],
    placements: (['Jupiter', 'Saturn'] as const).map((key) => passage(chart, sky, key, stayOf)),
    note: `${noteFor(chart)}时间按行星离准确相位${reach}°以内计算。`,
  }
}

interface Lasting extends Group {
  stay: Stay
}

/** By what is touched, since several planets often reach the same point at once. */
function summary(chart: ReadableChart, told: Lasting[]): string {
  const points = [...new Set(told.map(({ contact }) => contact.point.key))]
  return points
    .map((key) => {
      const own = told.filter(({ contact }) => contact.point.key === key)
      const times = own.map(
        ({ contact, stay }) => `${nameOf(contact)}，到${dateText(chart.overlay!, stay.end)}`,
      )
      const news = [...new Set(own.map(({ contact }) => newsOf(contact.passing.key, contact.angle)))]
      return `${touchedIn(chart, key)}：${news.join('，也')}（${times.join('；')}）。`
    })
    .join('')
}

const nameOf = ({ passing, label, point }: Contact) => `行运${passing.label}${label}本命${point.label}`

const axisKeys: Record<AstrologyAngle, Contact['point']['key']> = {
  ascendant: 'Ascendant',
  midheaven: 'Midheaven',
  descendant: 'Descendant',
  imumCoeli: 'ImumCoeli',
}

function contactsOf(chart: ReadableChart, sky: ReadableChart): Contact[] {
  const ofPlanets = majorOnly(chart.crossAspects ?? [], chart.planets).map((aspect: AstrologyAspect) => ({
    passing: bodyOf(sky, aspect.second),
    point: bodyOf(chart, aspect.first),
    angle: aspect.angle,
    label: aspect.label,
    orb: aspect.orb,
  }))
  const ofAngles = sky.planets.flatMap((passing) =>
    (Object.keys(axisKeys) as AstrologyAngle[]).flatMap((angle) => {
      const longitude = chart.angles[angle]
      const orb = Math.abs(angleTo(longitude, passing.longitude))
      const point = {
        key: axisKeys[angle],
        label: angleNames[angle],
        text: chart.axisPositions[angle].text,
        longitude,
        house: houseAt(chart, longitude),
      }
      return orb < reach ? { passing, point, angle: 0, label: '合', orb } : []
    }),
  )
  return [...ofPlanets, ...ofAngles]
}

/** Slow on quick counts most: what the slow ones do to each other everybody of an age has at the same time. */
function weigh(chart: ReadableChart, { passing, point, orb, angle }: Contact): number {
  const at = chart.planets.findIndex(({ key }) => key === point.key)
  const isOwnRuler = point.key === ascendantRuler(chart)
  return (
    (at > 6 ? -3 : at > 4 ? 0 : at > 1 ? 2 : 3) +
    (isOwnRuler ? 1 : 0) +
    (angle === 0 ? 1 : 0) -
    orb +
    (passing.key === 'Jupiter' ? -0.5 : 0)
  )
}

interface Group {
  contact: Contact
  /** What the same planet does to other points in the same way: nobody wants to read it twice. */
  also: Contact[]
}

function grouped(contacts: Contact[]): Group[] {
  const isAlike = (one: Contact, other: Contact) =>
    one.passing.key === other.passing.key && mannerOf(one.angle) === mannerOf(other.angle)
  return contacts
    .filter((contact, at) => contacts.findIndex((each) => isAlike(each, contact)) === at)
    .map((contact) => ({
      contact,
      also: contacts
        .filter(
          (each) =>
            each !== contact &&
            isAlike(each, contact) &&
            !slow.slice(2).includes(each.point.key as AstrologyPointKey),
        )
        .slice(0, 2),
    }))
}

/** Of the two longitudes at which the aspect would be exact, the one that the planet is near. */
function stayIn({ passing, point, angle }: Contact, stayOf: StayOf): Stay {
  const [one, other] = [point.longitude + angle, point.longitude - angle] as [number, number]
  const isFirst = Math.abs(angleTo(one, passing.longitude)) < Math.abs(angleTo(other, passing.longitude))
  return stayOf(passing.key, isFirst ? one : other, reach)
}

const alsoText = (chart: ReadableChart, also: Contact[]): string =>
  also.length ? `${also.map(({ point }) => touchedIn(chart, point.key)).join('、')}也一样。` : ''

/** Where in life it shows; when the point has been told above, how the two go together. */
function whereText(chart: ReadableChart, { point, angle }: Contact, above: Lasting[]): string {
  const before = above.find(({ contact }) => contact.point.key === point.key)?.contact
  if (before) {
    const isAgainst = (mannerOf(angle) === 'hard') !== (mannerOf(before.angle) === 'hard')
    return `上面的${before.passing.label}说的也是这件事，${isAgainst ? '一个相助，一个相制，有顺有不顺' : '两者作用相同，影响更大'}。`
  }
  if (!chart.planets.some(({ key }) => key === point.key)) return ''
  const ruled = housesRuledBy(chart, point.key as AstrologyPointKey).filter((house) => house !== point.house)
  const where = [point.house, ...ruled].map((house) => topicOf(chart, house)).join('、')
  return `本命${point.label}在第${point.house}宫${ruled.length ? `，又管着第${ruled.join('、')}宫` : ''}，多半应在${where}上。`
}

function contactEntry(chart: ReadableChart, { contact, also, stay }: Lasting, above: Lasting[]): Entry {
  const { passing, point, angle, orb } = contact
  return {
    title: nameOf(contact),
    subtitle: `${stay.exact ? `${dateText(chart.overlay!, stay.exact)}最准，` : ''}到${dateText(chart.overlay!, stay.end)}${stay.again ? `，${dateText(chart.overlay!, stay.again)}再来一次` : ''}`,
    text: `${effectOf(chart, passing.key, angle, point.key)}${whereText(chart, contact, above)}${alsoText(chart, also)}`,
    evidence: [
      `行运${passing.label} ${passing.text}${passing.retrograde ? '（逆行）' : ''}`,
      `本命${point.label} ${point.text}`,
      `${contact.label}，差${orbText(orb)}`,
      ...also.map((each) => `${each.label}本命${each.point.label} ${each.point.text}`),
    ],
  }
}

/** What passes within days, in one entry. */
function soon(chart: ReadableChart, groups: Group[], stayOf: StayOf): Entry[] {
  if (!groups.length) return []
  return [
    {
      title: '近期',
      text: groups
        .map(
          ({ contact, also }) =>
            `${nameOf(contact)}（到${dayText(chart.overlay!, stayIn(contact, stayOf).end)}）。${effectOf(chart, contact.passing.key, contact.angle, contact.point.key)}${alsoText(chart, also)}`,
        )
        .join('\n'),
      evidence: groups.map(
        ({ contact: { passing, point }, also }) =>
          `行运${passing.label} ${passing.text}，${[point, ...also.map((each) => each.point)].map(({ label, text }) => `本命${label} ${text}`).join('，')}`,
      ),
    },
  ]
}

const inBirth = (chart: ReadableChart, sky: ReadableChart, key: AstrologyPointKey): string =>
  `你的${houseText(chart, houseAt(chart, bodyOf(sky, key).longitude))}`

/** The house of the birth that a slow planet goes through, and when it comes to the next one. */
function passage(chart: ReadableChart, sky: ReadableChart, key: 'Jupiter' | 'Saturn', stayOf: StayOf): Entry {
  const body = bodyOf(sky, key)
  const house = houseAt(chart, body.longitude)
  const begin = chart.cusps[house - 1]!
  const half = mod(chart.cusps[house % 12]! - begin, 360) / 2
  const { end, again } = stayOf(key, begin + half, half)
  const manner = key === 'Jupiter' ? '木星带来机会，主动就有回应。' : '土星要求高，慢一点，做实一点。'
  return {
    title: `${body.label}走在你的第${house}宫`,
    subtitle: `到${dateText(chart.overlay!, end)}${again ? `，${dateText(chart.overlay!, again)}再回来` : ''}`,
    text: `${seasonIn(chart, house)}${manner}`,
    evidence: [`行运${body.label} ${body.text}`, houseStart(chart, house)],
  }
}
