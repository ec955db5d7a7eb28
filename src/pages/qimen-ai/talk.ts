import { readAiRecord } from '@contracts/ai-record'
import { isRecord, listOf, type JsonRecord } from '@contracts/read'
import { genderIfTold } from '@contracts/records/gender'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages, type OpenPage } from '@/host/pages'
import { aiConversation } from '@/mixins/ai-conversation'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { apiClient } from '@/services/api/cloud-adapter'
import { buildDateKey } from '@/utils/cases/chart-identity'
import { loadFortuneProfile } from '@/utils/methods/fortune-profile'
import { randomText } from '@/utils/random-text'
import { keepChartBelow } from '@/utils/readings/chart-below'
import { withoutFailures, type ChatLine } from '@/utils/readings/chat-lines'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { formatDate } from '@/utils/util'
import { chartKeyOf, readChart, type QimenAiChart } from './chart'
import { findRecord, findTalk, keepTalk, lastAnswer } from './keeping'

export type Gender = '男' | '女' | ''
export type TestMode = '自测' | '面测' | '远测'

const timePattern = 'YYYY-MM-DD HH:mm'

const visitOf = privateState(() => ({
  below: undefined as OpenPage | undefined,
  draftId: `draft_${Date.now()}_${randomText(6)}`,
}))

interface TalkPage {
  chartKey(): string
  payload(question: string): JsonRecord | null
  keepAnswer(): void
}

const shown =
  'matter savedCaseId historyStorageKey historyRecordId consultMode aiQuestion aiResult aiModel'.split(' ')

/** What the chart's page knows of its cast. */
const shownOn = ({ vm }: OpenPage): JsonRecord =>
  Object.fromEntries(shown.map((name) => [name, (vm!.$data as JsonRecord)[name]]))

