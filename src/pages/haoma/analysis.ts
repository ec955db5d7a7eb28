import {
  readHaomaResult,
  type HaomaResult,
  type NumberCarrier,
  type NumberRequest,
} from '@contracts/naming/numbers'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import type { CaseOfChart } from '@/mixins/chart-case'
import { feedback } from '@/host/feedback'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { recordChanges } from '@/mixins/record-changes'
import { computeChart } from '@/services/charts/chart-compute'
import { failureText, pageFailureText } from '@/services/charts/failure-text'
import { currentDateParts } from '@/utils/dates/dates'
import {
  getHistoryRecords,
  keepHistoryRecord,
  removeHistoryRecords,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { currentAccountId } from '@/utils/storage/safe-storage'
import { equalFields, isRecordOf, numberRecord, openReading, shownNumber } from './number-record'
import { genderSign } from '@/utils/people/genders'

const historyKey = 'haoma_history'

interface Shown {
  asked: NumberRequest | null
  result: HaomaResult | null
}

const timeoutMs = 15_000

/** The number that is typed, the one that is read, and those that were read before. */
export const analysis = defineComponent({
  mixins: [
    lateAnswers,
    recordChanges,
    ownRecord<Shown>({
      key: historyKey,
      isOwn: ({ asked, result }, record) => Boolean(asked && result && isRecordOf(record, asked, result)),
    }),
  ],
  data: () => ({
    phoneNo: '',
    gender: '男' as NumberRequest['gender'],
    carrier: 'phone' as NumberCarrier,
    loading: false,
    hasFailed: false,
    /** Whose reading stands below. A bank card is named by its end. */
    asked: null as NumberRequest | null,
    result: null as HaomaResult | null,
    historyList: [] as HistoryRecord[],
  }),
  methods: {
    onNumberTyped(phoneNo: string): void {
      this.phoneNo = phoneNo
      this.dropReading()
    },
    onGenderChange(gender: NumberRequest['gender']): void {
      this.gender = gender
      this.dropReading()
    },
    onCarrierChange(carrier: NumberCarrier): void {
      this.carrier = carrier
    },
    /** What was said of one number must never stand under another. */
    dropReading(): void {
      this.dropAnswers('reading')
      const hadReading = this.result !== null
      Object.assign(this, { asked: null, result: null, loading: false, hasFailed: false })
      if (hadReading) this.leaveRecord()
    },
    async doAnalysis(): Promise<void> {
      const phoneNo = this.phoneNo.replace(/[\s-]/g, '')
      // A house may have a number of one digit.
      if (phoneNo.length < (this.carrier === 'doorPlate' ? 1 : 2)) return askFor(this, '号码', '请输入号码')
      const request: NumberRequest = { phoneNo, gender: this.gender, carrier: this.carrier }
      this.dropReading()
      const isWanted = this.expectAnswer('reading')
      this.loading = true
      try {
        const result = await computeChart('haoma', request, {
          silent: true,
          once: true,
          loading: false,
          timeout: timeoutMs,
          read: readHaomaResult,
        })
        if (!isWanted()) return
        this.showReading({ ...request, phoneNo: shownNumber(request) }, result)
        this.takeRecord(keepHistoryRecord(historyKey, numberRecord(this.asked!, result), equalFields)?.id)
        this.loadHistoryList()
      } catch (error) {
        if (!isWanted()) return
        this.hasFailed = true
        feedback.toast(pageFailureText(error, '网络错误，请重试') || '分析失败')
      }
      this.loading = false
    },
    showReading(asked: NumberRequest, result: HaomaResult): void {
      Object.assign(this, { asked, result })
    },

    onRecordsChanged(): void {
      this.loadHistoryList()
    },
    loadHistoryList(): void {
      this.historyList = getHistoryRecords(historyKey)
    },
    /** Shows an earlier reading as it was given. */
    loadHistory(record: HistoryRecord): void {
      let result: HaomaResult
      try {
        result = readHaomaResult(record.resultCache)
      } catch (error) {
        return feedback.toast(failureText(error, '这条记录不完整，请重新分析'))
      }
      this.dropReading()
      const carrier = (result.carrier || 'phone') as NumberCarrier
      const gender = genderSign(record.gender)
      const phoneNo = String(record.phoneNo)
      // Of a card only the end is kept, which is no number to read again.
      Object.assign(this, { phoneNo: carrier === 'bankCard' ? '' : phoneNo, gender, carrier })
      this.showReading({ phoneNo, gender, carrier }, result)
      this.takeRecord(record.id)
    },
    /** True when the list is empty. */
    async clearHistory(): Promise<boolean> {
      const account = currentAccountId()
      const content = '将删除所有分析记录，不可恢复'
      const { confirm } = await feedback.modal({ title: '确认清空', content })
      if (!confirm || account !== currentAccountId()) return false
      const removed = removeHistoryRecords(historyKey, () => true)
      this.loadHistoryList()
      feedback.toast(removed ? { title: '已清空', icon: 'success' } : '清空失败，请稍后重试')
      return removed !== null
    },

    caseOfChart(): CaseOfChart | null {
      const { asked, result } = this
      if (!asked || !result) return null
      const { carrier, carrierName, summary, scoring, shuli } = result
      const luck = shuli?.data?.luck
      const { year, month, day, hour } = currentDateParts()
      const judgment = [summary && `综合评级：${summary.level}`, summary?.verdict, luck && `数理：${luck}`]
      return {
        storageKey: 'haomaCaseList',
        caseDraft: {
          matter: `${carrierName || '号码'}分析：${asked.phoneNo}`,
          judgment: judgment.filter(Boolean).join('；'),
          feedback: '',
        },
        baseData: {
          type: 'haoma_case',
          dateStr: `${year}年${month}月${day}日 ${hour}时${new Date().getMinutes()}分`,
          phoneNo: asked.phoneNo,
          gender: asked.gender,
          carrier,
          carrierName,
          summaryLevel: summary?.level ?? '',
          totalScore: scoring?.totalScore ?? 0,
        },
      }
    },
    getAiPanData(): JsonRecord | null {
      const { asked, result } = this
      return (
        asked && result && { title: `${result.carrierName} ${asked.phoneNo}`, ...openReading(asked, result) }
      )
    },
  },
})
