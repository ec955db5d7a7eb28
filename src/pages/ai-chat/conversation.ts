import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages, type OpenPage } from '@/host/pages'
import { aiConversation } from '@/mixins/ai-conversation'
import { privateState } from '@/mixins/private-state'
import { withoutFailures } from '@/utils/readings/chat-lines'
import { formatAiContent } from '@/utils/readings/answer-text'
import { keepChartBelow } from '@/utils/readings/chart-below'
import { keepChat } from './chat-store'
import { chartKeyOf, takeChart, withNewestChat } from './intake'

/** Kept from the load on: at the unload this page has left the stack. */
const chartPageOf = privateState(() => ({ below: undefined as OpenPage | undefined }))

interface ChatPage {
  panData: JsonRecord | null
  chartKey(): string
  syncToPrevPage(): void
  autoSaveHistory(): boolean
}

/** The chart of the page below, questions about it, and the way of the chat back into the chart's record. */
export const conversation = defineComponent({
  mixins: [
    aiConversation<ChatPage>({
      speaker: 'type',
      timePattern: 'HH:mm',
      chartKey: (page) => page.chartKey(),
      panData: (page) => page.panData,
      textOf: formatAiContent,
      onAnswer(page) {
        page.syncToPrevPage()
        page.autoSaveHistory()
      },
      words: {
        refused: 'AI解析失败，请稍后重试',
        failed: '上次解析未成功完成，可重新提问',
        missing: '上次解析结果暂未取回，可在「我的 - AI解析记录」查看或重新提问',
      },
    }),
  ],
  data: () => ({
    panData: null as JsonRecord | null,
    panTitle: '',
    panInfo: '',
    // A renumbering by the server changes the second, as on every page that names a record.
    historyStorageKey: '',
    historyRecordId: '',
    matchKey: {} as JsonRecord,
    enteredKey: '',
  }),
  onUnload() {
    this.syncToPrevPage()
  },
  methods: {
    loadDataFromPrevPage(): void {
      chartPageOf(this).below ??= pages.below(pages.of(this))
      const found = keepChartBelow(pages.of(this), takeChart(chartPageOf(this).below, this.panType))
      this.panData = found?.chart.panData ?? null
      if (!found) return
      const intake = found.isReloaded ? withNewestChat(found.chart, this.panType) : found.chart
      this.panTitle = intake.panTitle
      this.panInfo = intake.panInfo
      this.historyStorageKey = intake.historyKey
      this.historyRecordId = String(intake.matchKey.id ?? '')
      this.matchKey = intake.matchKey
      this.enteredKey = intake.enteredKey
      this.openChat(intake.aiChatHistory)
    },
    /** The record by its id as it is now; without one by the fields in which it is equal. */
    currentMatchKey(): JsonRecord {
      if (!this.matchKey.id) return this.matchKey
      return this.historyRecordId.startsWith('detached:') ? {} : { id: this.historyRecordId }
    },
    chartKey(): string {
      return chartKeyOf({
        historyKey: this.historyStorageKey,
        matchKey: this.currentMatchKey(),
        enteredKey: this.enteredKey,
      })
    },
    onSendQuestion(): void {
      if (this.aiAnalyzing) return
      const question = this.aiQuestion.trim()
      if (!question) return feedback.toast('请输入问题')
      this.takeLateReadings()
      this.askQuestion(question)
    },
    /** The chart's page goes on loading what it says about the chart. Another chart there doesn't count. */
    takeLateReadings(): void {
      const { below } = chartPageOf(this)
      const intake = this.panData && this.isOwnSession() ? takeChart(below, this.panType) : null
      if (intake?.enteredKey === this.enteredKey) this.panData = intake.panData
    },
    /** The chart's page shows the chat too, and brings it back on the next visit. */
    syncToPrevPage(): void {
      if (!this.panData || !this.isOwnSession()) return
      const { below } = chartPageOf(this)
      const vm = below?.vm as { setData?: (patch: JsonRecord) => void } | null | undefined
      vm?.setData?.({ aiChatHistory: withoutFailures(this.aiChatHistory) })
    },
    autoSaveHistory(): boolean {
      const { panType, enteredKey, historyStorageKey: historyKey, aiChatHistory } = this
      if (!this.isOwnSession()) return false
      const chat = { panType, enteredKey, historyKey, matchKey: this.currentMatchKey(), aiChatHistory }
      return keepChat(chat, this.visitSession())
    },
  },
})
