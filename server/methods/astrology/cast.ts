import {
  astrologyChartTypes,
  houseSystemLabels,
  type AstrologyAspectMode,
  type AstrologyBody,
  type AstrologyChartAnswer,
  type AstrologyChartRequest,
  type AstrologyChartType,
  type AstrologyTechniqueAnswer,
} from '../../../contracts/astrology.ts'
import { mod } from '../../calendar/ganzhi.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import { beijingNow, readDateText } from '../../calendar/moment.ts'
import type { Listener } from '../../classics/listener.ts'
import { loadModules } from '../../frame/modules.ts'
import { aspectsBetween, aspectsWithin, type Orbs } from './aspects.ts'
import { houseAt, isDayBirth, pointsOf, type Figure, type Point } from './figure.ts'
import { clockText, offsetText } from '../../calendar/local-time.ts'
import { chartReading } from './readings/chart.ts'
import { nameOf, positionOf, symbolOf } from './zodiac.ts'

/** What a chart type makes of a request. */
export interface Cast {
  chart: Figure
  /** The outer ring, and how near its aspects to the chart must be. */
  overlay?: { figure: Figure; orbs: Orbs }
  /** Days of the life for one of the sky, where its first weeks stand for all of it. */
  daysForOne?: number
  /** What "时间进阶" says above its lists. */
  summary?: string
  /** In the order in which they are shown. */
  techniques?: Record<string, AstrologyTechniqueAnswer>
}

/** A file of the folder types, named after its type. */
interface ChartType {
  cast(request: AstrologyChartRequest): Cast
}

const types = new Map(await loadModules<ChartType>(new URL('./types/', import.meta.url)))

export function castChart(request: AstrologyChartRequest): AstrologyChartAnswer {
  const { chartType, aspectMode } = request
  const {
    chart: figure,
    overlay,
    daysForOne,
    summary = '',
    techniques = {},
  } = types.get(chartType)!.cast(request)
  const warnings = [...new Set([figure, ...(overlay ? [overlay.figure] : [])].flatMap(warningsOf))]
  const chart = {
    ...answerOf(figure, chartType, aspectMode),
    ...(overlay && {
      overlay: answerOf(overlay.figure, chartType, aspectMode),
      crossAspects: aspectsBetween(figure, overlay.figure, overlay.orbs, aspectMode),
    }),
    // Without a summary the page hides the warnings too.
    technique: { summary: summary || (warnings.length ? '排盘时有需要留意的地方：' : ''), warnings },
    techniques,
  }
  const { isTimeAssumed } = request
  return {
    ...chart,
    interpretation: chartReading(
      { ...chart, daysForOne, isTimeAssumed, isDay: isDayBirth(figure) },
      listenerOf(request),
    ),
  }
}

/** Charts that speak of one's nature, and not of a time. */
const ofWholeLife: AstrologyChartType[] = [
  'natal',
  'dwad',
  'thirteenth',
  'draconic',
  'classical',
  'harmonic',
  'vedic',
]

/** Whoever was born then, at the time that is asked about. The sky alone belongs to nobody. */
function listenerOf({ chartType, date, target }: AstrologyChartRequest): Listener {
  if (chartType === 'sky') return { ages: [] }
  const asked = target ? readDateText(target.date, '目标日期') : beijingNow()
  return {
    ages: [ageOn(readDateText(date, '出生日期'), asked)],
    hearsWholeLife: ofWholeLife.includes(chartType),
  }
}

function warningsOf({ setting, houses }: Figure): string[] {
  return [
    ...(setting.skippedTo ? [`当地时钟拨快时跳过了所填的时间，按${setting.skippedTo}排盘。`] : []),
    ...(houses.isReplaced ? ['极圈以内普拉西德制分不出宫位，已改用整宫制。'] : []),
  ]
}

export function answerOf(
  figure: Figure,
  chartType: AstrologyChartType,
  aspectMode: AstrologyAspectMode,
): AstrologyChartAnswer {
  const { setting, instant, ascendant, midheaven, houses, isDerived = false } = figure
  const [date, time] = clockText(setting.zone, setting.instant).split(' ') as [string, string]
  const angles = {
    ascendant,
    midheaven,
    descendant: mod(ascendant + 180, 360),
    imumCoeli: mod(midheaven + 180, 360),
  }
  const bodyOf = ({ key, longitude, speed }: Point): AstrologyBody => ({
    key,
    symbol: symbolOf(key),
    label: nameOf(key),
    ...positionOf(longitude),
    longitude,
    house: houseAt(houses, longitude),
    retrograde: speed !== null && speed < 0,
    speed,
  })
  return {
    chartType,
    chartTypeLabel: astrologyChartTypes[chartType].label,
    moment: { date, time, placeLabel: setting.placeLabel },
    planets: figure.planets.map(bodyOf),
    points: pointsOf(figure).map(bodyOf),
    angles,
    axisPositions: {
      ascendant: positionOf(angles.ascendant),
      midheaven: positionOf(angles.midheaven),
      descendant: positionOf(angles.descendant),
      imumCoeli: positionOf(angles.imumCoeli),
    },
    cusps: houses.cusps,
    housePositions: houses.cusps.map(positionOf),
    housesAreReference: isDerived,
    houseSystemLabel: houseSystemLabels[houses.system],
    offset: offsetText(setting.zone, setting.instant),
    utc: clockText('UTC', instant),
    aspects: aspectsWithin(figure, aspectMode),
    crossAspects: null,
    overlay: null,
    interpretation: {},
    technique: { summary: '', warnings: [] },
    techniques: {},
  }
}
