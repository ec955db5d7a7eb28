import { Body } from 'astronomy-engine'
import { zodiacSigns, type AstrologyPointKey, type AstrologyPosition } from '../../../contracts/astrology.ts'
import { mod } from '../../calendar/ganzhi.ts'

/** The circle of the signs: longitudes in degrees from the spring equinox, and what moves along it. */

export const bodies = [
  { body: Body.Sun, name: '太阳', symbol: '☉', field: '自我与方向' },
  { body: Body.Moon, name: '月亮', symbol: '☽', field: '情绪与安全感' },
  { body: Body.Mercury, name: '水星', symbol: '☿', field: '思考与表达' },
  { body: Body.Venus, name: '金星', symbol: '♀', field: '喜好与感情' },
  { body: Body.Mars, name: '火星', symbol: '♂', field: '行动与冲劲' },
  { body: Body.Jupiter, name: '木星', symbol: '♃', field: '成长与机会' },
  { body: Body.Saturn, name: '土星', symbol: '♄', field: '责任与分寸' },
  { body: Body.Uranus, name: '天王星', symbol: '♅', field: '变化与独立' },
  { body: Body.Neptune, name: '海王星', symbol: '♆', field: '想象与信念' },
  { body: Body.Pluto, name: '冥王星', symbol: '♇', field: '彻底的改变' },
] as const

const namesByKey = new Map<string, { name: string; symbol: string }>([
  ...bodies.map((each) => [each.body, each] as const),
  ['NorthNode', { name: '北交点', symbol: '☊' }],
  ['SouthNode', { name: '南交点', symbol: '☋' }],
  ['Ascendant', { name: '上升', symbol: 'ASC' }],
  ['Midheaven', { name: '天顶', symbol: 'MC' }],
])

export const nameOf = (key: AstrologyPointKey): string => namesByKey.get(key)!.name
export const symbolOf = (key: AstrologyPointKey): string => namesByKey.get(key)!.symbol

/** 0 for 白羊 to 11 for 双鱼. */
export const signAt = (longitude: number): number => Math.floor(mod(longitude, 360) / 30)

/** Degrees on the shorter way from one longitude to another, -180 to 180. */
export const angleTo = (from: number, to: number): number => mod(to - from + 180, 360) - 180

/** "33°55′". Minutes are cut: 29°59.9′ is still in its sign. */
export function degreesText(angle: number): string {
  const minutes = Math.floor(angle * 60)
  return `${Math.floor(minutes / 60)}°${String(minutes % 60).padStart(2, '0')}′`
}

/** Where a longitude lies in its sign. */
export function positionOf(longitude: number): AstrologyPosition {
  const sign = zodiacSigns[signAt(longitude)]!
  const inSign = mod(longitude, 30)
  const minutes = Math.floor(inSign * 60)
  return {
    text: `${sign} ${degreesText(inSign)}`,
    sign,
    degrees: Math.floor(minutes / 60),
    minutes: minutes % 60,
  }
}
