import { readMoment } from '../calendar/moment.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { linesOf, readCast } from '../methods/meihua/cast.ts'
import { setUp } from '../methods/meihua/chart.ts'

export const compute: Compute = (input) => {
  if (!Array.isArray(input.dateParts)) throw new Refusal('起卦时间缺失或格式不正确')
  const [year, month, day, hour, minute] = input.dateParts as unknown[]
  const moment = readMoment({ year, month, day, hour, minute, sunAhead: input.sunAhead }, '起卦时间')
  return setUp(linesOf(readCast(input)), moment, typeof input.matter === 'string' ? input.matter : '')
}
