import type {
  AstrologyAspect,
  AstrologyChart,
  AstrologyCompareResult,
  AstrologyInterpretation,
  AstrologyPair,
  AstrologyTechnique,
} from '@contracts/astrology'

/** One ring of the wheel. */
export interface StarLayer {
  name: string
  chart: AstrologyChart
}

/**
 * What the page shows of an answer. All of it comes from the answer, the dates in the captions too, so no chart can stand
 * below another person's birth.
 */
export interface ShownStars {
  /** The inner ring, and perhaps an outer one. */
  layers: StarLayer[]
  aspects: AstrologyAspect[]
  title: '星盘解读' | '合盘报告'
  interpretation: AstrologyInterpretation
  technique: AstrologyChart['technique']
  techniques: AstrologyTechnique[]
  /** "3 人 / 3 组比较" */
  compared: string
}

export function starsOfChart(chart: AstrologyChart): ShownStars {
  const { overlay } = chart
  const layers = overlay
    ? [
        { name: '本命盘', chart },
        { name: overlay.chartTypeLabel || '行运盘', chart: overlay },
      ]
    : [{ name: chart.chartTypeLabel, chart }]
  return {
    layers,
    aspects: chart.crossAspects ?? chart.aspects,
    title: '星盘解读',
    interpretation: chart.interpretation,
    technique: chart.technique,
    techniques: Object.values(chart.techniques),
    compared: '',
  }
}

/** In which period of life a chart of periods stands: "月亮大运 · 太阳小运", "36岁 第1宫 · 处女 年主星 水星". */
export function presentPeriod({ techniques }: ShownStars): string {
  const [period, part] = techniques
    .flatMap(({ rows, periods }) => [...rows, ...periods])
    .filter(({ active }) => active)
  if (!period) return ''
  if (part) return `${period.label}大运 · ${part.label}小运`
  return [period.label, period.value, period.detail].filter(Boolean).join(' ')
}

export function starsOfPair(result: AstrologyCompareResult, pair: AstrologyPair): ShownStars {
  const people = [pair.first, pair.second].map((index) => result.participants[index]!)
  return {
    layers: people,
    aspects: pair.aspects,
    title: '合盘报告',
    interpretation: pair.interpretation,
    technique: { summary: '', warnings: people.flatMap(({ chart }) => chart.technique.warnings) },
    techniques: [],
    compared: `${result.participants.length} 人 / ${result.pairs.length} 组比较`,
  }
}
