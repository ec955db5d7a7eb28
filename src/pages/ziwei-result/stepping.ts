import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { fetchZiweiView } from '@/services/methods/ziwei'
import { chart } from './chart'

/** Tries the double hours around the one that was told, to find the right one by the person's life. */
export const stepping = defineComponent({
  mixins: [chart],
  methods: {
    async shiftHour(step: -1 | 1): Promise<void> {
      if (this.chartLoading || !this.chartSnapshot) return
      const { clientName, sex } = this
      const input = { ...this.birthInput(), birthTimeShiftHours: step * 2 }
      try {
        const view = await this.askChart(() => fetchZiweiView({ input }))
        if (!view) return
        this.showChart({ clientName, sex, view })
        this.leaveHour()
        feedback.toast({ title: `${this.birthDate} ${this.hourZhi}时`, durationMs: 1200 })
      } catch {
        feedback.toast('切换时辰失败，请联网后重试')
      }
    },
  },
})
