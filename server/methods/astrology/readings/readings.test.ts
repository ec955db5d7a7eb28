// @vitest-environment node
import { expect, test } from 'vitest'
import {
  astrologyChartTypes,
  readAstrologyChart,
  readAstrologyChartRequest,
  readAstrologyCompareRequest,
  readAstrologyCompareResult,
  type AstrologyChart,
  type AstrologyChartType,
  type AstrologyInterpretation,
} from '../../../../contracts/astrology'
import { castChart } from '../cast'
import { comparePeople } from '../compare'
import { staysFrom, turnAfter } from './until'

const shanghai = {
  time: '12:00',
  latitude: '31.2',
  longitude: '121.5',
  timezone: 'Asia/Shanghai',
  placeLabel: '上海',
}
const target = { ...shanghai, date: '2027-01-01' }

/** Far apart in years, hours and places; one beyond the polar circle. */
const births = [
  ['1990-06-15', '12:00', '23.02', '113.12'],
  ['1984-02-04', '03:20', '39.9', '116.4'],
  ['1958-03-17', '23:30', '69.6', '18.9'],
  ['2001-01-09', '17:30', '-33.9', '151.2'],
  ['1965-04-30', '14:05', '40.7', '-74'],
  ['1988-09-25', '00:40', '45.8', '126.5'],
  ['1979-07-27', '11:55', '29.6', '91.1'],
  ['2012-12-21', '09:15', '1.3', '103.8'],
  // Mercury and Jupiter meet both ways round between this one and the one before.
  ['1985-04-26', '12:00', '31.2', '121.5'],
].map(([date, time, latitude, longitude]) => ({ ...shanghai, date, time, latitude, longitude }))

const entriesOf = ({ sections, ascendant, placements, relationships }: AstrologyInterpretation) => [
  ...sections,
  ...(ascendant ? [ascendant] : []),
  ...placements,
  ...relationships,
]

const position = /\S\S \d+°\d\d′/g

const positionsIn = (chart: AstrologyChart): string[] =>
  JSON.stringify({ ...chart, interpretation: null }).match(position) ?? []

/** What a template leaves behind when a word was missing. */
const gap = /undefined|null|NaN|Infinity|[{}]|。。|，。|、、/

function expectTraced(reading: AstrologyInterpretation, charts: AstrologyChart[]) {
  const known = new Set(charts.flatMap(positionsIn).map((text) => text.slice(-10).trim()))
  const entries = entriesOf(reading)
  expect(reading.overview).not.toBe('')
  for (const entry of entries) {
    expect(entry.text, entry.title).not.toBe('')
    expect(entry.evidence.length, entry.title).toBeGreaterThan(0)
    for (const found of entry.evidence.join('；').match(position) ?? [])
      expect(known, entry.title).toContain(found.slice(-10).trim())
  }
  expect(
    JSON.stringify(entries.map((entry) => Object.values(entry).flat().join(' '))) + reading.overview,
  ).not.toMatch(gap)
  const texts = entries.map(({ text }) => text)
  expect(new Set(texts).size, 'nothing is said twice').toBe(texts.length)
}

// At noon the sun stands near the midheaven over everybody.
test('whoever doesn’t know his hour reads what holds all day', () => {
  for (const birth of births) {
    const asked = readAstrologyChartRequest({ ...birth, chartType: 'natal', isTimeAssumed: true })
    const readingAt = (time: string) => castChart({ ...asked, time }).interpretation
    const [morning, noon, night] = ['02:00', '12:00', '22:00'].map(readingAt)
    expect(JSON.stringify(noon)).not.toMatch(/第\d+宫|上升|天顶|天底|没有主要相位/)
    const moonIn = (reading: typeof noon) =>
      reading!.placements!.find(({ title }) => title!.startsWith('月亮'))!.title!
    const [signs, before, after] = [noon, morning, night].map((reading) => moonIn(reading).slice(3))
    for (const told of [before, after]) expect(signs!.split('或')).toContain(told!.split('或')[0])
  }
})

test('two lords of a time are said to have no aspect only where none stands below', () => {
  const told = births.flatMap((birth) =>
    (['vedic', 'firdaria'] as const).flatMap((chartType) =>
      Array.from({ length: 12 }, (_, at) => {
        const asked = { ...birth, chartType, target: { ...target, date: `${2013 + at * 4}-03-01` } }
        const { interpretation } = readAstrologyChart(castChart(readAstrologyChartRequest(asked)))
        return interpretation.sections.find(({ title }) => title.endsWith('怎样配合')) ?? []
      }).flat(),
    ),
  )
  const withNode = told.filter(({ title }) => /罗睺|计都/.test(title))
  expect(withNode.length).toBeGreaterThan(20)
  for (const { text, evidence } of told) {
    const hasAspect = evidence.length > 2
    expect(text.includes('没有相位') && hasAspect, evidence.join()).toBe(false)
  }
  // Each says something of its own, and the nodes keep their Indian names.
  expect(new Set(withNode.map(({ text }) => text)).size).toBeGreaterThan(10)
  expect(withNode.flatMap(({ evidence }) => evidence).join()).not.toContain('交点')
})

