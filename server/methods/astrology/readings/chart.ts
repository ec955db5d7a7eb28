import type { AstrologyChartType, AstrologyInterpretationAnswer } from '../../../../contracts/astrology.ts'
import type { Listener } from '../../../classics/listener.ts'
import { classicalReading } from './classical.ts'
import { derivedReading, harmonicReading } from './derived.ts'
import { firdariaReading, profectionReading, vedicReading } from './lords.ts'
import { natalReading } from './natal.ts'
import { progressedReading } from './progressed.ts'
import { lunarReturnReading, solarReturnReading } from './returns.ts'
import { sayReading, type SaidReading } from './said.ts'
import { skyReading } from './sky.ts'
import type { ReadableChart } from './standing.ts'
import { transitReading } from './transit.ts'

/** Each type is asked something else, so each has its own way of reading. */
const readings: Record<AstrologyChartType, (chart: ReadableChart) => AstrologyInterpretationAnswer> = {
  natal: natalReading,
  transit: transitReading,
  sky: skyReading,
  secondary: progressedReading,
  tertiary: progressedReading,
  'solar-return': solarReturnReading,
  'lunar-return': lunarReturnReading,
  'solar-arc': progressedReading,
  dwad: derivedReading('dwad'),
  thirteenth: derivedReading('thirteenth'),
  firdaria: firdariaReading,
  profection: profectionReading,
  draconic: derivedReading('draconic'),
  classical: classicalReading,
  vedic: vedicReading,
  harmonic: harmonicReading,
}

type Answer = Omit<ReadableChart, 'listener' | 'overlay'> & { overlay: Answer | null }

const heardBy = (listener: Listener, chart: Answer): ReadableChart => ({
  ...chart,
  listener,
  overlay: chart.overlay && heardBy(listener, chart.overlay),
})

export const chartReading = (chart: Answer, listener: Listener): SaidReading =>
  sayReading(listener, readings[chart.chartType](heardBy(listener, chart)))
