import type { AstrologyPointKey, AstrologyTechniqueAnswer } from '../../../../contracts/astrology.ts'
import { isDayBirth, type Figure } from '../figure.ts'
import { nameOf } from '../zodiac.ts'
import { isWithin, reignRow, reignsFrom, yearMs } from './reigns.ts'

/** The lords by day and their years. By night the moon begins; the nodes come last either way. */
const planets: [AstrologyPointKey, years: number][] = [
  ['Sun', 10],
  ['Venus', 8],
  ['Mercury', 13],
  ['Moon', 9],
  ['Saturn', 11],
  ['Jupiter', 12],
  ['Mars', 7],
]
const nodes: typeof planets = [
  ['NorthNode', 3],
  ['SouthNode', 2],
]
const roundYears = 75

const orderFrom = (first: AstrologyPointKey): typeof planets => {
  const at = planets.findIndex(([lord]) => lord === first)
  return [...planets.slice(at), ...planets.slice(0, at)]
}

export function firdaria(birth: Figure, at: Date): Record<string, AstrologyTechniqueAnswer> {
  const { instant, zone } = birth.setting
  const isDay = isDayBirth(birth)
  const round = Math.floor((at.getTime() - instant.getTime()) / (roundYears * yearMs))
  const order = [...orderFrom(isDay ? 'Sun' : 'Moon'), ...nodes]
  const reigns = reignsFrom(
    new Date(instant.getTime() + round * roundYears * yearMs),
    order.map(([lord, years]) => ({ lord, years })),
  )
  const current = reigns.find((reign) => isWithin(reign, at))!
  // The nodes rule alone.
  const parts = nodes.some(([lord]) => lord === current.lord)
    ? []
    : reignsFrom(
        current.start,
        orderFrom(current.lord).map(([lord]) => ({ lord, years: current.years / 7 })),
      )
  return {
    periods: {
      label: '法达大运',
      summary: `行星轮流各管几年。${isDay ? '白天出生，从太阳' : '夜里出生，从月亮'}开始，七十五年一轮。`,
      periods: reigns.map((reign) => ({
        ...reignRow(reign, nameOf(reign.lord), at, zone),
        value: `${reign.years}年`,
      })),
    },
    parts: {
      label: `${nameOf(current.lord)}大运中的小运`,
      summary: parts.length ? '' : '交点的大运不再细分。',
      periods: parts.map((part) => reignRow(part, nameOf(part.lord), at, zone)),
    },
  }
}
