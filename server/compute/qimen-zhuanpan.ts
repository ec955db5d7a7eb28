import type { QimenChartAnswer } from '../../contracts/qimen/chart.ts'
import type { Compute } from '../frame/call.ts'
import { traditionalAnswer } from '../methods/qimen/answer.ts'
import { withSurroundings } from '../methods/qimen/around.ts'
import { castAsked } from '../methods/qimen/traditional-cast.ts'

/** 转盘: the chart of a moment in the traditional schools. */
export const compute: Compute = (input): QimenChartAnswer =>
  withSurroundings(input, traditionalAnswer(castAsked(input, 'zhuanpan')))
