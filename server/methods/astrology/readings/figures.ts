import type { AstrologyAspect, AstrologyPointKey } from '../../../../contracts/astrology.ts'
import { lineOf, wordingFor } from '../../../classics/listener.ts'
import { signElements } from '../../bazi/star-signs.ts'
import { houseAt } from '../figure.ts'
import { positionOf, signAt } from '../zodiac.ts'
import type { Feature } from './features.ts'
import {
  aspectText,
  bodyOf,
  houseText,
  majorOnly,
  placeOf,
  swiftPlanets,
  topicOf,
  type ReadableChart,
} from './standing.ts'

/** Three planets that hold each other: two opposite with a third between them, or three a third of the circle apart. */
export function figuresIn(chart: ReadableChart): Feature[] {
  const aspects = majorOnly(chart.aspects, chart.planets).filter(({ orb }) => orb < 6.5)
  const between = (one: AstrologyPointKey, other: AstrologyPointKey, angle: number) =>
    aspects.find(
      (each) =>
        each.angle === angle &&
        ((each.first === one && each.second === other) || (each.first === other && each.second === one)),
    )
  const threes = (angle: number, toThird: number) =>
    aspects
      .filter((aspect) => aspect.angle === angle)
      .flatMap((aspect) =>
        chart.planets.flatMap(({ key }) => {
          const sides = [between(aspect.first, key, toThird), between(aspect.second, key, toThird)]
          const keys = [aspect.first, aspect.second, key]
          // Slow planets alone hold a figure for months, over everybody.
          if (!sides[0] || !sides[1] || keys.filter((each) => swiftPlanets.includes(each)).length < 2)
            return []
          return { keys, sides: [aspect, ...sides] as AstrologyAspect[] }
        }),
      )
      .sort((one, other) => width(one.sides) - width(other.sides))[0]
  const square = threes(180, 90)
  const trine = threes(120, 120)
  return [...(square ? [told(chart, square, squareOf)] : []), ...(trine ? [told(chart, trine, trineOf)] : [])]
}

const width = (sides: AstrologyAspect[]) => sides.reduce((sum, { orb }) => sum + orb, 0)

interface Three {
  keys: AstrologyPointKey[]
  sides: AstrologyAspect[]
}

function told(
  chart: ReadableChart,
  { keys, sides }: Three,
  tell: (chart: ReadableChart, keys: AstrologyPointKey[]) => { gist: string; title: string; text: string },
): Feature {
  const { gist, title, text } = tell(chart, keys)
  return {
    weight: 7 - width(sides) / 5,
    gist,
    entry: {
      title,
      text,
      evidence: [...keys.map((key) => placeOf(bodyOf(chart, key))), ...sides.map(aspectText)],
    },
  }
}

const hardest = lineOf('你在那里最吃力，本事也多半是在那里逼出来的。 | 你在那里最容易着急，慢慢练就会了。')

function squareOf(chart: ReadableChart, keys: AstrologyPointKey[]) {
  const [one, other, middle] = keys.map((key) => bodyOf(chart, key)) as [
    ReturnType<typeof bodyOf>,
    ReturnType<typeof bodyOf>,
    ReturnType<typeof bodyOf>,
  ]
  const empty = middle.longitude + 180
  const exit = houseAt(chart, empty)
  return {
    gist: `${one.label}和${other.label}相冲，压力都在${middle.label}上。`,
    title: `三刑会冲，压力在${middle.label}`,
    text: `${one.house === other.house ? '' : `${houseText(chart, one.house)}和${houseText(chart, other.house)}互相拉扯，`}夹在中间的是${houseText(chart, middle.house)}。${wordingFor(chart.listener, hardest)}压力大时从对面的${positionOf(empty).sign}入手，也就是${topicOf(chart, exit)}，三边都会松一点。`,
  }
}

const easiest = lineOf('因为太容易，你可能没把它当本事，用起来才看得出。 | 不用人教，你就会。')

function trineOf(chart: ReadableChart, keys: AstrologyPointKey[]) {
  const bodies = keys.map((key) => bodyOf(chart, key))
  const names = bodies.map(({ label }) => label).join('、')
  const element = signElements[signAt(bodies[0]!.longitude) % 4]!
  return {
    gist: `${names}连成大三角，这几方面天生就顺。`,
    title: `${element.name}象大三角`,
    text: `${[...new Set(bodies.map(({ house }) => topicOf(chart, house)))].join('、')}，这几件事互相有帮助，一处顺了，别处跟着顺。${wordingFor(chart.listener, easiest)}`,
  }
}
