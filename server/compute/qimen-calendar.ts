import type { ReverseLookupMatch } from '../../contracts/calendar.ts'
import type { QimenDateHeader } from '../../contracts/qimen/layers.ts'
import type { JsonRecord } from '../../contracts/read.ts'
import { lunarDateAt, lunarDayText } from '../calendar/lunar-date.ts'
import { readMoment, readStandardTime, twoDigits } from '../calendar/moment.ts'
import { reverseLookup } from '../calendar/reverse-lookup.ts'
import { termRange } from '../calendar/solar-terms.ts'
import { Refusal, type Compute } from '../frame/call.ts'

function header({ date, sunAhead }: JsonRecord): QimenDateHeader {
  const moment = readMoment(date)
  const { year, month, day, hour, minute } = moment
  const lunarDate = lunarDayText(lunarDateAt(moment))
  return {
    action: 'header',
    dateStr: `${year}年${month}月${twoDigits(day)}日 ${hour}时${twoDigits(minute)}分 (${lunarDate})`,
    lunarDate,
    jieqiRangeDisplay: termRange(readStandardTime(date, sunAhead)),
  }
}

/** The date line of a chart, and the moments that carry four pillars. */
export const compute: Compute = (
  input,
): QimenDateHeader | { action: 'reverse'; results: ReverseLookupMatch[] } => {
  if (input.action === 'header') return header(input)
  if (input.action === 'reverse') return { action: 'reverse', results: reverseLookup(input) }
  throw new Refusal('未知的日期查询')
}
