import { e_tilt, MakeTime, SiderealTime } from 'astronomy-engine'
import type { AstrologyHouseSystem } from '../../../contracts/astrology.ts'
import { mod } from '../../calendar/ganzhi.ts'

/** Degrees north and east. */
export interface Place {
  latitude: number
  longitude: number
}

export interface Angles {
  ascendant: number
  midheaven: number
  /** Right ascension of the meridian. */
  meridian: number
  /** Of the ecliptic against the equator. */
  tilt: number
  latitude: number
}

const radians = Math.PI / 180
const sin = (degrees: number) => Math.sin(degrees * radians)
const cos = (degrees: number) => Math.cos(degrees * radians)
const tan = (degrees: number) => Math.tan(degrees * radians)
const direction = (y: number, x: number) => mod(Math.atan2(y, x) / radians, 360)

const tiltAt = (date: Date): number => e_tilt(MakeTime(date)).tobl

export const anglesAt = (date: Date, { latitude, longitude }: Place): Angles =>
  anglesOf(15 * SiderealTime(date) + longitude, tiltAt(date), latitude)

/** The angles that belong to a midheaven, for charts that move it by a rule of their own. */
export function anglesBelow(midheaven: number, date: Date, latitude: number): Angles {
  const tilt = tiltAt(date)
  return anglesOf(direction(sin(midheaven) * cos(tilt), cos(midheaven)), tilt, latitude)
}

function anglesOf(meridian: number, tilt: number, latitude: number): Angles {
  const midheaven = eclipticAt(meridian, tilt)
  const rising = direction(cos(meridian), -(sin(meridian) * cos(tilt) + tan(latitude) * sin(tilt)))
  // Within the polar circles the point that rises may lie on the western side of the midheaven.
  const ascendant = mod(rising - midheaven, 360) > 180 ? mod(rising + 180, 360) : rising
  return { ascendant, midheaven, meridian: mod(meridian, 360), tilt, latitude }
}

/** The longitude on the ecliptic that has a right ascension. */
const eclipticAt = (ascension: number, tilt: number): number =>
  direction(sin(ascension), cos(ascension) * cos(tilt))

/** Beyond the polar circles some degrees never rise, so that their way can't be divided. */
export const hasPlacidus = ({ latitude, tilt }: Angles): boolean => Math.abs(latitude) < 90 - tilt

/** Whether a degree of the ecliptic stands above the horizon. */
export function isAbove(longitude: number, { meridian, tilt, latitude }: Angles): boolean {
  const declination = Math.asin(sin(tilt) * sin(longitude)) / radians
  const ascension = direction(sin(longitude) * cos(tilt), cos(longitude))
  const height =
    sin(latitude) * sin(declination) + cos(latitude) * cos(declination) * cos(meridian - ascension)
  return height > 0
}

/** Equal houses and whole signs need nothing but the ascendant. */
export const plainCusps = (
  system: Exclude<AstrologyHouseSystem, 'placidus'>,
  ascendant: number,
): number[] => {
  const first = system === 'equal' ? ascendant : ascendant - (ascendant % 30)
  return Array.from({ length: 12 }, (_, house) => mod(first + 30 * house, 360))
}

/** Where the twelve houses begin. `placidus` needs `hasPlacidus`. */
export function cuspsOf(system: AstrologyHouseSystem, angles: Angles): number[] {
  const { ascendant, midheaven } = angles
  if (system !== 'placidus') return plainCusps(system, ascendant)
  // From the tenth to the third; the others lie opposite.
  const eastern = [
    midheaven,
    placidusCusp(angles, 30, (arc) => arc / 3),
    placidusCusp(angles, 60, (arc) => (arc * 2) / 3),
    ascendant,
    placidusCusp(angles, 120, (arc) => 180 - ((180 - arc) * 2) / 3),
    placidusCusp(angles, 150, (arc) => 180 - (180 - arc) / 3),
  ]
  const western = eastern.map((cusp) => mod(cusp + 180, 360))
  return [...eastern.slice(3), ...western, ...eastern.slice(0, 3)]
}

/**
 * The degree that has done a share of its way. `shareOf` gets the arc from the meridian to the horizon for that very
 * degree, so the answer is approached from a first guess.
 */
function placidusCusp(
  { meridian, tilt, latitude }: Angles,
  guess: number,
  shareOf: (arc: number) => number,
): number {
  let ascension = meridian + guess
  for (let round = 0; round < 200; round++) {
    const declination = Math.asin(sin(tilt) * sin(eclipticAt(ascension, tilt)))
    const arc = 90 + Math.asin(tan(latitude) * Math.tan(declination)) / radians
    const next = meridian + shareOf(arc)
    const isStill = Math.abs(next - ascension) < 1e-7
    ascension = next
    if (isStill) break
  }
  return eclipticAt(ascension, tilt)
}
