import { isRecord } from '../../contracts/read.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { lineOfCoins } from '../methods/liuyao/cast.ts'
import { castChart } from '../methods/liuyao/chart.ts'
import { buildDisplay } from '../methods/liuyao/display.ts'

/** 六爻: a line from three coins, or the hexagrams of a cast. */
export const compute: Compute = (input) => {
  if (input.mode === 'coin') return lineOfCoins(input.faces)
  if (input.mode === 'paipan') {
    const chart = castChart(input)
    // The board comes along, which the result page would ask for next.
    return isRecord(input.shown) ? { ...chart, board: buildDisplay({ ...chart, ...input.shown }) } : chart
  }
  throw new Refusal('暂不支持该六爻请求')
}
