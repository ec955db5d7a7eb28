import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { exportTextFile } from '@/services/api/file-export'
import { openReadingInSidePane } from '@/utils/app/side-pane'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { keepBookHandoff } from '@/utils/methods/ziwei-payloads'
import { formatDate } from '@/utils/util'
import { readings } from './readings'
import { buildZiweiReport } from './report'

/** All that is said about the chart: to read above it, on a page of its own, or as a text file. */
export const lifeBook = defineComponent({
  mixins: [readings],
  data: () => ({ showMingshuOverlay: false }),
  methods: {
    openMingshu(): void {
      if (!openReadingInSidePane()) this.showMingshuOverlay = true
    },
    onExportReport(): void {
      const { wuxingJuData, monthlyData, talvenceData } = this.knowledgeData ?? {}
      const now = new Date()
      const text = buildZiweiReport({ ...this.bookSource, wuxingJuData, monthlyData, talvenceData }, now)
      const name = `紫微斗数命盘报告_${this.clientName || '匿名'}_${formatDate(now.getTime(), 'YYYY-MM-DD')}.txt`
      if (text) exportTextFile(text, name)
      else feedback.toast('暂无可导出内容')
    },
    goToMingshu(): void {
      if (!this.chartSnapshot) return
      // The AI is asked there too.
      this.recordHour()
      const { clientName, sex, birthDate, hourZhi, historyStorageKey, historyRecordId } = this
      const { center, palaces, horoscope, input, config, calculationProfile } = this.chartSnapshot
      const key = keepBookHandoff({
        clientName,
        sex,
        birthDate,
        hourZhi,
        center,
        palaces,
        horoscope,
        input,
        config,
        calculationProfile,
      })
      // With its record, so that what the AI says there is kept with the chart too.
      const record = historyRecordId ? { historyStorageKey, historyRecordId } : {}
      pages.open(pageUrlWithQuery('ziwei-mingshu/ziwei-mingshu', { key, ...record }))
    },
  },
})
