import { defineComponent } from 'vue'
import type { LunduanResult } from '@contracts/bazi/lunduan'
import { patchBaziSnapshot } from '@/services/methods/bazi-chart'
import { requestLunduanResult } from '@/services/methods/lunduan-request'
import { computeChartShenshu, type ShenshuReading } from '@/services/methods/shenshu-calc'
import { reportBug } from '@/utils/app/crash-reporter'
import { getToolVisibility } from '@/utils/app/tool-visibility'
import { birth } from './birth'
import { castOf, request } from './request'

/** "missing": the maker doesn't offer the method, or the server doesn't have it: asking again won't help. */
export type ReadingState = 'waiting' | 'there' | 'failed' | 'missing'

const noReadings = () => ({
  /** 生肖神数 */
  shenshuResult: null as ShenshuReading | null,
  shenshuState: 'waiting' as ReadingState,
  /** 命理论断 */
  lunduanResult: null as LunduanResult | null,
  lunduanState: 'waiting' as ReadingState,
})

/** Readings of their own servers, which follow the chart and are kept with it on the device. */
export const readings = defineComponent({
  mixins: [birth, request],
  data: () => noReadings(),
  computed: {
    enrichmentError(): string {
      const hasFailed = [this.shenshuState, this.lunduanState].includes('failed')
      return hasFailed ? '部分解读加载失败，可点击重试' : ''
    },
  },
  methods: {
    clearReadings(): void {
      this.dropAnswers('shenshu', 'lunduan')
      Object.assign(this, noReadings())
    },
    async refreshDynamicModules(): Promise<void> {
      await Promise.all([this.loadShenshu(), this.loadLunduan()])
    },
    async loadShenshu(): Promise<void> {
      if (getToolVisibility().shenshu === false) {
        this.shenshuState = 'missing'
        return
      }
      const isWanted = this.expectAnswer('shenshu')
      this.shenshuState = this.shenshuResult ? 'there' : 'waiting'
      const { yearZhi, timeZhi } = this.basic
      const { lunarMonth, lunarDay } = this.lunarInfoEnhanced
      const reading = await computeChartShenshu({
        yearZhi,
        timeZhi,
        lunarMonth,
        lunarDay,
        gender: this.gender,
      })
      if (!isWanted()) return
      if (reading) {
        this.keepReading({ shenshuResult: reading })
        this.shenshuState = 'there'
        // One that came with the chart from the device stays.
      } else if (!this.shenshuResult) {
        this.shenshuState = reading === undefined ? 'missing' : 'failed'
      }
    },
    async loadLunduan(fresh = false): Promise<void> {
      const isWanted = this.expectAnswer('lunduan')
      this.lunduanState = this.lunduanResult ? 'there' : 'waiting'
      try {
        const result = await requestLunduanResult(this, this.gender, { fresh })
        if (!isWanted()) return
        this.keepReading({ lunduanResult: result })
        this.lunduanState = 'there'
      } catch (error) {
        reportBug(error)
        if (isWanted() && !this.lunduanResult) this.lunduanState = 'failed'
      }
    },
    keepReading(reading: { shenshuResult: ShenshuReading } | { lunduanResult: LunduanResult }): void {
      for (const value of Object.values(reading)) Object.freeze(value)
      Object.assign(this, reading)
      patchBaziSnapshot(castOf(this).request!, reading)
    },
  },
})
