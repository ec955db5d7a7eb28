import type { AstrologyHouseSystem, AstrologyPointKey } from '../../../contracts/astrology.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { anglesAt, cuspsOf, hasPlacidus, isAbove, plainCusps, type Angles } from './houses.ts'
import { ascendingNode, longitudeAt, speedAt } from './positions.ts'
import type { Setting } from './setting.ts'
import { bodies } from './zodiac.ts'

/** A body, a node or an angle on the circle. */
export interface Point {
  key: AstrologyPointKey
  longitude: number
  /** Degrees a day; null for what has no motion of its own. */
  speed: number | null
}

export interface Houses {
  /** Where the twelve begin. */
  cusps: number[]
  system: AstrologyHouseSystem
  /** The asked system knows no houses so near to the pole. */
  isReplaced?: boolean
}

/** One wheel: a sky, or what was reckoned from one. */
export interface Figure {
  /** What it stands for: its caption. */
  setting: Setting
  /** The sky that it was taken from. */
  instant: Date
  planets: Point[]
  /** The northern one before the southern one. */
  nodes: Point[]
  ascendant: number
  midheaven: number
  houses: Houses
  /** True when everything was reckoned from a sky, so that nothing moves. */
  isDerived?: boolean
}

/** The moon's node goes once round in 18.6 years. */
const nodeSpeed = -0.05295

export const planetsAt = (instant: Date): Point[] =>
  bodies.map(({ body }) => ({
    key: body as AstrologyPointKey,
    longitude: longitudeAt(body, instant),
    speed: speedAt(body, instant),
  }))

export function nodesAt(instant: Date): Point[] {
  const north = ascendingNode(instant)
  return [
    { key: 'NorthNode', longitude: north, speed: nodeSpeed },
    { key: 'SouthNode', longitude: mod(north + 180, 360), speed: nodeSpeed },
  ]
}

export function housesOf(asked: AstrologyHouseSystem, angles: Angles): Houses {
  const isReplaced = asked === 'placidus' && !hasPlacidus(angles)
  const system = isReplaced ? 'whole-sign' : asked
  return { cusps: cuspsOf(system, angles), system, isReplaced }
}

/** The sky over a place. */
export function skyOver(setting: Setting): Figure {
  const { instant } = setting
  const angles = anglesAt(instant, setting)
  return {
    setting,
    instant,
    planets: planetsAt(instant),
    nodes: nodesAt(instant),
    ascendant: angles.ascendant,
    midheaven: angles.midheaven,
    houses: housesOf(setting.houseSystem, angles),
  }
}

export const longitudeOf = (figure: Figure, key: AstrologyPointKey): number =>
  pointsOf(figure).find((point) => point.key === key)!.longitude

/** The sun above the horizon. Beyond the polar circles its way from the ascendant doesn't tell that. */
export const isDayBirth = (figure: Figure): boolean =>
  isAbove(longitudeOf(figure, 'Sun'), anglesAt(figure.instant, figure.setting))

export const pointsOf = ({ planets, nodes, ascendant, midheaven }: Figure): Point[] => [
  ...planets,
  ...nodes,
  { key: 'Ascendant', longitude: ascendant, speed: null },
  { key: 'Midheaven', longitude: midheaven, speed: null },
]

/** 1 to 12: the house whose beginning was passed last. */
export function houseAt({ cusps }: Pick<Houses, 'cusps'>, longitude: number): number {
  // An ascendant reckoned back from its own cusp may miss it by the last bit.
  const passed = cusps.map((cusp) => mod(longitude - cusp + 1e-9, 360))
  return passed.indexOf(Math.min(...passed)) + 1
}

/** Every longitude taken to another one; the houses stay as they are. */
function moved(figure: Figure, rule: (longitude: number) => number): Figure {
  const move = (point: Point): Point => ({ ...point, longitude: mod(rule(point.longitude), 360) })
  return {
    ...figure,
    planets: figure.planets.map(move),
    nodes: figure.nodes.map(move),
    ascendant: mod(rule(figure.ascendant), 360),
    midheaven: mod(rule(figure.midheaven), 360),
  }
}

/** What is reckoned from a sky stands still. */
export function stilled(figure: Figure): Figure {
  const still = (point: Point): Point => ({ ...point, speed: null })
  return {
    ...figure,
    planets: figure.planets.map(still),
    nodes: figure.nodes.map(still),
    isDerived: true,
  }
}

/** The whole wheel turned, houses and all. */
export const turned = (figure: Figure, by: number): Figure => ({
  ...moved(figure, (longitude) => longitude + by),
  houses: { ...figure.houses, cusps: figure.houses.cusps.map((cusp) => mod(cusp + by, 360)) },
})

/** The birth's sky with a new longitude for each point by a rule, and equal houses from its own ascendant. */
export function reckoned(birth: Setting, rule: (longitude: number) => number): Figure {
  const made = moved(skyOver({ ...birth, houseSystem: 'equal' }), rule)
  return stilled({ ...made, houses: { cusps: plainCusps('equal', made.ascendant), system: 'equal' } })
}
