import type { CastTime } from '@contracts/calendar'
import { castTimeOf, castTimeQuery, readCastTime } from '@/utils/dates/cast-time'
import { yinPlate, type QimenPlateSettings } from '@/utils/methods/qimen-cast'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { assumedTimeOf } from '@contracts/records/assumed-time'
import { getHistoryRecords, keepHistoryRecord, type HistoryRecord } from '@/utils/records/history-storage'
import { genderSign } from '@/utils/people/genders'

/** Who was born when, as a 命盘 is cast for it: the summer hour already taken off. 0 for what isn't chosen. */
export interface MingpanForm extends CastTime {
  gender: '男' | '女'
  memberName: string
  /** Why his hour isn't sure. */
  hourNote?: string
  assumedTime?: string
}

export const emptyMingpanForm = (): MingpanForm => ({
  ...castTimeOf([0, 0, 0, 0, 0]),
  gender: '男',
  memberName: '',
})

/** One of the births for which a 命盘 was cast. */
export interface MingpanRecord extends HistoryRecord, CastTime {
  name: string
  gender: string
  dateStr: string
}

const historyKey = 'mingpanHistory'

/** The newest, as far as anybody looks for one in a sheet. The records page has all. */
export const readMingpanRecords = (): MingpanRecord[] =>
  getHistoryRecords<MingpanRecord>(historyKey).slice(0, 30)

export function keepMingpanRecord(
  { memberName: name, gender, hourNote = '', assumedTime, ...birth }: MingpanForm,
  dateStr: string,
  /** By whose rules it was cast: the yin plate has none. */
  rules: QimenPlateSettings & { qiJu?: string } = yinPlate(),
): void {
  const person = { name, ...castTimeQuery(birth), gender, hourNote, assumedTime }
  const record = { id: Date.now(), ...person, ...rules, dateStr, createTime: formatDateTimeMinute() }
  keepHistoryRecord(historyKey, record, ['year', 'month', 'day', 'hour', 'minute', 'sunAhead', 'gender'])
}

export const formOfRecord = (record: MingpanRecord): MingpanForm => ({
  // Some were kept without a minute, and cast for the full hour.
  ...readCastTime(record),
  gender: genderSign(record.gender),
  memberName: String(record.name ?? ''),
  ...(record.hourNote ? { hourNote: String(record.hourNote), assumedTime: assumedTimeOf(record) } : {}),
})
