import { isRecord, type JsonRecord } from '@contracts/read'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { findKnownCast } from '@/utils/cases/chart-of-case'
import { readRecord } from '@/utils/json'
import { isRecorded, readLastPayload, readResultPayload } from '@/utils/methods/liuyao-payloads'
import { getHistoryRecords, type HistoryRecord } from '@/utils/records/history-storage'
import { findCast, historyKey } from './own-cast'

export interface Opening {
  payload: JsonRecord
  /** The record in which the cast stands, if the address names one. */
  record?: HistoryRecord
  /** Just cast, and in no list yet. */
  isNew: boolean
}

export const unreadable = { message: '记录数据不完整' }
export const expired = { message: '卦象已失效，请返回重新起卦' }
export const missing = { message: '未找到排盘数据，请重新排盘' }

/** What was typed since the cast stands in the record itself. */
export const payloadOf = ({ rawData, occupy }: HistoryRecord): JsonRecord => ({
  ...(rawData as JsonRecord),
  ...(typeof occupy === 'string' ? { occupy } : {}),
})

/** The cast that the page is opened for, or why there is none. */
export function openingOf({
  historyId,
  historyIndex,
  data,
  dataKey,
}: PageQuery): Opening | { message: string } {
  if (historyId || historyIndex) {
    const record = historyId
      ? findKnownCast(historyKey, decodeQuery(historyId))
      : getHistoryRecords(historyKey)[Number.parseInt(historyIndex!, 10)]
    if (!record || !isRecord(record.rawData)) return unreadable
    return { payload: payloadOf(record), record, isNew: false }
  }
  // Anybody can write such a link: its chart is shown, but nothing of it gets among the user's own.
  const linked = data && readRecord(decodeQuery(data))
  if (linked) return { payload: linked, isNew: false }
  const payload = dataKey ? readResultPayload(decodeQuery(dataKey)) : readLastPayload()
  if (!payload) return dataKey && dataKey !== 'last' ? expired : missing
  const record = findCast(payload)
  return record
    ? { payload: payloadOf(record), record, isNew: false }
    : { payload, isNew: !isRecorded(payload) }
}
