import { UnreadableField, asRecord, integer, list, number, record, text, type JsonRecord } from './read.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of, type Sparse } from './shape.ts'
import { askedRelation, pairsOf, type Relation } from './relation.ts'

/**
 * 星盘: the requests /astrology/chart, compare, time and places. Longitudes are degrees from the spring equinox of the
 * date; in the vedic chart they count from where the stars have their zero.
 */

/** In the order of their buttons. With `hasTarget` a second moment and place is asked for beside the birth. */
export const astrologyChartTypes = {
  natal: { label: '本命盘', hasTarget: false },
  transit: { label: '行运盘', hasTarget: true },
  sky: { label: '天象盘', hasTarget: true },
  secondary: { label: '次限盘', hasTarget: true },
  tertiary: { label: '三限盘', hasTarget: true },
  'solar-return': { label: '日返盘', hasTarget: true },
  'lunar-return': { label: '月返盘', hasTarget: true },
  'solar-arc': { label: '日弧盘', hasTarget: true },
  dwad: { label: '12分盘', hasTarget: false },
  thirteenth: { label: '13分盘', hasTarget: false },
  firdaria: { label: '法达', hasTarget: true },
  profection: { label: '小限', hasTarget: true },
  draconic: { label: '龙首盘', hasTarget: false },
  classical: { label: '古典进阶盘', hasTarget: false },
  vedic: { label: '印占星盘', hasTarget: true },
  harmonic: { label: '泛音盘', hasTarget: false },
} as const

export type AstrologyChartType = keyof typeof astrologyChartTypes

const isAstrologyChartType = (type: string): type is AstrologyChartType =>
  Object.hasOwn(astrologyChartTypes, type)

/** From the spring equinox on, 30 degrees each. */
export const zodiacSigns = [
  '白羊',
  '金牛',
  '双子',
  '巨蟹',
  '狮子',
  '处女',
  '天秤',
  '天蝎',
  '射手',
  '摩羯',
  '水瓶',
  '双鱼',
] as const

export const houseSystemLabels = {
  placidus: '普拉西德制',
  'whole-sign': '整宫制',
  equal: '等宫制',
} as const

export type AstrologyHouseSystem = keyof typeof houseSystemLabels

// ---- Requests ----

/** A moment on the clock of a place. Texts as the fields of the form hold them: the server judges them. */
export interface AstrologyMomentInput {
  /** "1990-06-15" */
  date: string
  /** "12:00" */
  time: string
  latitude: string
  longitude: string
  /** Such as "Asia/Shanghai". */
  timezone: string
  place: 'custom'
  placeLabel: string
  /** Which of the two, when the clock was set back and showed the time twice. */
  occurrence: 'earlier' | 'later'
  houseSystem: AstrologyHouseSystem
}

/** "extended" also has the node, the angles and the minor aspects. */
export type AstrologyAspectMode = 'major' | 'extended'

/** The birth, and what is asked about it. For the sky alone the birth fields may be empty. */
export interface AstrologyChartRequest extends AstrologyMomentInput {
  chartType: AstrologyChartType
  aspectMode: AstrologyAspectMode
  target?: AstrologyMomentInput
  /** 2 to 36, for the harmonic chart. */
  harmonic?: number
  /** Which month stands for a day in the tertiary chart. */
  tertiaryMethod?: 'synodic' | 'sidereal'
  /** Nobody told the time of the birth: noon stands for it. */
  isTimeAssumed?: boolean
}

export interface AstrologyCompareRequest {
  chartType: 'synastry'
  /** Two to eight. */
  participants: { name: string; input: AstrologyMomentInput }[]
  /** As `pairsOf` lists them. Null where nobody said it. */
  relations: (Relation | null)[]
  aspectMode: AstrologyAspectMode
}

export interface AstrologyPlacesRequest {
  /** "" asks for the common places. */
  query: string
  limit: number
}

const momentInput = members({
  date: words,
  time: words,
  latitude: words,
  longitude: words,
  timezone: words,
  place: oneOf('custom'),
  placeLabel: words,
  occurrence: oneOf('later', 'earlier'),
  houseSystem: oneOf('whole-sign', 'equal', 'placidus'),
})

const aspectMode = oneOf('major', 'extended')

