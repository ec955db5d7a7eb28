import type { AstrologyInterpretationAnswer, AstrologyPointKey } from '../../../../contracts/astrology.ts'
import { solarTextOf } from '../../../calendar/moment.ts'
import { starSigns } from '../../bazi/star-signs.ts'
import { signAt } from '../zodiac.ts'
import {
  angleNames,
  ascendantRuler,
  atAngles,
  aspectEntry,
  bodyOf,
  majorOnly,
  noteFor,
  orbText,
  placeOf,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { mannerOf } from './words/contacts.ts'
import { effectOf, reignIn, seasonIn } from './words/times.ts'

/** The chart of a year or a month that begins when sun or moon is back at its place. */

const reach = 8

export const solarReturnReading = (chart: ReadableChart) => returnReading(chart, 'Sun', '这一年')
export const lunarReturnReading = (chart: ReadableChart) => returnReading(chart, 'Moon', '这个月')

function returnReading(
  chart: ReadableChart,
  key: AstrologyPointKey,
  span: string,
): AstrologyInterpretationAnswer {
  const body = bodyOf(chart, key)
  const next = chart.techniques.returns?.rows?.at(-1)?.value?.slice(0, 10)
  const risen = bodyOf(chart, 'Ascendant')
  const ruler = bodyOf(chart, ascendantRuler(chart))
  const angular = atAngles(chart, reach).slice(0, 2)
  const full = fullHouse(chart, body.house)
  const sections: Entry[] = [
    {
      title: `${body.label}落在第${body.house}宫`,
      text: `${span}的${seasonIn(chart, body.house)}`,
      evidence: [placeOf(body)],
    },
    ...angular.map(({ planet, angle, orb }) => ({
      title: `${planet.label}贴着${angleNames[angle]}`,
      text: reignIn(chart, planet.key).replace('这段时间', span),
      evidence: [placeOf(planet), `离${angleNames[angle]}${orbText(orb)}`],
    })),
    {
      title: `上升${risen.sign}`,
      subtitle: `主星${ruler.label}在第${ruler.house}宫`,
      text: `${span}应付事情的方式：${starSigns[signAt(risen.longitude)]!.style}。主星${ruler.label}落在第${ruler.house}宫，精力多半用在${topicOf(chart, ruler.house)}上。`,
      evidence: [`上升 ${risen.text}`, placeOf(ruler)],
    },
    ...full,
  ]
  return {
    overview: `从${solarTextOf(chart.moment.date)}${next ? `到${solarTextOf(next)}` : '起'}，${body.label}在第${body.house}宫，重心是${topicOf(chart, body.house)}。${
      angular[0]
        ? `影响最大的是${angular[0].planet.label}，它离${angleNames[angular[0].angle]}只有${orbText(angular[0].orb)}。`
        : `没有行星贴着四轴，${span}大起大落不多。`
    }`,
    sections,
    relationships: periodAspects(chart, 4),
    note: noteFor(chart),
  }
}

/** Another house with three planets or more. */
function fullHouse(chart: ReadableChart, except: number): Entry[] {
  return Array.from({ length: 12 }, (_, at) => at + 1)
    .map((house) => ({ house, bodies: chart.planets.filter((body) => body.house === house) }))
    .filter(({ house, bodies }) => house !== except && bodies.length >= 3)
    .slice(0, 1)
    .map(({ house, bodies }) => ({
      title: `${bodies.length}颗行星在第${house}宫`,
      text: `另一个${seasonIn(chart, house)}`,
      evidence: bodies.map(placeOf),
    }))
}

const slow: AstrologyPointKey[] = ['Uranus', 'Neptune', 'Pluto']

/** The closest aspects of a sky, told as what the slower planet does to the quicker one's matter. */
export const periodAspects = (chart: ReadableChart, count: number): Entry[] =>
  majorOnly(chart.aspects, chart.planets)
    .filter(({ first, orb }) => orb < 4 && !slow.includes(first))
    // One planet does the same to several, and several want something else of one; the closest stands for them.
    .filter(
      (aspect, at, all) =>
        all.findIndex(
          ({ first, second, angle }) =>
            first === aspect.first ||
            (second === aspect.second && mannerOf(angle) === mannerOf(aspect.angle)),
        ) === at,
    )
    .slice(0, count)
    .map((aspect) => aspectEntry(chart, aspect, effectOf(chart, aspect.second, aspect.angle, aspect.first)))
