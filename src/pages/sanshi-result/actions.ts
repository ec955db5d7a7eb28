import type { JsonRecord } from '@contracts/read'
import { readSanshi } from '@contracts/sanshi'
import { defineComponent } from 'vue'
import { chartCase, type CaseOfChart } from '@/mixins/chart-case'
import { makeRemoteChartMixin } from '@/mixins/remote-chart'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { askedTime, readCastTime } from '@/utils/dates/cast-time'
import { momentText } from '@/utils/dates/dates'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { boardToShare } from '@/utils/sharing/share-board'
import { readingsToShare } from '@/utils/sharing/share-readings'
import { setByPath } from '@/utils/set-by-path'
import { boards } from './boards'

/** The answer of both methods, and what can be done with it. */
export const actions = defineComponent({
  mixins: [
    boards,
    makeRemoteChartMixin('sanshi', 'loadSanshi', readSanshi),
    chartCase,
    snapshotMixin,
    shareMixin,
  ],
  data: () => ({ aiChatHistory: [] as unknown[] }),
  methods: {
    shareState(): JsonRecord {
      if (!this.sanshiChart) return {}
      const { meta, combined_analysis: together, signals } = this.sanshiChart
      return {
        dateStr: meta.input ? momentText(meta.input) : '',
        matter: meta.question,
        ...(this.plate && boardToShare(this.plate)),
        interpretations: readingsToShare(
          null,
          ['联合分析', together?.overallJudgment],
          // What either says to the question stands first.
          ['奇门', signals.qimen.signals[0]?.content],
          ['六壬', signals.liuren.signals[0]?.content],
        ),
      }
    },
    doCompute(): void {
      if (!this.currentParams) return
      const { question } = this.currentParams
      void this.loadSanshi({ ...askedTime(readCastTime({ ...this.currentParams })), question })
    },
    caseOfChart(): CaseOfChart | null {
      if (!this.sanshiChart) return null
      const { meta, combined_analysis: together, sanshi } = this.sanshiChart
      return {
        storageKey: 'sanshiCaseList',
        caseDraft: { matter: meta.question, judgment: together?.overallJudgment ?? '', feedback: '' },
        baseData: {
          type: 'sanshi_case',
          dateStr: meta.input ? momentText(meta.input) : '',
          // Two clients may ask about one hour.
          question: meta.question,
          overallLevel: together?.overallLevel ?? '',
          qimenJu: sanshi.qimen?.ju ?? '',
          liurenKeti: sanshi.liuren?.keti ?? '',
          request: this.currentParams,
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('sanshi')
    },
    /** Null while there is no answer. The AI page asks for it. */
    getAiPanData(): JsonRecord | null {
      if (!this.sanshiChart) return null
      const { meta, combined_analysis, sanshi, signals } = this.sanshiChart
      const dateStr = meta.input ? momentText(meta.input) : ''
      return {
        type: 'sanshi',
        typeName: '三式合一',
        matter: meta.question,
        // What is said of a chart without a record is found again by its moment and by this.
        question: meta.question,
        dateStr,
        combined_analysis,
        sanshi,
        signals,
      }
    },
    /** By which the AI page gives back the chat. */
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
