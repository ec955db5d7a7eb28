import type { QimenChartAnswer } from '../../contracts/qimen/chart.ts'
import { text } from '../../contracts/read.ts'
import { addMinutes, readMoment, readSunAhead } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { yinAnswer } from '../methods/qimen/answer.ts'
import { withSurroundings } from '../methods/qimen/around.ts'
import { castYin } from '../methods/qimen/yin-plate.ts'

/** 阴盘奇门: the chart of a moment. There is one way to find its ju, so `qiJu` changes nothing. */
export const compute: Compute = (input): QimenChartAnswer => {
  const moment = readMoment(input, '起局时间')
  return withSurroundings(
    input,
    yinAnswer(
      castYin(moment, {
        customJu: text(input, 'customJu', ''),
        isKe: input.panMode === '刻盘',
        standard: addMinutes(moment, -readSunAhead(input.sunAhead)),
      }),
    ),
  )
}
