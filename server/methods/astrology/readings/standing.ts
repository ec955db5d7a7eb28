import type {
  AstrologyAngle,
  AstrologyAspect,
  AstrologyBody,
  AstrologyChartAnswer,
  AstrologyInterpretationAnswer,
  AstrologyPointKey,
} from '../../../../contracts/astrology.ts'
import { lineOf, say, wordingFor, type Line, type Listener } from '../../../classics/listener.ts'
import { rulerOf, standingOf, type Standing } from '../techniques/dignities.ts'
import { mod } from '../../../calendar/ganzhi.ts'
import { angleTo, positionOf, signAt } from '../zodiac.ts'
import { mannerOf } from './words/contacts.ts'
import { touchedIn } from './words/times.ts'

/** What stands where in a chart, and how much of it is felt. */

/** A chart with all that a reading may rest on, and who hears it. */
export interface ReadableChart extends Omit<AstrologyChartAnswer, 'interpretation' | 'overlay'> {
  listener: Listener
  overlay: ReadableChart | null
  /** Of a progressed chart: days of the life for one of the sky. */
  daysForOne?: number
  /** The sun was up. */
  isDay?: boolean
  /** Noon stands for an hour that nobody told. */
  isTimeAssumed?: boolean
}

/** The others stand the same for everybody of an age. */
export const swiftPlanets: readonly AstrologyPointKey[] = ['Sun', 'Moon', 'Mercury', 'Venus', 'Mars']

export type Entry = NonNullable<AstrologyInterpretationAnswer['sections']>[number]

const notes: Line = lineOf(
  '星盘说的是倾向，拿来了解自己、和人商量都好，决定还是由你来做。 | 星盘说的是倾向。孩子的性子慢慢才看得清，不急着下结论。',
)
export const noteFor = ({ listener }: ReadableChart): string => wordingFor(listener, notes)

export const bodyOf = ({ points }: Pick<ReadableChart, 'points'>, key: AstrologyPointKey): AstrologyBody =>
  points.find((point) => point.key === key)!

/** "太阳 双子 23°46′ · 第10宫", and without its house where nobody knows it. */
export const placeOf = ({ label, text, house }: AstrologyBody): string =>
  `${label} ${text}${house ? ` · 第${house}宫` : ''}`

/** The moon's way in half a day, when it is fastest. */
const moonReach = 7.7

/** Without an hour the moon may have been in the sign beside it. */
export const otherSignOf = (
  { isTimeAssumed }: Pick<ReadableChart, 'isTimeAssumed'>,
  { key, longitude, sign }: AstrologyBody,
): string | undefined =>
  isTimeAssumed && key === 'Moon'
    ? [-moonReach, moonReach]
        .map((away) => positionOf(mod(longitude + away, 360)).sign)
        .find((other) => other !== sign)
    : undefined

/**
 * What holds at any hour of the day: no angles, no houses, and no aspects of the moon. At noon the sun stands high over
 * everybody.
 */
export function atAnyHour(chart: ReadableChart): ReadableChart {
  const outOfHouse = (body: AstrologyBody) => ({ ...body, house: 0 })
  return {
    ...chart,
    planets: chart.planets.map(outOfHouse),
    points: chart.points.map(outOfHouse),
    aspects: chart.aspects.filter(({ first, second }) => first !== 'Moon' && second !== 'Moon'),
  }
}

/** Short, so that several of them fit into one sentence. */
const topics: Line[] = [
  { text: '自己的打算', child: '自己的主意', youth: '自己的打算', late: '自己的心情' },
  { text: '收入', child: '自己的东西', youth: '零花钱', late: '钱财' },
  '学习和沟通',
  '家庭',
  { text: '恋爱和创作', child: '游戏和创作', youth: '兴趣和创作', late: '兴趣和创作', lateFrom: 51 },
  { text: '日常工作', child: '每天的作息', late: '日常起居' },
  { text: '伴侣和合作', child: '玩伴', youth: '同学和搭档', late: '身边人' },
  { text: '合用的钱和信任', child: '和人合用的东西', youth: '信任和心事', late: '家人之间的钱和信任' },
  { text: '远行和信念', child: '出门和见识', youth: '远行和信念' },
  { text: '事业', child: '本事', late: '名声' },
  '朋友和团体',
  '独处',
]

export const topicOf = ({ listener }: ReadableChart, house: number): string =>
  say(listener, topics[house - 1]!)

export const houseText = (chart: ReadableChart, house: number): string =>
  `第${house}宫（${topicOf(chart, house)}）`

/** What it rests on that something moves through a house. */
export const houseStart = ({ housePositions }: ReadableChart, house: number): string =>
  `第${house}宫从${housePositions[house - 1]!.text}开始`

/** "3.2°" */
export const orbText = (orb: number): string => (orb < 0.1 ? '不到0.1°' : `${orb.toFixed(1)}°`)

