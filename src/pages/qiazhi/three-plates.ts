import type { KangshiRequest, KangshiResult, PalmGender } from '@contracts/qiazhi'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import { requestQiazhiKangshi } from '@/services/methods/qiazhi'
import { cast } from './cast'

/** 三盘占: generals, heaven and earth for the page's moment. */
export const threePlates = defineComponent({
  mixins: [cast, lateAnswers],
  data: () => ({
    showKangshi: false,
    kangshiGender: 'male' as PalmGender,
    /** The number that somebody names, where the server knows what it does. */
    kangshiNumber: null as number | null,
    kangshiResult: null as KangshiResult | null,
    kangshiError: '',
  }),
  computed: {
    /** Null while the panel is closed. */
    kangshiQuestion(): KangshiRequest | null {
      if (!this.showKangshi || !this.result) return null
      const { shownDate, kangshiGender: gender, kangshiNumber: reportNumber } = this
      return { ...shownDate, gender, ...(reportNumber ? { reportNumber } : {}) }
    },
  },
  watch: {
    kangshiQuestion(now: object | null, before: object | null) {
      if (now && (JSON.stringify(now) !== JSON.stringify(before) || !this.kangshiResult))
        void this.calcKangshi()
    },
  },
  methods: {
    setKangshiGender(gender: PalmGender): void {
      this.kangshiGender = gender
    },
    setKangshiNumber(number: number | null): void {
      this.kangshiNumber = number
    },
    async calcKangshi(): Promise<void> {
      const { kangshiQuestion: question } = this
      if (!question) return
      const isWanted = this.expectAnswer('kangshi')
      let result: KangshiResult | null = null
      let error = ''
      try {
        result = await requestQiazhiKangshi(question)
      } catch (reason) {
        error = failureText(reason)
      }
      // It changes by the minute, but hardly ever differs: the clock must not empty what is being read.
      if (isWanted())
        Object.assign(this, { kangshiResult: result ?? this.kangshiResult, kangshiError: error })
    },
  },
})
