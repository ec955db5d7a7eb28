import type { TutingReading } from '../../contracts/tuting.ts'
import { readDateText, readMoment, readSunAhead, type Moment } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { textIn } from '../frame/fields.ts'
import { readYear } from '../methods/tuting/reading.ts'

/** Reads "1990-01-01T12:00:00". */
function readClockText(value: unknown, label: string): Moment {
  const [date, time = ''] = String(value ?? '').split('T')
  const [hour, minute] = time.split(':')
  return readMoment({ ...readDateText(date, label), hour, minute }, label)
}

/** 土亭秘诀. */
export const compute: Compute = (input): TutingReading =>
  readYear(
    { ...readClockText(input.birthDate, '出生时间'), sunAhead: readSunAhead(input.sunAhead) },
    readClockText(input.queryDate, '流年日期'),
    textIn(input, 'surname', '姓氏', 4) ?? '',
  )
