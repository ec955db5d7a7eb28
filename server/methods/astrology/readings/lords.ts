import type {
  AstrologyBody,
  AstrologyInterpretationAnswer,
  AstrologyTechniqueAnswer,
  AstrologyTechniqueRowAnswer,
} from '../../../../contracts/astrology.ts'
import { zodiacSigns } from '../../../../contracts/astrology.ts'
import { solarTextOf } from '../../../calendar/moment.ts'
import { rulerOf } from '../techniques/dignities.ts'
import { majorAspectOf } from '../aspects.ts'
import { wordingFor } from '../../../classics/listener.ts'
import { signAt } from '../zodiac.ts'
import {
  aspectText,
  bodyOf,
  housesRuledBy,
  isHindered,
  noteFor,
  placeOf,
  standingText,
  topicOf,
  type Entry,
  type ReadableChart,
} from './standing.ts'
import { inSigns, rising } from './words/in-signs.ts'
import { lodgeWords } from './words/lodges.ts'
import { effectOf, reignIn, seasonIn } from './words/times.ts'

/** Times of a life, read by where their lords stand in the birth's chart. */

type Row = AstrologyTechniqueRowAnswer

const active = (technique?: AstrologyTechniqueAnswer): Row | undefined =>
  technique?.periods?.find((row) => row.active)

/** What follows the active one. */
const following = (technique?: AstrologyTechniqueAnswer): Row | undefined => {
  const rows = technique?.periods ?? []
  const at = rows.findIndex((row) => row.active)
  return at < 0 ? undefined : rows[at + 1]
}

/** The Indian names of the nodes. */
const nodes: Record<string, 'NorthNode' | 'SouthNode'> = { 罗睺: 'NorthNode', 计都: 'SouthNode' }

const lordOf = (chart: ReadableChart, label: string): AstrologyBody =>
  nodes[label] ? bodyOf(chart, nodes[label]) : chart.points.find((point) => point.label === label)!

/** What its sign does to the time of a lord. */
function strengthText(lord: AstrologyBody): string {
  const standing = standingText(lord)
  if (!standing) return ''
  return `它${standing}，${isHindered(lord) ? '进展会慢一些，头几个月看不出结果' : '主动权多在你手里'}。`
}

function lordEntry(chart: ReadableChart, { label = '', start, end }: Row, kind: string): Entry {
  const lord = lordOf(chart, label)
  const ruled = housesRuledBy(chart, lord.key).filter((house) => house !== lord.house)
  return {
    title: `${label}${kind}`,
    subtitle: `${solarTextOf(start!)}到${solarTextOf(end!)}`,
    text: `${reignIn(chart, lord.key)}本命${label}在第${lord.house}宫，事情多半和${topicOf(chart, lord.house)}有关${
      ruled.length ? `，也牵动${ruled.map((house) => topicOf(chart, house)).join('、')}` : ''
    }。${strengthText(lord)}`,
    evidence: [placeOf({ ...lord, label }), ...(ruled.length ? [`${label}管第${ruled.join('、')}宫`] : [])],
  }
}

/** Whether the two lords get on in the birth's chart. */
function bothEntry(chart: ReadableChart, one: Row, other: Row): Entry[] {
  const [great, small] = [lordOf(chart, one.label!), lordOf(chart, other.label!)]
  if (great.key === small.key) return []
  // 罗睺 and 计都 keep their names in all lines.
  const named = (lord: AstrologyBody) => (lord === great ? one : other).label!
  const isNode = ({ key }: AstrologyBody) => key.endsWith('Node')
  // The slower one does something to the other.
  const [faster, slower] = [great, small].toSorted(
    (first, second) => chart.points.indexOf(first) - chart.points.indexOf(second),
  ) as [AstrologyBody, AstrologyBody]
  const aspect = majorAspectOf(faster, slower)
  const text = isNode(faster)
    ? `${one.label}和${other.label}总在相对的位置，一个要开始，一个要放下：旧事收尾，新事才顺。`
    : aspect
      ? effectOf(chart, slower.key, aspect.angle, faster.key)
      : great.house === small.house
        ? `两颗星都在第${great.house}宫，这一段的事集中在${topicOf(chart, great.house)}。`
        : `两颗星在你盘里没有相位，一头是${topicOf(chart, great.house)}，一头是${topicOf(chart, small.house)}，互不相干，要分开处理。`
  return [
    {
      title: `${one.label}和${other.label}怎样配合`,
      text,
      evidence: [
        placeOf({ ...great, label: one.label! }),
        placeOf({ ...small, label: other.label! }),
        ...(aspect ? [aspectText({ ...aspect, firstLabel: named(faster), secondLabel: named(slower) })] : []),
      ],
    },
  ]
}

