import type { QimenYuejiangDisplay } from '../../contracts/qimen/layers.ts'
import { text } from '../../contracts/read.ts'
import { branches } from '../calendar/ganzhi.ts'
import { readStandardTime } from '../calendar/moment.ts'
import { badField, type Compute } from '../frame/call.ts'
import { generalOf, generalRing } from '../methods/qimen/rings.ts'

/** 月将 and 建除 of a moment, of which older apps send the branches of month and hour alone. */
export const compute: Compute = (input): QimenYuejiangDisplay & { action: 'display' } => {
  const [month, hour] = [text(input, 'monthZhi', ''), text(input, 'hourZhi', '')]
  if (!branches.includes(month)) throw badField('月支')
  if (!branches.includes(hour)) throw badField('时支')
  const { date, sunAhead } = input
  const general = generalOf(month, date === undefined ? undefined : readStandardTime(date, sunAhead))
  return { action: 'display', ...generalRing(general, hour) }
}
