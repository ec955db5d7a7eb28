import type { AstrologyPointKey, AstrologyTechniqueAnswer } from '../../../../contracts/astrology.ts'
import { mod } from '../../../calendar/ganzhi.ts'
import { houseAt, isDayBirth, longitudeOf, type Figure } from '../figure.ts'
import { nameOf, positionOf, signAt } from '../zodiac.ts'

/** What the old books say of the seven planets in the signs. Each planet has the character of its day here. */

const keys: Record<string, AstrologyPointKey> = {
  日: 'Sun',
  月: 'Moon',
  水: 'Mercury',
  金: 'Venus',
  火: 'Mars',
  木: 'Jupiter',
  土: 'Saturn',
}

/** By sign, from 白羊 on. */
const rulers = '火金水月日水金火木土土木'

export const rulerOf = (sign: number): AstrologyPointKey => keys[rulers[sign]!]!

/** Sign and degree at which each is lifted up. */
const exaltations: Record<string, number> = {
  日: 0,
  月: 1,
  水: 5,
  金: 11,
  火: 9,
  木: 3,
  土: 6,
}

/** For fire, earth, air and water: by day, by night, and the one that helps. */
const triplicities = ['日木土', '金月火', '土水木', '金火月']

/** Ten degrees each, round and round from 白羊 on. */
const faces = '火日金水月土木'

/** The Egyptian terms of each sign: a lord and the degree up to which it counts. */
const terms = [
  '木6金12水20火25土30',
  '金8水14木22土27火30',
  '水6木12金17火24土30',
  '火7金13水19木26土30',
  '木6金11土18水24火30',
  '水7金17木21火28土30',
  '土6水14木21金28火30',
  '火7金11水19木24土30',
  '木12金17水21土26火30',
  '水7木14金22土26火30',
  '水7金13木20火25土30',
  '金12木16水19火28土30',
].map((sign) => [...sign.matchAll(/(\D)(\d+)/g)].map(([, lord, until]) => [lord!, Number(until)] as const))

const termLord = (longitude: number): string =>
  terms[signAt(longitude)]!.find(([, until]) => mod(longitude, 30) < until)![0]

/** 入庙 and 入旺, 三分, 界 and 面, or 落陷 and 落弱 opposite the first two. */
function dignitiesOf(planet: string, longitude: number, isDay: boolean): string[] {
  const sign = signAt(longitude)
  const opposite = (sign + 6) % 12
  const [byDay, byNight, helper] = triplicities[sign % 4]!
  return [
    rulers[sign] === planet && '入庙',
    exaltations[planet] === sign && '入旺',
    (isDay ? byDay : byNight) === planet && '三分主',
    helper === planet && '三分助',
    termLord(longitude) === planet && '入界',
    faces[Math.floor(mod(longitude, 360) / 10) % 7] === planet && '入面',
    rulers[opposite] === planet && '落陷',
    exaltations[planet] === opposite && '落弱',
  ].filter((dignity) => dignity !== false)
}

export type Standing = '入庙' | '入旺' | '落陷' | '落弱'

/** Whether the sign lends a planet strength or takes it; undefined for most, and for those that the old books lack. */
export function standingOf(key: AstrologyPointKey, longitude: number): Standing | undefined {
  const planet = Object.keys(keys).find((each) => keys[each] === key)
  const sign = signAt(longitude)
  const opposite = (sign + 6) % 12
  if (!planet) return undefined
  if (rulers[sign] === planet) return '入庙'
  if (exaltations[planet] === sign) return '入旺'
  if (rulers[opposite] === planet) return '落陷'
  return exaltations[planet] === opposite ? '落弱' : undefined
}

export function dignities(birth: Figure): AstrologyTechniqueAnswer {
  const isDay = isDayBirth(birth)
  return {
    label: '先天尊贵',
    summary: `${isDay ? '白天' : '夜里'}出生。庙、旺、三分、界、面越多，行星越得力；陷、弱则费力。`,
    rows: Object.entries(keys).map(([planet, key]) => {
      const longitude = longitudeOf(birth, key)
      const found = dignitiesOf(planet, longitude, isDay)
      return {
        label: nameOf(key),
        value: found.join('、') || '外来，无尊贵',
        dignities: found,
        detail: `${positionOf(longitude).text} · 第${houseAt(birth.houses, longitude)}宫`,
      }
    }),
  }
}

/** The way between sun and moon, measured from the ascendant. */
export function lots(birth: Figure): AstrologyTechniqueAnswer {
  const way = longitudeOf(birth, 'Moon') - longitudeOf(birth, 'Sun')
  const sign = isDayBirth(birth) ? 1 : -1
  const row = (label: string, longitude: number) => {
    const house = houseAt(birth.houses, mod(longitude, 360))
    return { label, value: positionOf(longitude).text, detail: `第${house}宫`, house }
  }
  return {
    label: '希腊点',
    rows: [row('福点', birth.ascendant + sign * way), row('精神点', birth.ascendant - sign * way)],
  }
}
