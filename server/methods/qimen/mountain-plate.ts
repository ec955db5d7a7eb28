import { branches } from '../../calendar/ganzhi.ts'
import { hourPillar, yearPillar } from '../../calendar/pillars.ts'
import { Refusal } from '../../frame/call.ts'
import { ring } from './palaces.ts'
import { castPlate, type Plate } from './rotating-plate.ts'
import { juOfTerm, termsFromSolstice } from './term-ju.ts'
import { turnedBy, type TurningPillar } from './yin-plate.ts'

/** 山向: the plate of a building, from where it faces and when it was built. */

/** 15° each, 子 in the north. */
const mountains = [...'子癸丑艮寅甲卯乙辰巽巳丙午丁未坤申庚酉辛戌乾亥壬']

interface Mountain {
  name: string
  /** Counted from 壬: the trigrams, branches and solar terms begin there. */
  place: number
  branch: string
  palace: number
  /** The third of 5° in which the degree lies, 0 to 2. */
  third: number
}

export function mountainAt(degree: number): Mountain {
  const fromNorth = (degree + 7.5) % 360
  const at = Math.floor(fromNorth / 15)
  const place = (at + 1) % 24
  return {
    name: mountains[at]!,
    place,
    // Two mountains share one.
    branch: branches[Math.floor(place / 2)]!,
    palace: ring[Math.floor(place / 3)]!,
    third: Math.floor((fromNorth % 15) / 5),
  }
}

export interface BuildingInput {
  /** Where it faces, 0 to 360. */
  degree: number
  buildYear: number
  /** 0 to 2: another third of the seat's mountain than the degree says. */
  third?: number
}

/** The pillar that turns it is that of an hour, made of the facing and the build year. */
export interface MountainPlate extends Plate, TurningPillar {
  seat: Mountain
  facing: Mountain
  term: string
  isYang: boolean
  ju: number
  third: number
  /** Of the build year; it stands in the place of the day. */
  yearPillar: string
  /** Clockwise from the top of the board, which is the south. */
  arrow: number
}

export function castMountain({ degree, buildYear, third }: BuildingInput): MountainPlate {
  const [facing, seat] = [mountainAt(degree), mountainAt(degree + 180)]
  const term = termsFromSolstice[seat.place]!
  const { isYang, ju: threeJu } = juOfTerm(term)
  const usedThird = third ?? seat.third
  const ju = threeJu[usedThird]!
  const built = yearPillar(buildYear)
  const pillar = hourPillar(built[0]!, facing.branch)
  return {
    ...castPlate({ isYang, ju, pillar }),
    ...turnedBy(pillar),
    seat,
    facing,
    term,
    isYang,
    ju,
    third: usedThird,
    yearPillar: built,
    arrow: (degree + 180) % 360,
  }
}

export function readDegree(degree: number): number {
  if (degree < 0 || degree > 360) throw new Refusal('朝向度数须在0至360之间')
  return degree
}
