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
  note,
  orbText,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { dateText, instantOf } from './until.ts'
import { contactText } from './words/contacts.ts'
import { needs } from './words/in-signs.ts'
import { reignIn, seasonIn } from './words/times.ts'

/** A sky of the first weeks of a life, read for its later years: it moves by a degree in months or years. */

const dayMs = 86_400_000
const reach = 1

export function progressedReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const ring = chart.overlay!
  const clock = clockOf(chart, ring)
  const contacts = contactEntries(chart, ring, clock)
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
      ...(isArc ? [] : [moonEntry(chart, moon, clock)]),
      sunEntry(chart, sun, clock),
    ],
    relationships: contacts.slice(2, 6),
    note: `${note}推进的接触说的是这段时间多出来的一面，过了就淡。`,
  }
}

interface Clock {
  now: Date
  /** Degrees in a day of the life. */
  paceOf(body: AstrologyBody): number
}

function clockOf(chart: ReadableChart, ring: ReadableChart): Clock {
  const { date, time } = ring.moment
  const now = new Date(`${date}T${time}${ring.offset}`)
  const born = instantOf(chart).getTime()
  const lived = now.getTime() - born
  const moved = instantOf(ring).getTime() - born
  const arc = angleTo(bodyOf(chart, 'Sun').longitude, bodyOf(ring, 'Sun').longitude)
  return {
    now,
    paceOf: ({ speed }) => (speed === null || !moved ? (arc / lived) * dayMs : (speed * moved) / lived),
  }
}

const after = ({ now }: Clock, days: number) => dateText(new Date(now.getTime() + days * dayMs))

/** When a body that moves on leaves its sign; "" for a standstill or when it takes longer than anybody plans. */
function leavingText(body: AstrologyBody, clock: Clock): string {
  const pace = clock.paceOf(body)
  const inSign = body.longitude % 30
  const days = (pace > 0 ? 30 - inSign : inSign) / Math.abs(pace)
  return days < 12_000 ? `到${after(clock, days)}` : ''
}

function moonEntry(chart: ReadableChart, moon: AstrologyBody, clock: Clock): Entry {
  const house = houseAt(chart, moon.longitude)
  return {
    title: `推进月亮在${moon.sign} · 本命第${house}宫`,
    subtitle: leavingText(moon, clock),
    text: `这几年让你安心的，是${needs[signAt(moon.longitude)]}。${seasonIn(chart, house)}`,
    evidence: [`推进月亮 ${moon.text}`, houseStart(chart, house)],
  }
}

function sunEntry(chart: ReadableChart, sun: AstrologyBody, clock: Clock): Entry {
  const born = bodyOf(chart, 'Sun')
  return {
    title: `推进太阳在${sun.sign}`,
    subtitle: leavingText(sun, clock),
    text:
      sun.sign === born.sign
        ? `它还在出生时的${sun.sign}，你仍然照本来的样子走，要的是${needs[signAt(sun.longitude)]}。`
        : `你生来要的是${needs[signAt(born.longitude)]}，这些年又学着要${needs[signAt(sun.longitude)]}。`,
    evidence: [`推进太阳 ${sun.text}`, `本命太阳 ${born.text}`],
  }
}

function contactEntries(chart: ReadableChart, ring: ReadableChart, clock: Clock): Entry[] {
  const rank = ({ key }: AstrologyBody) => chart.planets.findIndex((planet) => planet.key === key)
  const ofPlanets = majorOnly(chart.crossAspects ?? [], chart.planets).flatMap((aspect: AstrologyAspect) => {
    const [born, moved] = [bodyOf(chart, aspect.first), bodyOf(ring, aspect.second)]
    const [first, second] = rank(born) < rank(moved) ? [born, moved] : [moved, born]
    const text = contactText(first.key, second.key, aspect.angle)
    // The slow planets have hardly moved since the birth and would only repeat it.
    if (!text || (rank(moved) > 4 && chart.chartType !== 'solar-arc')) return []
    const exact = [born.longitude + aspect.angle, born.longitude - aspect.angle]
      .map((at) => angleTo(at, moved.longitude))
      .sort((one, other) => Math.abs(one) - Math.abs(other))[0]!
    return {
      orb: aspect.orb,
      entry: {
        title: `推进${moved.label}${aspect.label}本命${born.label}`,
        subtitle: spanText(exact, clock.paceOf(moved), clock),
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
    const exact = angleTo(chart.angles[near.angle], moved.longitude)
    return {
      orb: near.orb,
      entry: {
        title: `推进${moved.label}到了本命${angleNames[near.angle]}`,
        subtitle: spanText(exact, clock.paceOf(moved), clock),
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

/** `past` is how far the body is beyond the exact place, below 0 while it still comes nearer. */
function spanText(past: number, pace: number, clock: Clock): string {
  const toExact = -past / pace
  const toEnd = (reach - past * Math.sign(pace)) / Math.abs(pace)
  if (toEnd > 12_000) return ''
  return `${toExact > 0 ? `${after(clock, toExact)}最准，` : ''}到${after(clock, toEnd)}`
}
