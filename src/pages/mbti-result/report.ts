import type { JsonRecord } from '@contracts/read'
import type { MbtiProfile, MbtiReport } from '@contracts/mbti'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { pages } from '@/host/pages'
import { decodeQuery } from '@/host/query'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { failureText } from '@/services/charts/failure-text'
import { fetchMbtiProfile } from '@/services/methods/mbti'
import { mbtiHistoryKey, type MbtiTestRecord } from '@/utils/methods/mbti-records'
import { isMbtiType } from '@/utils/methods/mbti-types'

/** What the AI chat needs of a report, without what follows from the type's code. */
function toldOf({ overview, functions, strengths, blindspots, ...profile }: MbtiProfile): JsonRecord {
  const { stress, communication, love, loveNeeds, work, problems, growth } = profile
  return {
    overview,
    functions: functions.map(({ key, role, inType }) => `${key}（${role}）：${inType}`),
    strengths,
    blindspots,
    stress,
    communication,
    love,
    loveNeeds,
    work,
    problems,
    growth,
  }
}

/** What is said of a type: of a person who took the test, or of the type as such. */
export const report = defineComponent({
  mixins: [
    // Several people may have one type: without an id it is nobody's report.
    ownRecord({ key: mbtiHistoryKey, isOwn: () => false }),
    lateAnswers,
  ],
  data: () => ({
    record: null as MbtiTestRecord | null,
    mbtiType: '',
    report: null as MbtiReport | null,
    error: '',
    /** There is nothing to ask for again. */
    isGone: false,
  }),
  methods: {
    readQuery(query: PageQuery): void {
      if (query.recordId) {
        this.takeRecord(decodeQuery(query.recordId))
        this.record = (this.findKnownRecord() as MbtiTestRecord | undefined) ?? null
        this.mbtiType = this.record?.mbtiType ?? ''
      } else this.mbtiType = decodeQuery(query.type)
      this.isGone = !isMbtiType(this.mbtiType)
    },
    async load(): Promise<void> {
      this.error = this.isGone ? '记录不存在或已删除' : ''
      if (this.isGone) return
      const isWanted = this.expectAnswer('report')
      try {
        const report = await fetchMbtiProfile(this.mbtiType, this.record?.counts)
        if (!isWanted()) return
        this.report = report
        pages.setTitle(`${this.mbtiType} ${report.profile.name}`, pages.of(this))
      } catch (error) {
        if (isWanted()) this.error = failureText(error, '解读加载失败，请检查网络')
      }
    },
    getAiPanData(): JsonRecord {
      const { mbtiType, record, report } = this
      return {
        title: `${mbtiType} ${report?.profile.name ?? ''}`.trim(),
        mbtiType,
        counts: record?.counts ?? null,
        name: record?.name ?? '',
        // A model may only lean on what it is told.
        answers: report?.dims.map(({ label, clarityText }) => `${label}：${clarityText}`),
        report: report && toldOf(report.profile),
      }
    },
  },
})
