import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { readMoment } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { xunwuChart } from '../methods/xunwu/chart.ts'
import { things } from '../methods/xunwu/things.ts'

/** What the page's clock says. The tab of 掐指速占 has one moment only. */
function readNow(input: JsonRecord) {
  if (isRecord(input.realtimeDate)) return readMoment(input.realtimeDate)
  const { realtimeYear: year, realtimeMonth: month, realtimeDay: day, realtimeHour: hour } = input
  return year === undefined ? undefined : readMoment({ year, month, day, hour })
}

/** 寻物诀. */
export const compute: Compute = (input) => {
  const { table, date, dateParts, headerDateParts } = input
  const moment = readMoment(date ?? (table === 'qiazhi' ? headerDateParts : dateParts))
  const index = Math.trunc(Number(input.objectIndex)) || 0
  const objectIndex = Math.min(Math.max(index, -1), things.length - 1)
  return { action: 'chart', ...xunwuChart(moment, objectIndex, readNow(input)) }
}
