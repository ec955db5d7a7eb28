import { isRecord, text, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { apiClient } from '@/services/api/cloud-adapter'
import { postProductEvent } from '@/services/app/product-events'
import {
  awaitReading,
  findReading,
  startReading,
  type ChartReading,
  type ReadingOutcome,
} from '@/services/readings/chart-reading'
import { hasAiInflightTask } from '@/services/readings/ai-tasks'
import { askForNewLogin } from '@/utils/account/login-gate'
import { newFormKey } from '@/utils/random-text'
import { speakerOf, withoutFailures, type ChatLine } from '@/utils/readings/chat-lines'
import { findQuestion, keepQuestion } from '@/utils/readings/question-drafts'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { formatDate } from '@/utils/util'
import type { PartState } from './part-state'
import { privateState } from './private-state'

interface ConversationOptions<Page> {
  /** The field in which this page's lines say who speaks. */
  speaker: 'type' | 'role'
  /** Of a line's time. */
  timePattern: string
  /** Equal on the next visit, and for no other chart. */
  chartKey: (page: Page) => string
  /** The chart as the model gets it. Null without one: then nothing can be asked. */
  panData: (page: Page, question: string) => JsonRecord | null
  textOf: (markdown: string) => string
  /** The answer stands in the chat: keep it. */
  onAnswer: (page: Page) => void
  words: { refused: string; failed: string; missing: string }
}

type Answered = Extract<ReadingOutcome, { status: 'answered' }>

const mostRetries = 3

const visitOf = privateState(() => ({ session: captureSession(), isGone: false }))

/**
 * Questions to the AI about one chart, from the tap to the answer. The page loads the chart and its chat, then calls
 * `openChat`; on each show `resumeInflightAnalysis`.
 */
export const aiConversation = <Page>(options: ConversationOptions<Page>) =>
  defineComponent({
    data: () => ({
      panType: '',
      aiChatHistory: [] as ChatLine[],
      aiQuestion: '',
      aiAnalyzing: false,
      aiCanRetry: false,
      /** Failures since the question was asked. */
      aiRetryCount: 0,
      /** In ms. */
      aiStartedAt: 0,
      /** Why no question can be answered here. */
      aiRefusal: '',
    }),
    computed: {
      /** The newest question. */
      asked(): string {
        return (
          withoutFailures(this.aiChatHistory).findLast((line) => speakerOf(line) === 'user')?.content ?? ''
        )
      },
      retriesLeft(): number {
        return Math.min(mostRetries, mostRetries - this.aiRetryCount + 1)
      },
    },
    watch: {
      aiQuestion() {
        if (this.isOwnSession()) this.keepTyped()
      },
    },
    onLoad() {
      visitOf(this)
      void this.askWhetherAnswered()
    },
    onUnload() {
      visitOf(this).isGone = true
    },
    methods: {
      /** On a page that has no chart. */
      chartMissingText(): string {
        return hasAiInflightTask(this.panType)
          ? '你问的还在解析。写好后在“我的 - AI解析记录”里，回到那一盘打开AI解析也能看到'
          : '这里没有盘面。请回到排盘结果页，等盘面出来后再打开AI解析'
      },
      /** Of whoever opened the page. */
      visitSession(): SessionToken {
        return visitOf(this).session
      },
      isOwnSession(): boolean {
        return isSessionCurrent(visitOf(this).session)
      },
      draftKey(): string {
        return [this.panType, options.chartKey(this as Page)].join('|')
      },
      keepTyped(): void {
        keepQuestion(visitOf(this).session.account, this.draftKey(), this.aiQuestion)
      },
      async askWhetherAnswered(): Promise<void> {
        const { result } = await apiClient.callServerAPI('/settings/ai', {}, 'GET')
        if (result.success && isRecord(result.data)) this.aiRefusal = text(result.data, 'refusal', '')
      },
      openChat(lines: readonly ChatLine[]): void {
        this.aiChatHistory = withoutFailures(lines)
        this.aiQuestion = findQuestion(visitOf(this).session.account, this.draftKey())
        // Somebody left before the answer, or without it.
        this.aiCanRetry = this.openQuestion() !== undefined
      },
      /** The last line, when it is a question. */
      openQuestion(): ChatLine | undefined {
        const last = withoutFailures(this.aiChatHistory).at(-1)
        return last && speakerOf(last) === 'user' ? last : undefined
      },
      addLine(
        who: 'user' | 'ai' | 'system',
        content: string,
        at = Date.now(),
        more?: Partial<ChatLine>,
      ): void {
        const time = formatDate(at, options.timePattern)
        this.aiChatHistory.push({ [options.speaker]: who, content, time, ...more })
        void this.$nextTick(this.showNewest)
      },
      /** An answer is read from its beginning. */
      showNewest(): void {
        const lines = (this.$el as HTMLElement).querySelectorAll?.('.ai-line')
        lines?.[lines.length - 1]?.scrollIntoView?.({ block: 'start', behavior: 'smooth' })
      },
      onQuestionInput(text: string): void {
        this.aiQuestion = text
      },
      /** An empty question asks for the whole chart. */
      askQuestion(question: string): void {
        if (this.aiAnalyzing || !options.panData(this as Page, question)) return
        this.aiRetryCount = 0
        this.addLine('user', question, Date.now(), { requestId: newFormKey() })
        void postProductEvent(this.panType, 'ai_submit')
        this.sendQuestion()
      },
      onRetryAnalyze(): void {
        if (this.aiAnalyzing) return
        if (!this.openQuestion()) return feedback.toast('无法重试，请重新提问')
        this.aiChatHistory = withoutFailures(this.aiChatHistory)
        this.sendQuestion()
      },
      sendQuestion(): void {
        const line = this.openQuestion()!
        const panData = options.panData(this as Page, line.content)
        if (!panData) return
        line.requestId ??= newFormKey()
        const question = {
          chartKey: options.chartKey(this as Page),
          panData: { ...panData, question: line.content },
          requestId: line.requestId,
          earlier: this.aiChatHistory.flatMap(({ recordId }) => recordId ?? []),
        }
        void this.follow(startReading(this.panType, question))
      },
      /** Takes up what was asked before the page was left, or the phone was put away. */
      resumeInflightAnalysis(): void {
        if (this.aiAnalyzing || !this.isOwnSession() || !options.panData(this as Page, '')) return
        const reading = findReading(this.panType, options.chartKey(this as Page))
        if (!reading) return
        const { question, requestId } = reading
        if (this.openQuestion()?.content !== question)
          this.addLine('user', question, reading.startedAt, { requestId })
        void this.follow(reading)
      },
      async follow(reading: ChartReading): Promise<void> {
        const visit = visitOf(this)
        this.aiAnalyzing = true
        this.aiCanRetry = false
        this.aiStartedAt = reading.startedAt
        const outcome = await awaitReading(reading, () => visit.isGone)
        if (visit.isGone) return
        this.aiAnalyzing = false
        if (!this.isOwnSession()) return this.leaveForLogin()
        const { refused, failed, missing } = options.words
        if (outcome?.status === 'answered') this.takeAnswer(outcome)
        else if (outcome?.status === 'refused') this.fail(outcome.message || refused, outcome.isFinal)
        else this.fail(outcome?.status === 'failed' ? failed : missing)
      },
      /** The question waits for its asker, and the chart's page too. */
      leaveForLogin(): void {
        this.keepTyped()
        askForNewLogin(pages.below(pages.of(this)))
      },
      takeAnswer({ text, model, recordId, at }: Answered): void {
        const question = this.openQuestion()?.content
        this.addLine('ai', options.textOf(text) || '解析完成', at, { model, recordId })
        if (this.aiQuestion.trim() === question) this.aiQuestion = ''
        this.aiRetryCount = 0
        options.onAnswer(this as Page)
      },
      fail(message: string, isFinal = false): void {
        this.aiCanRetry = !isFinal && this.aiRetryCount < mostRetries
        this.aiRetryCount += 1
        this.addLine('system', message, Date.now(), { isError: true })
      },
    },
  })

/** For the block that draws it. */
export type AiConversationPage = PartState<ReturnType<typeof aiConversation<unknown>>>
