import type { SukuyoChart, SukuyoMatchReport, SukuyoPerson } from '@contracts/sukuyo'
import { asRecord, text } from '@contracts/read'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import type { HistoryKey } from '@/utils/records/history-registry'
import {
  freeId,
  getHistoryRecords,
  keepHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'

export const sukuyoHistoryKey = 'sukuyoHistory'
export const sukuyoMatchHistoryKey = 'sukuyoMatchHistory'

/** The same cast again renews its record, which keeps its id and its AI chat. */
function saveCast(
  key: HistoryKey,
  cast: HistoryRecord,
  isSame: (record: HistoryRecord) => boolean,
): HistoryRecord {
  const records = getHistoryRecords(key)
  const now = new Date()
  const record = {
    id: records.find(isSame)?.id ?? freeId(records),
    timestamp: now.getTime(),
    createTime: formatDateTimeMinute(now),
    ...cast,
  }
  // A full device still shows the chart, which then belongs to no record.
  return keepHistoryRecord(key, record) ?? { ...record, id: undefined }
}

export function saveSukuyoRecord({ input, person }: SukuyoChart): HistoryRecord {
  const { date, name: personName } = input
  const { name: mansion, full } = person.mansion
  return saveCast(
    sukuyoHistoryKey,
    { date, personName, mansion, name: `${personName} · ${full}` },
    (record) => record.date === date && record.personName === personName,
  )
}

/** A person as a record keeps him, or null. Records may come from an older app, or from another device. */
export function readPerson(value: unknown): SukuyoPerson | null {
  try {
    const raw = asRecord(value)
    return { date: text(raw, 'date'), name: text(raw, 'name', '') }
  } catch {
    return null
  }
}

const isSamePerson = (kept: unknown, { date, name }: SukuyoPerson): boolean => {
  const person = readPerson(kept)
  return person?.date === date && person.name === name
}

export function saveSukuyoMatchRecord({ input, a, b }: SukuyoMatchReport): HistoryRecord {
  const { scene, senior } = input
  const titleOf = ({ name, mansion }: typeof a) => `${name}(${mansion.name})`
  return saveCast(
    sukuyoMatchHistoryKey,
    { a: input.a, b: input.b, scene, senior, name: `${titleOf(a)} × ${titleOf(b)}` },
    (record) =>
      isSamePerson(record.a, input.a) &&
      isSamePerson(record.b, input.b) &&
      record.scene === scene &&
      (record.senior || 'a') === senior,
  )
}
