import type { PersonalityAnswers, PersonalityReport, PersonalityTest } from '@contracts/personality'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { castRecords } from '@/mixins/cast-records'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import {
  requestPersonalityQuestions,
  requestPersonalityReport,
  requestPersonalityScore,
} from '@/services/methods/personality'
import { formatDateTimeMinute } from '@/utils/dates/dates'
import { pause } from '@/utils/pause'
import { freeId, type HistoryRecord } from '@/utils/records/history-storage'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { currentAccountId } from '@/utils/storage/safe-storage'
import { questionsOf, type TestQuestion } from './tests'

export const personalityHistoryKey = 'personalityHistory'

/** So long the chosen answer is seen before the next question comes. */
const stepDelayMs = 250

/** A test under way, with its questions: it goes on at once after the phone has closed the app. */
interface TestDraft {
  currentTestType: PersonalityTest
  questionVersion: string
  questions: TestQuestion[]
  answers: PersonalityAnswers
  currentIndex: number
  selectedMemberName: string
}

const draftName = 'personality'

type PersonalityWish =
  | { action: 'questions'; testType: PersonalityTest }
  | {
      action: 'score'
      testType: PersonalityTest
      answers: PersonalityAnswers
      version: string
      memberName: string
    }
  | { action: 'history'; record: HistoryRecord }

/** One test after the other: its questions, the answers, and the report. */
export const testing = defineComponent({
  mixins: [lateAnswers, castRecords(personalityHistoryKey)],
  data: () => ({
    stage: 'select' as 'select' | 'loading' | 'testing' | 'report',
    personalityLoading: false,
    personalityError: '',
    /** What "重试" asks for again. */
    pendingRequest: null as PersonalityWish | null,
    currentTestType: 'mbti' as PersonalityTest,
    questionVersion: '',
    questions: [] as TestQuestion[],
    currentIndex: 0,
    answers: {} as PersonalityAnswers,
    selectedMemberName: '',
    report: null as PersonalityReport | null,
  }),
  computed: {
    isLastQuestion(): boolean {
      return this.currentIndex === this.questions.length - 1
    },
    allAnswered(): boolean {
      return this.questions.length > 0 && Object.keys(this.answers).length === this.questions.length
    },
  },
  watch: {
    answers() {
      const { currentTestType, questionVersion, questions, answers, currentIndex, selectedMemberName } = this
      if (this.stage !== 'testing' || !Object.keys(answers).length) return
      const form = { currentTestType, questionVersion, questions, answers, currentIndex, selectedMemberName }
      keepDraft<TestDraft>(draftName, currentAccountId(), { start: '', form })
    },
  },
  methods: {
    resumeTest(): void {
      const draft = findDraft<TestDraft>(draftName, currentAccountId())
      if (!draft?.form.questions?.length) return
      Object.assign(this, draft.form)
      this.stage = 'testing'
      feedback.toast('已恢复上次没做完的测试')
    },
    forgetTest(): void {
      dropDraft(draftName, currentAccountId())
    },
    async runPersonalityRequest(wish: PersonalityWish): Promise<void> {
      const isWanted = this.expectAnswer('request')
      Object.assign(this, { pendingRequest: wish, personalityLoading: true, personalityError: '' })
      try {
        const show = await this.askFor(wish)
        if (!isWanted()) return
        this.pendingRequest = null
        show()
      } catch (error) {
        if (isWanted()) this.personalityError = failureText(error, '测试需要联网，请检查网络后重试')
      }
      if (isWanted()) this.personalityLoading = false
    },
    /** Answers how to show what came. */
    async askFor(wish: PersonalityWish): Promise<() => void> {
      if (wish.action === 'questions') {
        const answer = await requestPersonalityQuestions(wish.testType)
        return () => {
          this.questionVersion = answer.version
          this.questions = questionsOf(wish.testType, answer)
          this.stage = 'testing'
        }
      }
      if (wish.action === 'history') {
        const report = await requestPersonalityReport(wish.record)
        return () => this.showReport(report)
      }
      const { testType, answers, version, memberName } = wish
      const report = await requestPersonalityScore(testType, answers, version)
      return () => this.showReport(report, this.saveReport(report, memberName))
    },
    saveReport({ testType, mbtiType, typeName, scores }: PersonalityReport, memberName: string) {
      const record = {
        id: freeId(this.historyList),
        testType,
        mbtiType,
        typeName,
        scores,
        createTime: formatDateTimeMinute(new Date()),
        memberName,
        name: memberName ? `[${memberName}] ${typeName}` : typeName,
      }
      return this.keepRecord(personalityHistoryKey, record)
    },
    /** That of the sixteen types has a page of its own, which knows its record. */
    showReport(report: PersonalityReport, record?: Parameters<typeof this.openRecord>[0]): void {
      this.forgetTest()
      this.report = report
      this.stage = report.testType === 'mbti' ? 'select' : 'report'
      if (report.testType === 'mbti' && record) this.openRecord(record)
    },
    startTest(testType: PersonalityTest): void {
      Object.assign(this, { currentTestType: testType, currentIndex: 0, answers: {}, questions: [] })
      this.stage = 'loading'
      void this.runPersonalityRequest({ action: 'questions', testType })
    },
    async selectAnswer(value: number): Promise<void> {
      if (this.personalityLoading) return
      Object.assign(this, { personalityError: '', pendingRequest: null })
      const at = this.currentIndex
      this.answers = { ...this.answers, [at]: value }
      if (this.isLastQuestion) return
      const isWanted = this.expectAnswer('step')
      await pause(stepDelayMs)
      if (isWanted()) this.currentIndex = at + 1
    },
    goBy(step: 1 | -1): void {
      this.dropAnswers('step')
      this.currentIndex += step
    },
    submitTest(): void {
      if (this.personalityLoading) return
      if (!this.allAnswered) return feedback.toast('请完成所有题目')
      void this.runPersonalityRequest({
        action: 'score',
        testType: this.currentTestType,
        answers: { ...this.answers },
        version: this.questionVersion,
        memberName: this.selectedMemberName,
      })
    },
    viewResult(record: HistoryRecord): void {
      this.stage = 'loading'
      void this.runPersonalityRequest({ action: 'history', record })
    },
    retryPersonality(): void {
      if (this.pendingRequest && !this.personalityLoading)
        void this.runPersonalityRequest(this.pendingRequest)
    },
    resetPersonality(): void {
      this.dropAnswers()
      Object.assign(this, { pendingRequest: null, personalityLoading: false, personalityError: '' })
      this.stage = 'select'
    },
  },
})
