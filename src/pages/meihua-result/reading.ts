import { emptyMeihuaAnswer, readMeihuaResult, type MeihuaResultRequest } from '@contracts/meihua'
import { defineComponent } from 'vue'
import { matterAnswer } from '@/mixins/matter-answer'
import { computeChart } from '@/services/charts/chart-compute'
import { clockAt } from '@/utils/dates/birth-clock'
import { cast, type CastOnPage } from './cast'

function requestOf(cast: CastOnPage): MeihuaResultRequest {
  const { timestamp, clockShift, sunAhead, upperGua, lowerGua, dongYao, matter } = cast
  return { dateParts: clockAt(timestamp + clockShift), sunAhead, upperGua, lowerGua, dongYao, matter }
}

/** The chart and what the server says of it, member by member as it answers. The AI page reads them by these names. */
export const reading = defineComponent({
  mixins: [cast, matterAnswer(emptyMeihuaAnswer, 'answer', 'tiYongJiedu', 'cankaoJiedu')],
  computed: {
    hasChart(): boolean {
      return this.benGua.fullName !== ''
    },
  },
  methods: {
    async calculateAll(): Promise<void> {
      await this.ask(() =>
        computeChart('meihua-result', requestOf(this), { silent: true, read: readMeihuaResult }),
      )
    },
    /** The reading speaks about the matter, so it follows once typing pauses. */
    async onMatterInput(matter: string): Promise<void> {
      this.matter = matter
      this.keepWords(matter)
      if (await this.questionSettles()) await this.calculateAll()
    },
  },
})
