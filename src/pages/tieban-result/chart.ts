import type { JsonRecord } from '@contracts/read'
import type { TiebanResultParams } from '@contracts/tieban'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { remoteResult } from '@/mixins/remote-result'
import { fetchTiebanChart } from '@/services/methods/tieban'
import { readCases, writeCases } from '@/utils/cases/case-registry'
import { readResultParams } from '@/utils/charts/result-params'
import { decodeUriText } from '@/utils/charts/route-params'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import {
  defaultTiebanMethod,
  tiebanCaseKey,
  tiebanChartKey,
  tiebanHistoryKey,
  tiebanParamsIn,
  tiebanStoreKey,
} from '@/utils/methods/tieban'
import {
  getHistoryRecords,
  keepHistoryRecord,
  updateHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'

/** Under 早晚子时 the hour before midnight has another day, and so another chart. */
const sectOf = ({ timeOption }: TiebanResultParams) => (timeOption === 'early' ? 2 : 1)

const isSameChart = (params: TiebanResultParams, record: HistoryRecord) =>
  record.key === tiebanChartKey(params) && Number(record.sect ?? 1) === sectOf(params)

interface ChartOnPage {
  rawParams: TiebanResultParams | null
}

const ownerOf = privateState(() => captureSession())

async function askForChart(page: ChartOnPage & { $: never }, query: PageQuery) {
  const stored = readResultParams(tiebanStoreKey, decodeUriText(query.paramsKey))
  // Whoever signs in later gets no chart of the person before: the server says that the birth is missing.
  const params = isSessionCurrent(ownerOf(page)) ? (stored ?? tiebanParamsIn(query)) : {}
  page.rawParams = params
  const { result, projection } = await fetchTiebanChart(params)
  return { ...result, projection }
}

/** The chart on the page, what it was cast from, and the user's record of it. */
export const chart = defineComponent({
  mixins: [
    ownRecord<ChartOnPage>({
      key: tiebanHistoryKey,
      isOwn: ({ rawParams }, record) => rawParams !== null && isSameChart(rawParams, record),
    }),
    remoteResult(askForChart),
  ],
  data: () => ({ rawParams: null as TiebanResultParams | null }),
  watch: {
    result() {
      // A chart that was cast before keeps its record, with the date that it had.
      if (!this.result) return
      const own = this.findOwnRecord()
      const { hourNote, assumedTime } = this.rawParams!
      if (own && hourNote !== undefined && hourNote !== this.hourNote) {
        // Somebody has learned the hour since, or meant another person.
        updateHistoryRecord(tiebanHistoryKey, ({ id }) => id === own.id, { hourNote, assumedTime })
        Object.assign(this, { hourNote, assumedTime })
      }
      if (!own) {
        const record = { id: Date.now(), createTime: formatDateTimeMinute(), ...this.describeCast() }
        this.takeRecord(keepHistoryRecord(tiebanHistoryKey, record, ['key', 'sect'])?.id)
      }
      if (this.savedCaseId === null) this.takeLeftCase()
    },
  },
  methods: {
    /** A case outlives its cast. When the chart is cast again, what was written about it belongs to the new one. */
    takeLeftCase(): void {
      const { historyRecordId } = this
      const cases = readCases(tiebanCaseKey)
      const casts = new Set(getHistoryRecords(tiebanHistoryKey).map(({ id }) => String(id)))
      const left = cases.find(
        (each) => isSameChart(this.rawParams!, each) && !casts.has(String(each.historyRecordId)),
      )
      if (!left || historyRecordId === '') return
      const moved = cases.map((each) => (each === left ? { ...each, historyRecordId } : each))
      if (writeCases(tiebanCaseKey, moved)) this.savedCaseId = left.id
    },
    /** For the records and the cases. */
    describeCast(): JsonRecord {
      const params = this.rawParams!
      const { summary, projection } = this.result!
      const told = projection.normalizedSections.find(({ status, summary }) => status === 'ready' && summary)
      return {
        ...params,
        key: tiebanChartKey(params),
        sect: sectOf(params),
        method: defaultTiebanMethod,
        methodName: summary.methodName || '综合排盘',
        hexName: summary.primaryHexName,
        mainNum: summary.primaryMainNum,
        ...told?.summary,
        completedCount: projection.completedCount,
        pendingCount: projection.pendingCount,
      }
    },
  },
})
