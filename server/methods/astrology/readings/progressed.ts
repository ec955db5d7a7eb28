import type {
  AstrologyAspect,
  AstrologyBody,
  AstrologyInterpretationAnswer,
} from '../../../../contracts/astrology.ts'
import { houseAt } from '../figure.ts'
import { angleTo, signAt } from '../zodiac.ts'
import {
  angleNames,
  angleNear,
  bodyOf,
  houseStart,
  majorOnly,
  noteFor,
  orbText,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { askedInstantOf, dateText, instantOf, staysFrom, type Stay } from './until.ts'
import { contactText } from './words/contacts.ts'
import { needOf } from './words/in-signs.ts'
import { reignIn, seasonIn } from './words/times.ts'

/** A sky of the first weeks of a life, read for its later years: it moves by a degree in months or years. */

const reach = 1

export function progressedReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const ring = chart.overlay!
  const spanOf = spansOf(chart, ring)
  const contacts = contactEntries(chart, ring, spanOf)
  const [sun, moon] = [bodyOf(ring, 'Sun'), bodyOf(ring, 'Moon')]
  // The moon of a solar arc keeps its distance to the sun and tells nothing of its own.
  const isArc = chart.chartType === 'solar-arc'
  const moonHouse = houseAt(chart, moon.longitude)
  return {
    overview: [
      contacts.length
        ? `眼下起作用的是${contacts[0]!.title}。`
        : '推进行星眼下和本命行星没有接触，是平稳的一段。',
      isArc
        ? `太阳弧把太阳带到了${sun.text}。`
        : `这几年的心思多在${topicOf(chart, moonHouse)}上（推进月亮在第${moonHouse}宫）。`,
    ].join(''),
    sections: [
      ...contacts.slice(0, 2),
      ...(isArc ? [] : [moonEntry(chart, moon, leavingText(ring, moon, spanOf))]),
      sunEntry(chart, sun, leavingText(ring, sun, spanOf)),
    ],
    relationships: contacts.slice(2, 6),
    note: `${noteFor(chart)}推进的接触说的是这段时间多出来的一面，过了就淡。`,
  }
}

/** From when to when a body stands within reach of a longitude; undefined where nobody plans so far ahead. */
type SpanOf = (body: AstrologyBody, longitude: number, reach: number) => Omit<Stay, 'again'> | undefined

const longestMs = 12_000 * 86_400_000

function spansOf(chart: ReadableChart, ring: ReadableChart): SpanOf {
  const [born, now] = [instantOf(chart), askedInstantOf(ring)].map((date) => date.getTime()) as [
    number,
    number,
  ]
  const { daysForOne = 1 } = chart
  const sky = born + (now - born) / daysForOne
  const inSky = staysFrom(new Date(sky))
  const inLife = (date: Date) => new Date(now + (date.getTime() - sky) * daysForOne)
  const bySky = ({ key }: AstrologyBody, longitude: number, reach: number) => {
    const { exact, end } = inSky(key, longitude, reach)
    return { exact: exact && inLife(exact), end: inLife(end) }
  }
  // The arc takes all bodies along at one pace.
  const arc = angleTo(bodyOf(chart, 'Sun').longitude, bodyOf(ring, 'Sun').longitude)
  const afterDegrees = (degrees: number) => new Date(now + (degrees * (now - born)) / arc)
  const byArc = (body: AstrologyBody, longitude: number, reach: number) => {
    const past = angleTo(longitude, body.longitude)
    return { exact: past < 0 ? afterDegrees(-past) : undefined, end: afterDegrees(reach - past) }
  }
  return (body, longitude, reach) => {
    const span = (body.speed === null ? byArc : bySky)(body, longitude, reach)
    // On the day of birth an arc has no pace yet, and its end is no date.
    return span.end.getTime() - now < longestMs ? span : undefined
  }
}