export function readAstrologyChartRequest(value: unknown): AstrologyChartRequest {
  const from = asRecord(value)
  const chartType = text(from, 'chartType', 'natal')
  if (!isAstrologyChartType(chartType)) throw new UnreadableField('chartType')
  const target = record(from, 'target', undefined)
  return {
    ...momentInput(from),
    chartType,
    aspectMode: aspectMode(from.aspectMode),
    ...(target && { target: momentInput(target) }),
    // What isn't a whole number is refused with the limits, in words.
    harmonic: integer(from, 'harmonic', 0),
    tertiaryMethod: oneOf('sidereal', 'synodic')(from.tertiaryMethod),
    isTimeAssumed: yes(from.isTimeAssumed),
  }
}

export function readAstrologyCompareRequest(value: unknown): AstrologyCompareRequest {
  const from = asRecord(value)
  const participants = many(members({ name: words, input: momentInput }))(from.participants)
  // Older pages send no relations, but a list of those who are relatives.
  const relatives = many(many(figure))(from.relatives)
  const areRelatives = (pair: number[]) =>
    relatives.some((each) => pair.every((person) => each.includes(person)))
  const relations = list(from, 'relations', [])
  return {
    chartType: 'synastry',
    participants,
    relations: pairsOf(participants).map((pair, at) =>
      askedRelation({ relation: relations[at], areRelatives: areRelatives(pair) }),
    ),
    aspectMode: aspectMode(from.aspectMode),
  }
}

// ---- A chart ----

/** The ten planets, the nodes and the angles, by the keys of their answers. */
export type AstrologyPointKey =
  | 'Sun'
  | 'Moon'
  | 'Mercury'
  | 'Venus'
  | 'Mars'
  | 'Jupiter'
  | 'Saturn'
  | 'Uranus'
  | 'Neptune'
  | 'Pluto'
  | 'NorthNode'
  | 'SouthNode'
  | 'Ascendant'
  | 'Midheaven'

export interface AstrologyPosition {
  /** "双子 23°46′" */
  text: string
  /** "双子" */
  sign: string
  /** Whole degrees within the sign and whole minutes, both cut and not rounded. */
  degrees: number
  minutes: number
}

export interface AstrologyBody extends AstrologyPosition {
  key: AstrologyPointKey
  symbol: string
  label: string
  longitude: number
  /** 1 to 12 */
  house: number
  retrograde: boolean
  /** Degrees a day; null for angles and for points that were reckoned from others. */
  speed: number | null
}

export interface AstrologyAspect {
  /** Unique in its list. */
  key: string
  /** Between two rings the first belongs to the inner one, the second to the outer one. */
  first: AstrologyPointKey
  second: AstrologyPointKey
  firstLabel: string
  secondLabel: string
  /** "拱" */
  label: string
  /** Of the exact aspect, 0 to 180. */
  angle: number
  /** Degrees that are missing or too many. */
  orb: number
  color: string
}

const readingEntry = members({
  title: words,
  subtitle: words,
  text: words,
  trigger: words,
  risk: words,
  suggestion: words,
  /** The positions that it rests on. */
  evidence: many(words),
})
export type AstrologyReadingEntry = Of<typeof readingEntry>

const interpretation = members({
  overview: words,
  note: words,
  sections: many(readingEntry),
  ascendant: maybe(readingEntry),
  placements: many(readingEntry),
  relationships: many(readingEntry),
})
export type AstrologyInterpretation = Of<typeof interpretation>
/** As the server writes it: what is left out is empty for the page. */
export type AstrologyInterpretationAnswer = Sparse<AstrologyInterpretation>

const techniqueRow = members({
  label: words,
  value: words,
  detail: words,
  start: words,
  end: words,
  /** The one that counts at the target moment. */
  active: yes,
})
export type AstrologyTechniqueRow = Of<typeof techniqueRow>

const technique = members({
  label: words,
  summary: words,
  rows: many(techniqueRow),
  periods: many(techniqueRow),
})
export type AstrologyTechnique = Of<typeof technique>

/** As the server writes it: pages show its words, and its reading goes by what they were made from. */
export interface AstrologyTechniqueRowAnswer extends Sparse<AstrologyTechniqueRow> {
  house?: number
  /** From 0 for 白羊 on. */
  sign?: number
  dignities?: string[]
}
export interface AstrologyTechniqueAnswer extends Sparse<Omit<AstrologyTechnique, 'rows' | 'periods'>> {
  rows?: AstrologyTechniqueRowAnswer[]
  periods?: AstrologyTechniqueRowAnswer[]
}

