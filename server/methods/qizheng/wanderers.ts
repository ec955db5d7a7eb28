import type { QizhengChartRequest, QizhengNature } from '../../../contracts/qizheng.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { planetsAt } from '../astrology/figure.ts'
import { ascendingNode, lunarApogee, toFixedStars } from '../astrology/positions.ts'

/** One of the eleven stars. */
interface Wanderer {
  key: string
  name: string
  short: string
  nature: QizhengNature
  /** Where it stands among the fixed stars, in degrees from the equinox of 2000. */
  longitude: number
  isBackward: boolean
}

/** 紫气 has no body in the sky: it goes round evenly once in 28 years, from where a table of 1383 has it. */
function purpleAir(instant: Date): number {
  const days = (instant.getTime() - Date.UTC(2000, 0, 1, 12)) / 86_400_000
  return mod(199.11 + (360 * days) / 10_227.1792, 360)
}

/** Sun, moon and five planets, then the four remainders. */
export function wanderersAt(instant: Date, ketuMode: QizhengChartRequest['ketuMode']): Wanderer[] {
  const planets = planetsAt(instant)
  const fixed = (longitude: number) => toFixedStars(longitude, instant)
  const governor = (key: string, name: string, short: string, nature: QizhengNature): Wanderer => {
    const { longitude, speed } = planets.find((planet) => planet.key === key)!
    return { key, name, short, nature, longitude: fixed(longitude), isBackward: speed! < 0 }
  }
  const rahu = fixed(ascendingNode(instant))
  const apogee = fixed(lunarApogee(instant))
  const isNode = ketuMode === 'descending-node'
  return [
    governor('Sun', '太阳', '日', '中'),
    governor('Moon', '太阴', '月', '中'),
    governor('Jupiter', '木星', '木', '吉'),
    governor('Mars', '火星', '火', '凶'),
    governor('Saturn', '土星', '土', '中'),
    governor('Venus', '金星', '金', '吉'),
    governor('Mercury', '水星', '水', '吉'),
    {
      key: 'Ziqi',
      name: '紫气',
      short: '气',
      nature: '吉',
      longitude: purpleAir(instant),
      isBackward: false,
    },
    { key: 'Yuebei', name: '月孛', short: '孛', nature: '凶', longitude: apogee, isBackward: false },
    // The moon's nodes always go back.
    { key: 'Luohou', name: '罗睺', short: '罗', nature: '凶', longitude: rahu, isBackward: true },
    {
      key: 'Jidu',
      name: '计都',
      short: '计',
      nature: '凶',
      longitude: isNode ? mod(rahu + 180, 360) : apogee,
      isBackward: isNode,
    },
  ]
}
