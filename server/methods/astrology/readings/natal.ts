import type {
  AstrologyAspect,
  AstrologyInterpretationAnswer,
  AstrologyPointKey,
} from '../../../../contracts/astrology.ts'
import { isSmall, wordingFor } from '../../../classics/listener.ts'
import { signAt } from '../zodiac.ts'
import {
  ascendantRuler,
  aspectEntry,
  atAnyHour,
  bodyOf,
  byWeight,
  noteFor,
  otherSignOf,
  placeOf,
  topicOf,
  type Entry,
  type ReadableChart,
  type Weight,
} from './standing.ts'
import { mannerOf } from './words/contacts.ts'
import { inHouses } from './words/in-houses.ts'
import { inSigns, needOf, rising } from './words/in-signs.ts'
import { backwardsWords, sides } from './words/planets.ts'
import { touchedIn } from './words/times.ts'
import { featuresOf, names, toldAspects, type Told } from './features.ts'

/** What a birth's chart says of a person: what stands out first, then the planets from the strongest on. */

export function natalReading(given: ReadableChart): AstrologyInterpretationAnswer {
  const chart = given.isTimeAssumed ? atAnyHour(given) : given
  const weights = byWeight(chart)
  const features = featuresOf(chart, weights)
  const told = new Set(features.flatMap((feature) => feature.told ?? []))
  return {
    overview: features.map(({ gist }) => gist).join(''),
    sections: features.map(({ entry }) => entry),
    ...(!chart.isTimeAssumed && { ascendant: ascendant(chart) }),
    placements: placements(chart, weights),
    relationships: relationships(chart, told),
    note: noteFor(chart),
  }
}

function ascendant(chart: ReadableChart): Entry {
  const { listener } = chart
  const risen = bodyOf(chart, 'Ascendant')
  const sun = bodyOf(chart, 'Sun')
  const ruler = bodyOf(chart, ascendantRuler(chart))
  const inside =
    sun.sign === risen.sign
      ? `太阳也在${sun.sign}，你里外是同一个人，藏不住也不必藏。`
      : `相处久了，才认识太阳${sun.sign}的你，要的是${needOf(listener, sun)}。`
  return {
    title: `上升${risen.sign}`,
    subtitle: `主星${ruler.label}在${ruler.sign} · 第${ruler.house}宫`,
    text: `${wordingFor(listener, rising[signAt(risen.longitude)]!)}${inside}${
      ruler.house === 1
        ? `主星${ruler.label}也在第1宫，${isSmall(listener) ? '你爱自己拿主意' : '人生由你自己做主'}。`
        : `主星${ruler.label}让你的生活重心落在${topicOf(chart, ruler.house)}。`
    }`,
    evidence: [...new Set([`上升 ${risen.text}`, placeOf(ruler), placeOf(sun)])],
  }
}

function placements(chart: ReadableChart, weights: Weight[]): Entry[] {
  const { listener } = chart
  const inHouse = (key: AstrologyPointKey, house: number) => wordingFor(listener, inHouses[key]![house - 1]!)
  const slow = weights.filter(({ body }) => !inSigns[body.key]).map(({ body }) => body)
  return [
    ...weights
      .filter(({ body }) => inSigns[body.key])
      .map(({ body }) => {
        const { key, label, sign, house, longitude, retrograde } = body
        const backwards = retrograde ? wordingFor(listener, backwardsWords[key] ?? '') : ''
        const inSign = wordingFor(listener, inSigns[key]![signAt(longitude)]!)
        const other = otherSignOf(chart, body)
        const told = house
          ? {
              title: `${label}在${sign} · 第${house}宫`,
              subtitle: `${touchedIn(chart, key)} · ${topicOf(chart, house)}`,
              text: inSign + inHouse(key, house),
            }
          : {
              title: `${label}在${sign}${other ? `或${other}` : ''}`,
              subtitle: touchedIn(chart, key),
              text: `${other ? `知道出生时间才分得清；在${sign}的话，` : ''}${inSign}`,
            }
        return {
          ...told,
          text: told.text + backwards,
          evidence: [`${placeOf(body)}${backwards && '，逆行'}`],
        }
      }),
    ...(slow.length && !chart.isTimeAssumed
      ? [
          {
            title: names(slow),
            subtitle: '同年出生的人星座相同，不同的是宫位',
            text: slow
              .map(({ key, label, house }) => `${label}在第${house}宫：${inHouse(key, house)}。`)
              .join('\n'),
            evidence: slow.map(placeOf),
          },
        ]
      : []),
  ]
}

/** The closest first; those of sun and moon are felt from further away. */
function relationships(chart: ReadableChart, told: Set<AstrologyAspect>): Entry[] {
  const distance = ({ aspect: { first, orb } }: Told) => orb - (['Sun', 'Moon'].includes(first) ? 1.5 : 0)
  return toldAspects(chart)
    .filter(({ aspect }) => !told.has(aspect))
    .sort((one, other) => distance(one) - distance(other))
    .slice(0, 5)
    .map((each, at, all) => {
      const entry = aspectEntry(chart, each.aspect, each.text)
      const other = otherSide(each, all.slice(0, at))
      return other ? { ...entry, text: `${other}还有另一面：${entry.text}` } : entry
    })
}

/** The planet of which something above has said the opposite. */
function otherSide({ aspect }: Told, above: Told[]): string | undefined {
  const opposite = { easy: 'hard', hard: 'easy', joined: '' }[mannerOf(aspect.angle)]
  const against = above.filter((each) => mannerOf(each.aspect.angle) === opposite)
  const isIn = (key: AstrologyPointKey) =>
    sides[key] && against.some((each) => [each.aspect.first, each.aspect.second].includes(key))
  return isIn(aspect.first) ? aspect.firstLabel : isIn(aspect.second) ? aspect.secondLabel : undefined
}
