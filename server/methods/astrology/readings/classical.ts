import type {
  AstrologyInterpretationAnswer,
  AstrologyPointKey,
  AstrologyTechniqueRowAnswer,
} from '../../../../contracts/astrology.ts'
import { lineOf, wordingFor } from '../../../classics/listener.ts'
import {
  ascendantRuler,
  bodyOf,
  housesRuledBy,
  noteFor,
  placeOf,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { leadingWords } from './words/planets.ts'

/** How far the lord of the ascendant carries somebody. */
const strengthWords = {
  strong: '它自己有力，主意拿得住。',
  weak: lineOf(
    '它自己力弱，早年要靠别人的平台，后来才有自己的。 | 它自己力弱，大人多扶一把，慢慢就有自己的本事。 | 它自己力弱，早年靠别人扶过，后来才有自己的。',
  ),
  even: lineOf(
    '它不强不弱，跟对人、选对地方很要紧。 | 它不强不弱，跟什么样的伙伴玩很要紧。 | 它不强不弱，身边有合得来的人，日子就顺。',
  ),
}

/** What the old books look at first: who has strength, who helps and who tests, and where the lots fall. */
export function classicalReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const { isDay } = chart
  const { dignities, lots } = chart.techniques
  const rows = (dignities?.rows ?? []).map(({ label, value = '', dignities: found = [] }) => ({
    body: chart.planets.find((body) => body.label === label)!,
    value,
    worth: found.reduce((sum, dignity) => sum + (worths[dignity] ?? 0), 0),
  }))
  const ordered = [...rows].sort((one, other) => other.worth - one.worth)
  const [best, last] = [ordered[0]!, ordered.at(-1)!]
  const isWeak = last.worth < 0
  const [helper, tester] = (isDay ? ['Jupiter', 'Mars'] : ['Venus', 'Saturn']).map((key) =>
    bodyOf(chart, key as AstrologyPointKey),
  ) as [typeof best.body, typeof best.body]
  const ruler = rows.find(({ body }) => body.key === ascendantRuler(chart))!
  const matters = ({ key, house }: typeof best.body) =>
    [...new Set([...housesRuledBy(chart, key), house])].map((house) => topicOf(chart, house)).join('、')
  return {
    overview: `${isDay ? '白天' : '夜里'}出生。最有力的是${best.body.label}（${best.value}），${isWeak ? '最费力' : '尊贵最少'}的是${last.body.label}（${last.value}）。命主星是${ruler.body.label}，在第${ruler.body.house}宫。`,
    sections: [
      {
        title: `得力：${best.body.label}`,
        subtitle: best.value,
        text: `${wordingFor(chart.listener, leadingWords[best.body.key]!)}它管到的${matters(best.body)}，可以放手用它的办法。`,
        evidence: [placeOf(best.body), best.value],
      },
      {
        title: `${isWeak ? '最费力' : '尊贵最少'}：${last.body.label}`,
        subtitle: last.value,
        text: `它管到的${matters(last.body)}，${
          isWeak ? '做得成，只是费力' : '没有大碍，只是不如别处顺手'
        }；借${best.body.label}的长处，或找擅长的人一起做。`,
        evidence: [placeOf(last.body), last.value],
      },
      {
        title: `命主星${ruler.body.label}`,
        subtitle: ruler.value,
        text: `上升在${bodyOf(chart, 'Ascendant').sign}，命主星是${ruler.body.label}，落在第${ruler.body.house}宫，人生的重心多半在${topicOf(chart, ruler.body.house)}。${wordingFor(
          chart.listener,
          strengthWords[ruler.worth > 2 ? 'strong' : ruler.worth < 0 ? 'weak' : 'even'],
        )}`,
        evidence: [`上升 ${bodyOf(chart, 'Ascendant').text}`, placeOf(ruler.body), ruler.value],
      },
      {
        title: `帮手${helper.label}，考官${tester.label}`,
        text: `${isDay ? '白天' : '夜里'}出生的人，好处先从${helper.label}来，你的在${topicOf(chart, helper.house)}里；磨练先从${tester.label}来，你的在${topicOf(chart, tester.house)}里。${
          helper === last.body ? `偏偏${helper.label}在你盘里最不得力，好处来得慢，要多花些工夫。` : ''
        }${tester === best.body ? `而${tester.label}又是你最得力的一颗，磨练多半会练成本事。` : ''}`,
        evidence: [placeOf(helper), placeOf(tester)],
      },
      ...lotEntry(chart, lots?.rows ?? []),
    ],
    note: noteFor(chart),
  }
}

const worths: Record<string, number> = {
  入庙: 5,
  入旺: 4,
  三分主: 3,
  三分助: 1,
  入界: 2,
  入面: 1,
  落陷: -5,
  落弱: -4,
}

function lotEntry(chart: ReadableChart, rows: AstrologyTechniqueRowAnswer[]): Entry[] {
  const [fortune, spirit] = rows.map(({ house }) => house)
  if (!fortune || !spirit) return []
  return [
    {
      title: '福点和精神点',
      text: `福点在第${fortune}宫，不用强求的好处常从${topicOf(chart, fortune)}里来；精神点在第${spirit}宫，要主动去做的，从${topicOf(chart, spirit)}开始。`,
      evidence: rows.map(({ label, value, detail }) => `${label} ${value} · ${detail}`),
    },
  ]
}
