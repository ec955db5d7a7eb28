import { emptyMeihuaAnswer, readMeihuaResult, type MeihuaResultRequest } from '@contracts/meihua'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { computeChart } from '@/services/charts/chart-compute'
import { reportBug } from '@/utils/app/crash-reporter'
import { clockAt } from '@/utils/dates/birth-clock'
import { pause } from '@/utils/pause'
import { cast, type CastOnPage } from './cast'

const typingPauseMs = 300

function requestOf(cast: CastOnPage): MeihuaResultRequest {
  const { timestamp, clockShift, upperGua, lowerGua, dongYao, matter } = cast
  return { dateParts: clockAt(timestamp + clockShift), upperGua, lowerGua, dongYao, matter }
}

/** The chart and what the server says of it, member by member as it answers. The AI page reads them by these names. */
export const reading = defineComponent({
  mixins: [cast, lateAnswers],
  data: () => ({ ...emptyMeihuaAnswer(), readingLoading: false, readingError: false }),
  computed: {
    hasChart(): boolean {
      return this.benGua.fullName !== ''
    },
  },
  methods: {
    /** Asked silently, a failure shows only where one can try again. */
    async calculateAll({ silent = false } = {}): Promise<void> {
      const isWanted = this.expectAnswer('reading')
      this.readingLoading = true
      this.readingError = false
      try {
        const options = { silent, loading: !silent, read: readMeihuaResult }
        const answer = await computeChart('meihua-result', requestOf(this), options)
        if (isWanted()) Object.assign(this, emptyMeihuaAnswer(), answer)
      } catch (error) {
        reportBug(error)
        if (isWanted()) this.readingError = true
      } finally {
        if (isWanted()) this.readingLoading = false
      }
    },
    /** The reading speaks about the matter, so it follows once typing pauses. */
    async onMatterInput(matter: string): Promise<void> {
      this.matter = matter
      this.keepWords(matter)
      const isWanted = this.expectAnswer('reading')
      await pause(typingPauseMs)
      if (isWanted()) await this.calculateAll({ silent: true })
    },
  },
})
