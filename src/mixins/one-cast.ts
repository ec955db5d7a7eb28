import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { failureText } from '@/services/charts/failure-text'
import { lateAnswers } from './late-answers'

/** For a form that leads to a chart: busy from the tap until the chart covers it, so that a second tap casts nothing. */
export const oneCast = defineComponent({
  mixins: [lateAnswers],
  data: () => ({ isCasting: false }),
  onHide() {
    this.isCasting = false
  },
  methods: {
    /**
     * `cast` answers whether the chart opens; once nobody waits for it any more, it shouldn't. `otherwise`: what to say
     * when a failure has no words for the user.
     */
    async castOnce(cast: (isWanted: () => boolean) => Promise<unknown>, otherwise?: string): Promise<void> {
      if (this.isCasting) return
      this.isCasting = true
      const isWanted = this.expectAnswer('chart')
      let isOpening: unknown = false
      try {
        isOpening = await cast(isWanted)
      } catch (error) {
        if (isWanted()) feedback.toast(failureText(error, otherwise))
      }
      if (!isOpening && isWanted()) this.isCasting = false
    },
  },
})
