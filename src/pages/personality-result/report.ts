import type { PersonalityReport } from '@contracts/personality'
import { asRecord, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { decodeQuery } from '@/host/query'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { failureText } from '@/services/charts/failure-text'
import { requestPersonalityReport } from '@/services/methods/personality'

/** What the address says, read like a stored record: anybody can write one. Null unless it is whole. */
function readReportInput(data: string | undefined): JsonRecord | null {
  try {
    const { mbtiType, scores = {} } = asRecord(JSON.parse(decodeQuery(data)))
    return { testType: 'mbti', mbtiType, scores: asRecord(scores) }
  } catch {
    return null
  }
}

/** The report of the short test for the sixteen types, from its stored scores. */
export const report = defineComponent({
  mixins: [ownRecord({ key: 'personalityHistory', isOwn: () => false }), lateAnswers],
  data: () => ({
    reportInput: null as JsonRecord | null,
    report: null as PersonalityReport | null,
    reportLoading: false,
    reportError: '',
  }),
  methods: {
    readQuery({ data }: PageQuery): void {
      this.reportInput = readReportInput(data)
      if (!this.reportInput) this.reportError = '测试记录无效，请返回重新选择记录'
    },
    async loadReport(): Promise<void> {
      if (!this.reportInput || this.reportLoading) return
      const isWanted = this.expectAnswer('report')
      Object.assign(this, { reportLoading: true, reportError: '', report: null })
      try {
        const report = await requestPersonalityReport(this.reportInput)
        if (isWanted()) this.report = report
      } catch (error) {
        if (isWanted()) this.reportError = failureText(error, '报告需要联网，请检查网络后重试')
      }
      if (isWanted()) this.reportLoading = false
    },
    getAiPanData(): JsonRecord | null {
      if (!this.report) return null
      const { resultData, dimensions, typeDescription, typeExtra } = this.report
      const { weaknesses: growth, ...extra } = typeExtra ?? {}
      return {
        title: `${resultData.mbtiType} ${resultData.typeName}`,
        ...resultData,
        dimensions,
        typeDescription,
        typeExtra: { ...extra, growth },
      }
    },
  },
})