/** When a body leaves its sign. */
function leavingText(ring: ReadableChart, body: AstrologyBody, spanOf: SpanOf): string {
  const span = spanOf(body, signAt(body.longitude) * 30 + 15, 15)
  return span ? `到${dateText(ring, span.end)}` : ''
}

function moonEntry(chart: ReadableChart, moon: AstrologyBody, leaving: string): Entry {
  const house = houseAt(chart, moon.longitude)
  return {
    title: `推进月亮在${moon.sign} · 本命第${house}宫`,
    subtitle: leaving,
    text: `这几年让你安心的，是${needOf(chart.listener, moon)}。${seasonIn(chart, house)}`,
    evidence: [`推进月亮 ${moon.text}`, houseStart(chart, house)],
  }
}

function sunEntry(chart: ReadableChart, sun: AstrologyBody, leaving: string): Entry {
  const born = bodyOf(chart, 'Sun')
  return {
    title: `推进太阳在${sun.sign}`,
    subtitle: leaving,
    text:
      sun.sign === born.sign
        ? `它还在出生时的${sun.sign}，你仍然照本来的样子走，要的是${needOf(chart.listener, sun)}。`
        : `你生来要的是${needOf(chart.listener, born)}，这些年又学着要${needOf(chart.listener, sun)}。`,
    evidence: [`推进太阳 ${sun.text}`, `本命太阳 ${born.text}`],
  }
}

function contactEntries(chart: ReadableChart, ring: ReadableChart, spanOf: SpanOf): Entry[] {
  const rank = ({ key }: AstrologyBody) => chart.planets.findIndex((planet) => planet.key === key)
  const ofPlanets = majorOnly(chart.crossAspects ?? [], chart.planets).flatMap((aspect: AstrologyAspect) => {
    const [born, moved] = [bodyOf(chart, aspect.first), bodyOf(ring, aspect.second)]
    const [first, second] = rank(born) < rank(moved) ? [born, moved] : [moved, born]
    const text = contactText(chart.listener, first.key, second.key, aspect.angle)
    // The slow planets have hardly moved since the birth and would only repeat it.
    if (!text || (rank(moved) > 4 && chart.chartType !== 'solar-arc')) return []
    const past = (at: number) => Math.abs(angleTo(at, moved.longitude))
    const exact = [born.longitude + aspect.angle, born.longitude - aspect.angle].sort(
      (one, other) => past(one) - past(other),
    )[0]!
    return {
      orb: aspect.orb,
      entry: {
        title: `推进${moved.label}${aspect.label}本命${born.label}`,
        subtitle: spanText(ring, spanOf(moved, exact, reach)),
        text,
        evidence: [
          `推进${moved.label} ${moved.text}`,
          `本命${born.label} ${born.text}`,
          `差${orbText(aspect.orb)}`,
        ],
      },
    }
  })
  const ofAngles = ring.planets.flatMap((moved) => {
    const near = angleNear(chart, moved.longitude, reach)
    if (!near || (rank(moved) > 4 && chart.chartType !== 'solar-arc')) return []
    return {
      orb: near.orb,
      entry: {
        title: `推进${moved.label}到了本命${angleNames[near.angle]}`,
        subtitle: spanText(ring, spanOf(moved, chart.angles[near.angle], reach)),
        text: reignIn(chart, moved.key),
        evidence: [
          `推进${moved.label} ${moved.text}`,
          `本命${angleNames[near.angle]} ${chart.axisPositions[near.angle].text}`,
          `差${orbText(near.orb)}`,
        ],
      },
    }
  })
  return [...ofAngles, ...ofPlanets].sort((one, other) => one.orb - other.orb).map(({ entry }) => entry)
}

function spanText(ring: ReadableChart, span: ReturnType<SpanOf>): string {
  if (!span) return ''
  return `${span.exact ? `${dateText(ring, span.exact)}最准，` : ''}到${dateText(ring, span.end)}`
}
