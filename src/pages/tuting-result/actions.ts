import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { reading } from './reading'

/** What people do with the reading. */
export const actions = defineComponent({
  mixins: [reading, shareMixin],
  onShareAppMessage() {
    const { matter, question } = this
    const title = this.result ? `土亭秘诀 - ${this.result.entry.title}` : '土亭秘诀'
    return { title, path: pageUrlWithQuery('tuting-result/tuting-result', { matter, ...question }) }
  },
  methods: {
    caseOfChart(): CaseOfChart | null {
      if (!this.result) return null
      const { entry, meta, query } = this.result
      return {
        storageKey: 'tutingCaseList',
        caseDraft: { matter: this.matter, judgment: `${entry.title} ${entry.note}`.trim() },
        baseData: {
          type: 'tuting_case',
          dateStr: query.solar,
          surname: meta.surname,
          heading: entry.heading,
          title: entry.title,
          lunarText: query.lunarText,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('tuting')
    },
    getAiPanData(): JsonRecord | null {
      if (!this.result) return null
      const { matter, question, result } = this
      return { ...result, ...question, matter, meta: { ...result.meta, matter } }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      if (!this.result) return {}
      const { entry, birth, query, calculation } = this.result
      return withReadings(
        {
          事项: this.matter,
          出生: `${birth.solar} / ${birth.lunarText}`,
          流年: `${query.solar} / ${query.lunarText}`,
          虚岁: calculation.nominalAge,
          落点条目: `${entry.heading} · ${entry.title}`,
          注解: entry.note,
          卦象: entry.imagery,
          卦辞总断: entry.judgments.flatMap(({ texts }) => texts).join('\n'),
          ...Object.fromEntries(entry.monthReadings.map(({ label, texts }) => [label, texts.join('\n')])),
        },
        '卦辞总断',
        '注解',
        '卦象',
      )
    },
  },
})
