import type { AstrologyAspect, AstrologyAspectMode } from '../../../contracts/astrology.ts'
import { pointsOf, type Figure, type Point } from './figure.ts'
import { angleTo, nameOf } from './zodiac.ts'

/** As the wheel's legend has them. */
const colors = { joined: '#8054a0', easy: '#227775', hard: '#b44345', minor: '#8a8390' }

interface AspectKind {
  angle: number
  label: string
  manner: keyof typeof colors
}

export const majorAspects: AspectKind[] = [
  { angle: 0, label: '合', manner: 'joined' },
  { angle: 60, label: '六合', manner: 'easy' },
  { angle: 90, label: '刑', manner: 'hard' },
  { angle: 120, label: '拱', manner: 'easy' },
  { angle: 180, label: '冲', manner: 'hard' },
]

const minorAspects: AspectKind[] = [
  { angle: 30, label: '半六合', manner: 'minor' },
  { angle: 45, label: '半刑', manner: 'minor' },
  { angle: 135, label: '补八分', manner: 'minor' },
  { angle: 150, label: '梅花', manner: 'minor' },
]

const kindsIn = { major: majorAspects, extended: [...majorAspects, ...minorAspects] }

/** How many degrees an aspect may be off. Schools differ; the more charts take part, the less is usual. */
export interface Orbs {
  major: number
  sextile: number
  /** 0 leaves the minor aspects out. */
  minor: number
}

export const orbs = {
  ownChart: { major: 8, sextile: 6, minor: 2 },
  people: { major: 6, sextile: 4, minor: 1 },
  transits: { major: 3, sextile: 3, minor: 0 },
  progressions: { major: 1, sextile: 1, minor: 0 },
} satisfies Record<string, Orbs>

const orbOf = ({ major, sextile, minor }: Orbs, { angle, manner }: AspectKind): number =>
  manner === 'minor' ? minor : angle === 60 ? sextile : major

/** The southern node stands opposite the northern one and would say everything twice. */
const partners = (figure: Figure, mode: AstrologyAspectMode): Point[] =>
  mode === 'major' ? figure.planets : pointsOf(figure).filter(({ key }) => key !== 'SouthNode')

function aspectOf(first: Point, second: Point, within: Orbs, mode: AstrologyAspectMode): AstrologyAspect[] {
  const apart = Math.abs(angleTo(first.longitude, second.longitude))
  return kindsIn[mode]
    .filter((kind) => Math.abs(apart - kind.angle) < orbOf(within, kind))
    .map(({ angle, label, manner }) => ({
      key: `${first.key}-${second.key}`,
      first: first.key,
      second: second.key,
      firstLabel: nameOf(first.key),
      secondLabel: nameOf(second.key),
      label,
      angle,
      orb: Math.abs(apart - angle),
      color: colors[manner],
    }))
}

/** Of two points of one chart, whatever the wheel was asked to draw. The southern node counts here. */
export const majorAspectOf = (first: Point, second: Point): AstrologyAspect | undefined =>
  aspectOf(first, second, orbs.ownChart, 'major')[0]

const closestFirst = (aspects: AstrologyAspect[]) => aspects.sort((one, other) => one.orb - other.orb)

export function aspectsWithin(figure: Figure, mode: AstrologyAspectMode): AstrologyAspect[] {
  const points = partners(figure, mode)
  return closestFirst(
    points.flatMap((first, at) =>
      points
        .slice(at + 1)
        // These two depend on each other by the hour and the latitude alone.
        .filter(({ key }) => first.key !== 'Ascendant' || key !== 'Midheaven')
        .flatMap((second) => aspectOf(first, second, orbs.ownChart, mode)),
    ),
  )
}

export const aspectsBetween = (
  inner: Figure,
  outer: Figure,
  within: Orbs,
  mode: AstrologyAspectMode,
): AstrologyAspect[] =>
  closestFirst(
    partners(inner, mode).flatMap((first) =>
      partners(outer, mode).flatMap((second) => aspectOf(first, second, within, mode)),
    ),
  )
