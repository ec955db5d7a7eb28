import { defineComponent } from 'vue'
import {
  emptyBaziAnswer,
  type BaziChartRequest,
  type BaziChartResult,
  type BaziResultFor,
  type BaziSelection,
} from '@contracts/bazi/chart'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { failureText } from '@/services/charts/failure-text'
import { fetchBaziChart } from '@/services/methods/bazi-chart'

/** What the server was last asked about the birth. */
export const castOf = privateState(() => ({
  /** `patchBaziSnapshot` finds the chart on the device by this very object, so it must never become reactive. */
  request: null as BaziChartRequest | null,
  selection: {} as BaziSelection,
  retry: null as (() => unknown) | null,
}))

interface Question<Request extends BaziChartRequest> {
  request: Request
  show: (answer: BaziResultFor<Request>) => void
  /** What "重试" repeats. */
  again: () => unknown
  /** For an error without words of its own. */
  failure: string
  /** What was tapped, where the page tells of a failure right there. */
  at?: keyof BaziSelection
}

/** The chart on the page, member by member as the server answers it, and the questions to the chart's server. */
export const request = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    ...emptyBaziAnswer(),
    /** The chart comes from the device, as it was kept at `snapshotTime`. */
    offlineSnapshot: false,
    snapshotTime: 0,
    baziLoading: false,
    baziError: '',
    baziErrorAt: null as keyof BaziSelection | null,
  }),
  computed: {
    hasChart(): boolean {
      return this.basic.dayGan !== ''
    },
  },
  methods: {
    /**
     * A "chart" replaces what is on the page, so that answers about the one before are no longer wanted. "late" means
     * that nobody waited for the answer.
     */
    async askBazi<Request extends BaziChartRequest>(
      kind: 'chart' | 'tuiyun' | 'pair',
      { request, show, again, failure, at }: Question<Request>,
    ): Promise<'shown' | 'failed' | 'late'> {
      const isChart = kind === 'chart'
      if (isChart) this.dropAnswers('tuiyun', 'pair')
      const isWanted = this.expectAnswer(kind)
      this.baziError = ''
      if (isChart) this.baziLoading = true
      try {
        const answer = await fetchBaziChart(request)
        if (!isWanted()) return 'late'
        show(answer)
        return 'shown'
      } catch (error) {
        if (!isWanted()) return 'late'
        this.failBazi(failureText(error, failure), again, at)
        return 'failed'
      } finally {
        if (isChart && isWanted()) this.baziLoading = false
      }
    },
    showChart(answer: BaziChartResult): void {
      // Nothing of an answer is changed in place. Frozen, its thousands of members cost Vue nothing.
      for (const member of Object.values(answer)) Object.freeze(member)
      // A method that has nothing to say this time must not leave its earlier reading behind.
      Object.assign(this, emptyBaziAnswer(), answer)
    },
    failBazi(message: string, again: () => unknown, at: keyof BaziSelection | null = null): void {
      this.baziError = message
      this.baziErrorAt = at
      castOf(this).retry = again
    },
    retryBazi(): void {
      castOf(this).retry?.()
    },
  },
})