export const astrologyAngles = ['ascendant', 'midheaven', 'descendant', 'imumCoeli'] as const
export type AstrologyAngle = (typeof astrologyAngles)[number]

export interface AstrologyChart {
  chartType: AstrologyChartType
  chartTypeLabel: string
  /** What the chart shows, for its caption. That of a return is the return's own moment, and not the birth. */
  moment: { date: string; time: string; placeLabel: string }
  /** The ten, or the seven of the vedic chart. */
  planets: AstrologyBody[]
  /** The planets with nodes and angles. */
  points: AstrologyBody[]
  angles: Record<AstrologyAngle, number>
  axisPositions: Record<AstrologyAngle, AstrologyPosition>
  /** Where the twelve houses begin. */
  cusps: number[]
  housePositions: AstrologyPosition[]
  /** True when the houses were reckoned from a moved ascendant and not from a sky. */
  housesAreReference: boolean
  houseSystemLabel: string
  /** Of the clock at that moment: "+08:00". */
  offset: string
  /** "2026-06-14 19:54" */
  utc: string
  aspects: AstrologyAspect[]
  /** Between the chart and its overlay; null without one. */
  crossAspects: AstrologyAspect[] | null
  /** The outer ring. */
  overlay: AstrologyChart | null
  interpretation: AstrologyInterpretation
  technique: { summary: string; warnings: string[] }
  /** In the order in which they are shown. */
  techniques: Record<string, AstrologyTechnique>
}

/** As the server writes it. */
export interface AstrologyChartAnswer extends Omit<
  AstrologyChart,
  'interpretation' | 'techniques' | 'overlay'
> {
  overlay: AstrologyChartAnswer | null
  interpretation: AstrologyInterpretationAnswer
  techniques: Record<string, AstrologyTechniqueAnswer>
}

const position = members({ text: words, sign: words, degrees: figure, minutes: figure })

function readBody(value: unknown): AstrologyBody {
  const from = asRecord(value, 'points')
  return {
    ...position(from),
    key: text(from, 'key') as AstrologyPointKey,
    symbol: words(from.symbol),
    label: text(from, 'label'),
    // A gap here would put the body at the beginning of 白羊.
    longitude: number(from, 'longitude'),
    house: number(from, 'house'),
    retrograde: yes(from.retrograde),
    speed: maybe(figure)(from.speed),
  }
}

const readAspect = (value: unknown): AstrologyAspect => {
  const from = asRecord(value, 'aspects')
  return {
    key: text(from, 'key'),
    first: text(from, 'first') as AstrologyPointKey,
    second: text(from, 'second') as AstrologyPointKey,
    firstLabel: text(from, 'firstLabel'),
    secondLabel: text(from, 'secondLabel'),
    label: text(from, 'label'),
    angle: number(from, 'angle'),
    orb: number(from, 'orb'),
    color: text(from, 'color', '#8a8390'),
  }
}

const byAngle = <T>(read: (angle: AstrologyAngle) => T) =>
  Object.fromEntries(astrologyAngles.map((angle) => [angle, read(angle)])) as Record<AstrologyAngle, T>

function twelve<T>(from: JsonRecord, name: string, read: (value: unknown) => T): T[] {
  const all = list(from, name)
  if (all.length !== 12) throw new UnreadableField(name)
  return all.map(read)
}

export function readAstrologyChart(value: unknown): AstrologyChart {
  const from = asRecord(value)
  const planets = list(from, 'planets').map(readBody)
  for (const needed of ['Sun', 'Moon'])
    if (!planets.some(({ key }) => key === needed)) throw new UnreadableField('planets')
  const angles = record(from, 'angles')
  const axes = record(from, 'axisPositions')
  const points = list(from, 'points', []).map(readBody)
  const chartType = text(from, 'chartType')
  if (!isAstrologyChartType(chartType)) throw new UnreadableField('chartType')
  return {
    chartType,
    chartTypeLabel: text(from, 'chartTypeLabel', astrologyChartTypes[chartType].label),
    moment: members({ date: words, time: words, placeLabel: words })(from.moment),
    planets,
    points: points.length ? points : planets,
    angles: byAngle((angle) => number(angles, angle)),
    axisPositions: byAngle((angle) => position(record(axes, angle))),
    cusps: twelve(from, 'cusps', (cusp) => number({ cusps: cusp }, 'cusps')),
    housePositions: twelve(from, 'housePositions', position),
    housesAreReference: yes(from.housesAreReference),
    houseSystemLabel: words(from.houseSystemLabel),
    offset: words(from.offset),
    utc: words(from.utc),
    aspects: list(from, 'aspects', []).map(readAspect),
    crossAspects: list(from, 'crossAspects', undefined)?.map(readAspect) ?? null,
    overlay: from.overlay ? readAstrologyChart(from.overlay) : null,
    interpretation: interpretation(from.interpretation),
    technique: members({ summary: words, warnings: many(words) })(from.technique),
    techniques: named(technique)(from.techniques),
  }
}

