import type { LingqijingResult } from '@contracts/lingqijing'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { castMoment, type CastMoment } from '@/mixins/cast-moment'
import { castRecords } from '@/mixins/cast-records'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText } from '@/services/charts/failure-text'
import { castLingqijing, lingqijingHistoryKey, type LingqijingCast } from '@/services/methods/lingqijing'
import { clockText, isoDate } from '@/utils/dates/dates'
import { randomText } from '@/utils/random-text'
import type { HistoryRecord } from '@/utils/records/history-storage'

const newSeed = () => `LQJ-${Date.now().toString(36)}-${randomText(6)}`

/** Throws the twelve pieces for a question, keeps the cast and opens it. */
export const casting = defineComponent({
  mixins: [castMoment, castRecords(lingqijingHistoryKey), lateAnswers],
  data: () => ({
    matter: '',
    method: 'random' as LingqijingCast['method'],
    /** How many pieces lie face up, when the user threw them himself. */
    manualUpper: 1,
    manualMiddle: 1,
    manualLower: 1,
    /** Kept only to repeat a request that failed: another question is another throw. */
    seed: '',
    /** Until the figure covers the form. */
    submitting: false,
  }),
  watch: {
    matter: 'forgetSeed',
    method: 'forgetSeed',
  },
  onHide() {
    this.submitting = false
  },
  methods: {
    forgetSeed(): void {
      this.seed = ''
    },
    async startDivination(): Promise<void> {
      if (this.submitting) return
      this.submitting = true
      const isWanted = this.expectAnswer('cast')
      const { method, manualUpper: upper, manualMiddle: middle, manualLower: lower } = this
      const matter = this.matter.trim()
      const seed = method === 'random' ? (this.seed ||= newSeed()) : ''
      try {
        const moment = (await this.findCastMoment())!
        const figure = await castLingqijing({ method, seed, upper, middle, lower })
        // Whoever left the form meanwhile no longer asks.
        if (!isWanted()) return
        this.forgetSeed()
        const record = this.keepRecord(lingqijingHistoryKey, recordOf(figure, matter, method, moment))
        if (!this.openRecord(record)) this.submitting = false
      } catch (error) {
        if (!isWanted()) return
        this.submitting = false
        feedback.toast(failureText(error, '当前参数无法起局'))
      }
    },
  },
})

/** The seed or the counts are all that is needed to see the figure again. */
function recordOf(
  { gua, cast, meta }: LingqijingResult,
  matter: string,
  method: LingqijingCast['method'],
  moment: CastMoment,
): HistoryRecord {
  const { upper, middle, lower, patternCode } = cast
  return {
    id: Date.now(),
    matter,
    method,
    castDate: isoDate(moment),
    castTime: clockText(moment),
    seed: method === 'random' ? meta.seed : '',
    upper,
    middle,
    lower,
    patternCode,
    title: `${gua.name} · ${gua.symbol}`,
  }
}
