import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { feedback } from '@/host/feedback'
import { shareMixin } from '@/mixins/share'
import { deliverTextFile } from '@/services/api/file-export'
import { tiebanCaseKey } from '@/utils/methods/tieban'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { formatDate } from '@/utils/util'
import { chart } from './chart'

/** What people do with the chart. */
export const actions = defineComponent({
  mixins: [chart, shareMixin],
  onShareAppMessage: () => ({ title: '铁板神数命书', path: '/pages/tieban/tieban' }),
  methods: {
    caseOfChart(): CaseOfChart {
      return {
        storageKey: tiebanCaseKey,
        caseDraft: { matter: this.rawParams!.subject },
        baseData: { ...this.describeCast(), dateStr: this.rawParams!.birthTime },
      }
    },
    onExport(): void {
      const { exportText } = this.result!.projection
      if (!exportText) return feedback.toast('暂无可导出结果')
      void deliverTextFile(exportText, `铁板命书-${formatDate(Date.now(), 'YYYYMMDD-HHmmss')}.txt`)
    },
    onAiAnalyze(): void {
      openAiChat('tieban')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { method, birthTime } = this.rawParams!
      return { ...this.result, projection: undefined, method, birthTime }
    },
    /** In words, for whoever opens the link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { subject, gender, birth, input, tianDiShu, xiantian, houtian } = this.result
      return {
        name: subject,
        gender,
        birthTime: birth.solarText,
        四柱: Object.values(input).join(' '),
        天地数: `天${tianDiShu.sky} 地${tianDiShu.earth}`,
        先天卦: xiantian?.name,
        后天卦: houtian?.name,
      }
    },
  },
})