// ---- Several people ----

export interface AstrologyPair {
  /** Indexes of participants, the first one smaller. */
  first: number
  second: number
  /** As what they were compared. */
  relation: Relation
  aspects: AstrologyAspect[]
  interpretation: AstrologyInterpretation
}

export interface AstrologyCompareResult {
  participants: { name: string; chart: AstrologyChart }[]
  /** In the order of `pairsOf`. */
  pairs: AstrologyPair[]
  overview: string
}

export interface AstrologyCompareAnswer {
  participants: { name: string; chart: AstrologyChartAnswer }[]
  pairs: (Omit<AstrologyPair, 'interpretation'> & { interpretation: AstrologyInterpretationAnswer })[]
  overview: string
}

export function readAstrologyCompareResult(value: unknown): AstrologyCompareResult {
  const from = asRecord(value)
  const participants = list(from, 'participants').map((each) => {
    const one = asRecord(each, 'participants')
    return { name: text(one, 'name'), chart: readAstrologyChart(one.chart) }
  })
  const indexIn = (pair: JsonRecord, name: string) => {
    const index = integer(pair, name)
    if (!participants[index]) throw new UnreadableField(name)
    return index
  }
  return {
    participants,
    pairs: list(from, 'pairs').map((each) => {
      const pair = asRecord(each, 'pairs')
      return {
        first: indexIn(pair, 'first'),
        second: indexIn(pair, 'second'),
        relation: askedRelation(pair) ?? 'couple',
        aspects: list(pair, 'aspects', []).map(readAspect),
        interpretation: interpretation(pair.interpretation),
      }
    }),
    overview: words(from.overview),
  }
}

// ---- Times and places ----

/** Whether the clock of the place showed the asked time twice. */
export interface AstrologyTimeAnswer {
  ambiguous: boolean
}

const readAstrologyTime = (value: unknown): AstrologyTimeAnswer => members({ ambiguous: yes })(value)

export interface AstrologyPlace {
  /** "旧金山 · 美国", as the list shows it. */
  label: string
  /** What the form keeps. */
  placeLabel: string
  latitude: number
  longitude: number
  timezone: string
}

export interface AstrologyPlacesAnswer {
  places: AstrologyPlace[]
  /** Of all matches, also of those that weren't sent. */
  total: number
}

function readAstrologyPlaces(value: unknown): AstrologyPlacesAnswer {
  const from = asRecord(value)
  const places = list(from, 'places').map((each) => {
    const place = asRecord(each, 'places')
    const label = text(place, 'label')
    return {
      label,
      placeLabel: text(place, 'placeLabel', label),
      latitude: number(place, 'latitude'),
      longitude: number(place, 'longitude'),
      timezone: text(place, 'timezone'),
    }
  })
  return { places, total: integer(from, 'total', places.length) }
}

/** What each endpoint is asked, and how its answer is read. */
export interface AstrologyEndpoints {
  chart: { input: AstrologyChartRequest; answer: AstrologyChart }
  compare: { input: AstrologyCompareRequest; answer: AstrologyCompareResult }
  time: { input: AstrologyMomentInput; answer: AstrologyTimeAnswer }
  places: { input: AstrologyPlacesRequest; answer: AstrologyPlacesAnswer }
}

export const astrologyReaders: {
  [Endpoint in keyof AstrologyEndpoints]: (value: unknown) => AstrologyEndpoints[Endpoint]['answer']
} = {
  chart: readAstrologyChart,
  compare: readAstrologyCompareResult,
  time: readAstrologyTime,
  places: readAstrologyPlaces,
}
