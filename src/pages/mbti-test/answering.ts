import type { MbtiQuestion } from '@contracts/mbti'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { openerOf } from '@/mixins/for-one-account'
import { failureText } from '@/services/charts/failure-text'
import { fetchMbtiQuestions } from '@/services/methods/mbti'
import { answeredOf, clearMbtiDraft, loadMbtiDraft, saveMbtiDraft } from '@/utils/methods/mbti-drafts'
import type { MbtiSubject } from '@/utils/methods/mbti-records'

const ownSubject = (): MbtiSubject => ({ name: '本人', role: '', isSelf: true, memberId: null })

export interface NumberedQuestion extends MbtiQuestion {
  /** In the whole test, from 0. */
  index: number
}

/** The questions, page by page, and what was answered. Every tap is kept at once. */
export const answering = defineComponent({
  data: () => ({
    subject: ownSubject(),
    loading: true,
    error: '',
    questions: [] as MbtiQuestion[],
    version: '',
    pageSize: 10,
    answers: [] as number[],
    page: 0,
    /** The question that was left out, -1 when none is. */
    missing: -1,
  }),
  computed: {
    total(): number {
      return this.questions.length
    },
    pageCount(): number {
      return Math.ceil(this.total / this.pageSize) || 1
    },
    items(): NumberedQuestion[] {
      const first = this.page * this.pageSize
      return this.questions
        .slice(first, first + this.pageSize)
        .map((question, place) => ({ ...question, index: first + place }))
    },
    answeredCount(): number {
      return answeredOf(this.answers)
    },
  },
  methods: {
    async load(): Promise<void> {
      const draft = loadMbtiDraft(this.subject)
      if (draft) {
        const { questions, version, pageSize, answers, page } = draft
        Object.assign(this, { questions, version, pageSize, answers, loading: false })
        this.page = Math.min(page, this.pageCount - 1)
        return this.showNextOpen()
      }
      Object.assign(this, { loading: true, error: '' })
      try {
        const { questions, version, pageSize } = await fetchMbtiQuestions()
        Object.assign(this, { questions, version, pageSize, answers: questions.map(() => -1), page: 0 })
      } catch (error) {
        this.error = failureText(error, '题目加载失败，请检查网络')
      }
      this.loading = false
    },
    /** Whoever goes on finds the question at which he stopped, if that page was done on the next one. */
    async showNextOpen(): Promise<void> {
      const here = this.items.find(({ index }) => this.answers[index]! < 0)
      const next = here?.index ?? this.answers.findIndex((answer) => answer < 0)
      if (next < 0) return
      this.page = Math.floor(next / this.pageSize)
      if (next % this.pageSize) await this.scrollTo(next, false)
    },
    persist(): void {
      const { questions, version, pageSize, answers, page, subject } = this
      saveMbtiDraft({ questions, version, pageSize, answers, page, subject }, openerOf(this))
    },
    choose(index: number, value: number): void {
      this.answers[index] = value
      if (this.missing === index) this.missing = -1
      this.persist()
    },
    async scrollTo(index: number, smooth = true): Promise<void> {
      await this.$nextTick()
      pages.scrollTo({ selector: `#q${index}`, smooth }, pages.of(this))
    },
    /** Answers whether all of these are answered, and else leads to the first that isn't. */
    isComplete(from: number, to: number): boolean {
      const open = this.answers.findIndex((answer, index) => index >= from && index < to && answer < 0)
      if (open < 0) return true
      this.page = Math.floor(open / this.pageSize)
      this.missing = open
      void this.scrollTo(open)
      feedback.toast(`第 ${open + 1} 题还没选`)
      return false
    },
    async go(step: 1 | -1): Promise<void> {
      const first = this.page * this.pageSize
      if (step > 0 && !this.isComplete(first, first + this.pageSize)) return
      this.page = Math.min(Math.max(this.page + step, 0), this.pageCount - 1)
      this.persist()
      await this.$nextTick()
      pages.scrollTo({ top: 0 }, pages.of(this))
    },
    async startOver(): Promise<void> {
      const { confirm } = await feedback.modal({
        title: '重新作答',
        content: `已答的 ${this.answeredCount} 题会清空。`,
        confirmText: '清空',
      })
      if (!confirm || !clearMbtiDraft(this.subject, openerOf(this))) return
      this.missing = -1
      await this.load()
      pages.scrollTo({ top: 0 }, pages.of(this))
    },
  },
})
