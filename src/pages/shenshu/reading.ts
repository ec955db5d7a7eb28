import type { JsonRecord } from '@contracts/read'
import {
  readShenshuGua,
  readShenshuPayload,
  readShenshuVerdicts,
  type ShenshuGua,
  type ShenshuPayload,
  type ShenshuVerdict,
} from '@contracts/shenshu'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { decodeQuery } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { shareMixin } from '@/mixins/share'
import { apiClient } from '@/services/api/cloud-adapter'
import { leaveOnInvalidParams } from '@/utils/charts/route-params'
import { currentMinuteParts, momentText } from '@/utils/dates/dates'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { shenshuHistoryKey } from './inputs'

/** The hexagram that the page was opened with, its verdicts, and what people do with both. */
export const reading = defineComponent({
  // The address always says which record it is.
  mixins: [ownRecord({ key: shenshuHistoryKey, isOwn: () => false }), lateAnswers, shareMixin],
  data: () => ({
    payload: null as ShenshuPayload | null,
    result: null as ShenshuGua | null,
    duanyuList: [] as ShenshuVerdict[],
    duanyuLoaded: false,
    duanyuLoading: false,
    /** Why there are no verdicts and a retry won't bring any. */
    duanyuRefusal: '',
  }),
  onLoad(query) {
    this.payload = readShenshuPayload(decodeQuery(query.data))
    if (!this.payload) return leaveOnInvalidParams('排盘数据已失效，请返回重新起卦')
    this.result = readShenshuGua(this.payload.guaResult)
    if (this.historyRecordId === '' && this.payload.recordId) this.takeRecord(this.payload.recordId)
    void this.loadDuanyu()
  },
  methods: {
    async loadDuanyu(): Promise<void> {
      if (!this.payload || this.duanyuLoading) return
      const isWanted = this.expectAnswer('verdicts')
      this.duanyuLoading = true
      const { guaResult, gender, birthYear } = this.payload
      const answer = await apiClient.request({
        url: '/api/shenshu/duanyu',
        data: { guaResult, options: { gender, category: 'all', birthYear } },
      })
      if (!isWanted()) return
      this.duanyuLoading = false
      if (answer.code === 404) this.duanyuRefusal = String(answer.error ?? '')
      if (!answer.success || !answer.data) return
      this.duanyuList = readShenshuVerdicts(answer.data)
      this.duanyuLoaded = true
    },
    caseOfChart(): CaseOfChart {
      const { xiantian, houtian, guaShi } = this.result!
      const { method, gender, matter } = this.payload!
      return {
        storageKey: 'shenshuCaseList',
        caseDraft: {
          matter,
          judgment: [guaShi.name, this.duanyuList[0]?.text].filter(Boolean).join('：'),
        },
        baseData: {
          type: 'shenshu_case',
          dateStr: momentText(currentMinuteParts()),
          xiantian,
          houtian,
          guaShiName: guaShi.name,
          method,
          gender,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('shenshu')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { method, gender, matter } = this.payload!
      const { result: guaResult, duanyuList } = this
      return { title: '生肖神数', matter, method, gender, guaResult, duanyuList }
    },
    /** In words, for whoever opens the link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { xiantian, houtian, guaShi } = this.result
      return withReadings(
        {
          事项: this.payload!.matter,
          先天数: xiantian.join(' - '),
          后天数: houtian.join(' - '),
          卦式: [guaShi.name, guaShi.yiyi].filter(Boolean).join(' — '),
          断语: this.duanyuList.map(({ text }) => text).join('\n'),
        },
        '断语',
      )
    },
  },
})
