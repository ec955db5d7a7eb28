import { bornOn, type ZiweiChartView } from '@contracts/ziwei/chart'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchZiweiView } from '@/services/methods/ziwei'
import { chart } from './chart'

/**
 * With 早晚子时 the hour before midnight has a chart of its own, the thirteenth of a day, and two hours may jump over it
 * or over the hour after. By the sun nobody but the server knows when that is.
 */
function isNextHour(from: number | null, { input, config }: ZiweiChartView, step: -1 | 1): boolean {
  if (config?.dayDivide !== 'current' || from === null || input.timeIndex === null) return true
  return (input.timeIndex - from - step) % 13 === 0
}

/** Tries the double hours around the one that was told, to find the right one by the person's life. */
export const stepping = defineComponent({
  mixins: [chart],
  methods: {
    async shiftHour(step: -1 | 1): Promise<void> {
      if (this.chartLoading || !this.chartSnapshot) return
      const { clientName, sex } = this
      const input = this.birthInput()
      const shifted = (hours: number) =>
        fetchZiweiView({ input: { ...input, birthTimeShiftHours: step * hours } })
      const { timeIndex: from } = this.chartSnapshot.input
      try {
        const view = await this.askChart(async () => {
          const view = await shifted(2)
          return isNextHour(from, view, step) ? view : shifted(1)
        })
        if (!view) return
        this.showChart({ clientName, sex, view })
        this.leaveHour()
        const day = bornOn(this.birthDate, this.calculationProfile)
        feedback.toast({ title: `${day} ${this.hourZhi}时`, durationMs: 1200 })
      } catch (error) {
        feedback.toast(pageFailureText(error, '切换时辰失败，请联网后重试'))
      }
    },
  },
})