test.each(Object.keys(astrologyChartTypes) as AstrologyChartType[])(
  'each entry of %s rests on positions of the same chart',
  (chartType) => {
    for (const birth of births) {
      const asked = { ...birth, target, chartType, harmonic: 5 }
      const chart = readAstrologyChart(castChart(readAstrologyChartRequest(asked)))
      expectTraced(chart.interpretation, [chart])
      // More lines in the wheel don't change who somebody is.
      const more = castChart(readAstrologyChartRequest({ ...asked, aspectMode: 'extended' }))
      expect(more.interpretation).toEqual(castChart(readAstrologyChartRequest(asked)).interpretation)
    }
  },
)

test('two people are told the same of each other, whoever stands first', () => {
  const compare = (...people: [string, (typeof births)[number]][]) =>
    readAstrologyCompareResult(
      comparePeople(
        readAstrologyCompareRequest({ participants: people.map(([name, input]) => ({ name, input })) }),
      ),
    )
  const told = ({ pairs }: ReturnType<typeof compare>) =>
    pairs[0]!.interpretation.sections
      .flatMap(({ text }) => text.split('\n'))
      .map((line) => line.replace(/^.*：/, ''))
      .sort()
  for (const [at, birth] of births.slice(1).entries()) {
    const one = compare(['甲', births[at]!], ['乙', birth])
    expectTraced(
      one.pairs[0]!.interpretation,
      one.participants.map(({ chart }) => chart),
    )
    expect(told(compare(['乙', birth], ['甲', births[at]!]))).toEqual(told(one))
    expect(new Set(told(one)).size, 'nothing is said twice').toBe(told(one).length)
  }
})

/** From printed ephemerides; a day's difference comes from their time zones. */
test('planets turn round and change signs on the printed days', () => {
  const days = (date: Date | undefined, printed: string) =>
    Math.abs(date!.getTime() - new Date(printed).getTime()) / 86_400_000
  expect(days(turnAfter('Mercury', new Date('2025-07-25')), '2025-08-11')).toBeLessThan(2)
  expect(days(turnAfter('Jupiter', new Date('2025-01-01')), '2025-02-04')).toBeLessThan(1)
  // Saturn looked into 白羊 for a summer and came back in the next year.
  const { end, again } = staysFrom(new Date('2025-06-01'))('Saturn', 15, 15)
  expect(days(end, '2025-09-01')).toBeLessThan(3)
  expect(days(again, '2026-02-14')).toBeLessThan(3)
})

const cast = (birth: object, chartType: AstrologyChartType, date?: string) =>
  readAstrologyChart(
    castChart(readAstrologyChartRequest({ ...birth, chartType, target: { ...target, date } })),
  )

test('a passing planet is told to the day of the place that was asked about', () => {
  // Three degrees before the equinox, which in 2027 comes on 20 March at 20:25 in Greenwich.
  const birth = { ...shanghai, date: '2000-03-17', time: '23:09' }
  const soon = cast(birth, 'transit', '2027-03-19').interpretation.sections.find(
    ({ title }) => title === '近期',
  )
  expect(soon?.text).toContain('行运太阳合本命太阳（到2027年3月21日）')
})

test('what a progressed chart says to end is still there a season before, and gone a season after', () => {
  let told = 0
  for (const birth of births)
    for (const chartType of ['secondary', 'tertiary'] as const) {
      const chart = cast(birth, chartType, target.date)
      const contacts = chart.crossAspects!.filter(({ angle }) => angle % 30 === 0 && angle !== 30)
      for (const { title, subtitle } of entriesOf(chart.interpretation)) {
        const contact = contacts.find(
          ({ firstLabel, secondLabel, label }) => title === `推进${secondLabel}${label}本命${firstLabel}`,
        )
        const [, year, month] = /到(\d+)年(\d+)月.旬$/.exec(subtitle ?? '') ?? []
        if (!contact || !month) continue
        told++
        const isThere = (months: number) => {
          const date = new Date(Date.UTC(+year!, +month - 1 + months, 15)).toISOString().slice(0, 10)
          return (
            date < target.date ||
            cast(birth, chartType, date).crossAspects!.some(
              ({ first, second, angle }) =>
                first === contact.first && second === contact.second && angle === contact.angle,
            )
          )
        }
        expect([isThere(-3), isThere(3)], `${birth.date} ${title} ${subtitle}`).toEqual([true, false])
      }
    }
  expect(told).toBeGreaterThan(20)
})

test('a chart for the day of birth, and a return at the end of the calendar, tell no date that is none', () => {
  const [birth] = births as [(typeof births)[number]]
  const charts = (['secondary', 'tertiary', 'solar-arc'] as const).map((type) =>
    cast(birth, type, birth.date),
  )
  charts.push(cast(birth, 'solar-return', '2100-12-01'))
  for (const { interpretation } of charts) expect(JSON.stringify(interpretation)).not.toMatch(/NaN|undefined/)
})
