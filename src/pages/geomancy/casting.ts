import type { GeomancyReading } from '@contracts/geomancy'
import type { CastTime } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { castRecords } from '@/mixins/cast-records'
import { oneCast } from '@/mixins/one-cast'
import { geomancyHistoryKey, type GeomancyCast } from '@/services/methods/geomancy'
import { clockText, formatDateTimeMinute, isoDate } from '@/utils/dates/dates'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { form } from './form'
import { aheadToKeep } from '@/utils/dates/cast-time'

/** Keeps the chart that was chosen, and opens it. */
export const casting = defineComponent({
  mixins: [oneCast, form, castRecords(geomancyHistoryKey)],
  onHide() {
    // Another question is another chart.
    if (this.historyList.some(({ seed }) => seed === this.seed)) this.refreshSeed()
  },
  methods: {
    async startDivination(): Promise<void> {
      const { cast, castAt } = this
      await this.castOnce(async (isWanted) => {
        // What is kept must be the chart that opens, also when the preview is still that of an earlier choice.
        const reading = this.isPreviewCurrent ? this.previewResult! : await this.requestReading()
        if (!isWanted()) return false
        const record = this.keepRecord(geomancyHistoryKey, recordOf(reading, cast, castAt))
        const page = pages.of(this)
        const isElsewhere = page !== undefined && !pages.isOnTop(page)
        return !isElsewhere && this.openRecord(record)
      }, '当前参数无法起局')
    },
  },
})

const recordOf = (
  { meta, input, focus, verdict }: GeomancyReading,
  { matter, method, seed }: GeomancyCast,
  castAt: CastTime,
): HistoryRecord => ({
  id: Date.now(),
  matter,
  topicKey: meta.topic.key,
  topicLabel: meta.topic.label,
  method,
  castDate: isoDate(castAt),
  castTime: clockText(castAt),
  ...aheadToKeep(castAt),
  seed: method === 'random' ? seed : '',
  motherKeys: input.motherKeys,
  title: focus.house.label,
  verdictLabel: verdict.label,
  createTime: formatDateTimeMinute(),
})
