import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { castTimeText } from '@/utils/records/cast-time'
import { withReadings } from '@/utils/sharing/share-readings'
import { figure } from './figure'

/** What people do with the figure. */
export const actions = defineComponent({
  mixins: [figure, shareMixin],
  onShareAppMessage() {
    const title = `牙牌灵数：${this.levels.join('·')} - ${this.result?.summary ?? ''}`
    return { title, path: '/pages/yapai/yapai' }
  },
  methods: {
    caseOfChart(): CaseOfChart {
      const { name = '', summary = '' } = this.result ?? {}
      return {
        storageKey: 'yapaiCaseList',
        caseDraft: { matter: this.question, judgment: `${name} ${summary}`.trim() },
        baseData: {
          type: 'yapai_case',
          dateStr: castTimeText(this.paipanTime),
          codes: this.codes,
          levels: this.levels,
          hexName: name,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('yapai')
    },
    getAiPanData(): JsonRecord {
      const { question, levels, kaishus, codes, result: hexagram } = this
      // What is asked in the chat takes the place of `question`.
      const asked = { question, matter: question }
      return { type: 'yapai', typeName: '牙牌灵数', ...asked, levels, kaishus, codes, hexagram }
    },
    /** In words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      const { name, summary, poem, explain } = this.result ?? {}
      return withReadings(
        {
          事项: this.question,
          时间: castTimeText(this.paipanTime),
          卦名: name ?? this.levels.join('·'),
          总断: summary,
          占诗: poem,
          解曰: explain,
        },
        '总断',
        '占诗',
        '解曰',
      )
    },
  },
})
