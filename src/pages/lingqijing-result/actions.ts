import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { figure } from './figure'

/** What people do with the figure. */
export const actions = defineComponent({
  mixins: [figure, shareMixin],
  computed: {
    castAtText(): string {
      return `${this.meta.castDate} ${this.meta.castTime}`.trim()
    },
  },
  onShareAppMessage() {
    const title = this.result ? `灵棋经 - ${this.result.gua.nameWithSuffix}` : '灵棋经'
    const path = pageUrlWithQuery('lingqijing-result/lingqijing-result', {
      ...this.meta,
      ...this.ahead,
      ...this.castParams,
    })
    return { title, path }
  },
  methods: {
    caseOfChart(): CaseOfChart | null {
      if (!this.result) return null
      const { gua, cast } = this.result
      return {
        storageKey: 'lingqijingCaseList',
        caseDraft: { matter: this.meta.matter, judgment: `第${gua.index}卦 ${gua.nameWithSuffix}` },
        baseData: {
          type: 'lingqijing_case',
          dateStr: this.castAtText,
          guaName: gua.nameWithSuffix,
          guaIndex: gua.index,
          patternCode: cast.patternCode,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('lingqijing')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { gua, cast, summary, sections } = this.result
      const { method, seed } = this.castParams
      return {
        type: 'lingqijing',
        typeName: '灵棋经',
        ...this.meta,
        method,
        seed,
        gua,
        cast,
        summary,
        sections,
      }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { gua, summary, sections } = this.result
      return withReadings(
        {
          事项: this.meta.matter,
          时间: this.castAtText,
          卦名: `${gua.nameWithSuffix} · ${gua.symbol}`,
          定式: gua.orderLabel,
          结构: summary.structureLine,
          ...Object.fromEntries(sections.map(({ label, text }) => [label, text])),
          castParams: this.castParams,
        },
        ...sections.map(({ label }) => label),
      )
    },
  },
})
