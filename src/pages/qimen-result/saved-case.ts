import { isRecord, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { leansOn } from '@/mixins/leans-on'
import { buildDateKey, matchSavedCaseAndChat } from '@/utils/cases/case-flow'
import { readCases } from '@/utils/cases/case-registry'
import { momentText } from '@/utils/dates/dates'
import { findHistoryRecords } from '@/utils/records/history-storage'
import { safeGet } from '@/utils/storage/safe-storage'
import { plates } from '@/mixins/qimen/plates'

const caseKey = 'qimenCaseList'

/** What the user and the AI said of one chart. */
const nothingSaid = () => ({
  caseForm: { matter: '', judgment: '', feedback: '' },
  aiQuestion: '',
  aiResult: '',
  aiModel: '',
})

const texts = <Names extends string>(from: JsonRecord, ...names: Names[]) =>
  Object.fromEntries(names.map((name) => [name, String(from[name] ?? '')])) as Record<Names, string>

/** The newest answer of a stored talk, with the question before it. */
function lastAnswer(chat: JsonRecord | null) {
  const history = Array.isArray(chat?.history) ? chat.history.filter(isRecord) : []
  const answer = history.findLast(({ role, content }) => role === 'ai' && content)
  if (!answer) return null
  const question = history.findLast(({ role }) => role === 'user')
  return {
    aiResult: String(answer.content),
    aiModel: String(answer.model ?? ''),
    aiQuestion: String(question?.content ?? ''),
  }
}

/** The case of the chart on the page, and the last AI reading. */
export const savedCase = defineComponent({
  mixins: leansOn(plates),
  data: nothingSaid,
  computed: {
    /** Two casts of one minute may have another ju. */
    chartName(): string {
      return momentText(this.moment) + this.customJu
    },
  },
  watch: {
    // The page has found the chart's own record by then.
    chartName() {
      this.loadSavedCase()
    },
  },
  methods: {
    loadSavedCase(): void {
      Object.assign(this, nothingSaid())
      const record = this.findKnownRecord()
      // Most hours that somebody steps through have none, and years of casts and talks take long to read.
      if (!record) return
      const moment = buildDateKey(record)
      const { savedCase, savedChat } = matchSavedCaseAndChat(
        record,
        findHistoryRecords(this.historyStorageKey, (each) => buildDateKey(each) === moment),
        readCases(caseKey),
        safeGet<Record<string, JsonRecord>>('qimenAiChatMap', {}),
      )
      if (savedCase) {
        this.savedCaseId = savedCase.id
        this.caseForm = texts(savedCase, 'matter', 'judgment', 'feedback')
        // What was typed on this page since then is newer.
        this.matter ||= this.caseForm.matter
        const { aiQuestion, aiAnalysis, aiModel } = texts(savedCase, 'aiQuestion', 'aiAnalysis', 'aiModel')
        Object.assign(this, { aiQuestion, aiResult: aiAnalysis, aiModel })
      }
      const answer = this.aiResult ? null : lastAnswer(savedChat)
      if (answer) Object.assign(this, { ...answer, aiQuestion: answer.aiQuestion || this.aiQuestion })
    },
    caseOfChart(): CaseOfChart {
      const { matter, caseForm, dateStr, gender, panMode, consultMode, customJu, chartInfo, palaces } = this
      return {
        storageKey: caseKey,
        caseDraft: { ...caseForm, matter: matter || caseForm.matter },
        baseData: {
          type: 'qimen_case',
          historyRecordId: this.findOwnRecord()?.id,
          dateStr,
          ...this.moment,
          gender,
          panMode,
          consultMode,
          customJu,
          chartInfo,
          palaces,
        },
      }
    },
  },
})
