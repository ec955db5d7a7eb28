import type { JieyouBrief, JieyouPans } from '../../contracts/jieyou.ts'
import type { Moment } from '../calendar/moment.ts'
import { Refusal } from '../frame/call.ts'
import { loadModules } from '../frame/modules.ts'
import type { Said } from './say-answer.ts'

/** What the charts of a question are cast from. */
export interface Asked {
  /** On the clock of whoever asks. */
  moment: Moment
  question: string
  isMale: boolean
}

/** A chart as the board takes it, and what it says in one line. */
export interface CastChart<Pan = unknown, Display = unknown> {
  pan: Pan
  /** Whatever the board draws beside it. */
  display: Display
  said: Said
  /** What it looks like, in one line. */
  facts: string
}

/** A file of the folder charts, named after the chart's key below. */
interface ChartModule {
  cast(asked: Asked): CastChart
}

/** In the order in which people see them. */
const names: Record<keyof JieyouPans, string> = {
  qimen: '阴盘奇门',
  liuyao: '六爻',
  liuren: '大六壬',
  jinkou: '金口诀',
  qiazhi: '掐指速占',
  zhuge: '诸葛神推',
}

const modules = new Map(await loadModules<ChartModule>(new URL('./charts/', import.meta.url)))

export interface CastCharts {
  charts: Map<string, CastChart>
  briefs: JieyouBrief[]
}

/** One that fails takes none of the others along. */
export function castCharts(asked: Asked): CastCharts {
  const charts = new Map<string, CastChart>()
  const briefs = Object.entries(names).map(([key, name]): JieyouBrief => {
    try {
      const chart = modules.get(key)!.cast(asked)
      const { said, facts } = chart
      charts.set(key, chart)
      return { key, name, ok: true, brief: `${said.line}\n${facts}`, grade: said.grade, reason: said.reason }
    } catch (error) {
      if (error instanceof Refusal) return { key, name, ok: false, brief: error.message }
      console.error(`${name}:`, error)
      return { key, name, ok: false, brief: '这一盘没有起成，其余各盘照常可看' }
    }
  })
  return { charts, briefs }
}
