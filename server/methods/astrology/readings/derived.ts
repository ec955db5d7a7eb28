import type { AstrologyBody, AstrologyInterpretationAnswer } from '../../../../contracts/astrology.ts'
import { wordingFor, type Line } from '../../../classics/listener.ts'
import { signAt } from '../zodiac.ts'
import { aspectEntry, bodyOf, majorOnly, noteFor, type Entry, type ReadableChart } from './standing.ts'
import { contactText } from './words/contacts.ts'
import { firstSight, inSigns, rising } from './words/in-signs.ts'

/** Charts reckoned from a birth's chart by a rule: each looks at one layer of it. */

const layers = {
  dwad: {
    looks: '把每个星座再分成十二份，看行星底下的那一层。同一个星座的人，差几度性格就不同。',
    layer: '底色',
  },
  thirteenth: {
    looks: '把每颗行星的位置放大十三倍，看心里反复出现、外面不大显出来的那一层。',
    layer: '心里的那一层',
  },
  draconic: {
    looks: '从月亮的北交点开始数星座，看你做事深处的动机，它往往比性格更根本。',
    layer: '深处的动机',
  },
}

export const derivedReading =
  (type: keyof typeof layers) =>
  (chart: ReadableChart): AstrologyInterpretationAnswer => {
    const { looks, layer } = layers[type]
    const [sun, moon, risen] = (['Sun', 'Moon', 'Ascendant'] as const).map((key) => bodyOf(chart, key)) as [
      ReturnType<typeof bodyOf>,
      ReturnType<typeof bodyOf>,
      ReturnType<typeof bodyOf>,
    ]
    const layerEntry = (body: typeof sun, line: Line): Entry => ({
      title: `${layer}：${body.label}${body.sign}`,
      text: wordingFor(chart.listener, line).replace(firstSight, '往里看，你也'),
      evidence: [signOnly(body)],
    })
    return {
      overview: `${looks}你的太阳在这里到了${sun.sign}，月亮到了${moon.sign}，上升到了${risen.sign}。`,
      sections: [
        layerEntry(sun, inSigns.Sun![signAt(sun.longitude)]!),
        layerEntry(moon, inSigns.Moon![signAt(moon.longitude)]!),
        layerEntry(risen, rising[signAt(risen.longitude)]!),
      ],
      relationships: type === 'draconic' ? [] : joined(chart, 3),
      note: `${noteFor(chart)}这张盘要和本命盘一起看，两边说得不同时，以本命盘为主。`,
    }
  }

/** Its houses mean little. */
const signOnly = ({ label, text }: AstrologyBody) => `${label} ${text}`

/** Planets that the rule has brought together. */
const joined = (chart: ReadableChart, count: number): Entry[] =>
  majorOnly(chart.aspects, chart.planets)
    .filter(({ angle }) => angle === 0)
    .flatMap((aspect) => {
      const text = contactText(chart.listener, aspect.first, aspect.second, 0)
      return text ? aspectEntry(chart, aspect, text, signOnly) : []
    })
    .slice(0, count)

export function harmonicReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const found = joined(chart, 6)
  return {
    overview: `泛音盘把相隔同样几分之一圈的行星叠在一起，本命盘上看不见的关系在这里成了合相。${
      found.length
        ? `你叠在一起的有${found.map(({ title }) => title).join('、')}。`
        : '你在这一阶没有叠到一起的行星，这一层在你身上不突出，可以换一阶再看。'
    }`,
    sections: found,
    note: `${noteFor(chart)}泛音盘只看行星之间的合相，星座和宫位仅供对照。`,
  }
}