function reignSections(chart: ReadableChart): { overview: string; sections: Entry[] } {
  const { periods, parts } = chart.techniques
  const [great, small] = [active(periods), active(parts)]
  if (!great) return { overview: '', sections: [] }
  const [next, nextPart] = [following(periods), following(parts)]
  const lord = lordOf(chart, great.label!)
  return {
    overview: `现在是${great.label}大运${small ? `里的${small.label}小运` : ''}。本命${great.label}在${lord.sign}第${lord.house}宫，这几年的主题是${topicOf(chart, lord.house)}。${
      nextPart
        ? `${solarTextOf(nextPart.start!)}换到${nextPart.label}小运。`
        : next
          ? `${solarTextOf(next.start!)}换到${next.label}大运。`
          : ''
    }`,
    sections: [
      lordEntry(chart, great, '大运'),
      ...(small && small.label !== great.label ? [lordEntry(chart, small, '小运')] : []),
      ...(small ? bothEntry(chart, great, small) : []),
      ...(next
        ? [
            {
              ...lordEntry(chart, next, '大运'),
              title: `接下来：${next.label}大运`,
              ...(next.label === small?.label && {
                text: `眼下的小运主星${next.label}到时成为大运主星，现在遇到的事就是预演。`,
              }),
            },
          ]
        : []),
    ],
  }
}

export const firdariaReading = (chart: ReadableChart): AstrologyInterpretationAnswer => ({
  ...reignSections(chart),
  note: noteFor(chart),
})

export function vedicReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const { overview, sections } = reignSections(chart)
  const [risen, moon] = [bodyOf(chart, 'Ascendant'), bodyOf(chart, 'Moon')]
  const lodge = chart.techniques.lodge?.rows?.[0]?.value ?? ''
  const sign = signAt(moon.longitude)
  return {
    overview: `恒星黄道上，上升在${risen.sign}，月亮在${moon.sign}${lodge}。${overview}`,
    sections: [
      {
        title: `月亮在${lodge} · ${moon.sign}`,
        text: `${wordingFor(chart.listener, lodgeWords[Math.floor((moon.longitude * 27) / 360)]!)}。${wordingFor(chart.listener, inSigns.Moon![sign]!)}`,
        evidence: [placeOf(moon)],
      },
      ...sections,
    ],
    ascendant: {
      title: `上升${risen.sign}`,
      text: wordingFor(chart.listener, rising[signAt(risen.longitude)]!),
      evidence: [`上升 ${risen.text}`],
    },
    note: `${noteFor(chart)}印占的星座按恒星来定，和西洋盘差二十多度，两边不同是正常的。`,
  }
}

export function profectionReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const years = chart.techniques.years
  const [year, next] = [active(years), following(years)]
  if (!year) return { note: noteFor(chart) }
  const read = ({ house = 1, sign = 0 }: Row) => ({
    house,
    sign: zodiacSigns[sign]!,
    lord: bodyOf(chart, rulerOf(sign)),
  })
  const now = read(year)
  const guests = chart.planets.filter(({ sign }) => sign === now.sign)
  const ahead = next && read(next)
  return {
    overview: `${year.label}走到第${now.house}宫${now.sign}，年主星是${now.lord.label}，它在你盘里落在${now.lord.sign}第${now.lord.house}宫。`,
    sections: [
      {
        title: `${year.label}：第${now.house}宫`,
        subtitle: `${solarTextOf(year.start!)}到${solarTextOf(year.end!)}`,
        text: `这一年的${seasonIn(chart, now.house)}`,
        evidence: [
          `上升 ${bodyOf(chart, 'Ascendant').text}`,
          `从上升星座数到第${now.house}个星座是${now.sign}`,
        ],
      },
      {
        title: `年主星${now.lord.label}`,
        text: `${reignIn(chart, now.lord.key).replace('这段时间', '这一年')}它本命在第${now.lord.house}宫，门路多半在${topicOf(chart, now.lord.house)}里。${strengthText(now.lord)}`,
        evidence: [placeOf(now.lord)],
      },
      ...(guests.length
        ? [
            {
              title: `${now.sign}里的${guests.map(({ label }) => label).join('、')}被叫醒`,
              text: guests
                .slice(0, 3)
                .map(({ key, label }) => `${label}：${reignIn(chart, key).replace('这段时间', '这一年')}`)
                .join('\n'),
              evidence: guests.map(placeOf),
            },
          ]
        : []),
      ...(ahead
        ? [
            {
              title: `明年：第${ahead.house}宫${ahead.sign}`,
              subtitle: `${solarTextOf(next.start!)}起`,
              text: `${seasonIn(chart, ahead.house)}年主星换成${ahead.lord.label}。`,
              evidence: [placeOf(ahead.lord)],
            },
          ]
        : []),
    ],
    note: noteFor(chart),
  }
}