/** The markdown stays: the page draws it. */
const answerText = (markdown: string) =>
  markdown
    .replace(/```[\s\S]*?```/g, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim()

/** The chart of the page below, who asks for whom, and what becomes of the answers. */
export const talk = defineComponent({
  mixins: [
    lateAnswers,
    aiConversation<TalkPage>({
      speaker: 'role',
      timePattern,
      chartKey: (page) => page.chartKey(),
      panData: (page, question) => page.payload(question),
      textOf: answerText,
      onAnswer: (page) => page.keepAnswer(),
      words: {
        refused: 'AI解盘失败',
        failed: '上次解盘未成功完成，可重新解盘',
        missing: '上次解盘结果暂未取回，可在「我的 - AI解析记录」查看或重新解盘',
      },
    }),
  ],
  data: () => ({
    chart: null as QimenAiChart | null,
    matter: '',
    savedCaseId: null as number | string | null,
    // A renumbering by the server changes the second, as on every page that names a record.
    historyStorageKey: 'qimenHistory',
    historyRecordId: '',
    testMode: '自测' as TestMode,
    profileGender: '' as Gender,
    selfGender: '' as Gender,
    targetGender: '' as Gender,
    consultantGender: '' as Gender,
  }),
  computed: {
    castGender(): Gender {
      return genderIfTold(this.chart?.gender)
    },
  },
  methods: {
    loadChart(): void {
      const visit = visitOf(this)
      visit.below ??= pages.below(pages.of(this))
      const chart = readChart(visit.below)
      const found = keepChartBelow(pages.of(this), chart && { chart, page: shownOn(visit.below!) })
      this.chart = found?.chart.chart ?? null
      if (!found) return
      const { page } = found.chart
      this.matter = String(page.matter ?? '')
      this.savedCaseId = (page.savedCaseId ?? null) as number | string | null
      this.historyStorageKey = String(page.historyStorageKey || 'qimenHistory')
      this.historyRecordId = String(page.historyRecordId ?? '')
      this.testMode = String(page.consultMode ?? '').includes('远') ? '远测' : '自测'
      this.profileGender = this.consultantGender = genderIfTold(loadFortuneProfile()?.gender)
      this.openChat(findTalk(this.historyStorageKey, this.historyRecordId).chat ?? this.shownAnswer(page))
      void this.restoreFromCloud()
    },
    /** What the chart's page says of an earlier reading. */
    shownAnswer({ aiQuestion, aiResult, aiModel }: JsonRecord): ChatLine[] {
      if (!aiResult) return []
      const time = formatDate(Date.now(), timePattern)
      const answer: ChatLine = { role: 'ai', content: String(aiResult), model: String(aiModel ?? ''), time }
      return aiQuestion ? [{ role: 'user', content: String(aiQuestion), time }, answer] : [answer]
    },
    /** Another phone may have asked. Only what was said at this very minute counts, and only if one cast is of it. */
    async restoreFromCloud(): Promise<void> {
      const { chart } = this
      const record = findRecord(this.historyStorageKey, this.historyRecordId)
      const sizhu = chart && isRecord(chart.chartInfo.sizhu) ? chart.chartInfo.sizhu : {}
      const { year, month, day, hour } = sizhu
      if (this.aiChatHistory.length || !chart || !record || record._accountMergeOrigin || !hour) return
      const key = buildDateKey(record)
      if (getHistoryRecords(this.historyStorageKey).filter((each) => buildDateKey(each) === key).length !== 1)
        return
      const isWanted = this.expectAnswer('chat')
      const query = new URLSearchParams({
        pan_type: 'qimen',
        szYear: String(year),
        szMonth: String(month),
        szDay: String(day),
        szHour: String(hour),
        ...(chart.chartInfo.juNum ? { juNum: String(chart.chartInfo.juNum) } : {}),
        panMode: chart.panMode,
      })
      const { result } = await apiClient.callServerAPI(`/ai/records/match?${query}`, {}, 'GET')
      if (!isWanted() || result.code !== 0 || this.aiChatHistory.length || !this.isOwnSession()) return
      const lines = listOf(result.data as JsonRecord, 'list', readAiRecord)
        .filter(({ pan_data }) => pan_data?.dateStr === chart.dateStr)
        .flatMap(({ id, question, ai_response, model, created_at }): ChatLine[] => {
          const time = formatDate(Date.parse(created_at) || Date.now(), timePattern)
          return [
            { role: 'user', content: question, time },
            { role: 'ai', content: answerText(ai_response), model, recordId: id, time },
          ]
        })
      if (lines.length) this.aiChatHistory = lines
    },
    chartKey(): string {
      return chartKeyOf(this.chart, this.historyStorageKey, this.historyRecordId)
    },
    payload(question: string): JsonRecord | null {
      if (!this.chart) return null
      const { chartInfo, answer, palaces, dateStr, panMode, dayun, hecanPanes, assumedTime, gender } =
        this.chart
      const isSelf = this.testMode === '自测'
      // Somebody may have cast it for a friend who sits beside him.
      const asked = isSelf ? this.castGender || this.profileGender || this.selfGender : this.targetGender
      return {
        type: 'qimen',
        typeName: '阴盘奇门',
        chartInfo,
        dateStr,
        matter: this.matter,
        question,
        panMode,
        gender: asked || gender || '',
        consultMode: this.testMode === '远测' ? '远测' : '面测',
        consultantGender: isSelf ? '' : this.consultantGender || this.profileGender,
        ...(answer && { answer }),
        ...(assumedTime && { assumedTime }),
        palaces,
        ...dayun,
        ...(hecanPanes && { hecanPanes }),
      }
    },
    onSendQuestion(): void {
      if (this.aiAnalyzing) return
      if (this.testMode === '自测' && !this.castGender && !this.profileGender && !this.selfGender)
        return feedback.toast('请先选择性别')
      if (this.testMode !== '自测' && !this.targetGender) return feedback.toast('请先选择对方性别')
      this.askQuestion(this.aiQuestion.trim())
    },
    /** Into the case, the record and the chart's page. */
    keepAnswer(): void {
      const { chart, historyStorageKey: storageKey, historyRecordId } = this
      if (!chart || !this.isOwnSession()) return
      const chat = withoutFailures(this.aiChatHistory)
      const answer = lastAnswer(chat)
      this.matter ||= answer.aiQuestion
      const savedCaseId = keepTalk({
        chart,
        chat,
        matter: this.matter,
        storageKey,
        savedCaseId: this.savedCaseId,
        recordId: historyRecordId.startsWith('detached:') ? '' : historyRecordId,
        draftId: visitOf(this).draftId,
        session: this.visitSession(),
      })
      if (savedCaseId === null) feedback.toast('案例保存未完成，请释放空间后重试')
      else {
        this.savedCaseId = savedCaseId
        feedback.toast({ title: '案例保存成功', icon: 'success' })
      }
      const vm = visitOf(this).below?.vm as { setData?: (patch: JsonRecord) => void } | null | undefined
      vm?.setData?.({ ...answer, matter: this.matter, savedCaseId: this.savedCaseId, aiChatHistory: chat })
    },
  },
})
