import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import type { ComputeError } from '@/services/api/compute-api'
import { pageFailureText } from '@/services/charts/failure-text'
import { lateAnswers } from './late-answers'
import { privateState } from './private-state'
import { isRefusal } from './remote-result'

/** Each wait ends the reading there when nobody wants it any more. */
export type Wait = <Answer>(answer: Promise<Answer>) => Promise<Answer>
type Reading = (wait: Wait) => Promise<void>

const retryOf = privateState(() => ({ again: null as (() => Promise<void>) | null }))

/** For pages that answer below their form: one reading at a time, which a change of the form ends. */
export const oneReading = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    readingLoading: false,
    /** What the card with the retry says. */
    readingError: '',
    /** Asking the same again won't help. */
    isReadingRefused: false,
  }),
  methods: {
    /** `otherwise`: what to say when the failure has no words for the user. */
    async runReading(reading: Reading, otherwise: string): Promise<void> {
      if (this.readingLoading) return
      retryOf(this).again = () => this.runReading(reading, otherwise)
      Object.assign(this, { readingLoading: true, readingError: '', isReadingRefused: false })
      const isWanted = this.expectAnswer('reading')
      const wait: Wait = async (answer) => {
        const value = await answer
        if (!isWanted()) throw new Error('Reading dropped')
        return value
      }
      try {
        await reading(wait)
      } catch (error) {
        if (!isWanted()) return
        this.readingError = pageFailureText(error, otherwise) || otherwise
        this.isReadingRefused = isRefusal(error as ComputeError)
        feedback.toast(pageFailureText(error, '网络异常，请稍后重试'))
      }
      if (isWanted()) this.readingLoading = false
    },
    invalidateReading(keepRetry = false): void {
      this.dropAnswers('reading')
      this.readingLoading = false
      if (keepRetry) return
      retryOf(this).again = null
      this.readingError = ''
    },
    retryReading(): void {
      void retryOf(this).again?.()
    },
  },
})
