import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { castRecords } from '@/mixins/cast-records'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { markRecorded } from '@/utils/methods/liuyao-payloads'
import { keepHistoryRecord, type HistoryRecord } from '@/utils/records/history-storage'
import { historyKey, ownCast } from './own-cast'

/** A cast as it stands in the list. */
export interface LiuyaoHistoryRecord extends HistoryRecord {
  type: 'liuyao'
  solarDate: unknown
  lunarDate: unknown
  benGuaName: unknown
  bianGuaName: unknown
  occupy: unknown
  createTime: string
  /** The whole payload: lines that were thrown can't be found again. */
  rawData: JsonRecord
}

export function recordOf(payload: JsonRecord): LiuyaoHistoryRecord {
  const { solarDate, lunarDate, occupy } = payload
  const nameOf = (hexagram: unknown) => (hexagram as JsonRecord | undefined)?.guaName
  return {
    id: Date.now(),
    type: 'liuyao',
    solarDate,
    lunarDate,
    occupy,
    benGuaName: nameOf(payload.benGua),
    bianGuaName: nameOf(payload.bianGua),
    createTime: formatDateTimeMinute(),
    rawData: payload,
  }
}

/** Puts a new cast among the user's own. */
export const saving = defineComponent({
  mixins: [ownCast, castRecords(historyKey)],
  methods: {
    /** Doesn't wait for the chart: the coins have fallen, whatever the connection does. */
    saveResult(payload: JsonRecord): void {
      const record = recordOf(payload)
      if (!record.benGuaName) return feedback.toast('数据不完整')
      // The page reads the list when it shows.
      const kept = keepHistoryRecord(historyKey, record)
      if (!kept) return
      this.takeRecord(kept.id)
      markRecorded(payload)
    },
  },
})
