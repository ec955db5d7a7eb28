import { defineComponent } from 'vue'
import { emptyBaziAnswer } from '@contracts/bazi/chart'
import { buildBaziChartRequest } from '@/services/methods/bazi-chart'
import { birth } from './birth'
import { readings } from './readings'
import { castOf, request } from './request'

/** Casts the chart of the birth that the page holds. */
export const casting = defineComponent({
  mixins: [birth, request, readings],
  methods: {
    async initData(): Promise<void> {
      const { timestamp, gender, sect, unknownHour, birthClock, sunAhead } = this
      const asked = buildBaziChartRequest(
        timestamp,
        gender,
        sect,
        unknownHour,
        Date.now(),
        birthClock,
        sunAhead,
      )
      Object.assign(castOf(this), { request: asked, selection: {} })
      this.clearReadings()
      const outcome = await this.askBazi('chart', {
        request: asked,
        show: this.showChart,
        again: this.initData,
        failure: '排盘失败，请联网后重试',
      })
      if (outcome === 'shown') await this.refreshDynamicModules()
      // Until then the chart before stays: hours are stepped through quickly, and an empty sheet would flicker.
      if (outcome === 'failed') Object.assign(this, emptyBaziAnswer(), { offlineSnapshot: false })
    },
  },
})