/** "太阳 刑 月亮，差3.2°" */
export const aspectText = ({ firstLabel, label, secondLabel, orb }: AstrologyAspect): string =>
  `${firstLabel}${label}${secondLabel}，差${orbText(orb)}`

export const together = { joined: '连在一起', easy: '互相帮忙', hard: '互相较劲' }

/** The names of two planets say little to a layman, so the line below them says what they are about. */
export const aspectEntry = (
  chart: ReadableChart,
  aspect: AstrologyAspect,
  text: string,
  tell = placeOf,
): Entry => ({
  title: `${aspect.firstLabel}${aspect.label}${aspect.secondLabel}`,
  subtitle: `${touchedIn(chart, aspect.first)} × ${touchedIn(chart, aspect.second)} · ${together[mannerOf(aspect.angle)]}`,
  text,
  evidence: [tell(bodyOf(chart, aspect.first)), tell(bodyOf(chart, aspect.second)), aspectText(aspect)],
})

/** The same whether the page asked for few aspects or many, so that the reading stays when the wheel gets more lines. */
export const majorOnly = (aspects: AstrologyAspect[], planets: AstrologyBody[]): AstrologyAspect[] => {
  const keys = new Set(planets.map(({ key }) => key))
  return aspects.filter(
    ({ angle, first, second }) =>
      angle % 30 === 0 && angle !== 30 && angle !== 150 && keys.has(first) && keys.has(second),
  )
}

export const angleNames: Record<AstrologyAngle, string> = {
  ascendant: '上升',
  midheaven: '天顶',
  descendant: '下降',
  imumCoeli: '天底',
}

/** The angle that a longitude lies next to. */
export function angleNear({ angles }: ReadableChart, longitude: number, within: number) {
  const near = Object.entries(angles)
    .map(([angle, at]) => ({ angle: angle as AstrologyAngle, orb: Math.abs(angleTo(at, longitude)) }))
    .sort((one, other) => one.orb - other.orb)[0]!
  return near.orb < within ? near : undefined
}

/** The planets next to an angle, the nearest first. */
export const atAngles = (chart: ReadableChart, within: number) =>
  chart.planets
    .flatMap((planet) => {
      const near = angleNear(chart, planet.longitude, within)
      return near ? { planet, ...near } : []
    })
    .sort((one, other) => one.orb - other.orb)

export const ascendantRuler = ({ angles }: ReadableChart): AstrologyPointKey =>
  rulerOf(signAt(angles.ascendant))

/** The houses whose beginning lies in a sign of the planet. */
export const housesRuledBy = ({ cusps }: ReadableChart, key: AstrologyPointKey): number[] =>
  cusps.flatMap((cusp, at) => (rulerOf(signAt(cusp)) === key ? [at + 1] : []))

const standingTexts: Record<Standing, string> = {
  入庙: '站在自己的星座里',
  入旺: '站在抬举它的星座里',
  落陷: '站在不合它性子的星座里',
  落弱: '站在使不上力的星座里',
}

export const standingText = ({ key, longitude }: AstrologyBody): string | undefined => {
  const standing = standingOf(key, longitude)
  return standing && standingTexts[standing]
}

export const isHindered = ({ key, longitude }: AstrologyBody): boolean =>
  ['落陷', '落弱'].includes(standingOf(key, longitude) ?? '')

export interface Weight {
  body: AstrologyBody
  angle?: AstrologyAngle
  score: number
  /** Why, as parts of a sentence. */
  reasons: string[]
}

const angleReach = 8

/** The planets, the most strongly felt first: near an angle, ruling the ascendant, in its own sign, tied to many. */
export function byWeight(chart: ReadableChart): Weight[] {
  const ruler = chart.isTimeAssumed ? undefined : ascendantRuler(chart)
  const aspects = majorOnly(chart.aspects, chart.planets)
  return chart.planets
    .map((body, at) => {
      const near = chart.isTimeAssumed ? undefined : angleNear(chart, body.longitude, angleReach)
      const standing = standingOf(body.key, body.longitude)
      const ties = aspects.filter(({ first, second, orb }) => orb < 3 && [first, second].includes(body.key))
      const found: [score: number, reason?: string][] = [
        // The slow ones stand alike for years and count by their place in the day alone.
        [at < 2 ? 1 : at < 7 ? 0 : -1],
        near ? [6 * (1 - near.orb / angleReach), `离${angleNames[near.angle]}只有${orbText(near.orb)}`] : [0],
        body.key === ruler ? [2.5, '掌管你的上升星座'] : [0],
        standing === '入庙' || standing === '入旺' ? [1.5, standingTexts[standing]] : [0],
        ties.length >= 3 ? [ties.length / 2, `紧紧牵着${ties.length}颗行星`] : [ties.length / 2],
      ]
      return {
        body,
        angle: near?.angle,
        score: found.reduce((sum, [score]) => sum + score, 0),
        reasons: found.flatMap(([, reason]) => reason ?? []),
      }
    })
    .sort((one, other) => other.score - one.score)
}
